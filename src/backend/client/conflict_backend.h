#pragma once

#include "backend/client/game_manager_bridge.h"
#include "backend/client/game_manager_service.h"
#include "backend/inventory/gm_inventory_service.h"
#include "core/persistence/conflicts/conflict_resolution_interfaces.h"

namespace Velmora {

// What the player compares of his goods. Of what somebody doesn't have yet, he gets as much as everybody.
Purse PurseIn(InventoryState state, const ItemManager& goods);

// Lets the start-up compare this device's save and goods with the backend's.
class ConflictBackend : public IConflictBackend {
public:
    ConflictBackend(GameManagerService& gameManagerService, GameManagerBridge& bridge)
        : m_gameManagerService(gameManagerService), m_bridge(bridge) {}

    bool IsAuthenticatedAndOnline() const override;
    bool IsFirstTimePlayer() const override { return m_bridge.IsFirstTimePlayer(); }

    engine::Task<> InitialisePlayerState(bool manualMerge, OnConflict onConflict) override;
    engine::Task<std::shared_ptr<const PlayerDataObj>> LoadPlayerState(OnConflict onConflict) override;
    engine::Task<> PerformMerge(MergeOperation operation) override;
    engine::Task<> Choose(MergeOperation operation, bool theirs) override;
    std::string GetLocalETag() const override;
    std::string GetRemoteETag() const override;

    void SetPerformInventoryMerge(bool performs) override;
    engine::Task<> BuildInventory() override;
    engine::Task<std::optional<Purses>> ComparePurses() override;
    engine::Task<> JoinInventories() override;

private:
    GMInventoryService& Inventory() const { return *m_gameManagerService.InventoryService; }

    GameManagerService& m_gameManagerService;
    GameManagerBridge& m_bridge;
    GMInventoryService::MergeConflictData m_inventories;  // as the player compares them
};

}  // namespace Velmora
