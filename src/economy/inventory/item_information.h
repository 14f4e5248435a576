/*
 * Pairs an item's id with a number and fixes the id strings that say which item is meant. An
 * ItemInformation accepts whatever string it is given as its id; the constants below are what such
 * an id is compared with, and the arrays at the end group some of them by kind. Nothing here
 * checks that an id is known.
 */
#pragma once

#include <array>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/base/describe.h"

namespace Velmora {

// Some number of one item: a reward, a price, what a bundle holds, what the player has.
struct ItemInformation {
    std::string ItemID;
    int Quantity = 0;  // seconds for items that are unlimited for a time

    // An id of "Coin" with 500 gives "Coin (500)". This is the bare id; labels in the player's
    // language come from ItemInformationUtils.
    std::string ToString() const { return fmt::format("{} ({})", ItemID, Quantity); }
    // Both fields count, so 5 of an item differ from 6 of the same item.
    bool operator==(const ItemInformation&) const = default;
    DESCRIBE(ItemInformation, (), ItemID, Quantity)
};

// The ids of everything that is counted. They are compared exactly.
struct ItemBankTypes {
    static constexpr const char* k_coin = "Coin";
    static constexpr const char* k_lives = "Heart";
    static constexpr const char* k_star = "Star";
    static constexpr const char* k_energy = "Energy";
    static constexpr const char* k_vault = "Vault";
    static constexpr const char* k_infiniteLives = "InfiniteLives";
    static constexpr const char* k_zeveTrophy = "Trophy";

    static constexpr const char* k_boostM3InGameRemoveOne = "BoostM3InGameRemoveOne";
    static constexpr const char* k_boostM3InGameRemoveMultiple = "BoostM3InGameRemoveMultiple";
    static constexpr const char* k_boostM3InGameFreeSwap = "BoostM3InGameFreeSwap";
    // The constant's name and its text differ here, so an id can't be worked out from the name.
    static constexpr const char* k_boostM3PreGameDoubleRocket = "BoostM3PreGameDoubleRocketBombs";
    static constexpr const char* k_boostM3PreGameAreaBomb = "BoostM3PreGameLineAreaBombs";
    static constexpr const char* k_boostM3PreGameColourBomb = "BoostM3PreGameColourBomb";
    // The word "Unlimited" in these ids matters: GetLocalisedItemQuantity() searches for it to
    // show the quantity as a time.
    static constexpr const char* k_boostM3PreGameDoubleRocketUnlimited = "BoostM3PreGameDoubleRocketBombsUnlimited";
    static constexpr const char* k_boostM3PreGameAreaBombUnlimited = "BoostM3PreGameLineAreaBombsUnlimited";
    static constexpr const char* k_boostM3PreGameColourBombUnlimited = "BoostM3PreGameColourBombUnlimited";

    static constexpr const char* k_rewardableExtraMove = "RewardableExtraMove";
    static constexpr const char* k_rewardableHorizontalLineBomb = "RewardableHorizontalLineBomb";
    static constexpr const char* k_rewardableVerticalLineBomb = "RewardableVerticalLineBomb";
    static constexpr const char* k_rewardableTargetBomb = "RewardableTargetBomb";

    // The size is written out: a fourth id needs a 4 here, and a size above the number of entries
    // would leave empty views at the end.
    static constexpr std::array<std::string_view, 3> k_unlimitedBoostTypes{
        k_boostM3PreGameDoubleRocketUnlimited, k_boostM3PreGameAreaBombUnlimited, k_boostM3PreGameColourBombUnlimited};
    static constexpr std::array<std::string_view, 6> k_limitedBoostTypes{
        k_boostM3InGameRemoveOne,     k_boostM3InGameRemoveMultiple, k_boostM3InGameFreeSwap,
        k_boostM3PreGameDoubleRocket, k_boostM3PreGameAreaBomb,      k_boostM3PreGameColourBomb};
    static constexpr std::array<std::string_view, 1> k_coinTypes{k_coin};
};

}  // namespace Velmora
