#pragma once

#include <optional>
#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

struct KZRIAPProductInformation;
struct EconomySettingsModel;

// An amount of one item in a price or a bundle.
struct PurchasePair {
    std::string ID;
    int Amount = 0;

    operator ItemInformation() const { return {ID, Amount}; }
    DESCRIBE(PurchasePair, (), ID, Amount)
};

// What the player gets.
struct PurchasableBundleModel {
    std::vector<PurchasePair> Content;

    std::vector<ItemInformation> ContentToItemInformation() const { return {Content.begin(), Content.end()}; }
    DESCRIBE(PurchasableBundleModel, (), Content)
};

struct AbstractPurchaseableModel {
    std::string purchaseableIdentifier;
    std::string bundleIdentifier;  // of what is granted
    DESCRIBE(AbstractPurchaseableModel, (), purchaseableIdentifier, bundleIdentifier)
};

// Something that is paid with items, such as coins.
struct GameCurrencyPurchasableModel : AbstractPurchaseableModel {
    std::vector<PurchasePair> Requirements;
    DESCRIBE(GameCurrencyPurchasableModel, (AbstractPurchaseableModel), Requirements)
};

enum class StoreName { Apple, Google, Amazon, All };
DESCRIBE_ENUM(StoreName, Apple, Google, Amazon, All)
constexpr StoreName k_currentStore = StoreName::Google;

// The store's own names of a product.
struct ProductIDDataModel {
    engine::OrderedMap<StoreName, std::string> productIdPerStore;

    // The name that holds for all stores where this one has none of its own; empty without either.
    std::string IdFor(StoreName store) const;
    DESCRIBE(ProductIDDataModel, (), productIdPerStore)
};

struct IAPValidationSettingsModel {
    std::optional<int> purchaseLimitCount;
    DESCRIBE(IAPValidationSettingsModel, (), purchaseLimitCount)
};

// As what the store shows a product.
enum class StoreFrontItemType {
    None,
    CoinPack,
    BundlePack,
    SpecialOfferPack,
    PremiumPassPack,
    BestValueSticker,
    MostPopularSticker
};
DESCRIBE_ENUM(StoreFrontItemType, None, CoinPack, BundlePack, SpecialOfferPack, PremiumPassPack, BestValueSticker,
              MostPopularSticker)

struct StoreFrontItemData {
    StoreFrontItemType type = StoreFrontItemType::None;
    engine::JsonValue data;
    DESCRIBE(StoreFrontItemData, (), type, data)
};

// A product as the store is asked for it.
struct KZRIAPProductInformation {
    std::string purchaseableIdentifier;
    std::string storeProductID;
    std::vector<ItemInformation> contentList;
};

// Something that is paid with real money.
struct RealCurrencyPurchaseableModel : AbstractPurchaseableModel {
    std::optional<IAPValidationSettingsModel> validationData;
    ProductIDDataModel storeIDs;
    StoreFrontItemData viewData;

    // None, with an error in the log, when the store has no name for it or nobody knows what is in it: who paid for it
    // would get nothing.
    std::optional<KZRIAPProductInformation> ToIProductInformation(const EconomySettingsModel& settings,
                                                                  StoreName store = k_currentStore) const;
    DESCRIBE(RealCurrencyPurchaseableModel, (AbstractPurchaseableModel), validationData, storeIDs, viewData)
};

}  // namespace Velmora
