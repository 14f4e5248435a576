/*
 * Changes a localised text from within an animation, or directly.
 */
#include "ui/text/animated_text.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(AnimatedText);

void AnimatedText::OnStart() {
    // Zero keeps the clip's own speed and avoids the division; 2 gives a speed of 0.5.
    if (m_pulsePerSecond != 0 && GetAnimator()) GetAnimator()->SetSpeed(1 / m_pulsePerSecond);
}

void AnimatedText::SetStringWithAnimation(const std::string& key) {
    // The key is copied, since the callback may outlive the caller's string.
    TriggerAnimation(k_triggerString, [this, key] { SetString(key); });
}

void AnimatedText::SetString(const std::string& key) {
    if (m_text) LocalisationUtils::PopulateLocalisedText(key, *m_text);
}

}  // namespace Velmora::UI
