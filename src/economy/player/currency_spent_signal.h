#pragma once

#include <string>

namespace Velmora {

// The player has paid with something that he had won. For whoever counts.
struct CurrencySpentSignal {
    std::string SpentCurrencyId;
    int SpentQuantity = 0;
    std::string PurchasedItemId;
    int PurchasedQuantity = 1;
    std::string Mode;
    int LevelId = 0;
};

}  // namespace Velmora
