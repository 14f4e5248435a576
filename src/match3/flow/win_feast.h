#pragma once

#include "core/audio/background_music_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/world_builder_ambience_controller.h"
#include "core/services/haptic_feedback.h"
#include "match3/effects/hero_mode_view.h"
#include "match3/flow/level_exit.h"
#include "match3/game/match_results.h"
#include "match3/view/board_fader.h"
#include "match3/view/match3_ui_controller.h"

namespace Velmora::MatchThree {

// What follows a win: everything on the board goes off, and the player sees what it has brought.
class WinFeast : public engine::Component {
public:
    void Begin();

private:
    static constexpr float k_silenceSeconds = 0.25f;  // until the board's sounds are gone

    engine::Routine OnHeroModeComplete();

    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<Match3UIController> m_hud;
    engine::Ref<BoardFader> m_boardFader;
    engine::Ref<HeroModeView> m_heroModeView;
    float m_pauseAfterHeroMode = 0.4f;  // the last coins are counted

    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchCompleteRewardTracker> m_rewards;
    engine::Inject<MatchAttemptRecorder> m_attempt;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<BackgroundMusicDispatcher> m_music;
    engine::Inject<IHapticFeedbackService> m_haptics;
    engine::Inject<WorldBuilderAmbienceController> m_ambience;

    DESCRIBE(WinFeast, (engine::Component), m_popupManager, m_hud, m_boardFader, m_heroModeView, m_pauseAfterHeroMode)
};

}  // namespace Velmora::MatchThree
