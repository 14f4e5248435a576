/*
 * Fills the intro with the level's title and a character, and holds pinching off until the popup
 * closes or is destroyed. Setup comes first; ConditionalQuit then closes a story intro, or for a
 * replay triggers the animation "ShowTap". Taps count only once WaitForTap has run, and both ways
 * of closing meet in ClosePopup.
 */
#include "hidden_object/ui/hidden_object_game_intro_popup.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HiddenObjectGameIntroPopup);

void HiddenObjectGameIntroPopup::Setup(const std::string& levelDataPath, bool isReplay, const std::string& theme) {
    m_isReplay = isReplay;
    const auto title = m_resolvedAssetProvider->TryGetResolvedAsset<std::string>(levelDataPath, "introTitle");
    if (m_titleText) LocalisationUtils::PopulateDynamicTextField(title.value_or(std::string()), *m_titleText);
    if (m_friend) m_friend->ShowCharacterOf(theme);
    if (m_tapPrompt) m_tapPrompt->Hide();
    SetPinchAllowed(false);
}

// Acts only on a change: m_isPinchTaken records that this popup removed the bit. ClosePopup and
// OnDestroying may therefore both give it back, and the second call does nothing.
void HiddenObjectGameIntroPopup::SetPinchAllowed(bool isAllowed) {
    if (m_isPinchTaken != isAllowed) return;
    m_isPinchTaken = !isAllowed;
    GestureType& mask = m_gestureService->AllowedGesturesMask;
    mask = isAllowed ? mask | GestureType::Pinch : mask & ~GestureType::Pinch;
}

void HiddenObjectGameIntroPopup::ConditionalQuit() {
    if (m_isReplay) TriggerAnimation("ShowTap");
    else ClosePopup(false);
}

void HiddenObjectGameIntroPopup::WaitForTap() {
    m_isWaitingForTap = true;
    if (m_tapPrompt) m_tapPrompt->Present();
}

void HiddenObjectGameIntroPopup::OnTapped() {
    if (m_isWaitingForTap) ClosePopup(true);
}

void HiddenObjectGameIntroPopup::ClosePopup(bool wasTapped) {
    if (IsDismissing()) return;
    SetConsumeContext(wasTapped ? "close_button" : "animation_event");
    if (wasTapped && m_tapPrompt) m_tapPrompt->Dismiss();
    SetPinchAllowed(true);
    Dismiss();
}

void HiddenObjectGameIntroPopup::OnDestroying() { SetPinchAllowed(true); }

}  // namespace Velmora::HiddenObject
