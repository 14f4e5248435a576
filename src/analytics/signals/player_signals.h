#pragma once

#include <string>

#include "analytics/error_report_data.h"
#include "engine/base/ordered_map.h"

// What the player does around the game, and what went wrong with it.

namespace Velmora {

// A popup has closed again.
struct PopupShownSignal {
    std::string Context;    // where in the game it lay
    std::string PopupName;  // as in Settings/NavigationContext, or its class
    std::string Type;       // why it came
    bool AdvertAvailable = false;
    std::string Outcome;
    std::string OfferName;
};

// He has linked the game with an account, and got something for it.
struct SignedUpSignal {
    std::string Context;
    engine::OrderedMap<std::string, int> Rewards;  // by item
};
// Which accounts are linked, by the network's name, such as "Facebook" or "AppleID".
struct SocialLinkingSignal {
    engine::OrderedMap<std::string, bool> Links;
};

struct RateUsSignal {
    bool GameLiked = false;
    bool GameRated = false;
};

// An invitation to another game of ours.
struct CrossPromoSignal {
    enum class PromotionType { Manual = 1, OutOfLives = 2, OutOfEnergy = 4, ProgressBlocked = 6 };

    std::string CreativeId;
    std::string FromGame, ToGame;
    bool IsInstalled = false;
    std::string Deeplink;
    PromotionType Reason = PromotionType::Manual;
};
struct CrossPromoShownSignal : CrossPromoSignal {};
struct CrossPromoFollowedSignal : CrossPromoSignal {};

// The game has crashed, mostly in the run before this one.
struct CrashAccountSignal {
    ErrorReportData Report;
};

}  // namespace Velmora
