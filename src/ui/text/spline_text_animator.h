#pragma once

#include <string>

#include "core/animation/animated_game_component.h"
#include "ui/text/curved_rich_text.h"

namespace Velmora::UI {

// Lets a curved text swing while an animation moves its curve. The start animation runs by itself; whoever can't wait
// for its end gets the complete animation instead.
class SplineTextAnimator : public engine::Component {
public:
    engine::Event<> OnAnimationCompletedEvent;

    bool CanBeCompleted() const { return !m_completed; }
    void CompleteAnimation();

protected:
    void OnStart() override;

private:
    void Complete();

    engine::Ref<AnimatedGameComponent> m_animatedGameComponent;
    engine::Ref<CurvedRichText> m_curvedText;
    std::string m_startAnimationTrigger = "Start";
    std::string m_completeAnimationTrigger = "Complete";
    bool m_completed = false;
    DESCRIBE(SplineTextAnimator, (engine::Component), m_animatedGameComponent, m_curvedText, m_startAnimationTrigger,
             m_completeAnimationTrigger, CompleteAnimation)
};

}  // namespace Velmora::UI
