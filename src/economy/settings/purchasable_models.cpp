#include "economy/settings/purchasable_models.h"

#include "core/utils/log_utils.h"
#include "economy/settings/economy_settings_model.h"

namespace Velmora {

std::optional<KZRIAPProductInformation> RealCurrencyPurchaseableModel::ToIProductInformation(
    const EconomySettingsModel& settings, StoreName store) const {
    const std::string* productId = storeIDs.productIdPerStore.Find(store);
    if (!productId) productId = storeIDs.productIdPerStore.Find(StoreName::All);
    if (!productId) {
        LogUtils::ErrorLog(
            fmt::format("{} has no product id for the store {}", purchaseableIdentifier, engine::EnumName(store)));
        return std::nullopt;
    }
    const auto* bundle = settings.TryGetBundle(bundleIdentifier);
    return KZRIAPProductInformation{purchaseableIdentifier, *productId,
                                    bundle ? bundle->ContentToItemInformation() : std::vector<ItemInformation>{}};
}

}  // namespace Velmora
