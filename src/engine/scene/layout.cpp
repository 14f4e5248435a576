/*
 * Keeps a queue of objects whose layouts must be redone and arranges them before a frame is drawn.
 * MarkDirty climbs to the topmost layout of a chain and queues it once, guarded by a flag on the
 * object. Update empties the queue, settles widths before heights, then tells components about new
 * sizes, which may queue work for another round.
 */
#include "engine/scene/layout.h"

#include "engine/scene/object.h"
#include "engine/scene/scene.h"

namespace engine {

namespace {

std::vector<Ref<Object>> s_dirty;

template <class Do>
void ForEachLayout(const Object& object, Do act) {
    for (Component* component : object.Components()) {
        Layout* layout = dynamic_cast<Layout*>(component);
        if (layout && layout->IsWorking()) act(*layout);
    }
}

}  // namespace

void Layout::OnEnabled() { GetObject().MarkLayoutDirty(); }
void Layout::OnDisabled() { GetObject().MarkLayoutDirty(); }

void Layout::OnResized() {
    // Arranging changes sizes itself; comparing with the size it left keeps a layout from asking
    // again because of its own work.
    if (GetObject().Size() != m_arrangedSize) GetObject().MarkLayoutDirty();
}

void Layouts::MarkDirty(Object& object) {
    // The topmost layout of an unbroken chain decides about the sizes of all below it.
    Object* top = nullptr;
    for (Object* above = &object; above; above = above->Parent()) {
        if (above->HasLayout()) top = above;
        else if (above != &object) break;
    }
    if (!top || top->m_isLayoutDirty) return;
    top->m_isLayoutDirty = true;
    s_dirty.emplace_back(top);
}

void Layouts::FitOwnSizes(Object& top, Axis axis) {
    if (!top.IsActiveInTree()) return;
    for (Object* child : top.Children()) FitOwnSizes(*child, axis);
    if (top.HasLayout()) ForEachLayout(top, [axis](Layout& layout) { layout.FitOwnSize(axis); });
}

void Layouts::ArrangeChildren(Object& top, Axis axis) {
    if (!top.IsActiveInTree()) return;
    if (top.HasLayout()) {
        ForEachLayout(top, [&](Layout& layout) {
            layout.ArrangeChildren(axis);
            if (axis == Axis::Y) layout.m_arrangedSize = top.Size();
        });
        // A nested layout that was queued separately is done by now, and Update skips it.
        if (axis == Axis::Y) top.m_isLayoutDirty = false;
    }
    for (Object* child : top.Children()) ArrangeChildren(*child, axis);
}

void Layouts::ArrangeNow(Object& top) {
    for (const Axis axis : {Axis::X, Axis::Y}) {
        FitOwnSizes(top, axis);
        ArrangeChildren(top, axis);
    }
    // ArrangeChildren leaves an inactive object's flag set, and MarkDirty would then ignore the
    // object for good.
    top.m_isLayoutDirty = false;
}

void Layouts::TellResized(const Scene& scene) {
    for (std::size_t i = 0; i < scene.Roots().size(); ++i) scene.Roots()[i]->TellResized();
}

void Layouts::Update() {
    // A new size may ask for another arrangement, which may give new sizes; more than a few rounds would be a quarrel.
    for (int round = 0; round < 4; ++round) {
        // Takes the whole list, so that marks made meanwhile wait for the next round.
        for (const Ref<Object>& object : std::exchange(s_dirty, {})) {
            if (object && object->m_isLayoutDirty) ArrangeNow(*object);
        }
        for (const auto& scene : Scenes::Loaded()) TellResized(*scene);
        TellResized(Scenes::Kept());
        if (s_dirty.empty()) return;
    }
}

}  // namespace engine
