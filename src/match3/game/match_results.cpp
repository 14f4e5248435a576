#include "match3/game/match_results.h"

#include <utility>

namespace Velmora::MatchThree {

MatchResults::MatchResults(MatchGameController& matchGameController, PlayerProvider& playerProvider, PlayerLivesController& livesController,
                           GameDataModelProvider& gameDataModelProvider, LevelConfigurationDataProvider& levelConfiguration,
                           ServerSyncedTimeService& clock, MatchLevelDifficultyBreakerProvider& difficultyBreaker)
    : m_matchGameController(matchGameController),
      m_playerProvider(playerProvider),
      m_livesController(livesController),
      m_gameDataModelProvider(gameDataModelProvider),
      m_difficultyBreaker(difficultyBreaker),
      m_levelID(levelConfiguration.LevelID()) {
    matchGameController.OnLevelWonEvent.Add(this, &MatchResults::OnLevelWon);
    matchGameController.HeroModeEndedEvent.Add(this, &MatchResults::CreditCoins);
    matchGameController.OnLevelLostEvent.Add(this, &MatchResults::OnLevelLost);
    matchGameController.OnLevelQuitEvent.Add(this, &MatchResults::OnLevelQuit);
    matchGameController.OnResolutionPlaybackCompleteEvent.Add(this, &MatchResults::OnMoveShown);
    if (Statistics().FirstPlayTime == DateTime()) Statistics().FirstPlayTime = clock.UtcNow();
}

MatchResults::~MatchResults() {
    m_matchGameController.OnLevelWonEvent.RemoveAll(this);
    m_matchGameController.HeroModeEndedEvent.RemoveAll(this);
    m_matchGameController.OnLevelLostEvent.RemoveAll(this);
    m_matchGameController.OnLevelQuitEvent.RemoveAll(this);
    m_matchGameController.OnResolutionPlaybackCompleteEvent.RemoveAll(this);
}

Match3LevelStatsMap& MatchResults::Levels() {
    return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<Match3LevelStatsDataModel>().Map[k_standardMode];
}

void MatchResults::OnLevelWon() {
    m_isBooked = true;
    m_playerProvider.Player().AddRewards({{ItemBankTypes::k_star, 1}}, false);
    CreditCoins();
    Levels().erase(m_levelID);
}

// The coins that are promised at the win come at once; hero mode may add to them.
void MatchResults::CreditCoins() {
    const int due = m_matchGameController.HeroModeCoins() - m_creditedCoins;
    if (due <= 0) return;
    m_playerProvider.Player().AddRewards({{ItemBankTypes::k_coin, due}}, false);
    m_creditedCoins += due;
}

void MatchResults::OnLevelLost(bool isPlayOnRequested) {
    if (!isPlayOnRequested) BookLoss();
}

void MatchResults::OnLevelQuit() {
    const GameStateModel* game = m_matchGameController.StateModel();
    if (game && game->PlayerPerformedMove) BookLoss();
}

void MatchResults::BookLoss() {
    if (std::exchange(m_isBooked, true)) return;
    ++Statistics().NumberFails;
    m_livesController.TryDeductResources();
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("MatchGame");
}

void MatchResults::OnMoveShown() {
    if (m_isBreakerCounted || m_isBooked || !m_difficultyBreaker.WasApplied()) return;
    m_isBreakerCounted = true;
    ++m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<Match3LevelStatsDataModel>().DifficultyBreakersAppliedAllLevels;
    ++Statistics().NumberDifficultyBreakersApplied[m_difficultyBreaker.TierIndex()];
}

}  // namespace Velmora::MatchThree
