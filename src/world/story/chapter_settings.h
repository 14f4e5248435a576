#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/inventory/item_information.h"
#include "engine/base/ordered_map.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// More of a reward for those who watch an advert.
struct AdLockedReward {
    std::vector<TypedPrerequisite> Prerequisites;
    std::vector<ItemInformation> Rewards;

    DESCRIBE(AdLockedReward, (), Prerequisites, Rewards)
};

// What the player gets on the way through a chapter.
struct ProgressRewardModel {
    // Under this name the save keeps that he had it, however its place on the way changes. Without one it is known by
    // its place in the list.
    std::string ID;
    float CompletionPercentage = 0;                // from 0 to 1: the part of the chapter's tasks that is complete
    engine::OrderedMap<std::string, int> Rewards;  // by item
    std::string Thumbnail = "Default";
    std::vector<AdLockedReward> AdLockedRewards;

    std::vector<ItemInformation> StandardRewards() const;
    DESCRIBE(ProgressRewardModel, (), ID, CompletionPercentage, Rewards, Thumbnail, AdLockedRewards)
};

struct ChapterGameSettingsModel {
    std::string ChapterLockingGateID = "Lock_Default_Unlocked";
    engine::OrderedMap<std::string, std::string> TaskToBackgroundMap;  // the match background that a task brings
    std::vector<ProgressRewardModel> ProgressRewards;

    DESCRIBE(ChapterGameSettingsModel, (), ChapterLockingGateID, TaskToBackgroundMap, ProgressRewards)
};

// A chapter without an entry is held back.
struct ChapterGroupGameSettingsModel : SettingsModel<ChapterGroupGameSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.chapter-group-game-settings-model.v2";

    engine::OrderedMap<std::string, ChapterGameSettingsModel> Chapters;

    DESCRIBE(ChapterGroupGameSettingsModel, (GameSettingsDataModel), Chapters)
};

// What marks a reward on the chapter's progress bar ("ChapterRewards/ChapterRewardSettings").
struct ChapterTaskRewardsSettings {
    engine::OrderedMap<std::string, std::string> ProgressRewardThumbnails;  // templates by the reward's Thumbnail

    DESCRIBE(ChapterTaskRewardsSettings, (), ProgressRewardThumbnails)
};

}  // namespace Velmora
