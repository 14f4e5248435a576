#include "backend/client/conflict_backend.h"

#include "backend/services/progress/gm_player_state_service.h"
#include "economy/inventory/item_information.h"
#include "economy/player/player.h"

namespace Velmora {

namespace {

int CoinsIn(InventoryState& state) {
    const ItemInstance* coins = state.Find(ItemBankTypes::k_coin);
    return coins ? coins->Quantity() : 0;
}

}  // namespace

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
    // The player has just chosen and wants to play; what isn't sent now is sent later.
    m_gameManagerService.Hurry();
    return m_gameManagerService.PlayerStateService->PerformMerge(std::move(operation));
}

std::string ConflictBackend::GetLocalETag() const { return m_gameManagerService.PlayerStateService->GetLocalETag(); }
std::string ConflictBackend::GetRemoteETag() const { return m_gameManagerService.PlayerStateService->GetRemoteETag(); }

void ConflictBackend::SetPerformInventoryMerge(bool performs) { Inventory().performMerge = performs; }

engine::Task<> ConflictBackend::BuildInventory() {
    const auto building = Inventory().BuildInventory(Player::k_playerIdentifier);
    co_await building;
}

int ConflictBackend::CoinAmount() const {
    const auto& manager = Inventory().ItemManager();
    InventoryState* state = manager ? manager->GetInventoryState() : nullptr;
    return state ? CoinsIn(*state) : 0;
}

engine::Task<std::optional<InventoryConflict>> ConflictBackend::FindInventoryConflict() {
    const auto comparing = Inventory().MergeConflictDetected();
    m_inventoryConflict = co_await comparing;
    if (!m_inventoryConflict.conflictDetected) co_return std::nullopt;
    co_return InventoryConflict{CoinsIn(m_inventoryConflict.local), CoinsIn(m_inventoryConflict.remote),
                                m_inventoryConflict.remote.ItemList.empty()};
}

engine::Task<> ConflictBackend::UseInventory(bool remote) {
    return Inventory().UseInventory(remote ? m_inventoryConflict.remote : m_inventoryConflict.local);
}

}  // namespace Velmora
