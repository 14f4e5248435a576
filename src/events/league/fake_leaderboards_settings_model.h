#pragma once

#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

// Opponents who are about equally eager.
struct FakeLeaderboardBotDefinition {
    int MinActionsPerDay = 0;
    int MaxActionsPerDay = 0;
    int BotCount = 0;

    DESCRIBE(FakeLeaderboardBotDefinition, (), MinActionsPerDay, MaxActionsPerDay, BotCount)
};

// Whom the player meets on a leaderboard. Each board keeps what it began with.
struct FakeLeaderboardsSettingsModel : SettingsModel<FakeLeaderboardsSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.fake-leaderboard-settings-model.v1";

    bool ShouldOverrideRunningLeaderboard = false;  // running ones take these too
    int ScorePerAction = 0;
    std::vector<FakeLeaderboardBotDefinition> Bots;

    DESCRIBE(FakeLeaderboardsSettingsModel, (GameSettingsDataModel), ShouldOverrideRunningLeaderboard, ScorePerAction,
             Bots)
};

}  // namespace Velmora
