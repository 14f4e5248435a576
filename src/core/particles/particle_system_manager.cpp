/*
 * Spawns particle effects within a shared budget and removes them when they are over. The Create
 * methods instantiate a template and hand it to ConfigureParticleFX, which either records it and
 * adds its systems to the count, or destroys it. Update drops finished effects and takes the same
 * number off again, so the count stays the sum of the systems in m_particleList.
 */
#include "core/particles/particle_system_manager.h"

#include <algorithm>

namespace Velmora {

REGISTER_COMPONENT(ParticleSystemManager);

bool ParticleSystemManager::Effect::IsAlive() const {
    // An empty reference counts as dead. An effect without any systems is never alive and goes
    // with the next Update.
    return std::any_of(systems.begin(), systems.end(), [](const auto& system) { return system && system->IsAlive(); });
}

void ParticleSystemManager::CreateParticleFX(const engine::TemplateLink& effect, const engine::Vec3& position) {
    engine::Object& instance = effect.Instantiate(&GetObject());
    instance.SetWorldPosition(position);
    ConfigureParticleFX(instance, GetObject());
}

void ParticleSystemManager::CreateParticleFX(const engine::AnimationEvent& event, engine::Object& parent) {
    // Instantiated under the given parent, then moved under the manager, so that it does not
    // follow that parent afterwards.
    ConfigureParticleFX(event.object.Instantiate(&parent), GetObject());
}

void ParticleSystemManager::CreateChildParticleFX(const engine::AnimationEvent& event, engine::Object& parent) {
    ConfigureParticleFX(event.object.Instantiate(&parent), parent);
}

void ParticleSystemManager::CreateChildParticleFXWithPosition(const engine::AnimationEvent& event,
                                                              engine::Object& parent, const engine::Vec3& position) {
    // The position is set after the budget check, because an instance that was refused has already
    // been destroyed.
    engine::Object* instance = ConfigureParticleFX(event.object.Instantiate(&parent), parent);
    if (instance) instance->SetWorldPosition(position);
}

engine::Object* ParticleSystemManager::ConfigureParticleFX(engine::Object& instance, engine::Object& parent) {
    Effect effect{&instance, {}};
    for (engine::ParticleSystem* system : instance.GetAll<engine::ParticleSystem>()) {
        effect.systems.emplace_back(system);
    }
    const int count = static_cast<int>(effect.systems.size());
    // Systems are counted here, not particles. With 190 active, an effect of 9 fits and makes 199,
    // while one of 10 would reach 200 and is left out.
    if (m_activeParticlesCount + count >= k_maxParticleNumber) {
        instance.Destroy();
        return nullptr;
    }
    if (instance.Parent() != &parent) instance.SetParent(&parent, true);
    m_particleList.push_back(std::move(effect));
    m_activeParticlesCount += count;
    return &instance;
}

void ParticleSystemManager::Update() {
    std::erase_if(m_particleList, [this](const Effect& effect) {
        if (effect.IsAlive()) return false;
        // The list keeps references that have become empty, so its size is still the number that
        // was added. Changing the count inside the predicate works because erase_if asks once for
        // each element.
        m_activeParticlesCount -= static_cast<int>(effect.systems.size());
        if (effect.object) effect.object->Destroy();
        return true;
    });
}

}  // namespace Velmora
