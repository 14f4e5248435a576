#pragma once

#include "core/audio/background_music_dispatcher.h"
#include "core/input/input_service.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/tutorial_watch.h"
#include "match3/flow/level_exit.h"
#include "match3/game/match_results.h"
#include "match3/view/match3_ui_controller.h"

namespace Velmora::MatchThree {

// Takes the level out of the player's hands when it ends or when he wants to leave, and hands over to what follows: the
// feast after a win (WinFeast), some more moves for coins (PlayOnOffer), another try for a heart (AnotherTry), or home
// (LevelExit).
class LevelEnding : public engine::Component {
public:
    // The player wants to leave, by the button or by the back key. Nobody leaves in the middle of a lesson.
    void OnQuitPressed();

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    void EndPlay();
    void OnLevelWon();
    void OnLevelLost(bool isPlayOnRequested);
    engine::Routine FollowLoss(bool canPlayOn);
    void PlayOn();
    // The heart is gone, and the level may be begun again.
    void GiveUp();
    engine::Routine QuitWhenBoardRests();
    void ConfirmQuit();

    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<Match3UIController> m_hud;
    float m_pauseAfterEnd = 0.5f;
    bool m_isOver = false;

    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchResults> m_results;
    engine::Inject<MatchAttemptRecorder> m_attempt;
    engine::Inject<InputService> m_inputService;
    engine::Inject<ITutorialWatch> m_tutorials;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<BackgroundMusicDispatcher> m_music;

    DESCRIBE(LevelEnding, (engine::Component), m_popupManager, m_hud, m_pauseAfterEnd, OnQuitPressed)
};

}  // namespace Velmora::MatchThree
