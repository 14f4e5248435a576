/*
 * Checks three conditions on the player's match-three play: the level reached, the time since the
 * configured level was first played, and the number of token colours in the running match. Each
 * resolves what it needs from the context at the moment it is asked and keeps no state beyond its
 * bounds. The first two aren't met when their data can't be found, while the third goes on with 0
 * colours.
 */
#include "match3/levels/match_prerequisites.h"

#include "core/persistence/clock/server_synced_time_service.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "match3/game/match_game_controller.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_stats_models.h"
#include "progression/prerequisite_logging_utils.h"

namespace Velmora::MatchThree {

bool MatchLevelReachedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* models = context.Resolve<GameDataModelProvider>();
    const auto* progress = models ? models->TryGetForCurrentPlayer<MatchThreeLevelsProgressModel>() : nullptr;
    if (!progress) return false;
    const int level = progress->CurrentLevelIndex;
    // Both bounds count: 10 and 20 let levels 10 to 20 through. The upper one is dereferenced only
    // after it has proved greater than 0, and so is known to be set.
    return level >= MinLevelIndex.value_or(0) && (MaxLevelIndex.value_or(0) <= 0 || level <= *MaxLevelIndex);
}

bool TimeSinceCurrentMatchGameLevelFirstPlayedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* models = context.Resolve<GameDataModelProvider>();
    const auto* clock = context.Resolve<ServerSyncedTimeServiceTracker>();
    const auto* configuration = context.Resolve<LevelConfigurationDataProvider>();
    // Each lookup passes on the null of the one before, so a single check further down covers the
    // whole chain.
    const auto* statistics = models ? models->TryGetForCurrentPlayer<Match3LevelStatsDataModel>() : nullptr;
    const auto* levels = statistics ? statistics->Map.Find(MatchGameMode) : nullptr;
    const auto* level = levels && configuration ? levels->Find(configuration->LevelID()) : nullptr;
    const auto answer = [&](bool isMet, const std::string& reason) {
        if (context.HasLogger())
            context.Log(fmt::format("{} - {}. Result: {}", PrerequisiteType(), reason,
                                    PrerequisiteLoggingUtils::GetPassFailString(isMet, true)));
        return isMet;
    };
    if (!level || !clock) return answer(false, "the current level was never played in mode " + MatchGameMode);

    const TimeSpan played = clock->UTCNowThisFrame - level->FirstPlayTime;
    // Unset bounds become the extremes of TimeSpan. Both comparisons are strict: with a Minimum of
    // one hour, exactly one hour isn't enough yet.
    const TimeSpan least = Minimum.value_or(TimeSpan::min()), most = Maximum.value_or(TimeSpan::max());
    return answer(least < played && played < most,
                  fmt::format("pass range: {}. Test value {}", PrerequisiteLoggingUtils::GetRangeString(least, most),
                              FormatTimeSpan(played)));
}

bool MatchTokenColoursPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* provider = context.Resolve<MatchGameControllerProvider>();
    const auto* match = provider ? provider->Current() : nullptr;
    // Without a running match 0 is tested against the range like any other number.
    return IsInRange(match ? match->NumberOfTokenColours() : 0, Minimum, Maximum);
}

}  // namespace Velmora::MatchThree
