/*
 * Holds the remotely set triggers for the question, each with its own type, parameters and switch,
 * and two cooldowns shared by them all.
 */
#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

enum class RateUsTriggerType { None, MatchLevel };
DESCRIBE_ENUM(RateUsTriggerType, None, MatchLevel)

// When the player is asked whether he likes the game.
struct RateUsSettingsModel : SettingsModel<RateUsSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.rate-us-game-settings-model.v1";

    // A trigger made with nothing filled in has type None and is inactive, so an entry must both
    // name its type and be switched on.
    struct RateUsTrigger {
        RateUsTriggerType type = RateUsTriggerType::None;
        std::string parameters;  // the level's number
        bool active = false;
        DESCRIBE(RateUsTrigger, (), type, parameters, active)
    };
    struct RateUsGlobalSettings {
        // Whole seconds in an int: one day is 86400, thirty days are 2592000.
        int postCancelCooldownInSeconds = 0;
        int postConfirmCooldownInSeconds = 0;
        DESCRIBE(RateUsGlobalSettings, (), postCancelCooldownInSeconds, postConfirmCooldownInSeconds)
    };
    std::vector<RateUsTrigger> triggers;
    RateUsGlobalSettings globalSettings;

    DESCRIBE(RateUsSettingsModel, (GameSettingsDataModel), triggers, globalSettings)
};

}  // namespace Velmora
