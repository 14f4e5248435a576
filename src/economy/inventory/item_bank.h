#pragma once

#include <algorithm>
#include <optional>
#include <string>

#include "economy/inventory/item_information.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// A plain count of items that follows no rules and is stored nowhere.
class ItemBank {
public:
    static ItemBank CreateNewBank() {
        ItemBank bank;
        bank.m_bank = {{ItemBankTypes::k_coin, 50}, {ItemBankTypes::k_star, 2}, {ItemBankTypes::k_lives, 2}};
        return bank;
    }
    void Initialise() { m_bank.clear(); }

    std::optional<ItemInformation> GetItemInformation(const std::string& itemId) const {
        const int* quantity = m_bank.Find(itemId);
        return quantity ? std::optional(ItemInformation{itemId, *quantity}) : std::nullopt;
    }
    // None when the item is not there and must not be made.
    std::optional<ItemInformation> AddItemToBank(const std::string& itemId, int amount, bool createWhenAbsent) {
        if (!createWhenAbsent && !m_bank.contains(itemId)) return std::nullopt;
        return ItemInformation{itemId, m_bank[itemId] += amount};
    }
    ItemInformation SubtractItemFromBank(const std::string& itemId, int amount, bool allowBelowZero) {
        int& quantity = m_bank[itemId];
        quantity = allowBelowZero ? quantity - amount : std::max(0, quantity - amount);
        return {itemId, quantity};
    }
    void RemoveItemFromBank(const std::string& itemId) { m_bank.erase(itemId); }

private:
    engine::OrderedMap<std::string, int> m_bank;
};

}  // namespace Velmora
