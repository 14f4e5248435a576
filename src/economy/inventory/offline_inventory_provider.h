#pragma once

#include <functional>
#include <optional>
#include <string>

#include "economy/inventory/inventory_provider.h"
#include "engine/base/storage/player_files.h"

namespace Velmora {

// Keeps the catalog and one player's inventory as files, brings a loaded inventory in line with the catalog, and joins
// it with a state that arrives from elsewhere. Works without any network; the backend's provider builds on it.
class OfflineInventoryProvider : public IInventoryProvider {
public:
    static constexpr const char* k_defaultCatalog = "Inventory/catalog.data";

    explicit OfflineInventoryProvider(std::string playerId) : m_playerId(std::move(playerId)) {}

    engine::Task<InventoryState> LoadInventory() override;
    void SaveInventory(InventoryState& state) override;
    engine::Task<CatalogState> LoadCatalog() override;
    virtual void SaveCatalog(const CatalogState& state);
    void DeleteCatalog() override;
    void DeleteInventory() override;
    engine::Task<> WaitForPendingTransactionsCompleteAsync() override { co_return; }
    void UpdatePlayerId(const std::string& playerId) override { m_playerId = playerId; }

    // Gives the player what the catalog grants at the start, and corrects what breaks its rules.
    // True when the state must be saved.
    virtual engine::Task<bool> ValidateAndFixState(InventoryState& state);

    struct MergedState {
        InventoryState State;
        bool IsSyncNeeded = false;
    };
    // Repeats what the player did here, and nobody has confirmed yet, on a state from elsewhere. Writes nothing.
    // preventTransactions: the state from elsewhere counts alone.
    virtual engine::Task<MergedState> MergeState(InventoryState newState, bool preventTransactions);

    // Whether the player's inventory can be loaded, before anything relies on it; and how to begin without it.
    static engine::FileState ExamineInventory(const std::string& playerId);
    static void GiveUpInventory(const std::string& playerId);
    // What the player got last is missing: the version before had to do.
    static bool HasFallenBack(const std::string& playerId);

    // For players whose inventory is not in use. False when there was something that can't be written over.
    static bool SaveInventoryUninitialised(const InventoryState& state, const std::string& playerId);
    static bool DeleteInventoryStateUninitialised(const std::string& playerId);

protected:
    const std::string& PlayerId() const { return m_playerId; }
    // Somebody else makes the rules, and the stored catalog is theirs. Otherwise it is at most a copy that an older
    // version of the game has left, and the rules that ship with this one count.
    virtual bool IsStoredCatalogTold() const { return false; }
    // The stored inventory has changes that nobody has confirmed.
    bool HasPendingChanges() const;
    // They count as if somebody had; the player keeps what he has.
    void ForgetPendingChanges();

private:
    static std::optional<InventoryState> LoadStored(const std::string& playerId);

    std::string m_playerId;
};

}  // namespace Velmora
