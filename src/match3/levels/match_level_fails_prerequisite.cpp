/*
 * Decides whether the number of fails stored for the configured level lies within a range. The
 * level's id comes from the level configuration and its statistics from the save, looked up first
 * by mode and then by id. Whatever can't be found on the way makes the answer no.
 */
#include "match3/levels/match_level_fails_prerequisite.h"

#include <limits>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_stats_models.h"
#include "progression/prerequisite_logging_utils.h"

namespace Velmora::MatchThree {

bool MatchLevelFailsPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    // Every way out goes through here, so that each result is logged with its reason when the
    // context has a logger.
    const auto answer = [&](bool isMet, const std::string& reason) {
        if (context.HasLogger())
            context.Log(fmt::format("{} - {}. Result: {}", PrerequisiteType(), reason,
                                    PrerequisiteLoggingUtils::GetPassFailString(isMet, true)));
        return isMet;
    };
    if (MatchGameMode.empty()) return answer(false, "MatchGameMode not set");
    auto* models = context.Resolve<GameDataModelProvider>();
    const auto* statistics = models ? models->TryGetForCurrentPlayer<Match3LevelStatsDataModel>() : nullptr;
    if (!statistics) return answer(false, "couldn't get Match3LevelStatsDataModel for player");

    const auto* configuration = context.Resolve<LevelConfigurationDataProvider>();
    const std::string levelID = configuration ? configuration->LevelID() : "";
    const Match3LevelStatsMap* levels = statistics->Map.Find(MatchGameMode);
    const Match3LevelStatsData* level = levels ? levels->Find(levelID) : nullptr;
    // A level without an entry fails the check even when Minimum is 0 or unset; it isn't treated
    // as one with no fails.
    if (!level) return answer(false, "couldn't determine level " + levelID);

    // A missing bound leaves its side open, and both bounds count. With Minimum 3 and no Maximum,
    // 2 fails aren't enough, while 3 and more are.
    const int least = Minimum.value_or(0), most = Maximum.value_or(std::numeric_limits<int>::max());
    return answer(least <= level->NumberFails && level->NumberFails <= most,
                  fmt::format("level ID {}. Pass range: {}. Test value {}", levelID,
                              PrerequisiteLoggingUtils::GetRangeString(least, most), level->NumberFails));
}

}  // namespace Velmora::MatchThree
