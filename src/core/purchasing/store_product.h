#pragma once

#include <string>

#include "core/utils/decimal.h"

namespace Velmora {

// Whether a product can be bought again: coins can, a pass for the season can't.
enum class ProductType { Consumable, NonConsumable, Subscription };
DESCRIBE_ENUM(ProductType, Consumable, NonConsumable, Subscription)

enum class PurchaseFailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,  // paid perhaps, perhaps not: the platform still owes its answer
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown
};
DESCRIBE_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
              SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

// What the platform's shop tells about something that is sold for real money.
struct StoreProduct {
    std::string id;
    ProductType type = ProductType::Consumable;
    bool availableToPurchase = false;
    std::string localizedPriceString;  // "$4.99"; empty when the shop can't tell
    Decimal localizedPrice;
    std::string isoCurrencyCode;  // "USD"
    // Only of a purchase that was made. The receipt is nobody's business: it never goes into the log.
    std::string transactionID;
    std::string receipt;
};

}  // namespace Velmora
