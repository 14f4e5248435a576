/*
 * Fills the preview and unavailable-choice popups and holds back the preview's way out until it is
 * allowed, remembering a close request that came too early.
 */
#include "world/choices/world_builder_choices_popups.h"

namespace Velmora {

REGISTER_COMPONENT(WorldBuilderChoicesApplyPopup);
REGISTER_COMPONENT(WorldBuilderChoicesPreviewPopup);
REGISTER_COMPONENT(WorldBuilderUnavailableChoicePopup);

void WorldBuilderChoicesPreviewPopup::Setup(const std::string& messageKey, const std::string& message) {
    if (m_backButton) m_backButton->SetActive(false);
    if (!m_message) return;
    if (messageKey.empty()) m_message->SetText(message);
    else m_message->SetKey(messageKey);
}

void WorldBuilderChoicesPreviewPopup::AllowBack() {
    m_mayGoBack = true;
    if (m_backButton) m_backButton->SetActive(true);
    // Carries out a close request made before going back was allowed. The flag must be set first,
    // or the request would just be stored again.
    if (m_wantsToGoBack) OnCloseButtonPressed();
}

void WorldBuilderChoicesPreviewPopup::OnCloseButtonPressed() {
    if (m_mayGoBack) AbstractPopupController::OnCloseButtonPressed();
    else m_wantsToGoBack = true;
}

void WorldBuilderUnavailableChoicePopup::Init(const std::string& choiceID) {
    const auto thumbnail = m_RAP->TryGetResolvedAsset<engine::SpriteRef>(choiceID, "thumbnail");
    // Without a thumbnail the sprite is set to null, so no earlier picture remains.
    if (m_choiceImage) m_choiceImage->SetSprite(thumbnail.value_or(nullptr));
}

}  // namespace Velmora
