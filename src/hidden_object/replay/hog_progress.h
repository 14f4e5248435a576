#pragma once

#include <string>

#include "hidden_object/hidden_object_progress_models.h"

namespace Velmora::HiddenObject {

// The player's record of a level, made when there is none. Nothing is saved by asking.
HiddenObjectLevelProgressModel& GetOrCreate(HiddenObjectLevelsProgressModel& levels, const std::string& levelId);

// What the player has unlocked of an additional list of levels.
HiddenObjectLevelsProgressModel::AdditionalHiddenObjectUnlocks& GetOrCreateUnlockData(
    HiddenObjectLevelsProgressModel& levels, const std::string& virtualPath);

}  // namespace Velmora::HiddenObject
