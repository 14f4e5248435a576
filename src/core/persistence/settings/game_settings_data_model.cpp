#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

void GameSettingsDataModel::ResetValues() {
    TypeAndVersion = k_invalidType;
    Priority = -1;
    DataSource = Source::None;
}

std::vector<SettingsModelTypes::Make>& SettingsModelTypes::List() {
    // Models enter themselves while the program is being started, before this file's own variables may stand.
    static std::vector<Make> list;
    return list;
}

bool SettingsModelTypes::Add(Make make) {
    List().push_back(make);
    return true;
}

const std::vector<SettingsModelTypes::Make>& SettingsModelTypes::All() { return List(); }

}  // namespace Velmora
