/*
 * Writes the one alpha to each listed renderer that still exists, on every late update while the
 * calculation is on.
 */
#include "world/view/world_entity_alpha_controller.h"

namespace Velmora {

REGISTER_COMPONENT(WorldEntityAlphaController);

void WorldEntityAlphaController::LateUpdate() {
    if (!m_enableCalculation) return;
    for (const auto& renderer : m_spriteRenderers) {
        if (renderer) renderer->SetAlpha(Alpha);
    }
}

}  // namespace Velmora
