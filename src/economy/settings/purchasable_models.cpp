/*
 * Joins a product's store id and the content of its bundle into one record for the store, and
 * refuses with a logged error where either lookup leaves a gap.
 */
#include "economy/settings/purchasable_models.h"

#include "core/utils/log_utils.h"
#include "economy/settings/economy_settings_model.h"

namespace Velmora {

std::string ProductIDDataModel::IdFor(StoreName store) const {
    // The store's own entry is tried before the shared one, and an empty entry counts as missing:
    // with Google "" and All "pack_a", asking for Google gives "pack_a".
    for (const StoreName name : {store, StoreName::All}) {
        const std::string* id = productIdPerStore.Find(name);
        if (id && !id->empty()) return *id;
    }
    return {};
}

std::optional<KZRIAPProductInformation> RealCurrencyPurchaseableModel::ToIProductInformation(
    const EconomySettingsModel& settings, StoreName store) const {
    const std::string productId = storeIDs.IdFor(store);
    const auto* bundle = settings.TryGetBundle(bundleIdentifier);
    if (productId.empty()) {
        LogUtils::ErrorLog(
            fmt::format("{} has no product id for the store {}", purchaseableIdentifier, engine::EnumName(store)));
        return std::nullopt;
    }
    // A product without any bundleIdentifier passes and gets an empty content list. Only an
    // identifier that the settings don't know is refused.
    if (!bundle && !bundleIdentifier.empty()) {
        LogUtils::ErrorLog(fmt::format("{} holds \"{}\", which is no bundle of the economy settings",
                                       purchaseableIdentifier, bundleIdentifier));
        return std::nullopt;
    }
    return KZRIAPProductInformation{purchaseableIdentifier, productId,
                                    bundle ? bundle->ContentToItemInformation() : std::vector<ItemInformation>{}};
}

}  // namespace Velmora
