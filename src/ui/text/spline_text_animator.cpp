/*
 * Plays the start animation of a curved text and raises one event when it ends, or at once when
 * CompleteAnimation is called before. Whichever comes first sets the flag in Complete, so the
 * other raises nothing.
 */
#include "ui/text/spline_text_animator.h"

#include "engine/base/log.h"

namespace Velmora::UI {

REGISTER_COMPONENT(SplineTextAnimator);

void SplineTextAnimator::OnStart() {
    if (!m_animatedGameComponent || !m_curvedText)
        return engine::Log::Error("{}: nothing to animate", GetObject().Path());
    m_curvedText->SetAlwaysUpdate(true);
    m_animatedGameComponent->TriggerAnimation(m_startAnimationTrigger, [self = engine::Ref(this)] {
        if (self) self->Complete();
    });
}

void SplineTextAnimator::CompleteAnimation() {
    if (m_completed || !m_animatedGameComponent) return;
    // The text follows its curve until it has come to rest.
    m_animatedGameComponent->TriggerAnimation(m_completeAnimationTrigger, [text = m_curvedText] {
        if (!text) return;
        // One last placing, after the constant updates are off, leaves the letters on the curve's
        // final shape.
        text->SetAlwaysUpdate(false);
        text->UpdateCharsPositions();
    });
    Complete();
}

void SplineTextAnimator::Complete() {
    if (!std::exchange(m_completed, true)) OnAnimationCompletedEvent.Raise();
}

}  // namespace Velmora::UI
