/*
 * Stores one player's catalog and inventory as files, repairs the inventory by the catalog's rules
 * and joins it with a state from elsewhere. Load and Save do the file work for both kinds of
 * document. ValidateAndFixState attaches the catalog, grants first amounts, initializes the items
 * and then corrects quantities, and that order matters. Grants and corrections are also recorded
 * as transactions, and MergeState sums up the stored ones to repeat them on the arriving state. An
 * empty player id stands for the file from before the player was known, which serves when the
 * player has none of his own.
 */
#include "economy/inventory/offline_inventory_provider.h"

#include <algorithm>

#include "core/persistence/files/file_system.h"
#include "core/persistence/json/json.h"
#include "core/utils/log_utils.h"
#include "economy/player/unlimited_inventory_items_processor.h"
#include "engine/base/resources.h"
#include "engine/base/storage/player_files.h"

namespace Velmora {

using engine::FileState;

namespace {

constexpr const char* k_inventoryFile = "inventory.data";
constexpr const char* k_catalogFile = "catalog.data";

engine::PlayerFile FileOf(const std::string& playerId, const char* file) {
    return engine::PlayerFile(FileSystem::GetPath(StorageType::Permanent, playerId.empty() ? "" : playerId) / file);
}

// Transactions alone are content too: changes that nobody has confirmed must be kept even when the
// item list is empty.
bool HasContent(const InventoryState& state) { return !state.ItemList.empty() || !state.Transactions.empty(); }

// A file without any item, or with one that has no name, is none that the game has written.
bool IsWhole(const InventoryState& state) {
    // The search finds nothing in an empty list, so a state with transactions only passes, while a
    // single nameless item rejects the whole file.
    return HasContent(state) && std::ranges::none_of(state.ItemList, &std::string::empty, &ItemInstance::DefinitionID);
}
// Load picks the overload by the type of its document. Even an empty catalog passes, because
// LoadCatalog fills it up with the built-in definitions.
bool IsWhole(const CatalogState&) { return true; }

// The callback answers whether a text can be used: it must parse to an object, deserialize and
// pass IsWhole. An exception counts as unusable and goes no further than the log. The document is
// assigned only after all checks, so a rejected text leaves the caller's object as it was.
template <class Document>
FileState Load(const engine::PlayerFile& file, Document& document) {
    return engine::PlayerFiles::Load(file, [&document](const std::string& text, const engine::Path& source) {
        try {
            const auto json = engine::ParseJson(text, source.string());
            if (!json.is_object()) return false;
            auto read = Json::Deserialize<Document>(json, source.string());
            if (!IsWhole(read)) return false;
            document = std::move(read);
            return true;
        } catch (const std::exception& error) {
            LogUtils::ErrorLog(error.what());
            return false;
        }
    });
}

template <class Document>
bool Save(const engine::PlayerFile& file, const Document& document) {
    // The lambda holds its own copy of the document, so it doesn't depend on the caller's state
    // being there, or being unchanged, when the text is made.
    return engine::PlayerFiles::Save(
        file, [document] { return Json::Serialize(document, true, Json::Settings().NameEnumerations()); });
}

// A missing resource costs only a warning. The blank catalog has no definitions, so by itself it
// leads to no grants and no new items.
CatalogState BuiltInCatalog() {
    const auto text = engine::Resources::Text(OfflineInventoryProvider::k_defaultCatalog);
    if (text) return Json::Deserialize<CatalogState>(*text, OfflineInventoryProvider::k_defaultCatalog);
    LogUtils::WarningLog(
        fmt::format("Couldn't load defaults for Inventory, using blank defaults - to configure defaults add a "
                    "file Resources/{}.txt",
                    OfflineInventoryProvider::k_defaultCatalog));
    return {};
}

// The player's quantities must follow the rules; every correction is a change like any other.
bool EnsureConstraints(InventoryState& state) {
    bool isChanged = false;
    for (auto& item : state.ItemList) {
        // An item without a definition has no rules to follow and keeps its quantity.
        if (!item.Definition()) continue;
        const int before = item.Quantity();
        item.Definition()->EnsureQuantityConstraints(item);
        const int after = item.Quantity();
        if (after == before) continue;
        InventoryTransaction correction;
        // The tables hold positive amounts, and the table tells the direction: a correction from
        // 12 to 10 takes 2, one from 0 to 5 gives 5.
        if (after < before) correction.takeTable[item.DefinitionID] = before - after;
        else correction.giveTable[item.DefinitionID] = after - before;
        state.Transactions.push_back(std::move(correction));
        isChanged = true;
    }
    return isChanged;
}

// Only an item without an entry gets its grant. A player who has spent everything still has the
// entry with quantity 0 and gets nothing again. This must run before InitializeItems, which makes
// an entry for every definition and would leave nobody to grant to.
bool GiveInitialAllocations(InventoryState& state, const CatalogState& catalog) {
    bool isChanged = false;
    for (const auto& definition : catalog.DefinitionList) {
        if (definition->InitialAllocation < 1 || state.Find(definition->ID)) continue;
        InventoryTransaction allocation;
        // The grant is recorded as well as applied, so that MergeState can repeat it on a state
        // that comes without it.
        allocation.giveTable[definition->ID] = definition->InitialAllocation;
        state.Transactions.push_back(std::move(allocation));
        state.Add(ItemInstance(definition->ID), catalog).SetQuantity(definition->InitialAllocation);
        isChanged = true;
    }
    return isChanged;
}

bool InitializeItems(InventoryState& state, const CatalogState& catalog) {
    bool isChanged = false;
    for (const auto& definition : catalog.DefinitionList) {
        ItemInstance* item = state.Find(definition->ID);
        if (!item) {
            item = &state.Add(ItemInstance(definition->ID), catalog);
            isChanged = true;
        }
        // The operator doesn't short-circuit, so InitializeItem runs for each item even after an
        // earlier one has changed.
        isChanged |= definition->InitializeItem(*item);
    }
    return isChanged;
}

// Such a quantity is the moment at which a period ends. Half an hour from now on is no small change of one that ended
// long ago, so moments can't be added up.
void KeepLaterEnd(InventoryState& merged, ItemInstance& item, const InventoryState& local) {
    // Kept before the item changes, since the remaining transaction is measured from it.
    const int theirs = item.quantity;
    const auto mine = std::ranges::find(local.ItemList, item.DefinitionID, &ItemInstance::DefinitionID);
    if (mine != local.ItemList.end()) item.SetQuantity(std::max(theirs, mine->quantity));
    // What stays unconfirmed leads from their end to this one.
    for (InventoryTransaction& transaction : merged.Transactions) {
        // Only this item's share is removed; other items in the same transaction keep theirs.
        transaction.giveTable.erase(item.DefinitionID);
        transaction.takeTable.erase(item.DefinitionID);
    }
    // With their end at 1000 and the local one at 1600, the item gets 1600 and a give of 600 stays
    // pending. With theirs at 2000 the item keeps 2000 and nothing is pending for it.
    if (item.quantity > theirs) merged.Transactions.push_back({{{item.DefinitionID, item.quantity - theirs}}, {}});
}

}  // namespace

engine::Task<CatalogState> OfflineInventoryProvider::LoadCatalog() {
    const engine::PlayerFile file = FileOf(m_playerId, k_catalogFile);
    CatalogState catalog = BuiltInCatalog();
    CatalogState stored;
    const FileState state = Load(file, stored);
    // The rules ship with the game, so a file that can't be used costs the player nothing.
    if (state == FileState::Damaged) engine::PlayerFiles::GiveUp(file);
    if (state != FileState::Whole) co_return catalog;
    // After this line, catalog holds the definitions that win and stored those that only fill
    // gaps. With A and B built in and B and C stored, the result has A, B and C either way; the
    // swap decides whose B counts.
    if (IsStoredCatalogTold()) std::swap(catalog, stored);
    // Items that only the other one knows, such as those that came with a newer version of the game.
    for (const auto& definition : stored.DefinitionList) {
        if (!catalog.Find(definition->ID)) catalog.DefinitionList.push_back(definition);
    }
    co_return catalog;
}

void OfflineInventoryProvider::SaveCatalog(const CatalogState& state) {
    Save(FileOf(m_playerId, k_catalogFile), state);
}
void OfflineInventoryProvider::SaveInventory(InventoryState& state) { SaveInventoryUninitialised(state, m_playerId); }
void OfflineInventoryProvider::DeleteCatalog() {
    const engine::PlayerFile file = FileOf(m_playerId, k_catalogFile);
    // Deleting waits for the disk.
    if (engine::PlayerFiles::Exists(file)) engine::PlayerFiles::Delete(file);
}
void OfflineInventoryProvider::DeleteInventory() { DeleteInventoryStateUninitialised(m_playerId); }

bool OfflineInventoryProvider::SaveInventoryUninitialised(const InventoryState& state, const std::string& playerId) {
    // An empty state counts as saved without touching the file. Written out, it would be refused
    // by IsWhole at the next load.
    return !HasContent(state) || Save(FileOf(playerId, k_inventoryFile), state);
}
bool OfflineInventoryProvider::DeleteInventoryStateUninitialised(const std::string& playerId) {
    const engine::PlayerFile file = FileOf(playerId, k_inventoryFile);
    // Asked before deleting, as the answer is gone afterwards. The result tells that there was a
    // file, not that deleting it worked.
    const bool isThere = engine::PlayerFiles::Exists(file);
    engine::PlayerFiles::Delete(file);
    return isThere;
}

FileState OfflineInventoryProvider::ExamineInventory(const std::string& playerId) {
    InventoryState state;
    const FileState found = Load(FileOf(playerId, k_inventoryFile), state);
    // Then the file from the time before the player was known takes its place.
    return found == FileState::Missing && !playerId.empty() ? ExamineInventory("") : found;
}
void OfflineInventoryProvider::GiveUpInventory(const std::string& playerId) {
    // These are the two files that ExamineInventory may have looked at. Each is given up only if
    // it is left alone, so the other one stays.
    for (const engine::PlayerFile& file : {FileOf(playerId, k_inventoryFile), FileOf("", k_inventoryFile)}) {
        if (engine::PlayerFiles::IsLeftAlone(file.path)) engine::PlayerFiles::GiveUp(file);
    }
}

bool OfflineInventoryProvider::HasFallenBack(const std::string& playerId) {
    return engine::PlayerFiles::HasFallenBack(FileOf(playerId, k_inventoryFile));
}

// None when there is no file. One that can't be read must not be taken for a new player's.
std::optional<InventoryState> OfflineInventoryProvider::LoadStored(const std::string& playerId) {
    InventoryState state;
    const FileState found = Load(FileOf(playerId, k_inventoryFile), state);
    if (found == FileState::Missing) return std::nullopt;
    // The exception keeps LoadInventory from going on with an empty state, which would receive the
    // first grants and then be saved in place of the player's goods.
    if (found != FileState::Whole) throw InventoryTamperedException(true);
    return state;
}

bool OfflineInventoryProvider::HasPendingChanges() const {
    // This reads the file, so changes that exist only in memory and were not saved yet don't show
    // here.
    const auto state = LoadStored(m_playerId);
    return state && !state->Transactions.empty();
}

void OfflineInventoryProvider::ForgetPendingChanges() {
    auto state = LoadStored(m_playerId);
    if (!state || state->Transactions.empty()) return;
    // The quantities already include these changes, so clearing the list takes nothing from the
    // player.
    state->Transactions.clear();
    SaveInventoryUninitialised(*state, m_playerId);
}

engine::Task<InventoryState> OfflineInventoryProvider::LoadInventory() {
    auto state = LoadStored(m_playerId);
    if (!state && !m_playerId.empty()) {
        // From the time before the player was known.
        state = LoadStored("");
        if (state) {
            // The old file goes only after the new one was accepted and the due writes have
            // succeeded. Otherwise it stays, and the next load either finds the player's own file
            // first or takes this path again.
            if (SaveInventoryUninitialised(*state, m_playerId) && engine::PlayerFiles::WriteDue())
                DeleteInventoryStateUninitialised("");
            co_return std::move(*state);
        }
    }
    // With no file at all this is a new player, whose empty state is filled by the step below.
    if (!state) state.emplace();
    const auto fixing = ValidateAndFixState(*state);
    if (co_await fixing) SaveInventory(*state);
    co_return std::move(*state);
}

engine::Task<bool> OfflineInventoryProvider::ValidateAndFixState(InventoryState& state) {
    // The qualified name bypasses an override in a derived provider, so the catalog comes from the
    // files and the resources here.
    const CatalogState catalog = co_await OfflineInventoryProvider::LoadCatalog();
    state.UseCatalog(catalog);
    const bool isAllocated = GiveInitialAllocations(state, catalog);
    LogUtils::DebugLog(fmt::format("Initial allocation performed. Updated: {}", isAllocated));
    const bool isInitialized = InitializeItems(state, catalog);
    LogUtils::DebugLog(fmt::format("Items initialized. Updated: {}", isInitialized));
    // This comes last so that it also covers what was just granted. A grant of 10 under a limit of
    // 5 leaves a give of 10 and a take of 5, which add up to the 5 that the player has.
    const bool isFixed = EnsureConstraints(state);
    LogUtils::DebugLog(fmt::format("Item quantities fixed to respect constraints. Updated: {}", isFixed));
    // Pending transactions make the result true even when this run has changed nothing.
    if (state.Transactions.empty()) co_return isAllocated || isInitialized || isFixed;
    LogUtils::DebugLog(fmt::format("{} pending transactions found. Sync is needed", state.Transactions.size()));
    co_return true;
}

engine::Task<OfflineInventoryProvider::MergedState> OfflineInventoryProvider::MergeState(InventoryState newState,
                                                                                         bool preventTransactions) {
    const CatalogState catalog = co_await OfflineInventoryProvider::LoadCatalog();
    auto local = LoadStored(m_playerId);
    if (!local) local = LoadStored("");
    if (!local) local.emplace();

    // Only the items of the arriving state are taken over, not its transactions.
    MergedState merged;
    for (auto& item : newState.ItemList) {
        // The item is moved only when it is new, so the error branch can still read its name.
        if (!merged.State.Find(item.DefinitionID)) merged.State.Add(std::move(item), catalog);
        else LogUtils::ErrorLog(fmt::format("item {} came twice; the first counts", item.DefinitionID));
    }

    // The order of the changes does not matter, only their sum: 10 coins, 30 spent and 50 won make 30.
    engine::OrderedMap<std::string, std::int64_t> changes;
    if (!preventTransactions) {
        for (const auto& transaction : local->Transactions) {
            // The sums are 64 bits wide because several int amounts together can exceed an int.
            for (const auto& [itemId, amount] : transaction.takeTable) changes[itemId] -= amount;
            for (const auto& [itemId, amount] : transaction.giveTable) changes[itemId] += amount;
        }
        // They stay unconfirmed, so that they are not lost when the next state comes without them.
        merged.State.Transactions = local->Transactions;
    }
    for (const auto& [itemId, change] : changes) {
        ItemInstance* item = merged.State.Find(itemId);
        // A loss of something the arriving state doesn't hold has nothing to be taken from, so no
        // entry is made for it.
        if (!item && change <= 0) continue;
        if (!item) item = &merged.State.Add(ItemInstance(itemId), catalog);
        if (change > 0 && UnlimitedInventoryItemsProcessor::ItemIsUnlimited(itemId)) {
            KeepLaterEnd(merged.State, *item, *local);
            continue;
        }
        const std::int64_t quantity = item->Quantity() + change;
        // Clamped before narrowing: 20 with a change of -30 becomes 0 rather than -10, and a sum
        // above the int range stops at its maximum.
        item->SetQuantity(static_cast<int>(std::clamp<std::int64_t>(quantity, 0, std::numeric_limits<int>::max())));
    }
    // An item's own memory fits its quantity, so the local one only stands in where there is none.
    for (const auto& item : local->ItemList) {
        // Items that only the local list has are not added here; without a pending gain they stay
        // out of the merged state.
        if (ItemInstance* known = merged.State.Find(item.DefinitionID)) known->MergeMetaData(item, false);
    }

    // Corrections go into the merged transactions and so stay pending like the player's own
    // changes.
    const bool isFixed = EnsureConstraints(merged.State);
    merged.IsSyncNeeded = isFixed || !local->Transactions.empty();
    co_return std::move(merged);
}

}  // namespace Velmora
