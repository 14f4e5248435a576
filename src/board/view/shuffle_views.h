#pragma once

#include <memory>

#include "engine/animation/animator.h"
#include "engine/animation/clip.h"
#include "engine/animation/curve.h"
#include "engine/scene/component.h"

namespace Velmora::Grid {

// How a token's view leaves its cell and arrives in another when the board is shuffled or the token changes.
class ShuffleAnimationInformation : public engine::Component {
public:
    const std::shared_ptr<const engine::Clip>& InAnimation() const { return m_inAnimation; }
    const std::shared_ptr<const engine::Clip>& OutAnimation() const { return m_outAnimation; }

private:
    std::shared_ptr<const engine::Clip> m_inAnimation;
    std::shared_ptr<const engine::Clip> m_outAnimation;
    DESCRIBE(ShuffleAnimationInformation, (engine::Component), m_inAnimation, m_outAnimation)
};

// How the view of something that had spread over many cells goes: it fades, shrinks and moves while its effect plays.
class RemoveLinkedViewAnimationInformation : public engine::Component {
public:
    const engine::Curve& AlphaCurve() const { return m_alphaCurve; }
    const engine::Curve& ScalingCurve() const { return m_scalingCurve; }
    const engine::Curve& PositionCurve() const { return m_positionCurve; }
    engine::Animator* RemovalEffect() const { return m_removalEffect; }
    const std::shared_ptr<const engine::Clip>& RemovalClip() const { return m_removalClip; }

private:
    engine::Curve m_alphaCurve;
    engine::Curve m_scalingCurve;
    engine::Curve m_positionCurve;
    engine::Ref<engine::Animator> m_removalEffect;
    std::shared_ptr<const engine::Clip> m_removalClip;
    DESCRIBE(RemoveLinkedViewAnimationInformation, (engine::Component), m_alphaCurve, m_scalingCurve, m_positionCurve, m_removalEffect,
             m_removalClip)
};

}  // namespace Velmora::Grid
