/*
 * Polls particle systems once a frame and turns what has changed into events. One component
 * compares particle counts with those of its last update; the other carries out a requested stop
 * and reports when none of its systems is alive.
 */
#include "core/particles/particle_listeners.h"

#include <algorithm>

namespace Velmora::Particles {

REGISTER_COMPONENT(ParticleLifetimeListener);
REGISTER_COMPONENT(ParticleSystemLifetimeListener);

void ParticleLifetimeListener::Update() {
    for (const auto& system : ParticlesToListenTo) {
        if (!system) continue;
        const int count = system->Count();
        // A system not seen before starts from 0, so its first particles count as births. Only the
        // net change shows: if one particle dies and another is born between two updates, nothing
        // is raised.
        const int previous = std::exchange(ParticleCounts[system], count);
        if (previous < count) OnParticleCreated.Raise(*system);
        if (previous > count) OnParticleDestroyed.Raise(*system);
    }
}

void ParticleSystemLifetimeListener::StopParticles() {
    for (const auto& system : m_particleSystems) {
        if (!system) continue;
        system->SetSimulationSpeed(system->SimulationSpeed() * SpeedMultipler);
        system->Stop();
    }
}

void ParticleSystemLifetimeListener::ConsumePendingParticleStop() {
    // The flag is cleared as it is read, so one request is carried out once, whether Update or an
    // outside caller gets here first.
    if (std::exchange(m_particleStopPending, false)) StopParticles();
}

void ParticleSystemLifetimeListener::Update() {
    ConsumePendingParticleStop();
    // This also holds for an empty list, so a listener without systems raises the event on each
    // update.
    if (std::none_of(m_particleSystems.begin(), m_particleSystems.end(),
                     [](const auto& system) { return system && system->IsAlive(); })) {
        OnSystemStopped.Raise();
    }
}

}  // namespace Velmora::Particles
