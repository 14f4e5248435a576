#pragma once

#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

// How eagerly files are downloaded.
struct DLCServiceSettingsModel : SettingsModel<DLCServiceSettingsModel> {
    static constexpr const char* k_typeAndVersion = "st.dlcservice-settings-model.v1";

    bool VerboseOutput = false;
    std::uint32_t DownloadSlotsCount = 3, InstallSlotsCount = 1, MaxDownloadAttempts = 3;
    std::uint32_t DownloadRequestTimeoutInSeconds = 5;
    DESCRIBE(DLCServiceSettingsModel, (GameSettingsDataModel), VerboseOutput, DownloadSlotsCount, InstallSlotsCount,
             MaxDownloadAttempts, DownloadRequestTimeoutInSeconds)
};

// Which version of the game's content counts where the build doesn't say it, and how often a newer list is asked for.
struct GameContentManifestSettingsModel : SettingsModel<GameContentManifestSettingsModel> {
    static constexpr const char* k_typeAndVersion = "st.game-content-manifest-settings-model.v1";

    std::int64_t MinSecondsRefresh = 120, MaxSecondsRefresh = 480;
    std::string ManifestVersion;
    DESCRIBE(GameContentManifestSettingsModel, (GameSettingsDataModel), MinSecondsRefresh, MaxSecondsRefresh,
             ManifestVersion)
};

// Operators still send it; files over the air follow the catalogue.
struct OTAContentManifestSettingsModel : SettingsModel<OTAContentManifestSettingsModel> {
    static constexpr const char* k_typeAndVersion = "st.ota-content-manifest-settings-model.v1";

    std::int64_t MinSecondsRefresh = 120, MaxSecondsRefresh = 480;
    DESCRIBE(OTAContentManifestSettingsModel, (GameSettingsDataModel), MinSecondsRefresh, MaxSecondsRefresh)
};

}  // namespace Velmora
