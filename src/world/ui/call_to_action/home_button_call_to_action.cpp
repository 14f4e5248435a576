/*
 * Decides when the home scene's large buttons draw attention. Events from story, tasks, screen and
 * popups trigger a fresh look, and lessons are polled in each frame.
 */
#include "world/ui/call_to_action/home_button_call_to_action.h"

#include "economy/player/player.h"

namespace Velmora {

REGISTER_COMPONENT(WorldBuilderHubCTAController);
REGISTER_COMPONENT(PlayMatchThreeButtonCallToActionController);

void HomeButtonCallToAction::SubscribeToEvents() {
    // Takes any arguments, so one handler fits events of different signatures.
    const auto update = [this](const auto&...) { UpdateCallToActionState(); };
    m_storyProgressionManager->OnOutOfContentReachedEvent.Add(this, update);
    m_storyProgressionManager->OnCurrentChapterChangedEvent.Add(this, update);
    m_taskManager->OnTaskStateChangedEvent.Add(this, update);
    m_worldBuilderUIController->OnUIModeChanged.Add(this, update);
    m_transitionService->TransitionCompleteEvent.Add(this, update);
    m_popupManager->OnPopupLaunchedEvent.Add(this, update);
    m_popupManager->OnAllPopupsClosedEvent.Add(this, update);
}

// A lesson points at something itself, and says nothing when it begins.
void HomeButtonCallToAction::Update() {
    // The exchange stores the new state and compares the old one, so an update runs only when a
    // lesson begins or ends.
    const bool isTaught = IsPlayerTaught();
    if (std::exchange(m_wasPlayerTaught, isTaught) != isTaught) UpdateCallToActionState();
}

bool HomeButtonCallToAction::IsSceneIdle() const {
    return m_worldBuilderUIController->CurrentUIModeIsTopLevel() && !m_transitionService->IsTransitioning() &&
           m_popupManager->HasNoActivePopup() && !IsPlayerTaught();
}

// A player without a star entry counts as having none. With one star the arrow stays away, though
// the shine may go on.
bool PlayMatchThreeButtonCallToActionController::ArrowEnabled() const {
    const int stars = m_playerProvider->Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_star).value_or(0);
    return IsSceneIdle() && !HasTaskToDo() && stars == 0 && !m_levels->IsEndOfContent();
}

// Doesn't ask for an idle scene, so the shine may continue behind a popup.
bool PlayMatchThreeButtonCallToActionController::ShineEnabled() const {
    return !m_levels->IsEndOfContent() && !m_storyProgressionManager->HasUnseenTaskProgress() && !HasTaskToDo();
}

}  // namespace Velmora
