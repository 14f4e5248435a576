#pragma once

#include <functional>
#include <map>
#include <string>

#include "store/purchase/game_iap_service.h"

namespace Velmora {

// Starts the purchases of one scene, and lets the things in its shop wait meanwhile.
class StoreFrontIAPController : public engine::Tracked {
public:
    enum class PurchaseEndStatus { Complete, Cancelled };

    explicit StoreFrontIAPController(GameIapService& purchases) : m_purchases(purchases) {}

    engine::Event<> OnPurchaseInitiated;
    // Once for every InitiatePurchase; only what was completed has a product.
    engine::Event<PurchaseEndStatus, const StoreProduct*> OnPurchaseEnded;
    // Behind the end, when the platform said why.
    engine::Event<const StoreProduct&, PurchaseFailureReason> OnPurchaseError;

    // False when another purchase is under way; then this one has ended already.
    bool InitiatePurchase(const std::string& productId);
    // Register the thing that was tapped before the purchase begins, which may end at once.
    void AddToPending(const std::string& productId, std::function<void()> returnToIdle) {
        m_pendingItems[productId] = std::move(returnToIdle);
    }

private:
    void OnPurchaseComplete(const StoreProduct& product);
    void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason);
    void OnPurchaseCancelled(const std::string& productId);

    GameIapService& m_purchases;
    std::map<std::string, std::function<void()>> m_pendingItems;  // by product
};

}  // namespace Velmora
