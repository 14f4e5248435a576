#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "backend/client/auth_data.h"
#include "backend/inventory/inventory_outbox.h"
#include "backend/models/inventory_models.h"
#include "backend/services/session_service.h"
#include "core/persistence/datastores/data_store_manager.h"
#include "economy/inventory/inventory_source.h"

namespace Velmora {

class GMInventoryProvider;

// What the backend has of a player's goods.
struct RemoteInventory {
    std::int64_t version = 0;
    InventoryState state;
};

// Keeps the player's goods in step with the backend, which numbers each version: only who knows the last one may write
// the next. Changes made here are repeated on a newer version from another device, unless the progress that they belong
// to was given up. Where nobody can tell whether the backend has taken a change, the player keeps what he has won or
// bought. The backend can add goods to those that the game knows, and give them other rules.
class GMInventoryService : public SessionService, public IInventorySource, public engine::Tracked {
public:
    GMInventoryService(GameManagerService* gameManagerService, TimeService* timeService,
                       RouteDispatcher* routeDispatcher, DataStore* dataStore);
    ~GMInventoryService() override;

    // While it is false nothing is fetched or sent: somebody asks the player first which goods are his.
    bool performMerge = true;

    // The engine that the game works with; made once.
    engine::Task<std::shared_ptr<Velmora::ItemManager>> BuildInventory(std::string playerId) override;
    bool HasBeenCompared() const override;
    const std::shared_ptr<Velmora::ItemManager>& ItemManager() const { return m_itemManager; }

    // Learns the backend's rules for the goods, a few times a day, and where it keeps them. The rules hold from the
    // next load of the catalog. Throws GMAPIException when the backend doesn't tell.
    engine::Task<> RefreshCatalog();
    static std::vector<ModulePointer> GetModulesForDefinition(const InventoryDefinitionModel::Definition& definition);
    // Goods belong to progress: they don't go ahead of it.
    bool CanSend() const;
    // Tells the backend of the player's goods as they are now. What it can't be told now stays pending.
    engine::Task<> UpdateInventory();
    // Tries again with what the backend hasn't confirmed.
    void SendPending();
    // The same for those who wait for it. False when something is still pending.
    engine::Task<bool> FinishPending();
    // Something was sent, and nobody knows what became of it.
    bool IsInDoubt() const { return m_stores.Get<InventoryOutbox>().Sent.has_value(); }
    // For the provider, before it loads: takes over a version that this device doesn't know.
    engine::Task<> TakeOverNewerInventory();
    // The next exchange begins with the backend's copy.
    void ForgetBackend();
    bool HasBeenFetched() const { return m_stores.Get<InventoryData>().HasBeenFetched; }

    struct MergeConflictData {
        bool conflictDetected = false;
        InventoryState local, remote;
    };
    // What both sides have, and whether it differs. Throws GMAPIException when the backend doesn't tell.
    engine::Task<MergeConflictData> MergeConflictDetected();
    // The player's decision after a conflict: these are his goods, here and there. What the function stores is kept
    // together with them or not at all.
    engine::Task<> UseInventory(InventoryState state, std::function<void()> storeMore = nullptr);

    // Both throw GMAPIException.
    engine::Task<RemoteInventory> GetRemoteInventory();
    engine::Task<RemoteInventory> GetRemoteInventory(OtherPlayer other);
    // None when nobody can say.
    engine::Task<std::optional<std::int64_t>> GetRemoteInventoryVersion();
    InventoryModel GetInventoryModelForState(const InventoryState& state) const;

    // What the backend doesn't know yet of one item; and how much of a change the item's rules allow.
    static int GetPendingItemTransaction(const ItemInstance& item, const InventoryState& state);
    static int AdjustTransactionForLimits(const ItemInstance& item, int value);
    static int GetPendingItemTransactionAndAdjustForLimits(const ItemInstance& item, const InventoryState& state) {
        return AdjustTransactionForLimits(item, GetPendingItemTransaction(item, state));
    }

    // --- another player
    engine::Task<> SwitchPlayer();
    void SwitchPlayerWithRemoteState(RemoteInventory remote);
    void Reset();

private:
    enum class SendResult { Confirmed, Failed, Conflict };

    bool ShouldRefreshCatalog() const;
    // Nothing can be fetched or sent before it is known where the goods are.
    engine::Task<> FindGoods();
    InventoryData& Data() { return m_stores.Get<InventoryData>(); }
    std::optional<SentInventory>& Sent() { return m_stores.Get<InventoryOutbox>().Sent; }
    // Another device's save, or none, says whether goods like those that were sent may be that device's.
    bool RaisesDoubt(const std::string& othersSave) const {
        return !othersSave.empty() && othersSave != m_stores.Get<InventoryOutbox>().HeededSave;
    }
    // Whether the backend has gone on without this device; also when it was never asked for its goods.
    engine::Task<bool> IsLocalVersionOutdated();
    void StoreVersion(std::int64_t version);
    void SetSent(std::optional<SentInventory> sent);
    // True once when this device has taken over another one's progress and brings along what it had won before. That
    // device may wait for an answer about the same goods, and would take these for its own: a second version tells that
    // somebody else was here.
    bool IsUnseen();
    // Stores the goods with the version that they continue.
    void Keep(InventoryState& state, std::int64_t version);
    // Makes them the player's in the running game, too.
    engine::Task<> Adopt(InventoryState state, std::int64_t version);

    // In place of the backend's version with this number.
    engine::Task<SendResult> Patch(std::int64_t version);
    SentInventory Pack(std::int64_t version) const;
    // Repeats this device's pending changes on the backend's goods, and makes the result the player's.
    engine::Task<> Rebase(RemoteInventory remote);
    // The backend has gone back to an older copy: the player keeps the larger amount of each item.
    engine::Task<> KeepLargerAmounts(RemoteInventory remote);
    // Nobody can tell whether the backend has these changes. What was spent isn't taken a second time.
    void ForgetSpending(const SentInventory& sent);
    // What belongs to progress that was given up isn't repeated.
    void LetGo();
    // The backend has these changes now.
    void Confirm(const SentInventory& sent, std::int64_t version);
    // The backend has what was sent last, though its answer never came.
    bool HasTaken(const SentInventory& sent, const RemoteInventory& remote) const;

    mutable DataStoreManager m_stores;
    std::shared_ptr<Velmora::ItemManager> m_itemManager;
    GMInventoryProvider* m_provider = nullptr;  // the manager's
    std::string m_routesBelongTo;               // whose goods the known addresses lead to
    double m_lastCatalogRefresh = 0;            // real time
    RemoteInventory m_compared;                 // with which the last conflict was found
    bool m_isCompared = false;                  // since the game started, these goods were the backend's, or newer
    bool m_hasPacked = false;                   // what was sent last comes from this run of the game
    bool m_hasLetGo = false;                    // of the goods of the progress that was given up
    bool m_bringsAlong = false;                 // changes that are older than this run of the game
    std::string m_seenAfter;                    // the save of the other device; see IsUnseen
};

}  // namespace Velmora
