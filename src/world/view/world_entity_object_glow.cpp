/*
 * Collects its renderers once, on creation, and tints them in the late update only when the factor
 * differs from the one applied last.
 */
#include "world/view/world_entity_object_glow.h"

namespace Velmora {

REGISTER_COMPONENT(WorldEntityObjectGlow);

void WorldEntityObjectGlow::OnCreated() {
    if (m_applyToAllChildRenderers) {
        for (auto* renderer : GetObject().GetAll<engine::SpriteRenderer>()) m_renderers.emplace_back(renderer);
    } else if (auto* renderer = Get<engine::SpriteRenderer>()) {
        m_renderers.emplace_back(renderer);
    }
}

void WorldEntityObjectGlow::LateUpdate() {
    if (m_glowInterpolationFactor != m_appliedFactor) Apply();
}

void WorldEntityObjectGlow::RemoveEffect() {
    // Applied directly, without waiting for the next late update.
    m_glowInterpolationFactor = 0;
    Apply();
}

void WorldEntityObjectGlow::Apply() {
    m_appliedFactor = m_glowInterpolationFactor;
    for (const auto& renderer : m_renderers) {
        // A renderer may have been destroyed since it was collected.
        if (renderer) renderer->SetTint(m_glowColor, m_appliedFactor);
    }
}

}  // namespace Velmora
