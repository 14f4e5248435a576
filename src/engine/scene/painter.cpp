/*
 * Works out what each camera shows, in which order, and either draws it or finds what lies under a
 * point. Collect walks the active objects of all loaded scenes and the kept one, passing alpha,
 * touches, layer, group and mask down the tree, and files items into groups that are then sorted
 * one by one. Painting and hit tests walk the same sorted groups from back to front, so that
 * touches agree with the picture. Masks form chains by index, and painting opens and closes them
 * as it passes from item to item.
 */
#include "engine/scene/painter.h"

#include <algorithm>
#include <tuple>

#include "engine/graphics/renderer.h"
#include "engine/scene/camera.h"
#include "engine/scene/drawable.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"

namespace engine {

// Something to draw: a single component, or a group whose content is drawn together.
struct DrawingItem {
    int layer;
    int order;
    float depth;
    Drawable* drawable;  // null for a group
    int group;           // its content's place in the list of groups
    // The product of all canvas groups around a drawable; two nested ones of 0.5 give 0.25.
    float alpha;
    bool takesTouches;
    int mask;       // the innermost around it, in the list of masks; -1 for none
    // Settles ties, so that equal items keep the order of the tree although std::sort promises
    // none.
    int place = 0;  // in the tree, among its surroundings
};

// Collects what one camera shows. The lists keep their memory from frame to frame.
class DrawingOrder {
public:
    void Collect(const Camera& camera) {
        m_usedGroups = 0;
        m_masks.clear();
        m_layers.clear();
        // An empty list lets every layer through.
        for (const std::string& layer : camera.ShownLayers()) m_layers.push_back(SortingLayers::IndexOf(layer));
        // The counter was just reset, so this is group 0, where VisitBackToFront starts.
        const int top = NewGroup();
        for (const auto& scene : Scenes::Loaded()) CollectRoots(*scene, camera, top);
        CollectRoots(Scenes::Kept(), camera, top);
        Sort(top);
    }

    template <class Visit>
    void VisitBackToFront(Visit visit) const {
        Walk(0, visit);
    }

    // Leaves the masks around one item and enters those around the next.
    void ChangeMask(int from, int to, Renderer& renderer) const {
        // Only masks that aren't around the next item are ended. If masks 1 and 2 both lie in mask
        // 0, going from 1 to 2 ends 1 and begins 2, while 0 stays on.
        while (from >= 0 && !IsAround(from, to)) {
            MaskAt(from).mask->End(renderer);
            from = MaskAt(from).outer;
        }
        EnterMasks(from, to, renderer);
    }
    bool MasksLetThrough(int mask, Vec2 point) const {
        for (; mask >= 0; mask = MaskAt(mask).outer) {
            if (!MaskAt(mask).mask->LetsThrough(point)) return false;
        }
        return true;
    }

private:
    struct Surroundings {
        int group;
        int layer;
        float alpha = 1;
        bool takesTouches = true;
        int mask = -1;
    };
    struct MaskInMasks {
        Mask* mask;
        int outer;
    };

    const MaskInMasks& MaskAt(int index) const { return m_masks[static_cast<std::size_t>(index)]; }

    // Relies on an outer mask having a smaller index than those inside it: climbing from the inner
    // one either meets the outer or passes below it. With -1 as outer the answer is true.
    bool IsAround(int outer, int inner) const {
        while (inner > outer) inner = MaskAt(inner).outer;
        return inner == outer;
    }

    void EnterMasks(int outer, int inner, Renderer& renderer) const {
        if (inner == outer) return;
        // Goes outwards first, so that outer masks begin before inner ones.
        EnterMasks(outer, MaskAt(inner).outer, renderer);
        MaskAt(inner).mask->Begin(renderer);
    }

    int NewGroup() {
        // Growing the list may move the groups, so they are passed around by index and not by
        // reference.
        if (m_usedGroups == m_groups.size()) m_groups.emplace_back();
        m_groups[m_usedGroups].clear();
        return static_cast<int>(m_usedGroups++);
    }

    void CollectRoots(const Scene& scene, const Camera& camera, int top) {
        for (const Object* root : scene.Roots()) CollectObject(*root, camera, {top, 0});
    }

    // The surroundings are passed by value, so what an object changes holds for itself and those
    // below, not for its siblings.
    void CollectObject(const Object& object, const Camera& camera, Surroundings around) {
        if (!object.IsActiveInTree()) return;
        // The groups first, whatever their order among the components: they hold for the object's own pictures too.
        for (Component* component : object.Components()) {
            if (!component->IsWorking()) continue;
            if (component->m_drawingRole == Component::DrawingRole::CanvasGroup) {
                const auto& group = static_cast<const CanvasGroup&>(*component);
                around.alpha *= group.Alpha();
                around.takesTouches &= group.BlocksTouches();
            } else if (component->m_drawingRole == Component::DrawingRole::SortingGroup) {
                const auto& sorting = static_cast<const SortingGroup&>(*component);
                around = Enter(object, around, sorting.Layer(), sorting.Order());
            } else if (component->m_drawingRole == Component::DrawingRole::Canvas) {
                const auto& canvas = static_cast<const Canvas&>(*component);
                // Leaves out the whole branch, since a canvas is shown by its own camera alone.
                if (canvas.GetCamera() != &camera) return;
                around = Enter(object, around, canvas.Layer(), canvas.Order());
            }
        }
        int mask = around.mask;
        for (Component* component : object.Components()) {
            if (!component->IsWorking()) continue;
            if (component->m_drawingRole == Component::DrawingRole::Drawable) {
                // Uses the mask from around the object, not one of its own: a mask cuts the
                // children, while pictures on the same object stay whole.
                Add(static_cast<Drawable&>(*component), object, around);
            } else if (component->m_drawingRole == Component::DrawingRole::Mask) {
                // Several masks on one object nest, each one inside the one before.
                m_masks.push_back({static_cast<Mask*>(component), mask});
                mask = static_cast<int>(m_masks.size()) - 1;
            }
        }
        around.mask = mask;
        for (const Object* child : object.Children()) CollectObject(*child, camera, around);
    }

