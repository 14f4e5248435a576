#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/utils/event_notifier.h"
#include "match3/game/level_win_account.h"
#include "match3/game/match_complete_reward_tracker.h"

namespace Velmora::MatchThree {

// Moves the player on to the story's next level when the current one is won. Winning an earlier level again changes
// nothing, nor do the levels of a league.
class MatchThreeProgressListener {
public:
    MatchThreeProgressListener(EventNotifier& eventNotifier, GameDataModelProvider& gameDataModelProvider,
                               LevelLibrary& levelLibrary, LevelWinAccount& winAccount,
                               const MatchCompleteRewardTracker& rewards, MatchGameController& matchGameController,
                               const LevelConfigurationDataProvider& levelConfiguration);
    ~MatchThreeProgressListener();
    MatchThreeProgressListener(const MatchThreeProgressListener&) = delete;
    MatchThreeProgressListener& operator=(const MatchThreeProgressListener&) = delete;

private:
    void OnLevelWon(const LevelWin& win);
    void OnLevelQuit();

    EventNotifier& m_eventNotifier;
    GameDataModelProvider& m_gameDataModelProvider;
    LevelLibrary& m_levelLibrary;
    LevelWinAccount& m_winAccount;
    const MatchCompleteRewardTracker& m_rewards;
    MatchGameController& m_matchGameController;
    const LevelConfigurationDataProvider& m_levelConfiguration;
};

}  // namespace Velmora::MatchThree
