#pragma once

#include "engine/base/describe.h"

namespace Velmora::UI {

// The elements of the bar at the top of the screen; they add up to what it shows.
enum class TopMenuItems {
    None = 0,
    Settings = 1,
    Lives = 2,
    Coins = 4,
    Stars = 8,
    Energy = 16,
    Trophy = 32,
    EventCurrency = 64,
    All = 255
};
DESCRIBE_ENUM(TopMenuItems, None, Settings, Lives, Coins, Stars, Energy, Trophy, EventCurrency, All)

constexpr TopMenuItems operator|(TopMenuItems a, TopMenuItems b) {
    return static_cast<TopMenuItems>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool Has(TopMenuItems state, TopMenuItems item) {
    return (static_cast<int>(state) & static_cast<int>(item)) != 0;
}

}  // namespace Velmora::UI
