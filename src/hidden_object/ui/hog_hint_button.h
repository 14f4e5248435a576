#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Velmora::HiddenObject {

// Fills up with time, and lights when it can be pressed.
class HOGHintButton : public engine::Component {
public:
    engine::Event<> OnButtonClicked;

    void Initialise();
    engine::Vec3 PfxSpawnPosition() const;
    // Whether it is lit.
    bool ButtonPrimed() const { return m_highlightedButtonImage && m_highlightedButtonImage->GetObject().IsActive(); }

    // From 0 to 1; the charging effect travels around the button with it.
    void UpdateHintCooldown(float fraction);
    void ShowHighlightButton() { SetLit(true); }
    void ShowNonHighlightedButton() { SetLit(false); }
    void ShowChargingFX() { SetCharging(true); }
    void HideChargingFX() { SetCharging(false); }
    void OnButtonClick() { OnButtonClicked(); }

protected:
    void OnCreated() override;

private:
    void SetLit(bool isLit);
    void SetCharging(bool isCharging);

    engine::Ref<engine::Image> m_radialIndicatorImage;
    engine::Ref<engine::Image> m_highlightedButtonImage, m_nonHighlightedButtonImage;
    engine::Ref<engine::Button> m_highlightedButtonComponent;
    engine::Ref<engine::Object> m_hintPFXSpawnLocation;
    engine::Ref<engine::Object> m_radialFXAnchorPoint;
    DESCRIBE(HOGHintButton, (engine::Component), m_radialIndicatorImage, m_highlightedButtonImage,
             m_nonHighlightedButtonImage, m_highlightedButtonComponent, m_hintPFXSpawnLocation, m_radialFXAnchorPoint)
};

}  // namespace Velmora::HiddenObject
