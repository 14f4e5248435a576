/*
 * Builds the start screen from the level menu: one button for the next level and a list with a
 * button for each level. Both lead through LaunchLevelPopup to a popup, whose play action calls
 * Play, and only there are hearts checked. Messages, settings and level popups go through the same
 * popup manager.
 */
#include "app/scenes/start_scene_controller.h"

#include "app/popups/plain_settings_popup.h"
#include "app/popups/quit_game_popup.h"
#include "core/popups/popup_factory.h"
#include "engine/scene/scene.h"
#include "engine/ui/label.h"
#include "match3/flow/boost_gift_popup.h"
#include "match3/flow/level_select_popup.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

REGISTER_COMPONENT(StartSceneController);

void StartSceneController::OnStart() {
    m_music->Play(BackgroundMusicDefs::GetWorldBuilderBackgroundMusicKeyForAmbience({}));
    m_inputService->OnBackButtonPressedEvent.Add(this, &StartSceneController::OnBackButtonPressed);
    // Without a level menu the screen still works, but has no level buttons. LaunchLevelPopup and
    // Play are reached only through buttons made here, so Play can use m_levels without asking
    // again.
    if (ILevelMenu* levels = m_levels.Find()) {
        SetUpNextLevelButton(*levels);
        FillList(*levels);
    }
    using enum UI::TopMenuItems;
    UI::TopMenuView& menu = m_topMenu->GetTopMenu();
    menu.SetItemsState(Lives | Coins | Stars);
    // There is no store yet that the buttons beside the counters could lead to.
    menu.SetItemOptionalInteractionState(Lives | Coins | Stars, false);
    // Nor does anything fly to the counters, so they show at once what a level has brought or cost.
    m_playerProvider->Player().Inventory().SyncAllViewsWithInventory();
    // Gifts are optional too: nothing is shown where no data for them is bound.
    if (m_boostGifts.Find()) MatchThree::BoostGiftPopup::ShowAll(*m_boostGifts, *m_popupManager);
}

void StartSceneController::SetUpNextLevelButton(ILevelMenu& levels) {
    if (!m_nextLevelButton) return;
    // After the last level there is no next one to launch, so the button shows a message instead.
    if (levels.IsEndOfContent())
        return m_nextLevelButton->SetEOCState([this] { ShowMessage("T[ALL_LEVELS_WON]", "H[MORE_COMING_SOON]"); });
    const int level = levels.CurrentLevel();
    // The level is captured by value: the button opens the level that was current when the scene
    // started.
    m_nextLevelButton->SetCommonState(level, [this, level] { LaunchLevelPopup(level); });
}

void StartSceneController::FillList(ILevelMenu& levels) {
    for (int level = 1; level <= levels.LevelCount(); ++level) {
        engine::Object& button = m_levelButton.Instantiate(m_levelList);
        if (auto* label = button.GetInChildren<engine::Label>(true)) label->SetText(std::to_string(level));
        if (auto* click = button.Get<engine::Button>()) {
            click->ClickEvent().Add(this, [this, level] { LaunchLevelPopup(level); });
            // Later levels are listed but can't be pressed. With 5 levels and current level 3,
            // buttons 1 to 3 react, and 4 and 5 don't.
            click->SetInteractable(level <= levels.CurrentLevel());
        }
    }
}

void StartSceneController::LaunchLevelPopup(int level) {
    // Two quick taps open one popup.
    if (!m_popupManager->HasNoActivePopup()) return;
    using MatchThree::LevelSelectPopup;
    LevelSelectPopup* popup = LevelSelectPopup::Create(GetObject().GetScene().GetContainer(), level);
    if (!popup) return;
    // The popup is wired before it is queued, so it can't be seen without a working play action.
    popup->OnPlayAction.Add(this, [this, level] { Play(level); });
    m_popupManager->EnqueuePopup(*popup);
}

// Hearts are asked for at the moment of playing, not when the popup opens, because their number
// may have changed in between.
void StartSceneController::Play(int level) {
    if (m_levels->HasHeart()) m_levels->Play(level);
    else ShowMessage("T[OUT_OF_LIVES_TITLE]", "I[OUT_OF_LIVES_TIP]");
}

void StartSceneController::ShowMessage(const char* title, const char* text) {
    engine::Container& container = GetObject().GetScene().GetContainer();
    GenericPopup* popup = ExtendedPopupFactory<GenericPopup>(container, GenericPopup::PopupPath).Create();
    if (!popup) return;
    popup->Populate(title, text, "B[OK]");
    m_popupManager->EnqueuePopup(*popup);
}

void StartSceneController::OnSettingsPressed() {
    engine::Container& container = GetObject().GetScene().GetContainer();
    const ExtendedPopupFactory<PlainSettingsPopup> factory(container, PlainSettingsPopup::PopupPath);
    if (PlainSettingsPopup* popup = factory.Create()) m_popupManager->EnqueuePopup(*popup);
}

// While a popup is active, this handler leaves the back button alone.
void StartSceneController::OnBackButtonPressed() {
    if (m_popupManager->HasNoActivePopup()) QuitGamePopup::Show(*m_popupManager);
}

}  // namespace Velmora
