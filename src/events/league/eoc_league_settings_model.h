#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/inventory/item_information.h"
#include "events/event_progress_models.h"
#include "events/league/repeated_event_scheduler.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// What the places from Min to Max win. The first place is 1.
struct RewardBanding {
    int Min = 0;
    int Max = 0;
    std::vector<ItemInformation> Rewards;

    std::string ToString() const;
    DESCRIBE(RewardBanding, (), Min, Max, Rewards)
};

// Makes a level of the story new again.
struct MasteryLevelOverride {
    int LevelIndex = 0;
    int MovesOverride = 0;
    bool HasMovesLimit = false;  // without one the player has as many moves as he likes

    DESCRIBE(MasteryLevelOverride, (), LevelIndex, MovesOverride, HasMovesLimit)
};

// What one league goes by. It keeps what it began with.
struct EoCIndividualLeagueSettings {
    bool ShouldOverrideRunningLeague = false;  // running ones take these too
    LeaderboardScoreType ScoreType = LeaderboardScoreType::Trophy;
    std::vector<RewardBanding> RewardBands;
    std::vector<int> MasterLevelPool;  // the story's levels that may come in it

    // None when the place wins nothing. Places count from 0 here.
    const RewardBanding* GetRewardBandingForPosition(int position) const;
    DESCRIBE(EoCIndividualLeagueSettings, (), ShouldOverrideRunningLeague, ScoreType, RewardBands, MasterLevelPool)
};

// The leagues for who has won the story's levels: when they come, and who sees them.
struct EoCLeagueSettingsModel : SettingsModel<EoCLeagueSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.eoc-league-settings-model.v1";

    bool KillEocLeague = true;
    // So many levels before the last one the player may join, and sees what awaits him.
    int JoinLevelOffset = 0;
    int HypeLevelOffset = 0;
    std::vector<RawPrerequisite> VisiblePrerequisites;
    std::vector<MasteryLevelOverride> MasteryLevelOverrides;
    EoCIndividualLeagueSettings LeagueSettings;
    std::vector<EoCScheduleDefinition> Schedules;

    // Tells of what contradicts itself, and mends what it can.
    void OnPostDeserialisation() override;
    DESCRIBE(EoCLeagueSettingsModel, (GameSettingsDataModel), KillEocLeague, JoinLevelOffset, HypeLevelOffset,
             VisiblePrerequisites, MasteryLevelOverrides, LeagueSettings, Schedules)
};

}  // namespace Velmora
