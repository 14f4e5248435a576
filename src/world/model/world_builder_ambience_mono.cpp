/*
 * Follows the world's ambience while the component is enabled: OnEnabled subscribes and applies
 * the present value at once, as the event tells only of later changes, and OnDisabled ends the
 * subscription.
 */
#include "world/model/world_builder_ambience_mono.h"

#include "engine/scene/object.h"

namespace Velmora {

REGISTER_COMPONENT(WorldBuilderAmbienceMono);

void WorldBuilderAmbienceMono::OnEnabled() {
    auto* ambience = m_system.Find();
    if (!ambience) return;
    ambience->OnAmbienceChanged.Add(this, &WorldBuilderAmbienceMono::ApplyAmbience);
    ApplyAmbience(ambience->ActiveAmbience());
}

void WorldBuilderAmbienceMono::OnDisabled() {
    if (auto* ambience = m_system.Find()) ambience->OnAmbienceChanged.RemoveAll(this);
}

void WorldBuilderAmbienceMono::ApplyAmbience(const std::string& ambience) {
    // A copy, since whatever wakes up may change its parent's children.
    const std::vector<engine::Object*> children = GetObject().Children();
    // Names must match exactly; when none does, all children are hidden.
    for (engine::Object* child : children) child->SetActive(child->Name() == ambience);
}

}  // namespace Velmora
