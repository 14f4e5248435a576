/*
 * Draws a new random speed on each enabling and restarts the animator's current state at a random
 * point; without an animator nothing happens.
 */
#include "world/view/world_life.h"

#include "engine/base/random.h"

namespace Velmora {

REGISTER_COMPONENT(WorldLife);

void WorldLife::OnEnabled() {
    auto* animator = Get<engine::Animator>();
    if (!animator) return;
    animator->SetSpeed(engine::Random::Range(m_speed.x, m_speed.y));
    animator->Play(animator->CurrentState(), engine::Random::Value());
}

}  // namespace Velmora
