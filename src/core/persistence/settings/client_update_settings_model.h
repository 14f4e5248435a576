#pragma once

#include "core/persistence/settings/game_settings_data_model.h"
#include "core/utils/version.h"

namespace Velmora {

// Which versions of the application are too old to play on, and which are only invited to update.
struct ClientUpdateSettingsModel : SettingsModel<ClientUpdateSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.client-update-settings-model.v1";

    Version ForceUpdateMinVersion{0, 0, 0};
    Version SoftUpdateMinVersion{0, 0, 0};

    DESCRIBE(ClientUpdateSettingsModel, (GameSettingsDataModel), ForceUpdateMinVersion, SoftUpdateMinVersion)
};

}  // namespace Velmora
