#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Lets prices in real money be compared, with the rates from the address in "Settings/ExchangeRates". The game ships
// with none: then a table that lies on the device serves, and nobody is asked.
void BindExchangeRates(engine::Container& container);

}  // namespace Velmora
