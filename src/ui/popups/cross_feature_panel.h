#pragma once

#include <functional>
#include <memory>
#include <string>

#include "content/cask.h"
#include "core/animation/animated_game_component.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "ui/text/highlight_colour_text_controller.h"

namespace Velmora::UI {

// What a panel says about the place it leads to. The texts are keys.
struct CrossFeaturePanelModel {
    // Gives the destination's picture, or none. Content that had to be loaded for it comes with a key that holds it.
    using SpriteLoader =
        std::function<engine::SpriteRef(const std::string& reference, std::shared_ptr<Content::CASK>& key)>;

    std::string titleTextKey;
    std::string auxilliaryTextKey;    // the destination's name, which stands out in the instructions
    std::string instructionsTextKey;  // with {{CROSS_FEATURE_DESTINATION}}
    std::string spriteReference;
    SpriteLoader spriteResolver;
};

// Sends a player who has run out of lives or energy to another part of the game, from within the popup that says so.
class CrossFeaturePanel : public AnimatedGameComponent {
public:
    static constexpr const char* k_templatePath = "Prefabs/UI/CrossFeaturePanel/CrossFeaturePanel";
    // When the panel has gone after a press.
    engine::Event<> OnActionButtonPressedEvent;

    void Setup(const CrossFeaturePanelModel& model);
    void Present(AnimationCallback onPresented = {}) { TriggerAnimation("Enter", std::move(onPresented)); }
    void Dismiss(AnimationCallback onDismissed = {}) { TriggerAnimation("Exit", std::move(onDismissed)); }
    void OnButtonPressed();
    void SetInteractionEnabled(bool isEnabled);
    // Played by the popups that show the panel.
    const std::string& IntroAudioEvent() const { return GenericIntroAudioEvent; }

private:
    std::string GenericIntroAudioEvent;
    engine::Ref<LocalisedText> titleText;
    engine::Ref<HighLightColourTextController> instructionTextController;
    engine::Ref<engine::Image> auxilliaryImage;
    engine::Ref<engine::Button> actionButton;
    DESCRIBE(CrossFeaturePanel, (AnimatedGameComponent), GenericIntroAudioEvent, titleText, instructionTextController,
             auxilliaryImage, actionButton, OnButtonPressed)
};

}  // namespace Velmora::UI
