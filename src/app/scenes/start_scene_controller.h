#pragma once

#include <vector>

#include "core/audio/background_music_dispatcher.h"
#include "core/input/input_service.h"
#include "core/popups/popup_manager.h"
#include "economy/player/player.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "match3/boosts/silent_level_complete_reward_controller.h"
#include "match3/flow/next_level_button_controller.h"
#include "match3/levels/level_menu.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora {

// Where the start-up ends until the story's hub is built: a button for the next level, and all levels in a list.
class StartSceneController : public engine::Component {
public:
    void OnSettingsPressed();

protected:
    void OnStart() override;
    void OnDestroyed() override { m_inputService->OnBackButtonPressedEvent.RemoveAll(this); }

private:
    void FillList(ILevelMenu& levels);
    void SetUpNextLevelButton(ILevelMenu& levels);
    // Shows what the level asks for; from there it begins.
    void LaunchLevelPopup(int level);
    void Play(int level);
    void ShowMessage(const char* title, const char* text);
    void OnBackButtonPressed();

    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<engine::Object> m_levelList;
    engine::TemplateLink m_levelButton;
    engine::Ref<MatchThree::NextLevelButtonController> m_nextLevelButton;
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<InputService> m_inputService;
    engine::Inject<BackgroundMusicDispatcher> m_music;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<MatchThree::SilentLevelCompleteRewardData> m_boostGifts;
    DESCRIBE(StartSceneController, (engine::Component), m_popupManager, m_levelList, m_levelButton, m_nextLevelButton,
             OnSettingsPressed)
};

}  // namespace Velmora
