#pragma once

#include "hidden_object/replay/hog_manager.h"

namespace Velmora::HiddenObject {

// What others want to know of the levels that can be played again.
struct HOGUtils {
    // The energy that the cheapest replay takes; -1 when there is none to play.
    static int GetMinEnergyCostForReplayableHOGLevels(HOGManager& manager, HOGLevelLibrary& library,
                                                      HiddenObjectLevelsProgressModel& progress);
    static bool HasUnlockedAbilityToReplayHOGLevels(HOGLevelLibrary& library,
                                                    HiddenObjectLevelsProgressModel& progress);
    static bool HasUnlockedHOGLevels(HOGLevelLibrary& library, HiddenObjectLevelsProgressModel& progress);
};

}  // namespace Velmora::HiddenObject
