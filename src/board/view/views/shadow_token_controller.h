#pragma once

#include "engine/animation/animator.h"
#include "engine/scene/component.h"

namespace Velmora::Grid {

// Lets the shadow of a piece that flies off the board follow what the piece does: "Fly" as it rises, "Land" at its
// counter. How that looks stands in the shadow's animator.
class ShadowTokenController : public engine::Component {
public:
    void SetAnimationTrigger(engine::AnimatorName trigger) {
        if (m_animator) m_animator->SetTrigger(trigger);
    }

private:
    engine::Ref<engine::Animator> m_animator;
    DESCRIBE(ShadowTokenController, (engine::Component), m_animator)
};

}  // namespace Velmora::Grid
