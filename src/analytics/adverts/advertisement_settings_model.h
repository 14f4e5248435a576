#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/inventory/item_information.h"

namespace Velmora {

// One place in the game where adverts may be watched.
struct PlacementConfiguration {
    // One of these is drawn, each as often as its chance says.
    struct RewardConfiguration {
        ItemInformation Item;
        int Chance = 0;
        DESCRIBE(RewardConfiguration, (), Item, Chance)
    };

    std::string PlacementId;  // as AdPlacements names it
    bool Enabled = false;
    int DailyLimit = -1;           // below 0 there is none
    int AdCooldownInSeconds = -1;  // the same
    std::vector<RewardConfiguration> Rewards;
    DESCRIBE(PlacementConfiguration, (), PlacementId, Enabled, DailyLimit, AdCooldownInSeconds, Rewards)
};

// Whether there are adverts, where, how often, and what they bring.
struct AdvertisementSettingsModel : SettingsModel<AdvertisementSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.advertisement-settings-model.v4";

    bool IsAdvertisementEnabled = false;
    bool DebugPrint = false;                           // tells the log what was refused
    std::uint32_t CheckTimeStepInMilliseconds = 1500;  // between two looks for an advert that is waited for
    std::vector<PlacementConfiguration> Placements;    // of two for the same place the later one counts

    DESCRIBE(AdvertisementSettingsModel, (GameSettingsDataModel), IsAdvertisementEnabled, DebugPrint,
             CheckTimeStepInMilliseconds, Placements)
};

}  // namespace Velmora
