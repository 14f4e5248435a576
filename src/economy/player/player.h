#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/persistence/player_state/player_state_controller.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/serialization/serialization_service.h"
#include "economy/player/player_inventory.h"
#include "engine/base/container.h"

namespace Velmora {

class GeneralRewardHandler;
class UnlimitedInventoryItemsProcessor;
class UnlockableService;

// The one player of this device: owns the inventory, receives rewards, and carries the saved models between the game
// and the save.
class Player : public IPlayer, public engine::Tracked {
public:
    static inline const std::string k_playerIdentifier = "Player1";

    Player(const SerializationService& serializationService, GameDataModelProvider& gameDataModelProvider,
           PlayerStateController& playerStateController, ItemManagerProvider& itemManagerProvider,
           UnlimitedInventoryItemsProcessor& unlimitedItemsProcessor, UnlockableService& unlockableService,
           GeneralRewardHandler& rewardHandler);

    // Before the save is put together; whoever keeps progress elsewhere brings his model up to date now.
    engine::Event<> OnStartUpdatingLocalSaveData;

    const std::string& Identifier() const override { return k_playerIdentifier; }
    PlayerInventory& Inventory() { return m_inventory; }
    GeneralRewardHandler& RewardHandler() { return m_rewardHandler; }

    // Grants the rewards without moving any counter; those that were granted come back. Of what is restored from an
    // earlier purchase only unlockables count, since the rest may have been used up.
    std::vector<ItemInformation> AddRewards(std::vector<ItemInformation> rewards, bool wasFromRestore);

    engine::Task<> ReadProgressSaveDataFromExternalSource();
    void RequestWriteProgressSaveDataToExternal(std::string_view requester, bool immediate, bool synchronous,
                                                bool forceOffline) override;
    void UpdateLocalSaveData();

private:
    const SerializationService& m_serializationService;
    GameDataModelProvider& m_gameDataModelProvider;
    PlayerStateController& m_playerStateController;
    ItemManagerProvider& m_itemManagerProvider;
    UnlockableService& m_unlockableService;
    GeneralRewardHandler& m_rewardHandler;
    PlayerInventory m_inventory;
};

// Hands out the player, who is made when somebody first asks.
class PlayerProvider : public IPlayerProvider {
public:
    explicit PlayerProvider(engine::Factory<Velmora::Player>& playerFactory) : m_playerFactory(playerFactory) {}
    Velmora::Player& Player() override;

private:
    engine::Factory<Velmora::Player>& m_playerFactory;
    std::unique_ptr<Velmora::Player> m_player;
};

}  // namespace Velmora
