#include "backend/client/conflict_backend.h"

#include "backend/services/progress/gm_player_state_service.h"
#include "backend/transport/backend_log.h"
#include "economy/inventory/item_information.h"
#include "economy/player/player.h"

namespace Velmora {

Purse PurseIn(InventoryState state, const ItemManager& goods) {
    const auto count = [&](const char* itemId) {
        if (const ItemInstance* item = state.Find(itemId)) return item->Quantity();
        const ItemDefinition* definition = goods.FetchDefinition(itemId);
        return definition ? definition->InitialAllocation : 0;
    };
    return {count(ItemBankTypes::k_star), count(ItemBankTypes::k_coin)};
}

bool ConflictBackend::IsAuthenticatedAndOnline() const {
    // What was asked for while there was a line can be compared without one.
    return m_gameManagerService.AuthenticatedAndOnline() || m_gameManagerService.PlayerStateService->HasAskedAhead();
}

engine::Task<> ConflictBackend::InitialisePlayerState(bool manualMerge, OnConflict onConflict) {
    const auto initialising = m_gameManagerService.PlayerStateService->Initialise(manualMerge, std::move(onConflict));
    co_await initialising;
}

engine::Task<std::shared_ptr<const PlayerDataObj>> ConflictBackend::LoadPlayerState(OnConflict onConflict) {
    GMPlayerStateService& service = *m_gameManagerService.PlayerStateService;
    const bool isCompared = !service.Initialised();
    if (isCompared) {
        const auto initialising = service.Initialise(true, onConflict);
        if (co_await initialising) co_return nullptr;
    }
    const auto loading = service.Load(true, std::move(onConflict), isCompared);
    co_return co_await loading;
}

engine::Task<> ConflictBackend::PerformMerge(MergeOperation operation) {
    return m_gameManagerService.PlayerStateService->PerformMerge(std::move(operation));
}

std::string ConflictBackend::GetLocalETag() const { return m_gameManagerService.PlayerStateService->GetLocalETag(); }
std::string ConflictBackend::GetRemoteETag() const { return m_gameManagerService.PlayerStateService->GetRemoteETag(); }

void ConflictBackend::SetPerformInventoryMerge(bool performs) { Inventory().performMerge = performs; }

engine::Task<> ConflictBackend::BuildInventory() {
    const auto building = Inventory().BuildInventory(Player::k_playerIdentifier);
    co_await building;
}

engine::Task<std::optional<Purses>> ConflictBackend::ComparePurses() {
    // Goods that can't be read here are not an empty purse.
    const auto manager = Inventory().ItemManager();
    if (!manager || !manager->IsReady()) co_return std::nullopt;
    try {
        const auto comparing = Inventory().MergeConflictDetected();
        m_inventories = co_await comparing;
    } catch (const std::exception& error) {
        BackendLog().Warn("Could not compare the inventory with the backend's", &error);
        co_return std::nullopt;
    }
    // A backend that has no goods leaves the player what is here.
    co_return Purses{
        PurseIn(m_inventories.local, *manager),
        PurseIn(m_inventories.remote.ItemList.empty() ? m_inventories.local : m_inventories.remote, *manager)};
}

engine::Task<> ConflictBackend::JoinInventories() {
    const auto finishing = Inventory().FinishPending();
    co_await finishing;
}

engine::Task<> ConflictBackend::Choose(MergeOperation operation, bool theirs) {
    // The player has decided and wants to play: what isn't sent now is sent later.
    constexpr double k_longestWait = 3;
    m_gameManagerService.Hurry(k_longestWait);
    GMPlayerStateService& progress = *m_gameManagerService.PlayerStateService;
    operation.localOutdated = theirs;
    operation.remoteOutdated = !theirs;
    const std::function<void()> store = progress.Settle(operation);
    Inventory().performMerge = true;
    // Also when both have the same: what was won on each device would otherwise still be added to the other's.
    if (!m_inventories.remote.ItemList.empty()) {
        const auto replacing = Inventory().UseInventory(theirs ? m_inventories.remote : m_inventories.local, store);
        co_await replacing;
    } else if (store) store();
    if (!theirs) progress.Save().Forget();
}

}  // namespace Velmora
