#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "engine/base/ordered_map.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// What a player must have done before the game offers him adverts, special offers and vaults. Without conditions
// nothing is held back.
struct GeneralGameSettingsModel : SettingsModel<GeneralGameSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.general-game-settings-model.v4";

    engine::OrderedMap<std::string, std::vector<TypedPrerequisite>> AdUnlockPrerequisites;  // by the adverts' places
    std::vector<TypedPrerequisite> SpecialOffersUnlockPrerequisites;
    std::vector<TypedPrerequisite> VaultsUnlockPrerequisites;

    DESCRIBE(GeneralGameSettingsModel, (GameSettingsDataModel), AdUnlockPrerequisites, SpecialOffersUnlockPrerequisites,
             VaultsUnlockPrerequisites)
};

}  // namespace Velmora
