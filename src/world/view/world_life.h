#pragma once

#include "engine/animation/animator.h"

namespace Velmora {

// Lets what moves at rest begin somewhere in its movement and keep its own pace, so that no two curtains swing in step.
class WorldLife : public engine::Component {
public:
    static constexpr int k_executionOrder = 10;  // behind the animator

protected:
    void OnEnabled() override;

private:
    engine::Vec2 m_speed{0.85f, 1.15f};  // slowest and fastest
    DESCRIBE(WorldLife, (engine::Component), m_speed)
};

}  // namespace Velmora
