#pragma once

#include <optional>
#include <string>
#include <vector>

#include "analytics/frame_rate_performance_tracker.h"
#include "core/purchasing/store_product.h"
#include "core/utils/date_time.h"
#include "economy/inventory/item_information.h"

// What the shop tells whoever counts.

namespace Velmora {

// A purchase for real money was granted, or has failed. The receipt goes into the revenue record and nowhere else:
// never log it.
struct RevenueSignal {
    enum class EndStatus { Complete, Cancelled };

    std::string ProductStoreId;  // the platform's name for it
    std::string ProductGameId;   // and ours
    std::string CurrencyCode;    // three letters
    double Price = 0;            // in that currency
    std::string TransactionId;
    std::string Receipt;
    std::optional<EndStatus> Status;
    std::optional<PurchaseFailureReason> FailReason;
    std::vector<ItemInformation> Payouts;
    std::vector<std::string> WorldItemsAdded;

    DESCRIBE_NESTED_ENUM(EndStatus, Complete, Cancelled)
};

// A visit to the shop is over. Whoever holds the shop open fills it meanwhile.
struct StoreInteractionSignal {
    static constexpr const char* k_changedStoreView = "changed_store_view";
    static constexpr const char* k_purchaseCompleted = "purchase_completed";
    static constexpr const char* k_purchaseFailed = "purchase_failed";
    static constexpr const char* k_noPurchase = "no_purchase";

    std::string Context;
    std::vector<std::string> Interactions;  // one of the above each, in their order
    std::string StoreType;
    DateTime StartTime, EndTime;
    float LoadTime = 0;  // seconds
    FPSSessionData FrameRate;

    TimeSpan TimeSpent() const { return EndTime - StartTime; }
};

struct PurchasesRestoredSignal {};

}  // namespace Velmora
