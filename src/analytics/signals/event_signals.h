#pragma once

#include <optional>
#include <string>
#include <vector>

#include "economy/inventory/item_information.h"

// What events and gifts tell whoever counts.

namespace Velmora {

// How the events are called there. A token event may bring a name of its own.
struct AnalyticsEventIdentifiers {
    static constexpr const char* k_dailyReward = "daily_reward";
    static constexpr const char* k_eocLeague = "eoc_league";
    static constexpr const char* k_vault = "vault";
    static constexpr const char* k_tokenAndShop = "token_and_shop";
};

struct EventStartedSignal {
    std::string EventIdentifier;
};

// The player has taken what an event gives.
struct EventRewardClaimedSignal {
    std::string EventIdentifier;
    std::string EventRewardTierReached;
    std::vector<ItemInformation> RewardsCollected;
    int EventItemsInTier = 0;
    std::string Context;
    std::string RewardType;
    float TokenShopProgress = 0;
    std::string Purchase;
    int EventTokensSpent = 0;
};

struct VaultEventSignal {
    std::string VaultTier;
    int CoinsInVault = 0;
    int VaultCapacityStarting = 0, VaultCapacityMin = 0, VaultCapacityMax = 0;
};
struct TokenAndShopEventAnalyticSignal {
    int CurrentEventTokens = 0;
};
struct SeasonPassEventAnalyticSignal {
    bool IsSeasonPassOwned = false;
    int SeasonPassLevel = 0;
};

// Something about the gift of the day. The content is what was won, where something was.
struct DailyRewardSignal {
    std::string Context;
    std::optional<ItemInformation> Content;
};

// The player has got something as a gift.
struct ItemReceivedSignal {
    static constexpr const char* k_dailyReward = "daily_reward";
    static constexpr const char* k_endOfChapter = "end_of_chapter";
    static constexpr const char* k_midChapter = "mid_chapter";
    static constexpr const char* k_seasonPassPurchase = "season_pass_purchase";
    static constexpr const char* k_seasonFree = "season_free";
    static constexpr const char* k_seasonPaid = "season_paid";
    static constexpr const char* k_seasonFarewell = "season_farewell";  // of both rows
    static constexpr const char* k_tokenAndShopFinal = "token_and_shop_final";
    static constexpr const char* k_tokenAndShopProgress = "token_and_shop_progress";

    std::string Type;  // one of the above
    int CoinAdded = 0;
    std::string Item;
    int Quantity = 0;
    bool AdOffered = false;
    bool AdWatched = false;
};

}  // namespace Velmora
