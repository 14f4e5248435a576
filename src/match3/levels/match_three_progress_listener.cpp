/*
 * Turns level wins and quits into notifications and carries story wins over into the saved
 * progress. It listens to the win account and the match controller from construction to
 * destruction. A win is announced first, then filtered, booked, sent off for saving and announced
 * again as progress.
 */
#include "match3/levels/match_three_progress_listener.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"

namespace Velmora::MatchThree {

MatchThreeProgressListener::MatchThreeProgressListener(EventNotifier& eventNotifier,
                                                       GameDataModelProvider& gameDataModelProvider,
                                                       LevelLibrary& levelLibrary, LevelWinAccount& winAccount,
                                                       const MatchCompleteRewardTracker& rewards,
                                                       MatchGameController& matchGameController,
                                                       const LevelConfigurationDataProvider& levelConfiguration)
    : m_eventNotifier(eventNotifier),
      m_gameDataModelProvider(gameDataModelProvider),
      m_levelLibrary(levelLibrary),
      m_winAccount(winAccount),
      m_rewards(rewards),
      m_matchGameController(matchGameController),
      m_levelConfiguration(levelConfiguration) {
    winAccount.BookWinEvent.Add(this, &MatchThreeProgressListener::OnLevelWon);
    matchGameController.OnLevelQuitEvent.Add(this, &MatchThreeProgressListener::OnLevelQuit);
}

// Both events were given a pointer to this object, so it has to be taken back from them before the
// object is gone. Both sources must therefore still exist at this point.
MatchThreeProgressListener::~MatchThreeProgressListener() {
    m_winAccount.BookWinEvent.RemoveAll(this);
    m_matchGameController.OnLevelQuitEvent.RemoveAll(this);
}

void MatchThreeProgressListener::OnLevelWon(const LevelWin& win) {
    // Sent for every win, including league levels and repeated ones, and before progress changes:
    // whoever reads the saved index now still finds the old one.
    m_eventNotifier.NotifyListeners(
        {"OnMatchThreeLevelWon", {{"Match3LevelIndex", win.LevelIndex}, {"MatchCompleteRewardTracker", &m_rewards}}});
    if (win.Kind != LevelKind::Standard || !win.IsNew) return;
    auto& progress = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // Winning level 12 makes the index 13 if the win leads on. Otherwise it stays at 12 and only
    // the mark is set; CheckForNewMatchThreeContent relies on this when it later adds the missing
    // 1.
    if (win.LeadsOn) ++progress.CurrentLevelIndex;
    else progress.EndOfContentReached = true;

    // This looks up the level at the index as it stands after the step above. The count rises only
    // when that level's id differs from the one noted last, and nothing is tracked when the index
    // lies beyond the list.
    const auto* level = m_levelLibrary.GetLevelDescription(progress.CurrentLevelIndex);
    if (level && level->id != progress.LevelTracking.LastLevelID) {
        progress.LevelTracking.LastLevelID = level->id;
        ++progress.LevelTracking.NumberFinishedLevels;
    }
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("Match 3");
    // Comes last, so that listeners find the progress already updated.
    m_eventNotifier.NotifyListeners("OnMatchGameLevelProgressUpdated");
}

void MatchThreeProgressListener::OnLevelQuit() {
    EventNotifierArgs args{"OnLevelQuit", {}};
    args.Parameters["Match3LevelID"] = m_levelConfiguration.LevelID();
    m_eventNotifier.NotifyListeners(args);
}

}  // namespace Velmora::MatchThree
