#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "economy/inventory/item_manager_provider.h"
#include "engine/base/event.h"

namespace Velmora {

class UnlimitedInventoryItemsProcessor;

// What the player has, as the game asks for it and changes it. Beside the real quantities it keeps those that the
// interface shows, which may lag behind until a reward has flown to its counter. Main thread only.
class PlayerInventory : public engine::Tracked {
public:
    PlayerInventory(ItemManagerProvider& itemManagerProvider, UnlimitedInventoryItemsProcessor& unlimitedItemsProcessor)
        : m_itemManagerProvider(itemManagerProvider), m_unlimitedItemsProcessor(unlimitedItemsProcessor) {}

    // After every change that was made: the item's id and how much came (or went, below zero).
    engine::Event<const std::string&, int> OnItemQuantityChangedEvent;

    // None while the inventory is not loaded, and for unknown items.
    std::optional<int> TryGetItemQuantity(const std::string& itemId) const;
    std::optional<ItemInformation> TryGetItemInformation(const std::string& itemId) const;
    bool IsValidItemID(const std::string& itemId) const { return TryGetItemQuantity(itemId).has_value(); }
    bool IsItemSecondsEncoded(const std::string& itemId) const;

    // Buys, refills and gives: takes the whole price and gives all goods, or changes nothing. False when the player
    // can't pay in full, or when the inventory refuses a part (an item that this build doesn't know, more than is
    // allowed). What is unlimited for a time is given in seconds. Either list may be empty; the change is stored as
    // one.
    //
    //     if (!inventory.TryExchange({{ItemBankTypes::k_star, 2}}, {})) return ShowOutOfStars();
    [[nodiscard]] bool TryExchange(const std::vector<ItemInformation>& price, const std::vector<ItemInformation>& goods,
                                   bool fireViewEvents = true);

    // Both give what the player has then. A refused change is logged and alters nothing.
    // Taking more than there is takes what there is: ask first.
    std::optional<ItemInformation> AddItemToInventory(const std::string& itemId, int amount, bool fireViewEvents);
    std::optional<ItemInformation> SubtractItemFromInventory(const std::string& itemId, int amount,
                                                             bool fireViewEvents);

    // Called with what the player has, whenever the item changes. Falls silent with its owner.
    template <class Owner, class Handler>
    void RegisterInventoryCallback(const std::string& itemId, Owner* owner, Handler handler) {
        m_onInventoryChangedCallbacks[itemId].Add(owner, handler);
    }
    void RemoveInventoryCallback(const std::string& itemId, const void* owner) {
        Remove(m_onInventoryChangedCallbacks, itemId, owner);
    }
    // Called with what the interface is to show.
    template <class Owner, class Handler>
    void RegisterInventoryViewCallback(const std::string& itemId, Owner* owner, Handler handler) {
        InitItemView(itemId, TryGetItemQuantity(itemId).value_or(0));
        m_inventoryViewCallbacks[itemId].Add(owner, handler);
    }
    void RemoveInventoryViewCallback(const std::string& itemId, const void* owner) {
        Remove(m_inventoryViewCallbacks, itemId, owner);
    }

    // Shown values exist from the first view on; items without a view are passed over.
    std::optional<int> TryGetItemViewValue(const std::string& itemId) const;
    void InitItemView(const std::string& itemId, int initialValue) {
        m_cachedViewValues.try_emplace(itemId, initialValue);
    }
    void OverrideItemInventoryViews(const std::string& itemId, int value);
    void AddItemToInventoryViews(const std::string& itemId, int amount);
    void SyncViewsWithInventory(const std::string& itemId);
    void SyncAllViewsWithInventory();

private:
    // Kept in place while handlers add others.
    using Callbacks = std::map<std::string, engine::Event<const ItemInformation&>>;

    bool CanPay(const std::vector<ItemInformation>& price) const;
    // What must be added to the stored quantity, and what waits until the player may use the item.
    struct Addition {
        int amount = 0;
        int heldBack = 0;
    };
    Addition AdditionFor(const std::string& itemId, int amount) const;
    std::optional<ItemInformation> Announce(const std::string& itemId, int change,
                                            const std::vector<std::string>& errors, bool fireViewEvents);
    static void Fire(const Callbacks& callbacks, const ItemInformation& item);
    static void Remove(Callbacks& callbacks, const std::string& itemId, const void* owner);

    ItemManagerProvider& m_itemManagerProvider;
    UnlimitedInventoryItemsProcessor& m_unlimitedItemsProcessor;
    Callbacks m_onInventoryChangedCallbacks;
    Callbacks m_inventoryViewCallbacks;
    std::map<std::string, int> m_cachedViewValues;
};

}  // namespace Velmora
