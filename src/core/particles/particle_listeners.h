#pragma once

#include <unordered_map>
#include <vector>

#include "engine/animation/particles.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace Velmora::Particles {

// Tells when particles are born and when they die, at most once a frame for each system; banners sound at their births.
class ParticleLifetimeListener : public engine::Component {
public:
    engine::Event<engine::ParticleSystem&> OnParticleCreated;
    engine::Event<engine::ParticleSystem&> OnParticleDestroyed;

protected:
    void Update() override;

private:
    std::vector<engine::Ref<engine::ParticleSystem>> ParticlesToListenTo;
    std::unordered_map<engine::ParticleSystem*, int> ParticleCounts;
    DESCRIBE(ParticleLifetimeListener, (engine::Component), ParticlesToListenTo)
};

// Brings an effect to a quick end, and tells when nothing of it is left.
class ParticleSystemLifetimeListener : public engine::Component {
public:
    // In every frame in which nothing is alive; whoever hears it lets go.
    engine::Event<> OnSystemStopped;

    // With the next frame, or when the pending stop is consumed.
    void Stop() { m_particleStopPending = true; }
    void ConsumePendingParticleStop();
    void StopParticles();

protected:
    void Update() override;

private:
    float SpeedMultipler = 1.5f;  // what still flies hurries up
    std::vector<engine::Ref<engine::ParticleSystem>> m_particleSystems;
    bool m_particleStopPending = false;
    DESCRIBE(ParticleSystemLifetimeListener, (engine::Component), SpeedMultipler, m_particleSystems, Stop)
};

}  // namespace Velmora::Particles
