#pragma once

#include <algorithm>

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/settings/purchasable_models.h"

namespace Velmora {

// Everything that is sold for real money: what it is called on each store, what it holds, how often a player may buy it
// and how the shop shows it.
struct IAPSettingsModel : SettingsModel<IAPSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.iap-settings-model.v10";

    std::vector<RealCurrencyPurchaseableModel> IAPData;

    // The first with this identifier, or none.
    const RealCurrencyPurchaseableModel* TryGet(const std::string& purchasableId) const {
        const auto found =
            std::ranges::find(IAPData, purchasableId, &RealCurrencyPurchaseableModel::purchaseableIdentifier);
        return found == IAPData.end() ? nullptr : &*found;
    }
    DESCRIBE(IAPSettingsModel, (GameSettingsDataModel), IAPData)
};

}  // namespace Velmora
