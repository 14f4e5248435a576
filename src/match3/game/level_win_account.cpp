#include "match3/game/level_win_account.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora::MatchThree {

LevelWinAccount::LevelWinAccount(MatchGameController& matchGameController,
                                 LevelConfigurationDataProvider& levelConfiguration,
                                 MatchThreeAvailabilityService& availability,
                                 GameDataModelProvider& gameDataModelProvider)
    : m_matchGameController(matchGameController),
      m_levelConfiguration(levelConfiguration),
      m_availability(availability),
      m_gameDataModelProvider(gameDataModelProvider) {
    matchGameController.OnLevelWonEvent.Add(this, &LevelWinAccount::OnLevelWon);
}

LevelWinAccount::~LevelWinAccount() { m_matchGameController.OnLevelWonEvent.RemoveAll(this); }

LevelWin LevelWinAccount::WorkOut() const {
    LevelWin win{m_levelConfiguration.LevelIndex(), m_levelConfiguration.LevelID(),
                 m_levelConfiguration.Request().kind};
    // A league has a new level for every win.
    win.IsNew = win.Kind != LevelKind::Standard;
    if (win.IsNew) return win;
    const auto& progress = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // Before a closed gate the last level stays the current one, though it is won.
    win.IsNew = win.LevelIndex == progress.CurrentLevelIndex && !progress.EndOfContentReached;
    win.LeadsOn = win.IsNew && m_availability.IsLevelAvailable(win.LevelIndex + 1);
    return win;
}

void LevelWinAccount::OnLevelWon() {
    // The level and what it brings are stored as one.
    const engine::JointWrite together;
    BookWinEvent(WorkOut());
    WinBookedEvent();
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("Match 3");
}

}  // namespace Velmora::MatchThree
