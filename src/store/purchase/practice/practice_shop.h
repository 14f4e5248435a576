#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/purchasing/purchase_platform.h"
#include "engine/base/container.h"
#include "engine/base/ref.h"
#include "store/purchase/practice/practice_purchase_popup.h"

namespace Velmora {

// How the practice shop behaves, so that whoever makes or tests the game can see how it copes with a real one.
struct PracticeShopSettings {
    static constexpr const char* k_path = "Settings/PracticeShop";

    enum class Answer { Usual, AtOnce, Late, Twice, Never, AfterRestart, Deferred };

    bool asksFirst = true;  // and says that nothing is charged
    bool isClosed = false;
    bool forgetsPrices = false;
    bool namesUnknownProduct = false;  // reports the purchase of something that nobody knows
    std::optional<PurchaseFailureReason> failure;
    Answer answer = Answer::Usual;
    double answerSeconds = 0.4;
    double lateSeconds = 90;

    DESCRIBE_NESTED_ENUM(Answer, Usual, AtOnce, Late, Twice, Never, AfterRestart, Deferred)
    DESCRIBE(PracticeShopSettings, (), asksFirst, isClosed, forgetsPrices, namesUnknownProduct, failure, answer,
             answerSeconds, lateSeconds)
};

// What the practice shop knows of the player's purchases, as a platform would know it elsewhere.
struct PracticeLedger {
    struct Entry {
        std::string transactionID;
        std::string productId;
        DESCRIBE(Entry, (), transactionID, productId)
    };
    std::vector<Entry> open;  // paid, and not confirmed by the game
    std::vector<Entry> kept;  // what is bought once and for ever
    DESCRIBE(PracticeLedger, (), open, kept)
};

// Stands in for a platform's shop, as long as there is none: it charges nothing, says so, and else does what a real one
// does. Also what goes wrong with those.
class PracticeShop : public IPurchasePlatform, public engine::IUpdatable, public engine::Tracked {
public:
    PracticeShop();

    PracticeShopSettings settings;

    void Initialize(const PurchaseCatalogue& catalogue, IPurchaseListener& listener) override;
    const std::vector<StoreProduct>& Products() const override { return m_products; }
    void InitiatePurchase(const std::string& productId) override;
    void ConfirmPurchase(const std::string& transactionId) override;
    void RestoreTransactions() override;
    bool IsAskingPlayer() const override { return m_question; }

    void Update() override;

private:
    struct Due {
        double seconds;
        std::function<void()> answer;
    };

    void Open();
    void Ask(const std::string& productId);
    void Pay(const std::string& productId);
    void Report(const PracticeLedger::Entry& entry, bool isRestored = false);
    void Fail(const std::string& productId, PurchaseFailureReason reason);
    void AnswerIn(double seconds, std::function<void()> answer);
    StoreProduct ProductOf(const std::string& productId) const;
    void StoreLedger() const;

    PurchaseCatalogue m_catalogue;
    IPurchaseListener* m_listener = nullptr;
    std::vector<StoreProduct> m_products;
    PracticeLedger m_ledger;
    std::vector<Due> m_due;
    engine::Ref<PracticePurchasePopup> m_question;
};

}  // namespace Velmora
