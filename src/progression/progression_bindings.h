#pragma once

#include "engine/base/container.h"
#include "progression/locking_gate_service.h"

namespace Velmora {

// Binds the services that judge the conditions in the game's data.
inline void BindProgression(engine::Container& container) {
    container.Single<PrerequisiteProvider>().As<IPrerequisiteProvider>();
    container.Single<KZRPrerequisiteEvaluationService>();
    container.Single<KZRPrerequisiteFactory>();
    container.Single<KZRPrerequisitesService>();
    container.Single<LockingGateService>();
}

}  // namespace Velmora
