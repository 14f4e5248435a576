#pragma once

#include "core/audio/audio_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "match3/flow/level_exit.h"
#include "match3/game/match_results.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora::MatchThree {

// After a loss: the heart goes, and the same level is offered again, as long as there are hearts.
class AnotherTry : public engine::Component {
public:
    void Offer();

private:
    void LaunchLevelSelectPopup();
    engine::Routine DeductLifeCeremony(int heartsBefore);
    void RestartLevel();
    void LaunchOutOfLivesPopup();

    engine::Ref<PopupManager> m_popupManager;

    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchResults> m_results;
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<LevelConfigurationDataProvider> m_levelConfiguration;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<AudioDispatcher> m_audioDispatcher;

    DESCRIBE(AnotherTry, (engine::Component), m_popupManager)
};

}  // namespace Velmora::MatchThree
