/*
 * Reads and changes the player's item counts through the item manager and tells those who
 * registered. An addition goes through AdditionFor, which turns seconds of an unlimited item into
 * a stored amount or holds them back, then to the manager, then to Announce, which raises the
 * event, the callbacks and the views in that order. Shown values live in a map of their own;
 * passing false for fireViewEvents leaves them behind, to be moved later.
 */
#include "economy/player/player_inventory.h"

#include "core/utils/log_utils.h"
#include "economy/player/unlimited_inventory_items_processor.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

namespace {

// Shaped like the manager's own errors, so that a missing manager goes through Announce just as a
// refused change does.
const std::vector<std::string> k_notLoaded{"The inventory is not loaded yet"};

// The change is made by then. A listener that fails must not make it look as if it were not: it would be made again.
template <class Raise>
void Tell(const std::string& itemId, Raise raise) {
    LogUtils::Tell("telling of a change of " + itemId, raise);
}

}  // namespace

std::optional<int> PlayerInventory::TryGetItemQuantity(const std::string& itemId) const {
    ItemManager* manager = m_itemManagerProvider.ItemManager();
    const ItemInstance* item = manager ? manager->FetchInstanceMatchingDefinition(itemId) : nullptr;
    return item ? std::optional(item->Quantity()) : std::nullopt;
}

std::optional<ItemInformation> PlayerInventory::TryGetItemInformation(const std::string& itemId) const {
    const auto quantity = TryGetItemQuantity(itemId);
    return quantity ? std::optional(ItemInformation{itemId, *quantity}) : std::nullopt;
}

bool PlayerInventory::IsItemSecondsEncoded(const std::string& itemId) const {
    return m_unlimitedItemsProcessor.ItemIsUnlimited(itemId);
}

// An ordinary item gets its amount as it is. A paused unlimited one gets {0, amount}: all its
// seconds wait in the buffer. Otherwise the seconds become whatever moves the stored end far
// enough, which may be more than was asked.
PlayerInventory::Addition PlayerInventory::AdditionFor(const std::string& itemId, int amount) const {
    if (!m_unlimitedItemsProcessor.ItemIsUnlimited(itemId)) return {amount, 0};
    if (m_unlimitedItemsProcessor.IsUnlimitedPaused(itemId)) return {0, amount};
    return {m_unlimitedItemsProcessor.GetSecondsEncodedAmount(itemId, amount), 0};
}

bool PlayerInventory::CanPay(const std::vector<ItemInformation>& price) const {
    std::map<std::string, std::int64_t> due;
    for (const auto& [itemId, amount] : price) {
        // Adds up what is due per item, so two parts of 3 fail against a stock of 5 at the second:
        // 5 < 6. An unknown item counts as 0 and passes only with a price of 0.
        if (amount < 0 || TryGetItemQuantity(itemId).value_or(0) < (due[itemId] += amount)) return false;
    }
    return true;
}

bool PlayerInventory::TryExchange(const std::vector<ItemInformation>& price, const std::vector<ItemInformation>& goods,
                                  bool fireViewEvents) {
    ItemManager* manager = m_itemManagerProvider.ItemManager();
    if (!manager || !CanPay(price)) return false;

    // The same item may come twice, and each part of an unlimited period counts from the end of the one before.
    std::map<std::string, int> sums;
    for (const auto& [itemId, amount] : goods) {
        if (amount < 0) return false;
        // Two gifts of 60 s to a period that ended at 100, when it is now 1000, make one of 120
        // and a change of 1020. Worked out apart they would be 960 each and count the gap of 900
        // twice.
        sums[itemId] += amount;
    }
    // What is held back stands in the save.
    const engine::JointWrite together;
    InventoryTransactionBuilder transaction = manager->NewTransaction();
    std::vector<ItemInformation> changes;
    std::vector<ItemInformation> heldBack;
    for (const auto& [itemId, amount] : price) {
        transaction.Take(itemId, amount);
        changes.push_back({itemId, -amount});
    }
    for (const auto& [itemId, sum] : sums) {
        const Addition addition = AdditionFor(itemId, sum);
        transaction.Give(itemId, addition.amount);
        changes.push_back({itemId, addition.amount});
        if (addition.heldBack > 0) heldBack.push_back({itemId, addition.heldBack});
    }
    const auto errors = transaction.TryPerform();
    for (const auto& error : errors) LogUtils::ErrorLog(error);
    // Nothing has been held back or announced up to here, so a refusal leaves only its log
    // entries.
    if (!errors.empty()) return false;
    for (const auto& [itemId, seconds] : heldBack) m_unlimitedItemsProcessor.BufferPausedItemDuration(itemId, seconds);
    // Told only when the whole exchange is done, so that no listener sees a price taken without
    // its goods. A paused item is announced with a change of 0.
    for (const auto& [itemId, change] : changes) Announce(itemId, change, {}, fireViewEvents);
    return true;
}

