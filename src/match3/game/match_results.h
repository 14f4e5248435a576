#pragma once

#include "core/persistence/clock/server_synced_time_service.h"
#include "core/persistence/savemodels/level_progress_models.h"
#include "economy/player/player.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "match3/game/match_game_controller.h"
#include "match3/game/match_level_difficulty_breaker_provider.h"
#include "match3/levels/level_configuration_data_provider.h"

namespace Velmora::MatchThree {

// Books how a level ends: a star and coins for a win, a heart and an entry in the statistics for a loss. Leaving a level
// after the first move counts as a loss.
class MatchResults {
public:
    static constexpr const char* k_standardMode = "Standard";

    MatchResults(MatchGameController& matchGameController, PlayerProvider& playerProvider, PlayerLivesController& livesController,
                 GameDataModelProvider& gameDataModelProvider, LevelConfigurationDataProvider& levelConfiguration,
                 ServerSyncedTimeService& clock, MatchLevelDifficultyBreakerProvider& difficultyBreaker);
    ~MatchResults();
    MatchResults(const MatchResults&) = delete;
    MatchResults& operator=(const MatchResults&) = delete;

private:
    void OnLevelWon();
    void OnLevelLost(bool isPlayOnRequested);
    void OnLevelQuit();
    void OnMoveShown();
    void CreditCoins();
    void BookLoss();

    Match3LevelStatsMap& Levels();
    // Made when the level has none.
    Match3LevelStatsData& Statistics() { return Levels()[m_levelID]; }

    MatchGameController& m_matchGameController;
    PlayerProvider& m_playerProvider;
    PlayerLivesController& m_livesController;
    GameDataModelProvider& m_gameDataModelProvider;
    MatchLevelDifficultyBreakerProvider& m_difficultyBreaker;
    const std::string m_levelID;
    int m_creditedCoins = 0;
    bool m_isBooked = false;
    bool m_isBreakerCounted = false;
};

}  // namespace Velmora::MatchThree
