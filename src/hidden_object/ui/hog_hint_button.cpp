/*
 * Draws the hint button as a radial fill, a lit or unlit image and a charging effect that turns
 * with the fill. Creation starts it empty, charging and unlit, and passes clicks on the
 * highlighted button to OnButtonClicked.
 */
#include "hidden_object/ui/hog_hint_button.h"

#include <cmath>

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HOGHintButton);

void HOGHintButton::OnCreated() {
    Initialise();
    if (m_highlightedButtonComponent)
        m_highlightedButtonComponent->ClickEvent().Add(this, &HOGHintButton::OnButtonClick);
}

void HOGHintButton::Initialise() {
    UpdateHintCooldown(0);
    ShowChargingFX();
    ShowNonHighlightedButton();
}

engine::Vec3 HOGHintButton::PfxSpawnPosition() const {
    // Without a spawn point of its own the effect starts at the button's position.
    return (m_hintPFXSpawnLocation ? *m_hintPFXSpawnLocation : GetObject()).WorldPosition();
}

// In steps, like the hand of a clock: otherwise the whole picture would be drawn anew in every frame.
void HOGHintButton::UpdateHintCooldown(float fraction) {
    constexpr float k_steps = 60;
    // Rounded down to a sixtieth: 0.51 gives 30.6 steps, so 30, an amount of 0.5 and a rotation of
    // -180 degrees.
    const float amount = std::floor(engine::Clamp01(fraction) * k_steps) / k_steps;
    if (m_radialIndicatorImage) m_radialIndicatorImage->SetAmount(amount);
    if (m_radialFXAnchorPoint) m_radialFXAnchorPoint->SetRotation(-360 * amount);
}

void HOGHintButton::SetLit(bool isLit) {
    if (m_highlightedButtonImage) m_highlightedButtonImage->GetObject().SetActive(isLit);
    if (m_nonHighlightedButtonImage) m_nonHighlightedButtonImage->GetObject().SetActive(!isLit);
}

void HOGHintButton::SetCharging(bool isCharging) {
    if (m_radialFXAnchorPoint) m_radialFXAnchorPoint->SetActive(isCharging);
}

}  // namespace Velmora::HiddenObject
