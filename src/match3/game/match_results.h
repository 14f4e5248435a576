#pragma once

#include <optional>

#include "core/persistence/clock/server_synced_time_service.h"
#include "economy/player/player.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "match3/game/level_win_account.h"
#include "match3/game/match_complete_reward_tracker.h"
#include "match3/game/match_level_difficulty_breaker_provider.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_stats_models.h"

namespace Velmora::MatchThree {

// Books how a level ends: coins for a first win, a heart and an entry in the statistics for a loss. Leaving a level
// after the first move counts as a loss; so does leaving the game, until the player comes back.
class MatchResults {
public:
    // What a lost attempt took from the player.
    struct Loss {
        int heartsBefore = 0;
        bool tookHeart = false;
    };

    MatchResults(MatchGameController& matchGameController, LevelWinAccount& winAccount, PlayerProvider& playerProvider,
                 PlayerLivesController& livesController, GameDataModelProvider& gameDataModelProvider,
                 LevelConfigurationDataProvider& levelConfiguration, ServerSyncedTimeService& clock,
                 MatchLevelDifficultyBreakerProvider& difficultyBreaker, MatchCompleteRewardTracker& rewards);
    ~MatchResults();
    MatchResults(const MatchResults&) = delete;
    MatchResults& operator=(const MatchResults&) = delete;

    // Whether the player should be asked before he leaves. A level without a limit of moves can always be left.
    bool DoesLeavingCostHeart() const;
    // None until the attempt is lost for good.
    const std::optional<Loss>& BookedLoss() const { return m_bookedLoss; }
    // How often the player was helped in this level, by tier.
    const engine::OrderedMap<int, int>& DifficultyBreakersApplied() {
        return Statistics().NumberDifficultyBreakersApplied;
    }

private:
    void OnLevelWon(const LevelWin& win);
    void OnLevelLost(bool isPlayOnRequested);
    void OnLevelQuit();
    void OnMoveShown();
    void OnFocusChanged(bool hasFocus);
    void CreditCoins();
    void BookLoss();
    Loss TakeLoss();
    void GiveBack(const Loss& loss);

    Match3LevelStatsMap& Levels();
    // Made when the level has none.
    Match3LevelStatsData& Statistics() { return Levels()[m_levelID]; }

    MatchGameController& m_matchGameController;
    LevelWinAccount& m_winAccount;
    PlayerProvider& m_playerProvider;
    PlayerLivesController& m_livesController;
    GameDataModelProvider& m_gameDataModelProvider;
    MatchLevelDifficultyBreakerProvider& m_difficultyBreaker;
    MatchCompleteRewardTracker& m_rewards;
    const std::string m_mode;
    const std::string m_levelID;
    std::optional<Loss> m_lossWhileAway;
    std::optional<Loss> m_bookedLoss;
    int m_creditedCoins = 0;
    bool m_isWinPaid = false;
    bool m_isBooked = false;
    bool m_isBreakerCounted = false;
};

}  // namespace Velmora::MatchThree
