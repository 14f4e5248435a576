#pragma once

#include <string>
#include <vector>

#include "core/purchasing/store_product.h"

namespace Velmora {

// Something that the game means to sell, as the catalogue lists it.
struct CatalogueProduct {
    std::string id;
    ProductType type = ProductType::Consumable;
    // A platform brings its own names and prices; these serve the practice shop.
    std::string title;  // key of the text
    Decimal price;      // US dollars

    DESCRIBE(CatalogueProduct, (), id, type, title, price)
};
struct PurchaseCatalogue {
    static constexpr const char* k_path = "Settings/PurchaseCatalogue";

    std::vector<CatalogueProduct> products;
    DESCRIBE(PurchaseCatalogue, (), products)
};

// Hears what the platform's shop has to say: on the main thread, at any time, and perhaps more than once.
class IPurchaseListener {
public:
    virtual ~IPurchaseListener() = default;
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(PurchaseFailureReason reason) = 0;
    // Something was paid, now or in an earlier run. A restored purchase was granted once, perhaps on another device.
    virtual void ProcessPurchase(const StoreProduct& product, bool isRestored) = 0;
    virtual void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) = 0;
    // Somebody else has to agree first, which may take days.
    virtual void OnDeferred(const StoreProduct& product) = 0;
    virtual void OnTransactionsRestored(bool isSuccessful) = 0;
};

// The shop of the platform that the game runs on: knows the prices, takes the player's money, and remembers what he has
// paid. A purchase stays open until the game has confirmed it; what is open is told again at every start.
class IPurchasePlatform {
public:
    virtual ~IPurchasePlatform() = default;
    virtual void Initialize(const PurchaseCatalogue& catalogue, IPurchaseListener& listener) = 0;
    // None before the shop is initialised.
    virtual const std::vector<StoreProduct>& Products() const = 0;
    virtual void InitiatePurchase(const std::string& productId) = 0;
    virtual void ConfirmPurchase(const std::string& transactionId) = 0;
    virtual void RestoreTransactions() = 0;
    // While the platform shows something of its own, the player may take his time.
    virtual bool IsAskingPlayer() const = 0;
};

}  // namespace Velmora
