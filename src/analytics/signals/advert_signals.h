#pragma once

#include <string>

// What happens to the adverts that the player may watch. What prepares them is CacheAdSignal.

namespace Velmora {

// The context is the place in the game for which an advert is wanted, as in the advert settings.
struct AdSignal {
    static constexpr const char* k_provider = "fairbid";

    std::string Context;
    std::string Provider = k_provider;
};

struct AdAvailableSignal : AdSignal {};
struct AdUnavailableSignal : AdSignal {};
struct AdShownSignal : AdSignal {};
// He has watched it to its end.
struct AdSeenSignal : AdSignal {};
struct AdClickedSignal : AdSignal {};
// He has watched more than a few in this visit.
struct AdRetentionSignal {};

}  // namespace Velmora
