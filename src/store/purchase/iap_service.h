#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/purchasing/purchase_platform.h"
#include "engine/base/container.h"
#include "engine/base/event.h"

namespace Velmora {

// Buys from the platform's shop, one thing at a time. Whatever the shop answers, and if it never does, who asked hears
// of exactly one end; and a purchase stays open there until the game has stored what was paid for.
class IapService : public IPurchaseListener, public engine::IUpdatable, public engine::Tracked {
public:
    using Completed = std::function<void(const StoreProduct&)>;
    using Failed = std::function<void(const StoreProduct&, PurchaseFailureReason)>;
    using Done = std::function<void()>;

    explicit IapService(IPurchasePlatform& platform) : m_platform(platform) {}

    engine::Event<> OnInitializedEvent;
    // After every end of a purchase or a restore.
    engine::Event<> OnEventCompleted;
    // Nobody waited for the answer any more.
    engine::Event<const StoreProduct&, PurchaseFailureReason> RefusedLateEvent;

    // Purchases that come before the player's goods are loaded wait until this is lifted and they are confirmed.
    bool ProcessPurchaseAsPending = false;
    void ConfirmPendingPurchasesManually();

    void Initialize();
    bool IsInitialized() const { return m_isInitialized; }
    bool IsPurchaseOrRestoreInProgress() const { return m_purchase || m_restore; }

    // False when it can't begin; then nobody is called.
    virtual bool PurchaseProduct(const std::string& productId, Completed completed, Failed failed);
    bool RestoreProducts(Done completed, Done failed);

    // None for products that the shop doesn't sell, and before it has answered.
    const StoreProduct* GetProduct(const std::string& productId) const;
    std::string GetProductPriceString(const std::string& productId) const;
    Decimal GetProductPrice(const std::string& productId) const;
    std::string GetProductISOCurrencyCode(const std::string& productId) const;

    // --- what the platform tells
    void OnInitialized() override;
    void OnInitializeFailed(PurchaseFailureReason reason) override;
    void ProcessPurchase(const StoreProduct& product, bool isRestored) override;
    void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) override;
    void OnDeferred(const StoreProduct& product) override;
    void OnTransactionsRestored(bool isSuccessful) override;

    void Update() override;

protected:
    enum class Grant { Given, GivenBefore, NotYet };
    // Gives the player what he has paid for, and stores that. The same purchase may come again; what can't be given yet
    // stays open.
    virtual Grant PurchaseCompleted(const StoreProduct& product, bool isRestored) = 0;
    // The same, but nobody waited for it any more.
    virtual void OnLatePurchase(const StoreProduct& /*product*/) {}

private:
    static constexpr double k_secondsToAnswer = 60;

    struct Purchase {
        StoreProduct product;
        Completed completed;
        Failed failed;
    };
    struct Restore {
        Done completed, failed;
    };
    struct PaidPurchase {
        StoreProduct product;
        bool isRestored;
    };

    // False when it stays open.
    bool Complete(const PaidPurchase& paid);
    void ConfirmWhatIsStored();
    // False when nobody waits for this product.
    bool EndPurchase(const std::string& productId, const std::function<void(const Purchase&)>& tell);

    IPurchasePlatform& m_platform;
    bool m_isInitialized = false;
    std::optional<Purchase> m_purchase;
    std::optional<Restore> m_restore;
    double m_patience = 0;  // seconds
    std::vector<PaidPurchase> m_pendingProducts;
    std::vector<std::string> m_granted;  // transactions that the platform may forget once the save is on the disk
};

}  // namespace Velmora