std::optional<ItemInformation> PlayerInventory::AddItemToInventory(const std::string& itemId, int amount,
                                                                   bool fireViewEvents) {
    const engine::JointWrite together;
    const Addition addition = AdditionFor(itemId, amount);
    ItemManager* manager = m_itemManagerProvider.ItemManager();
    const auto errors = manager ? manager->TryAddItem(itemId, addition.amount) : k_notLoaded;
    if (errors.empty() && addition.heldBack != 0)
        m_unlimitedItemsProcessor.BufferPausedItemDuration(itemId, addition.heldBack);
    return Announce(itemId, addition.amount, errors, fireViewEvents);
}

std::optional<ItemInformation> PlayerInventory::SubtractItemFromInventory(const std::string& itemId, int amount,
                                                                          bool fireViewEvents) {
    ItemManager* manager = m_itemManagerProvider.ItemManager();
    // No conversion here: for an unlimited item the amount comes straight off the stored end, and
    // the pause tracker counts on that.
    return Announce(itemId, -amount, manager ? manager->TryRemoveItem(itemId, amount) : k_notLoaded, fireViewEvents);
}

std::optional<ItemInformation> PlayerInventory::Announce(const std::string& itemId, int change,
                                                         const std::vector<std::string>& errors, bool fireViewEvents) {
    for (const auto& error : errors) LogUtils::ErrorLog(error);
    if (errors.empty()) Tell(itemId, [&] { OnItemQuantityChangedEvent(itemId, change); });
    // Read after the event, so that changes made by its listeners are included. After a refused
    // change the callbacks still get the present quantity.
    const auto item = TryGetItemInformation(itemId);
    if (item) {
        Fire(m_onInventoryChangedCallbacks, *item);
        if (fireViewEvents) OverrideItemInventoryViews(itemId, item->Quantity);
    }
    return item;
}

void PlayerInventory::Fire(const Callbacks& callbacks, const ItemInformation& item) {
    const auto found = callbacks.find(item.ItemID);
    if (found != callbacks.end()) Tell(item.ItemID, [&] { found->second(item); });
}

void PlayerInventory::Remove(Callbacks& callbacks, const std::string& itemId, const void* owner) {
    const auto found = callbacks.find(itemId);
    if (found != callbacks.end()) found->second.RemoveAll(owner);
}

std::optional<int> PlayerInventory::TryGetItemViewValue(const std::string& itemId) const {
    const auto found = m_cachedViewValues.find(itemId);
    return found == m_cachedViewValues.end() ? std::nullopt : std::optional(found->second);
}

void PlayerInventory::OverrideItemInventoryViews(const std::string& itemId, int value) {
    const auto found = m_cachedViewValues.find(itemId);
    if (found == m_cachedViewValues.end()) return;
    found->second = value;
    Fire(m_inventoryViewCallbacks, {itemId, value});
}

void PlayerInventory::AddItemToInventoryViews(const std::string& itemId, int amount) {
    // Counts from the shown value, not the real one: with 15 owned and 10 shown, 5 more bring the
    // view to 15.
    if (const auto shown = TryGetItemViewValue(itemId)) OverrideItemInventoryViews(itemId, *shown + amount);
}

void PlayerInventory::SyncViewsWithInventory(const std::string& itemId) {
    const auto item = TryGetItemInformation(itemId);
    if (!item) return;
    m_cachedViewValues[itemId] = item->Quantity;
    Fire(m_inventoryViewCallbacks, *item);
}

void PlayerInventory::SyncAllViewsWithInventory() {
    for (const auto& [itemId, callbacks] : m_inventoryViewCallbacks) {
        // Removing a callback leaves its empty event in the map; such items are skipped.
        if (!callbacks.IsEmpty()) SyncViewsWithInventory(itemId);
    }
}

}  // namespace Velmora
