/*
 * Listens to the match and turns its outcome into coins, hearts and statistics. An attempt is
 * booked once: m_isBooked is set by the win or by the first final loss, and from then on leaving
 * costs nothing. A loss taken because the game lost focus is only provisional. It waits in
 * m_lossWhileAway until the player returns, wins, or loses for good.
 */
#include "match3/game/match_results.h"

#include <algorithm>
#include <utility>

#include "engine/input/input.h"

namespace Velmora::MatchThree {

MatchResults::MatchResults(MatchGameController& matchGameController, LevelWinAccount& winAccount,
                           PlayerProvider& playerProvider, PlayerLivesController& livesController,
                           GameDataModelProvider& gameDataModelProvider,
                           LevelConfigurationDataProvider& levelConfiguration, ServerSyncedTimeService& clock,
                           MatchLevelDifficultyBreakerProvider& difficultyBreaker, MatchCompleteRewardTracker& rewards)
    : m_matchGameController(matchGameController),
      m_winAccount(winAccount),
      m_playerProvider(playerProvider),
      m_livesController(livesController),
      m_gameDataModelProvider(gameDataModelProvider),
      m_difficultyBreaker(difficultyBreaker),
      m_rewards(rewards),
      m_mode(engine::EnumName(levelConfiguration.Request().kind)),
      m_levelID(levelConfiguration.LevelID()) {
    winAccount.BookWinEvent.Add(this, &MatchResults::OnLevelWon);
    matchGameController.HeroModeEndedEvent.Add(this, &MatchResults::CreditCoins);
    matchGameController.OnLevelLostEvent.Add(this, &MatchResults::OnLevelLost);
    matchGameController.OnLevelQuitEvent.Add(this, &MatchResults::OnLevelQuit);
    matchGameController.OnResolutionPlaybackCompleteEvent.Add(this, &MatchResults::OnMoveShown);
    engine::Input::FocusEvent().Add(this, &MatchResults::OnFocusChanged);
    // A default time means that this level has no record yet for the player. Since a win erases
    // the record, the next attempt after it sets the time anew.
    if (Statistics().FirstPlayTime == DateTime()) Statistics().FirstPlayTime = clock.UtcNow();
}

// The focus event is not tied to any match, so a handler left there would be called on a destroyed
// object.
MatchResults::~MatchResults() {
    m_winAccount.BookWinEvent.RemoveAll(this);
    m_matchGameController.HeroModeEndedEvent.RemoveAll(this);
    m_matchGameController.OnLevelLostEvent.RemoveAll(this);
    m_matchGameController.OnLevelQuitEvent.RemoveAll(this);
    m_matchGameController.OnResolutionPlaybackCompleteEvent.RemoveAll(this);
    engine::Input::FocusEvent().RemoveAll(this);
}

Match3LevelStatsMap& MatchResults::Levels() {
    return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<Match3LevelStatsDataModel>().Map[m_mode];
}

void MatchResults::OnLevelWon(const LevelWin& win) {
    m_isBooked = true;
    // The board may have played on in the background.
    if (const auto loss = std::exchange(m_lossWhileAway, {})) GiveBack(*loss);
    // Must come after GiveBack, which looks up the same record and would make it again.
    Levels().erase(m_levelID);
    // Has to be set before CreditCoins, which pays nothing without it. A repeated win therefore
    // earns no coins, neither now nor when hero mode ends.
    m_isWinPaid = win.IsNew;
    CreditCoins();
}

// The coins that are promised at the win come at once; hero mode may add to them.
void MatchResults::CreditCoins() {
    // Only the difference to what was paid already is granted. With 50 coins at the win and 80 at
    // the end of hero mode, the calls grant 50 and then 30.
    const int due = m_matchGameController.HeroModeCoins() - m_creditedCoins;
    if (!m_isWinPaid || due <= 0) return;
    m_rewards.Grant({ItemBankTypes::k_coin, due});
    m_creditedCoins += due;
}

// With a request to play on, the attempt is still open, so nothing is taken yet.
void MatchResults::OnLevelLost(bool isPlayOnRequested) {
    if (!isPlayOnRequested) BookLoss();
}

bool MatchResults::DoesLeavingCostHeart() const {
    const GameStateModel* game = m_matchGameController.StateModel();
    return !m_isBooked && game && game->MoveCount() && game->PlayerPerformedMove;
}

void MatchResults::OnLevelQuit() {
    if (DoesLeavingCostHeart()) BookLoss();
}

void MatchResults::BookLoss() {
    if (std::exchange(m_isBooked, true)) return;
    const auto lossWhileAway = std::exchange(m_lossWhileAway, {});
    // A loss taken while away becomes the final one, so the player doesn't pay a second heart or
    // get a second fail. As it was cleared above, a later return of the focus can't give it back.
    m_bookedLoss = lossWhileAway ? *lossWhileAway : TakeLoss();
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("MatchGame");
}

MatchResults::Loss MatchResults::TakeLoss() {
    ++Statistics().NumberFails;
    const int heartsBefore = m_livesController.TryGetItemQuantityForResource().value_or(0);
    // Whether a heart really went is remembered, because GiveBack must not hand out one that was
    // never taken, as with infinite lives.
    return {heartsBefore, !m_livesController.IsInfinite() && m_livesController.TryDeductResources()};
}

void MatchResults::GiveBack(const Loss& loss) {
    int& fails = Statistics().NumberFails;
    fails = std::max(fails - 1, 0);
    // A full set may have filled up again by itself meanwhile.
    const int most = std::max(loss.heartsBefore, m_livesController.GetItemSoftMax());
    // With a soft maximum of 5, a player who went from 5 to 4 and was refilled to 5 gets nothing.
    // One who went from 7 to 6 gets the heart back, since he had more than the maximum before.
    if (loss.tookHeart && m_livesController.TryGetItemQuantityForResource() < most)
        m_livesController.AwardExtraResources(1);
}

// Who leaves the game in the middle of a level may never come back to it. The loss is saved at once, and undone on
// return.
void MatchResults::OnFocusChanged(bool hasFocus) {
    // Acts only on a real change: a second loss of focus finds a loss pending and takes nothing
    // more, and a return without one has nothing to undo.
    if (hasFocus != m_lossWhileAway.has_value() || (!hasFocus && !DoesLeavingCostHeart())) return;
    if (hasFocus) GiveBack(*std::exchange(m_lossWhileAway, {}));
    else m_lossWhileAway = TakeLoss();
    m_playerProvider.Player().RequestWriteProgressSaveDataToExternal("MatchGame", true, false, !hasFocus);
}

void MatchResults::OnMoveShown() {
    // Waits for a move to be shown, so an attempt left before that doesn't count as helped. After
    // a win, going on would make the erased record again.
    if (m_isBreakerCounted || m_isBooked || !m_difficultyBreaker.WasApplied()) return;
    m_isBreakerCounted = true;
    ++m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<Match3LevelStatsDataModel>()
          .DifficultyBreakersAppliedAllLevels;
    // WasApplied turns true only with a tier chosen, so the index is never -1 here. This count
    // goes with the level's record at a win, while the total above stays.
    ++Statistics().NumberDifficultyBreakersApplied[m_difficultyBreaker.TierIndex()];
}

}  // namespace Velmora::MatchThree
