/*
 * Works out how far the player may go from two limits: the length of the level list and the lowest
 * level with a closed gate. Gates come from the remote settings and are checked anew on each call.
 * The saved progress is read to tell whether the player has run out of levels, and changed when a
 * further one has become available.
 */
#include "match3/levels/match_three_availability_service.h"

#include <limits>
#include <stdexcept>

#include <fmt/format.h>

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/utils/log_utils.h"
#include "match3/settings/match_three_game_settings_model.h"

namespace Velmora::MatchThree {

// A gate that can't be checked holds back like a closed one: the player goes on when it opens.
bool MatchThreeAvailabilityService::IsLocked(const std::string& gateID) const {
    try {
        return m_lockingGates.IsLocked(gateID);
    } catch (const std::exception& error) {
        LogUtils::ExceptionLog(error, "checking the gate " + gateID);
        return true;
    }
}

int MatchThreeAvailabilityService::FirstLockedLevel() const {
    // The largest int stands for no closed gate, so comparisons with level numbers need no special
    // case.
    int first = std::numeric_limits<int>::max();
    const auto settings = m_remoteSettings.GetDataModelCopy<MatchThreeGameSettingsModel>();
    if (!settings) return first;
    for (const LevelLockGates& gate : settings->levelLockGates) {
        // The gates may come in any order. Comparing the number first spares checking gates that
        // couldn't lower the result: once 20 is found closed, a gate at 40 isn't asked.
        if (gate.levelNumber < first && IsLocked(gate.gateID)) first = gate.levelNumber;
    }
    return first;
}

auto MatchThreeAvailabilityService::WhyUnavailable(int levelIndex) const -> LevelUnavailableReason {
    if (levelIndex < 1) throw std::invalid_argument(fmt::format("M3 Level index {} should be 1 or above!", levelIndex));
    // The end of the list is tested before the gates, so a level beyond it is reported as out of
    // content even if a gate is closed before it.
    if (levelIndex > m_levelLibrary.GetLevelCount()) return LevelUnavailableReason::OutOfContent;
    return levelIndex < FirstLockedLevel() ? LevelUnavailableReason::Available
                                           : LevelUnavailableReason::BehindLockingGate;
}

int MatchThreeAvailabilityService::GetLastLevelAvailable() const {
    // A gate closes its own level too, hence the 1 taken off: 50 levels with a closed gate at 20
    // give 19, and without one 50.
    return std::min(m_levelLibrary.GetLevelCount(), FirstLockedLevel() - 1);
}

bool MatchThreeAvailabilityService::IsOutOfMatchThreeContent() const {
    const auto& progress = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // A save from a device with newer content may be ahead of the levels that lie here.
    return progress.EndOfContentReached || progress.CurrentLevelIndex > m_levelLibrary.GetLevelCount();
}

void MatchThreeAvailabilityService::CheckForNewMatchThreeContent() {
    auto& progress = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // While the mark is set, the index still stands at the last level won, so the one to test is
    // the next. After level 50 of 50, the player moves to 51 once it is in the list and no gate
    // holds it back.
    if (!progress.EndOfContentReached || !IsLevelAvailable(progress.CurrentLevelIndex + 1)) return;
    progress.EndOfContentReached = false;
    ++progress.CurrentLevelIndex;
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("Match 3 New Content Check");
}

}  // namespace Velmora::MatchThree
