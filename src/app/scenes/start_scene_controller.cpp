#include "app/scenes/start_scene_controller.h"

#include "app/popups/plain_settings_popup.h"
#include "app/popups/quit_game_popup.h"
#include "core/popups/popup_factory.h"
#include "engine/scene/scene.h"
#include "engine/ui/label.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

REGISTER_COMPONENT(StartSceneController);

void StartSceneController::OnStart() {
    m_inputService->OnBackButtonPressedEvent.Add(this, &StartSceneController::OnBackButtonPressed);
    ILevelMenu* levels = m_levels.Find();
    if (m_playText) m_playText->Populate("B[PLAY_LEVEL]", {levels ? levels->CurrentLevel() : 1});
    if (levels) FillList(*levels);
    using enum UI::TopMenuItems;
    UI::TopMenuView& menu = m_topMenu->GetTopMenu();
    menu.SetItemsState(Lives | Coins | Stars);
    // There is no store yet that the buttons beside the counters could lead to.
    menu.SetItemOptionalInteractionState(Lives | Coins | Stars, false);
    // Nor does anything fly to the counters, so they show at once what a level has brought or cost.
    m_playerProvider->Player().Inventory().SyncAllViewsWithInventory();
}

void StartSceneController::FillList(ILevelMenu& levels) {
    for (int level = 1; level <= levels.LevelCount(); ++level) {
        engine::Object& button = m_levelButton.Instantiate(m_levelList);
        if (auto* label = button.GetInChildren<engine::Label>(true)) label->SetText(std::to_string(level));
        if (auto* click = button.Get<engine::Button>()) {
            click->ClickEvent().Add(this, [this, level] { Play(level); });
        }
    }
}

void StartSceneController::OnPlayPressed() {
    if (ILevelMenu* levels = m_levels.Find()) Play(levels->CurrentLevel());
}

void StartSceneController::Play(int level) {
    if (m_levels->HasHeart()) return m_levels->Play(level);
    engine::Container& container = GetObject().GetScene().GetContainer();
    GenericPopup* popup = ExtendedPopupFactory<GenericPopup>(container, GenericPopup::PopupPath).Create();
    if (!popup) return;
    popup->Populate("T[OUT_OF_LIVES_TITLE]", "I[OUT_OF_LIVES_TIP]", "B[OK]");
    m_popupManager->EnqueuePopup(*popup);
}

void StartSceneController::OnSettingsPressed() {
    engine::Container& container = GetObject().GetScene().GetContainer();
    const ExtendedPopupFactory<PlainSettingsPopup> factory(container, PlainSettingsPopup::PopupPath);
    if (PlainSettingsPopup* popup = factory.Create()) m_popupManager->EnqueuePopup(*popup);
}

void StartSceneController::OnBackButtonPressed() {
    if (m_popupManager->HasNoActivePopup()) QuitGamePopup::Show(*m_popupManager);
}

}  // namespace Velmora
