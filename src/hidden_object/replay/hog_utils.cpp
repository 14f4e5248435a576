/*
 * Answers questions about the browsable levels from the player's progress, the level library and
 * the replay prices. The functions keep no state, but they read through GetOrCreate, so asking
 * about a level without a record adds one to the progress model.
 */
#include "hidden_object/replay/hog_utils.h"

#include "hidden_object/replay/hog_progress.h"

namespace Velmora::HiddenObject {

namespace {

// Stops at the first level that fits, so levels after it get no record from this call.
template <class Predicate>
bool AnyBrowsable(HOGLevelLibrary& library, HiddenObjectLevelsProgressModel& progress, Predicate predicate) {
    const auto ids = library.GetBrowsableLevels();
    return std::any_of(ids.begin(), ids.end(),
                       [&](const std::string& id) { return predicate(GetOrCreate(progress, id).State); });
}

}  // namespace

int HOGUtils::GetMinEnergyCostForReplayableHOGLevels(HOGManager& manager, HOGLevelLibrary& library,
                                                     HiddenObjectLevelsProgressModel& progress) {
    // A negative value means that no price has been seen yet, which keeps a free replay apart from
    // none at all. Unlocked levels that cost 15, 10 and 20 leave 15, 10 and 10 here.
    int least = -1;
    for (const std::string& id : library.GetBrowsableLevels()) {
        const HiddenObjectLevelProgressModel& level = GetOrCreate(progress, id);
        if (level.State != ReplayState::Unlocked) continue;
        const int cost = EnergyIn(manager.GetPricesForMasteryLevel(level.MasteryLevel));
        if (least < 0 || cost < least) least = cost;
    }
    return least;
}

bool HOGUtils::HasUnlockedAbilityToReplayHOGLevels(HOGLevelLibrary& library,
                                                   HiddenObjectLevelsProgressModel& progress) {
    return AnyBrowsable(library, progress, [](ReplayState state) { return state != ReplayState::Hidden; });
}

bool HOGUtils::HasUnlockedHOGLevels(HOGLevelLibrary& library, HiddenObjectLevelsProgressModel& progress) {
    return AnyBrowsable(library, progress, [](ReplayState state) { return state == ReplayState::Unlocked; });
}

}  // namespace Velmora::HiddenObject
