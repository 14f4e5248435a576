#include "economy/inventory/offline_inventory_provider.h"

#include "core/persistence/files/file_system.h"
#include "core/persistence/json/json.h"
#include "core/utils/log_utils.h"
#include "engine/base/resources.h"

namespace Velmora {

namespace {

constexpr const char* k_inventoryFile = "inventory.data";
constexpr const char* k_catalogFile = "catalog.data";
constexpr const char* k_previous = ".previous";

std::string PathOf(const std::string& playerId, const char* file) {
    return playerId.empty() ? file : playerId + "/" + file;
}

template <class Document>
std::optional<Document> Parse(const std::string& text, const std::string& source) {
    try {
        return Json::Deserialize<Document>(text, source);
    } catch (const std::exception& error) {
        LogUtils::ErrorLog(error.what());
        return std::nullopt;
    }
}

// The document, or its version before when the file can't be read; none when there is neither.
template <class Document>
std::optional<Document> Load(const std::string& path) {
    const engine::Path file = FileSystem::GetPath(StorageType::Permanent, path);
    if (const auto text = engine::Files::Read(file)) {
        if (auto document = Parse<Document>(*text, file.string())) return document;
        engine::Files::SetAside(file, "the version before it is used");
    }
    const auto previous = engine::Files::Read(file.string() + k_previous);
    return previous ? Parse<Document>(*previous, file.string() + k_previous) : std::nullopt;
}

template <class Document>
void Save(const std::string& path, const Document& document) {
    const engine::Path file = FileSystem::GetPath(StorageType::Permanent, path);
    const engine::Path previous = file.string() + k_previous;
    std::error_code error;
    if (std::filesystem::exists(file, error)) {
        // Both names stand for the same file until the new one takes its place, so that there always is a whole one.
        std::filesystem::remove(previous, error);
        std::filesystem::create_hard_link(file, previous, error);
        if (error) std::filesystem::copy_file(file, previous, std::filesystem::copy_options::overwrite_existing, error);
    }
    engine::Files::Write(file, Json::Serialize(document, true, Json::Settings().NameEnumerations()));
}

bool Delete(const std::string& path) {
    const bool isThere = FileSystem::FileExists(StorageType::Permanent, path) ||
                         FileSystem::FileExists(StorageType::Permanent, path + k_previous);
    FileSystem::DeleteFile(StorageType::Permanent, path);
    FileSystem::DeleteFile(StorageType::Permanent, path + k_previous);
    return isThere;
}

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
        if (!item.Definition()) continue;
        const int before = item.Quantity();
        item.Definition()->EnsureQuantityConstraints(item);
        const int after = item.Quantity();
        if (after == before) continue;
        InventoryTransaction correction;
        if (after < before) correction.takeTable[item.DefinitionID] = before - after;
        else correction.giveTable[item.DefinitionID] = after - before;
        state.Transactions.push_back(std::move(correction));
        isChanged = true;
    }
    return isChanged;
}

bool GiveInitialAllocations(InventoryState& state, const CatalogState& catalog) {
    bool isChanged = false;
    for (const auto& definition : catalog.DefinitionList) {
        if (definition->InitialAllocation < 1 || state.Find(definition->ID)) continue;
        InventoryTransaction allocation;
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
        isChanged |= definition->InitializeItem(*item);
    }
    return isChanged;
}

}  // namespace

engine::Task<CatalogState> OfflineInventoryProvider::LoadCatalog() {
    const std::string path = PathOf(m_playerId, k_catalogFile);
    CatalogState builtIn = BuiltInCatalog();
    auto catalog = Load<CatalogState>(path);
    if (!catalog) {
        SaveCatalog(builtIn);
        co_return builtIn;
    }
    // Items that came with a newer version of the game, for players who began with an older one.
    for (const auto& definition : builtIn.DefinitionList) {
        if (!catalog->Find(definition->ID)) catalog->DefinitionList.push_back(definition);
    }
    co_return std::move(*catalog);
}

void OfflineInventoryProvider::SaveCatalog(const CatalogState& state) {
    Save(PathOf(m_playerId, k_catalogFile), state);
}
void OfflineInventoryProvider::SaveInventory(InventoryState& state) { SaveInventoryUninitialised(state, m_playerId); }
void OfflineInventoryProvider::DeleteCatalog() { Delete(PathOf(m_playerId, k_catalogFile)); }
void OfflineInventoryProvider::DeleteInventory() { Delete(PathOf(m_playerId, k_inventoryFile)); }