    Surroundings Enter(const Object& object, Surroundings around, const std::string& layerName, int order) {
        const int layer = layerName.empty() ? around.layer : SortingLayers::IndexOf(layerName);
        const int group = NewGroup();
        // The group competes with its neighbours as a single item, so nothing from outside can
        // come between its parts. Alpha and touches here are fillers, since Walk goes into groups
        // and doesn't hand them to the visitor.
        Add({layer, order, object.WorldPosition().z, nullptr, group, 1, false, around.mask}, around.group);
        around.group = group;
        around.layer = layer;
        return around;
    }

    void Add(Drawable& drawable, const Object& object, const Surroundings& around) {
        const int layer = LayerOf(drawable, around.layer);
        // Only drawables are filtered. Groups are kept whatever their layer, since something
        // inside may name a layer that is shown.
        if (!m_layers.empty() && std::find(m_layers.begin(), m_layers.end(), layer) == m_layers.end()) return;
        Add({layer, drawable.Order(), object.WorldPosition().z, &drawable, -1, around.alpha,
             around.takesTouches && drawable.TakesTouches(), around.mask},
            around.group);
    }

    void Add(DrawingItem item, int groupIndex) {
        auto& group = m_groups[static_cast<std::size_t>(groupIndex)];
        item.place = static_cast<int>(group.size());
        group.push_back(item);
    }

    static int LayerOf(Drawable& drawable, int around) {
        if (drawable.m_layer.empty()) return around;
        // The name is looked up once; a negative index means that this is still to be done.
        if (drawable.m_layerIndex < 0) drawable.m_layerIndex = SortingLayers::IndexOf(drawable.m_layer);
        return drawable.m_layerIndex;
    }

    void Sort(int index) {
        auto& group = m_groups[static_cast<std::size_t>(index)];
        const auto isBehind = [](const DrawingItem& a, const DrawingItem& b) {
            // Depth is negated because smaller lies nearer: depths 5 and 2 become -5 and -2, so 5
            // is drawn first and 2 over it.
            return std::tuple(a.layer, a.order, -a.depth, a.place) < std::tuple(b.layer, b.order, -b.depth, b.place);
        };
        if (!std::is_sorted(group.begin(), group.end(), isBehind)) std::sort(group.begin(), group.end(), isBehind);
        for (const DrawingItem& item : group) {
            if (!item.drawable) Sort(item.group);
        }
    }

    template <class Visit>
    void Walk(int index, Visit& visit) const {
        for (const DrawingItem& item : m_groups[static_cast<std::size_t>(index)]) {
            if (item.drawable) visit(item);
            else Walk(item.group, visit);
        }
    }

    std::vector<std::vector<DrawingItem>> m_groups;
    std::size_t m_usedGroups = 0;
    std::vector<MaskInMasks> m_masks;  // outer ones come first
    std::vector<int> m_layers;
};

// Shared by painting and hit tests. Each Collect overwrites the last one, so a walk has to end
// before another camera is collected.
static DrawingOrder s_order;

void Painter::Paint(Renderer& renderer) {
    // Pictures first, since the other cameras may show them.
    for (const bool intoPictures : {true, false}) {
        for (Camera* camera : Camera::All()) {
            if ((camera->Target() != nullptr) == intoPictures) PaintCamera(renderer, *camera);
        }
    }
}

void Painter::PaintCamera(Renderer& renderer, Camera& camera) {
    s_order.Collect(camera);
    renderer.BeginView(camera.WorldView(), camera.Target().get(), camera.Background());
    int mask = -1;
    s_order.VisitBackToFront([&](const DrawingItem& item) {
        if (item.alpha <= 0) return;
        // Stores the new mask and hands over the old one as the one to leave. Neighbours with the
        // same mask cause no change at all.
        if (item.mask != mask) s_order.ChangeMask(std::exchange(mask, item.mask), item.mask, renderer);
        item.drawable->Draw(renderer, {1, 1, 1, item.alpha});
    });
    // Ends the masks still open after the last item, before the view is closed.
    s_order.ChangeMask(mask, -1, renderer);
    renderer.EndView();
}

std::vector<Painter::Hit> Painter::HitsAt(Vec2 screenPoint) {
    std::vector<Hit> hits;
    for (Camera* camera : Camera::All()) {
        // A camera that draws into a picture has no place of its own on the screen.
        if (camera->Target()) continue;
        const Vec2 point = camera->ScreenToWorld(screenPoint);
        s_order.Collect(*camera);
        s_order.VisitBackToFront([&](const DrawingItem& item) {
            if (item.takesTouches && item.drawable->IsHit(point) && s_order.MasksLetThrough(item.mask, point)) {
                hits.push_back({item.drawable, camera});
            }
        });
    }
    // Hits were gathered from back to front and camera by camera, so reversing puts the topmost
    // one of the last camera first.
    std::reverse(hits.begin(), hits.end());
    return hits;
}

}  // namespace engine
