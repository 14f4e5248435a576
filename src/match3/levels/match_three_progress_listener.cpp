#include "match3/levels/match_three_progress_listener.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"

namespace Velmora::MatchThree {

MatchThreeProgressListener::MatchThreeProgressListener(EventNotifier& eventNotifier,
                                                       GameDataModelProvider& gameDataModelProvider,
                                                       LevelConfigurationDataProvider& levelConfiguration,
                                                       LevelLibrary& levelLibrary,
                                                       MatchThreeAvailabilityService& availability,
                                                       MatchGameController& matchGameController)
    : m_eventNotifier(eventNotifier),
      m_gameDataModelProvider(gameDataModelProvider),
      m_levelConfiguration(levelConfiguration),
      m_levelLibrary(levelLibrary),
      m_availability(availability),
      m_matchGameController(matchGameController) {
    matchGameController.OnLevelWonEvent.Add(this, &MatchThreeProgressListener::OnLevelWon);
    matchGameController.OnLevelQuitEvent.Add(this, &MatchThreeProgressListener::OnLevelQuit);
}

MatchThreeProgressListener::~MatchThreeProgressListener() {
    m_matchGameController.OnLevelWonEvent.RemoveAll(this);
    m_matchGameController.OnLevelQuitEvent.RemoveAll(this);
}

void MatchThreeProgressListener::OnLevelWon() {
    auto& progress = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    if (m_levelConfiguration.LevelIndex() != progress.CurrentLevelIndex) return;
    if (m_availability.IsLevelAvailable(progress.CurrentLevelIndex + 1)) ++progress.CurrentLevelIndex;
    else progress.EndOfContentReached = true;

    const auto* level = m_levelLibrary.GetLevelDescription(progress.CurrentLevelIndex);
    if (level && level->id != progress.LevelTracking.LastLevelID) {
        progress.LevelTracking.LastLevelID = level->id;
        ++progress.LevelTracking.NumberFinishedLevels;
    }
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("Match 3");
    m_eventNotifier.NotifyListeners("OnMatchGameLevelProgressUpdated");
}

void MatchThreeProgressListener::OnLevelQuit() {
    const auto& progress = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    EventNotifierArgs args{"OnLevelQuit", {}};
    if (const auto* level = m_levelLibrary.GetLevelDescription(progress.CurrentLevelIndex))
        args.Parameters["Match3LevelID"] = level->id;
    m_eventNotifier.NotifyListeners(args);
}

}  // namespace Velmora::MatchThree
