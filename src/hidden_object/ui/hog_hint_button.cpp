#include "hidden_object/ui/hog_hint_button.h"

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
    return (m_hintPFXSpawnLocation ? *m_hintPFXSpawnLocation : GetObject()).WorldPosition();
}

void HOGHintButton::UpdateHintCooldown(float fraction) {
    if (m_radialIndicatorImage) m_radialIndicatorImage->SetAmount(engine::Clamp01(fraction));
    if (m_radialFXAnchorPoint) m_radialFXAnchorPoint->SetRotation(-360 * engine::Clamp01(fraction));
}

void HOGHintButton::SetLit(bool isLit) {
    if (m_highlightedButtonImage) m_highlightedButtonImage->GetObject().SetActive(isLit);
    if (m_nonHighlightedButtonImage) m_nonHighlightedButtonImage->GetObject().SetActive(!isLit);
}

void HOGHintButton::SetCharging(bool isCharging) {
    if (m_radialFXAnchorPoint) m_radialFXAnchorPoint->SetActive(isCharging);
}

}  // namespace Velmora::HiddenObject
