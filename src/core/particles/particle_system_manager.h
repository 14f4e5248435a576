#pragma once

#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/particles.h"
#include "engine/scene/component.h"
#include "engine/scene/template.h"

namespace Velmora {

// Shows the board's particle effects and clears them away when they are over. Effects beyond what the screen can bear
// are left out.
class ParticleSystemManager : public engine::Component {
public:
    // At a place in the world.
    void CreateParticleFX(const engine::TemplateLink& effect, const engine::Vec3& position);
    // For clips, which name the effect in their event: where an object is; moving with it; or moving with it from
    // another place.
    void CreateParticleFX(const engine::AnimationEvent& event, engine::Object& parent);
    void CreateChildParticleFX(const engine::AnimationEvent& event, engine::Object& parent);
    void CreateChildParticleFXWithPosition(const engine::AnimationEvent& event, engine::Object& parent,
                                           const engine::Vec3& position);

protected:
    void Update() override;

private:
    // Particle systems alive at once stay below this.
    static constexpr int k_maxParticleNumber = 200;
    struct Effect {
        engine::Ref<engine::Object> object;
        std::vector<engine::Ref<engine::ParticleSystem>> systems;
        bool IsAlive() const;
    };
    // None when there was no room for it.
    engine::Object* ConfigureParticleFX(engine::Object& instance, engine::Object& parent);

    std::vector<Effect> m_particleList;
    int m_activeParticlesCount = 0;
    DESCRIBE(ParticleSystemManager, (engine::Component))
};

}  // namespace Velmora
