/*
 * Shows the combo multiplier and the time left for it. Both setters remember whether their part is
 * visible, so show and hide run only on a change and the setters can be called repeatedly.
 */
#include "hidden_object/ui/multiplier_view.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(MultiplierView);

void MultiplierView::OnCreated() {
    if (!AnimatedComponent) AnimatedComponent = Get<AnimatedGameComponent>();
}

void MultiplierView::SetMultiplier(int multiplier) {
    if (multiplier <= 1) {
        // A multiplier of 1 or less hides the view, and the old text stays on it while it leaves.
        if (std::exchange(m_isVisible, false) && AnimatedComponent) AnimatedComponent->TriggerAnimation("Hide");
        return;
    }
    for (engine::Label* label : {MultiplierText.Get(), SecondMultiplierText.Get()}) {
        if (label) label->SetText("x" + std::to_string(multiplier));
    }
    // A view already visible pops at once; a hidden one plays its entrance first and pops
    // afterwards.
    if (std::exchange(m_isVisible, true)) ShowMultiplierChangedEffect();
    else if (AnimatedComponent) AnimatedComponent->TriggerAnimation("Show", [this] { ShowMultiplierChangedEffect(); });
    if (MultiplierSoundKeys.empty() || !m_audioDispatcher) return;
    // With four keys, multiplier 2 plays entry 2 and multiplier 7 plays entry 3. An empty key
    // means silence.
    const auto index = std::min(static_cast<std::size_t>(multiplier), MultiplierSoundKeys.size() - 1);
    if (!MultiplierSoundKeys[index].empty()) m_audioDispatcher->Play(MultiplierSoundKeys[index]);
}

void MultiplierView::ShowMultiplierChangedEffect() {
    if (MultiplierIncreasedVFX) MultiplierIncreasedVFX.Instantiate(MultiplierRoot);
    // Visibility is checked again because this can run as the callback of "Show", after the view
    // was told to hide.
    if (AnimatedComponent && m_isVisible) AnimatedComponent->TriggerAnimation("Pop");
}

void MultiplierView::SetComboTimer(float fraction) {
    if (!ComboTimeView) return;
    if (fraction <= 0) {
        if (std::exchange(m_progressIndicatorShown, false)) ComboTimeView->HideProgressIndicator();
        // An empty bar tells that the streak is over.
        return ComboTimeView->SetProgress(0);
    }
    if (!std::exchange(m_progressIndicatorShown, true)) ComboTimeView->ShowProgressIndicator();
    ComboTimeView->SetProgress(fraction);
}

}  // namespace Velmora::HiddenObject
