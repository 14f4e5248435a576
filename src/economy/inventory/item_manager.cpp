/*
 * Loads the catalog and the inventory from the provider and carries out transactions on them. A
 * builder collects gives and takes, nets them per item and hands them over once; the manager then
 * validates everything, limits the amounts, changes the items, records the transaction, saves, and
 * tells the listeners last. Nothing is changed before validation has passed as a whole. A failed
 * load is kept in m_criticalTamper, and from then on the fetch methods throw, and validation with
 * them.
 */
#include "economy/inventory/item_manager.h"

#include <limits>

#include "economy/inventory/offline_inventory_provider.h"
#include "engine/base/log.h"

namespace Velmora {

namespace {

// Nobody can have more than fits, but nobody loses everything by having too much.
int Sum(int a, std::int64_t b) {
    // The second operand is 64 bits wide, so the addition can't overflow before it is clamped.
    const std::int64_t sum = a + b;
    return static_cast<int>(
        std::clamp<std::int64_t>(sum, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

void Append(std::vector<std::string>& list, std::vector<std::string> more) {
    list.insert(list.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

}  // namespace

InventoryTransactionBuilder& InventoryTransactionBuilder::Give(const std::string& itemId, int amount) {
    int& entry = m_tables.giveTable[itemId];
    entry = Sum(entry, amount);
    return *this;
}

InventoryTransactionBuilder& InventoryTransactionBuilder::Take(const std::string& itemId, int amount) {
    int& entry = m_tables.takeTable[itemId];
    entry = Sum(entry, amount);
    return *this;
}

std::vector<std::string> InventoryTransactionBuilder::TryPerform() {
    if (!m_manager) return {"Transaction has already been executed or was created improperly"};
    Net();
    // The manager is let go before the transaction runs, so a builder whose transaction was
    // refused can't be tried again either.
    return std::exchange(m_manager, nullptr)->PerformTransaction(std::move(m_tables));
}

// What is given and taken of the same item is set off against each other.
void InventoryTransactionBuilder::Net() {
    // Taking 900 and giving 100 of one item leaves a take of 800; taking 100 and giving 900 leaves
    // a give of 800. Equal amounts leave a give of 0. Afterwards no item is in both tables, so
    // PerformTransaction() changes each item once.
    InventoryTransaction::Table takes;
    for (const auto& [itemId, take] : m_tables.takeTable) {
        int* give = m_tables.giveTable.Find(itemId);
        if (!give) {
            takes[itemId] = take;
        } else if (*give < take) {
            takes[itemId] = Sum(take, -std::int64_t{*give});
            m_tables.giveTable.erase(itemId);
        } else {
            *give = Sum(*give, -std::int64_t{take});
        }
    }
    m_tables.takeTable = std::move(takes);
}

ItemManager::ItemManager(std::unique_ptr<IInventoryProvider> provider)
    : m_inventoryProvider(std::move(provider)), m_accumulativeIncrementsTracker(*this) {
    // What the tracker reports is passed on, so listeners need only InventoryChanged.
    m_accumulativeIncrementsTracker.AccumulativeInventoryChanged.Add(
        this, [this](const ItemInstance& item, int previous) { InventoryChanged(item, previous); });
}
ItemManager::ItemManager(const std::string& playerId)
    : ItemManager(std::make_unique<OfflineInventoryProvider>(playerId)) {}

void ItemManager::ThrowIfTampered() const {
    if (m_criticalTamper) throw InventoryTamperedException(true, m_criticalTamper);
}

const ItemDefinition* ItemManager::FetchDefinition(std::string_view itemId) const {
    ThrowIfTampered();
    // The catalog shares ownership of the definition, so the bare pointer outlives this call, but
    // it must not be kept across a reload.
    return m_catalogState ? m_catalogState->Find(itemId).get() : nullptr;
}

ItemInstance* ItemManager::FetchInstanceMatchingDefinition(std::string_view itemId) {
    ThrowIfTampered();
    // Points into the state's vector: adding an item or replacing the state makes it invalid.
    return m_inventoryState ? m_inventoryState->Find(itemId) : nullptr;
}

void ItemManager::SetInventoryState(InventoryState state) {
    m_inventoryState = std::move(state);
    // Either part may arrive first. Here the items get their rules if the catalog is already
    // there; otherwise ReloadCatalog() does it later.
    if (m_catalogState) m_inventoryState->UseCatalog(*m_catalogState);
    InventoryLoaded();
}

engine::Task<> ItemManager::ReloadData() {
    // The player may have given up what was damaged.
    m_criticalTamper = nullptr;
    co_await ReloadCatalog();
    co_await ReloadInventory();
}

engine::Task<> ItemManager::ReloadCatalog() {
    try {
        CatalogState catalog = co_await m_inventoryProvider->LoadCatalog();
        // Assigned only after the load has succeeded, so a failed one leaves the previous catalog
        // in place.
        m_catalogState = std::move(catalog);
        if (m_inventoryState) m_inventoryState->UseCatalog(*m_catalogState);
        CatalogLoaded();
    } catch (...) { RememberFailure("ReloadCatalog()"); }
}

engine::Task<> ItemManager::ReloadInventory() {
    try {
        InventoryState state = co_await m_inventoryProvider->LoadInventory();
        SetInventoryState(std::move(state));
    } catch (...) { RememberFailure("ReloadInventory()"); }
}

engine::Task<> ItemManager::ResetCatalogToDefault() {
    // This is no coroutine: the deletion happens during the call itself, before there is a task,
    // and what it throws reaches the caller directly.
    m_inventoryProvider->DeleteCatalog();
    return ReloadCatalog();
}
engine::Task<> ItemManager::ResetInventoryToDefault() {
    m_inventoryProvider->DeleteInventory();
    return ReloadInventory();
}

// Call this only from within a catch block: without a current exception, the rethrow below would
// end the program.
void ItemManager::RememberFailure(std::string_view doing) {
    m_criticalTamper = std::current_exception();
    engine::Log::CurrentException(fmt::format("Exception on {}", doing));
    try {
        throw;
    } catch (const InventoryTamperedException& tampered) {
        // ThrowIfTampered() wraps the cause in a new exception, so the cause itself is kept
        // instead of a wrapper within a wrapper.
        if (tampered.Inner()) m_criticalTamper = tampered.Inner();
    } catch (...) {}
}

std::vector<std::string> ItemManager::Validate(const InventoryTransaction& transaction) {
    std::vector<std::string> errors;
    for (const auto& [itemId, amount] : transaction.takeTable) {
        const ItemDefinition* definition = FetchDefinition(itemId);
        const ItemInstance* item = FetchInstanceMatchingDefinition(itemId);
        if (!definition) errors.push_back(fmt::format("Item {} is undefined", itemId));
        else if (!item) errors.push_back(fmt::format("Player does not have item {}", itemId));
        else Append(errors, definition->ValidateAmountChange(item->Quantity(), Sum(0, -std::int64_t{amount})));
    }
    for (const auto& [itemId, amount] : transaction.giveTable) {
        const ItemDefinition* definition = FetchDefinition(itemId);
        const ItemInstance* item = FetchInstanceMatchingDefinition(itemId);
        // Unlike a take, a give needs no existing item: a missing one counts as 0 and is added
        // later.
        if (!definition) errors.push_back(fmt::format("Item {} is undefined", itemId));
        else Append(errors, definition->ValidateAmountChange(item ? item->Quantity() : 0, amount));
    }
    return errors;
}

// No quantity ends below zero, whatever the rules allow. False when nothing is left to do.
bool ItemManager::ApplyImplicitLimits(InventoryTransaction& transaction) {
    const auto quantity = [this](const std::string& itemId) {
        const ItemInstance* item = m_inventoryState->Find(itemId);
        return item ? item->Quantity() : 0;
    };
    InventoryTransaction limited;
    for (const auto& [itemId, amount] : transaction.giveTable) {
        const int current = quantity(itemId);
        // A give can be negative. With 3 in stock, a give of -5 becomes -3; with none, it is
        // dropped.
        if (std::int64_t{current} + amount >= 0) limited.giveTable[itemId] = amount;
        else if (current != 0) limited.giveTable[itemId] = -current;
    }
    for (const auto& [itemId, amount] : transaction.takeTable) {
        const int current = quantity(itemId);
        // With 3 in stock, a take of 5 that the rules let through becomes 3.
        if (std::int64_t{current} - amount >= 0) limited.takeTable[itemId] = amount;
        else if (current != 0) limited.takeTable[itemId] = current;
    }
    transaction = std::move(limited);
    return !transaction.giveTable.empty() || !transaction.takeTable.empty();
}

void ItemManager::Save() {
    // While a JointSave lives, the save is only noted. The last one to end calls this again with
    // the count at 0, which stores the state and clears the note.
    m_isSaveDue = m_jointSaves > 0;
    if (!m_isSaveDue) m_inventoryProvider->SaveInventory(*m_inventoryState);
}

std::vector<std::string> ItemManager::PerformTransaction(InventoryTransaction transaction) {
    if (!IsReady()) return {"The inventory is not loaded yet"};
    if (auto errors = Validate(transaction); !errors.empty()) return errors;
    // Nothing left to do counts as success, but nothing is saved and no listener is called.
    if (!ApplyImplicitLimits(transaction)) return {};

    struct Change {
        std::string itemId;
        int previous;
    };
    std::vector<Change> changes;
    const auto change = [&](const std::string& itemId, std::int64_t amount) {
        ItemInstance* item = m_inventoryState->Find(itemId);
        const int previous = item ? item->Quantity() : 0;
        if (!item) item = &m_inventoryState->Add(ItemInstance(itemId), *m_catalogState);
        // The previous quantity includes what has grown, so the growth becomes part of the stored
        // number here.
        item->SetQuantity(Sum(previous, amount));
        changes.push_back({itemId, previous});
    };
    for (const auto& [itemId, amount] : transaction.takeTable) change(itemId, -std::int64_t{amount});
    for (const auto& [itemId, amount] : transaction.giveTable) change(itemId, amount);

    // Recorded before saving, so that the stored state holds the new quantities and their
    // transaction together.
    m_inventoryState->AddTransaction(std::move(transaction));
    Save();
    // Listeners may change the inventory themselves, so that each item is looked up anew.
    for (const auto& [itemId, previous] : changes) {
        // Listeners get a copy, since a reference into the list would dangle if one of them added
        // an item.
        if (const ItemInstance* item = m_inventoryState->Find(itemId)) InventoryChanged(ItemInstance(*item), previous);
    }
    return {};
}

}  // namespace Velmora
