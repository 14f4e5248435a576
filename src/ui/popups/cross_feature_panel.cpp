/*
 * Fills a panel from its model, and on a press lets it leave before telling anyone.
 */
#include "ui/popups/cross_feature_panel.h"

#include "content/view/cask_self_destruct.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(CrossFeaturePanel);

void CrossFeaturePanel::Setup(const CrossFeaturePanelModel& model) {
    if (instructionTextController) {
        instructionTextController->SetAndLocaliseHighlightedColorText(
            model.instructionsTextKey, LocalisationUtils::k_crossFeatureDestTextKey, model.auxilliaryTextKey);
    }
    if (titleText) titleText->SetKey(model.titleTextKey);
    if (!model.spriteResolver) return;
    std::shared_ptr<Content::CASK> key;
    const engine::SpriteRef sprite = model.spriteResolver(model.spriteReference, key);
    // Ties the loaded content to this object. Otherwise the key would go at the end of Setup,
    // while the picture still needs what it holds.
    if (key) Content::CASKSelfDestruct::AttachCASKAsSelfDestructing(&GetObject(), std::move(key));
    if (sprite && auxilliaryImage) auxilliaryImage->SetSprite(sprite);
}

void CrossFeaturePanel::OnButtonPressed() {
    // Keeps a second press from starting another exit. Neither Setup nor Present unlocks the
    // button again.
    SetInteractionEnabled(false);
    Dismiss([this] { OnActionButtonPressedEvent.Raise(); });
}

void CrossFeaturePanel::SetInteractionEnabled(bool isEnabled) {
    if (actionButton) actionButton->SetInteractable(isEnabled);
}

}  // namespace Velmora::UI
