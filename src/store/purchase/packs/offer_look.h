#pragma once

#include "economy/settings/purchasable_models.h"

namespace Velmora {

// A special offer can be shown and bought even when its settings don't say how it looks: it is a parcel then.
class OfferLook {
public:
    // Fills in what the product's "viewData" lacks, with one warning for each product.
    static void Complete(RealCurrencyPurchaseableModel& offer);
};

}  // namespace Velmora
