/*
 * Makes the effect with the given index below its named part, or below the object itself, and
 * removes it again when its particles end.
 */
#include "world/view/world_entity_fx_spawner.h"

#include "core/utils/log_utils.h"
#include "engine/animation/particles.h"

namespace Velmora {

REGISTER_COMPONENT(WorldEntityFXSpawner);

void WorldEntityFXSpawner::SpawnFX(int index) {
    if (index < 0 || index >= static_cast<int>(m_fxs.size())) {
        LogUtils::WarningLog("Attempted to play an FX which is not indexed in " + GetObject().Name());
        return;
    }
    const FXData& fx = m_fxs[static_cast<std::size_t>(index)];
    engine::Object& effect = fx.effect.Instantiate(fx.parentLocation ? fx.parentLocation.Get() : &GetObject());
    auto* particles = effect.GetInChildren<engine::ParticleSystem>(true);
    // Without particles there is no end to listen for, so the effect is left standing.
    if (!particles) return;
    // The handler holds a Ref, since the effect may be gone before it is called.
    particles->EndedEvent.Add(particles, [object = engine::Ref(&effect)](engine::ParticleSystem&) {
        if (object) object->Destroy();
    });
}

}  // namespace Velmora
