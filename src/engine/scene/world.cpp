/*
 * Keeps the list of components that get calls each frame and the queues of what is to be
 * destroyed. Newcomers go through List into s_arrived, so that s_listed does not grow while it is
 * walked; Update merges them, then runs first-frame hooks and updates, and LateUpdate walks the
 * same list. Destroyed things wait in their queues until CarryOutDestructions runs their last
 * hooks and frees them. That call must come outside the two walks, because it shortens s_listed.
 */
#include "engine/scene/world.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"

namespace engine {

namespace {

// All working components that have something to do every frame. Those that leave during a walk leave a gap.
std::vector<Component*> s_listed;
std::vector<Component*> s_arrived;
std::vector<Object*> s_dying;
std::vector<Component*> s_dyingComponents;
bool s_hasGaps = false;

// A hook that throws is logged and the caller goes on with the next component. Callers set their
// flags before the hook, so a failed one is not repeated.
template <class Hook>
void CallHook(Component& component, const char* what, Hook hook) {
    try {
        const Container::Scope scope(component.GetObject().GetScene().GetContainer());
        hook();
    } catch (...) { Log::CurrentException(fmt::format("{} of {} failed", what, component.GetObject().Path())); }
}

}  // namespace

void World::List(Component& component) {
    // The flag covers both lists, so a component switched off and on again between two updates
    // keeps its place and gets no second entry.
    if (component.m_isListed) return;
    component.m_isListed = true;
    s_arrived.push_back(&component);
}

void World::SetWorking(Component& component, bool isWorking) {
    if (component.m_isWorking == isWorking || component.m_isDestroyed) return;
    component.m_isWorking = isWorking;
    if (isWorking) {
        // A component without update hooks is listed only for its OnStart; LateUpdate drops it
        // after that.
        if (!component.m_isStarted || component.m_hasUpdate || component.m_hasLateUpdate) List(component);
        CallHook(component, "OnEnabled", [&] { component.OnEnabled(); });
    } else {
        CallHook(component, "OnDisabled", [&] { component.OnDisabled(); });
    }
}

void World::Awaken(Object& top) {
    std::vector<Ref<Component>> sleeping;
    const auto collect = [&](const Object& object, const auto& self) -> void {
        if (!object.IsActiveInTree()) return;
        for (Component* component : object.Components()) {
            if (!component->m_isWorking) sleeping.emplace_back(component);
        }
        for (const Object* child : object.Children()) self(*child, self);
    };
    collect(top, collect);
    // Stable, so that equal numbers keep the collected order: an object's components before those
    // of its children.
    std::stable_sort(sleeping.begin(), sleeping.end(), [](const auto& a, const auto& b) {
        return a->m_type->executionOrder < b->m_type->executionOrder;
    });
    // Hooks may switch off or destroy what comes later in the list.
    for (const auto& component : sleeping) {
        // A component that was created earlier and then put to sleep is skipped here, but the
        // second pass still enables it.
        if (!component || component->m_isCreated || !component->GetObject().IsActiveInTree()) continue;
        component->m_isCreated = true;
        CallHook(*component, "OnCreated", [&] { component->OnCreated(); });
    }
    for (const auto& component : sleeping) {
        if (component && component->m_isCreated && component->IsEnabled() && component->GetObject().IsActiveInTree()) {
            SetWorking(*component, true);
        }
    }
}

void World::Update() {
    // isEarlier reads through the pointers, so the gaps must go before anything is inserted.
    if (s_hasGaps) {
        std::erase(s_listed, nullptr);
        s_hasGaps = false;
    }
    const auto isEarlier = [](const Component* a, const Component* b) {
        return a->m_type->executionOrder < b->m_type->executionOrder;
    };
    // The upper bound puts a newcomer behind its equals: with orders 0, 0, 5 in the list, a new 0
    // becomes the third.
    for (Component* component : std::exchange(s_arrived, {})) {
        if (component)
            s_listed.insert(std::upper_bound(s_listed.begin(), s_listed.end(), component, isEarlier), component);
    }
    // All first-frame hooks precede all updates of the frame.
    for (std::size_t i = 0; i < s_listed.size(); ++i) {
        Component* component = s_listed[i];
        if (!component || component->m_isStarted || !component->m_isWorking) continue;
        component->m_isStarted = true;
        CallHook(*component, "OnStart", [&] { component->OnStart(); });
    }
    for (std::size_t i = 0; i < s_listed.size(); ++i) {
        Component* component = s_listed[i];
        // A component switched on by another's OnStart after its own turn in the loop above is not
        // started yet; it stays listed and waits for the next frame.
        if (!component || !component->m_isWorking || !component->m_isStarted) {
            if (component && !component->m_isWorking) {
                component->m_isListed = false;
                s_listed[i] = nullptr;
                s_hasGaps = true;
            }
            continue;
        }
        if (component->m_hasUpdate) CallHook(*component, "Update", [&] { component->Update(); });
    }
}

void World::LateUpdate() {
    for (std::size_t i = 0; i < s_listed.size(); ++i) {
        Component* component = s_listed[i];
        if (!component || !component->m_isWorking || !component->m_isStarted) continue;
        if (component->m_hasLateUpdate) CallHook(*component, "LateUpdate", [&] { component->LateUpdate(); });
        if (s_listed[i] && !component->m_hasUpdate && !component->m_hasLateUpdate) {
            component->m_isListed = false;
            s_listed[i] = nullptr;
            s_hasGaps = true;
        }
    }
}

void World::Condemn(Object& top) {
    // Only objects are marked; a component marked here would lose its OnDestroyed in EndComponent.
    top.m_isDestroyed = true;
    for (Object* child : top.m_children) Condemn(*child);
}

void World::Bury(Object& object) { s_dying.push_back(&object); }

void World::Bury(Component& component) { s_dyingComponents.push_back(&component); }

void World::EndComponents(Object& object) {
    // By index, since a hook may still add to the object.
    for (std::size_t i = 0; i < object.m_components.size(); ++i) EndComponent(*object.m_components[i]);
    for (std::size_t i = 0; i < object.m_children.size(); ++i) EndComponents(*object.m_children[i]);
}

void World::EndComponent(Component& component) {
    // Must come first, since SetWorking ignores destroyed components and OnDisabled would be lost.
    if (component.m_isWorking) SetWorking(component, false);
    // A component may be reached twice, by itself and through its object; the second time ends
    // here.
    if (std::exchange(component.m_isDestroyed, true)) return;
    if (component.m_isCreated) CallHook(component, "OnDestroyed", [&] { component.OnDestroyed(); });
}

void World::CarryOutDestructions() {
    if (s_dying.empty() && s_dyingComponents.empty()) return;
    // Hooks may destroy more; nothing is freed before all hooks have run, so that the dying can still read each other.
    for (std::size_t i = 0, j = 0; i < s_dying.size() || j < s_dyingComponents.size();) {
        if (j < s_dyingComponents.size()) EndComponent(*s_dyingComponents[j++]);
        else EndComponents(*s_dying[i++]);
    }
    // EndComponent has marked what is about to be freed, so the lists can drop those pointers
    // while they are still readable.
    const auto isOver = [](const Component* component) { return !component || component->m_isDestroyed; };
    std::erase_if(s_listed, isOver);
    std::erase_if(s_arrived, isOver);
    for (Component* component : std::exchange(s_dyingComponents, {})) delete component;
    for (Object* object : std::exchange(s_dying, {})) delete object;
}

int World::CountObjects() { return Object::s_living; }

}  // namespace engine
