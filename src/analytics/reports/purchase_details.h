#pragma once

#include <optional>
#include <string>

#include "analytics/reports/analytics_manager.h"
#include "analytics/reports/events/event_descriptions.h"

namespace Velmora {

// What the platform's shop has signed: by this an outside service can check that the purchase is real.
struct SignedReceipt {
    std::string text;
    std::string signature;  // only of shops that give one
};
// Empty, with a word in the log that doesn't repeat it, when it isn't one.
SignedReceipt ReadReceipt(const std::string& receipt);

IAPDetails PurchaseDetailsOf(const RevenueSignal& signal, const std::optional<DollarPrice>& dollars);

}  // namespace Velmora
