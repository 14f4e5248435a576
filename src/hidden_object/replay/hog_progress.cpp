/*
 * Looks up a player's records in the shared progress model by level id or library path, and adds a
 * blank one when the search fails. Both functions hand out references into that model, so what a
 * caller changes there changes the model itself.
 */
#include "hidden_object/replay/hog_progress.h"

#include <algorithm>

namespace Velmora::HiddenObject {

HiddenObjectLevelProgressModel& GetOrCreate(HiddenObjectLevelsProgressModel& levels, const std::string& levelId) {
    if (HiddenObjectLevelProgressModel* level = levels.Models.TryGet(levelId)) return *level;
    HiddenObjectLevelProgressModel level;
    level.LevelID = levelId;
    // The id is set before the record goes in, so a later call with the same id can find it.
    return levels.Models.Add(std::move(level));
}

HiddenObjectLevelsProgressModel::AdditionalHiddenObjectUnlocks& GetOrCreateUnlockData(
    HiddenObjectLevelsProgressModel& levels, const std::string& virtualPath) {
    const auto found = std::find_if(levels.Unlocks.begin(), levels.Unlocks.end(),
                                    [&](const auto& unlock) { return unlock.VirtualPathToLibrary == virtualPath; });
    if (found != levels.Unlocks.end()) return *found;
    return levels.Unlocks.emplace_back(HiddenObjectLevelsProgressModel::AdditionalHiddenObjectUnlocks{virtualPath, {}});
}

}  // namespace Velmora::HiddenObject
