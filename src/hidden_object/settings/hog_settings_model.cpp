/*
 * Reads the replay settings by mastery level or level id and finds the energy in a price.
 */
#include "hidden_object/settings/hog_settings_model.h"

namespace Velmora::HiddenObject {

namespace {

// Players go on when the table ends: its last entry serves them.
template <class Entry>
const Entry& EntryOrLast(const std::vector<Entry>& table, int index) {
    // Static, because callers get a reference that has to outlive the call.
    static const Entry k_none{};
    // Has to come first: size() - 1 would wrap around for an empty table.
    if (table.empty()) return k_none;
    // With five entries, index 7 gives the last one, at 4, and index -1 gives the first.
    return table[std::min(static_cast<std::size_t>(std::max(index, 0)), table.size() - 1)];
}

}  // namespace

const std::vector<ItemInformation>& HOGSettingsModel::PricesFor(int masteryLevel) const {
    return EntryOrLast(ReplayPrices, masteryLevel);
}

const ItemsPickingConfig& HOGSettingsModel::PickingFor(int masteryLevel) const {
    return EntryOrLast(ItemsPicking, masteryLevel);
}

const LevelConfig* HOGSettingsModel::FindLevelConfig(const std::string& levelId) const {
    const auto found = LevelConfigs.find(levelId);
    return found == LevelConfigs.end() ? nullptr : &found->second;
}

int EnergyIn(const std::vector<ItemInformation>& price) {
    // Only the first energy entry counts; amounts are not added up.
    const auto energy = std::find_if(price.begin(), price.end(),
                                     [](const auto& item) { return item.ItemID == ItemBankTypes::k_energy; });
    return energy == price.end() ? 0 : energy->Quantity;
}

}  // namespace Velmora::HiddenObject
