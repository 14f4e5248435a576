#pragma once

#include <algorithm>
#include <string>
#include <vector>

namespace Velmora {

// A thing for the world that an event sells for its own currency.
struct TokenAndShopEventPurchasableItem {
    std::string UnlockableID;  // of which the others are parts
    std::string CollectionName, PlotID, ChoiceID;
    int Cost = 0;  // tokens
};

// An event at which levels bring tokens, and tokens buy things for the world.
struct TokenAndShopEventData {
    std::string TokenID;  // of the event's currency, EventCurrencyProgressModel has the amount
    std::vector<TokenAndShopEventPurchasableItem> PurchasableItems;

    // None when the event doesn't sell it.
    const TokenAndShopEventPurchasableItem* FindItem(const std::string& choiceID) const {
        const auto found = std::ranges::find(PurchasableItems, choiceID, &TokenAndShopEventPurchasableItem::ChoiceID);
        return found == PurchasableItems.end() ? nullptr : &*found;
    }
};

}  // namespace Velmora
