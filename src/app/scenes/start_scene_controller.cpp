#include "app/scenes/start_scene_controller.h"

#include "app/popups/plain_settings_popup.h"
#include "app/popups/quit_game_popup.h"
#include "core/popups/popup_factory.h"
#include "engine/scene/scene.h"
#include "engine/ui/label.h"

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
}

void StartSceneController::FillList(ILevelMenu& levels) {
    for (int level = 1; level <= levels.LevelCount(); ++level) {
        engine::Object& button = m_levelButton.Instantiate(m_levelList);
        if (auto* label = button.GetInChildren<engine::Label>(true)) label->SetText(std::to_string(level));
        if (auto* click = button.Get<engine::Button>()) {
            click->ClickEvent().Add(this, [&levels, level] { levels.Play(level); });
        }
    }
}

void StartSceneController::OnPlayPressed() {
    if (ILevelMenu* levels = m_levels.Find()) levels->Play(levels->CurrentLevel());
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