void OfflineInventoryProvider::SaveInventoryUninitialised(const InventoryState& state, const std::string& playerId) {
    Save(PathOf(playerId, k_inventoryFile), state);
}
bool OfflineInventoryProvider::DeleteInventoryStateUninitialised(const std::string& playerId) {
    return Delete(PathOf(playerId, k_inventoryFile));
}

engine::Task<InventoryState> OfflineInventoryProvider::LoadInventory() {
    auto state = Load<InventoryState>(PathOf(m_playerId, k_inventoryFile));
    if (!state && !m_playerId.empty()) {
        // From the time before the player was known.
        state = Load<InventoryState>(k_inventoryFile);
        if (state) {
            SaveInventory(*state);
            Delete(k_inventoryFile);
            co_return std::move(*state);
        }
    }
    if (!state) state.emplace();
    if (co_await ValidateAndFixState(*state)) SaveInventory(*state);
    co_return std::move(*state);
}

engine::Task<bool> OfflineInventoryProvider::ValidateAndFixState(InventoryState& state) {
    const CatalogState catalog = co_await LoadCatalog();
    state.UseCatalog(catalog);
    const bool isAllocated = GiveInitialAllocations(state, catalog);
    LogUtils::DebugLog(fmt::format("Initial allocation performed. Updated: {}", isAllocated));
    const bool isInitialized = InitializeItems(state, catalog);
    LogUtils::DebugLog(fmt::format("Items initialized. Updated: {}", isInitialized));
    const bool isFixed = EnsureConstraints(state);
    LogUtils::DebugLog(fmt::format("Item quantities fixed to respect constraints. Updated: {}", isFixed));
    if (state.Transactions.empty()) co_return isAllocated || isInitialized || isFixed;
    LogUtils::DebugLog(fmt::format("{} pending transactions found. Sync is needed", state.Transactions.size()));
    co_return true;
}

engine::Task<OfflineInventoryProvider::MergedState> OfflineInventoryProvider::MergeState(InventoryState newState,
                                                                                         bool preventTransactions) {
    const CatalogState catalog = co_await LoadCatalog();
    auto local = Load<InventoryState>(PathOf(m_playerId, k_inventoryFile));
    if (!local) local = Load<InventoryState>(k_inventoryFile);
    if (!local) local.emplace();

    MergedState merged;
    for (auto& item : newState.ItemList) {
        if (!merged.State.Find(item.DefinitionID)) merged.State.Add(std::move(item), catalog);
        else LogUtils::ErrorLog(fmt::format("item {} came twice; the first counts", item.DefinitionID));
    }

    // The order of the changes does not matter, only their sum: 10 coins, 30 spent and 50 won make 30.
    engine::OrderedMap<std::string, std::int64_t> changes;
    if (!preventTransactions) {
        for (const auto& transaction : local->Transactions) {
            for (const auto& [itemId, amount] : transaction.takeTable) changes[itemId] -= amount;
            for (const auto& [itemId, amount] : transaction.giveTable) changes[itemId] += amount;
        }
        // They stay unconfirmed, so that they are not lost when the next state comes without them.
        merged.State.Transactions = local->Transactions;
    }
    for (const auto& [itemId, change] : changes) {
        ItemInstance* item = merged.State.Find(itemId);
        if (!item && change <= 0) continue;
        if (!item) item = &merged.State.Add(ItemInstance(itemId), catalog);
        const std::int64_t quantity = item->Quantity() + change;
        item->SetQuantity(static_cast<int>(std::clamp<std::int64_t>(quantity, 0, std::numeric_limits<int>::max())));
    }
    // An item's own memory fits its quantity, so the local one only stands in where there is none.
    for (const auto& item : local->ItemList) {
        if (ItemInstance* known = merged.State.Find(item.DefinitionID)) known->MergeMetaData(item, false);
    }

    const bool isFixed = EnsureConstraints(merged.State);
    merged.IsSyncNeeded = isFixed || !local->Transactions.empty();
    co_return std::move(merged);
}

}  // namespace Velmora
