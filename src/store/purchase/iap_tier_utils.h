#pragma once

#include <string>

#include "core/utils/decimal.h"

namespace Velmora {

class IAPTierUtils {
public:
    // As the first known region with this currency writes it: "$4.99". Without one it is only the number.
    static std::string FormatPriceForCurrency(Decimal price, const std::string& currencyCode);
};

}  // namespace Velmora
