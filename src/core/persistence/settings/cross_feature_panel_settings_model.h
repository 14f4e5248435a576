#pragma once

#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

// Switches the panels that advertise one feature inside another on; they are off by themselves.
struct CrossFeaturePanelSettingsModel : SettingsModel<CrossFeaturePanelSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.cross-feature-panel-settings-model.v1";

    bool killCrossFeaturePanel = true;

    DESCRIBE(CrossFeaturePanelSettingsModel, (GameSettingsDataModel), killCrossFeaturePanel)
};

}  // namespace Velmora
