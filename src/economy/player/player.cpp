/*
 * Joins the player's inventory and rewards with the saved models, and moves those models between
 * the provider and the save. Loading converts the saved entries into models; writing collects them
 * again, at once or when an open JointWrite ends. Entries that are unknown to the conversion are
 * kept aside and handed back with the next save, so they aren't lost.
 */
#include "economy/player/player.h"

#include "economy/player/unlimited_inventory_items_processor.h"
#include "economy/rewards/general_reward_handler.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

Player::Player(const SerializationService& serializationService, GameDataModelProvider& gameDataModelProvider,
               PlayerStateController& playerStateController, ItemManagerProvider& itemManagerProvider,
               UnlimitedInventoryItemsProcessor& unlimitedItemsProcessor, UnlockableService& unlockableService,
               GeneralRewardHandler& rewardHandler)
    : m_serializationService(serializationService),
      m_gameDataModelProvider(gameDataModelProvider),
      m_playerStateController(playerStateController),
      m_itemManagerProvider(itemManagerProvider),
      m_unlockableService(unlockableService),
      m_rewardHandler(rewardHandler),
      m_inventory(itemManagerProvider, unlimitedItemsProcessor) {
    // The inventory needs the processor and the processor the inventory, so the pointer is set
    // once the inventory has been built. It is valid only as long as this player lives.
    unlimitedItemsProcessor.SetInventory(&m_inventory);
}

std::vector<ItemInformation> Player::AddRewards(std::vector<ItemInformation> rewards, bool wasFromRestore) {
    if (wasFromRestore) {
        // A restore keeps only what the unlockable service accepts; other rewards are dropped
        // before anything is counted.
        std::erase_if(rewards,
                      [this](const auto& reward) { return !m_unlockableService.IsValidUnlockable(reward.ItemID); });
    }
    // What is counted and what is unlocked are stored in two places.
    const engine::JointWrite together;
    // Declared after the JointWrite and therefore ended before it, so the inventory's save still
    // falls within the joint one.
    const ItemManager::JointSave save(m_itemManagerProvider.ItemManager());
    return m_rewardHandler.TryHandleRewards(rewards, true);
}

engine::Task<> Player::ReadProgressSaveDataFromExternalSource() {
    co_await m_playerStateController.Load();
    const PlayerDataObj* saved = m_playerStateController.GetSaveData();
    // Without a save the models in the provider stay as they are.
    if (!saved) co_return;
    auto converted = m_serializationService.ConvertFromSerializedFormat(saved->m_typesDictionary);
    // Under whatever name it was written, it is this device's player's.
    for (auto& model : converted.models) m_gameDataModelProvider.SetDataModel(k_playerIdentifier, std::move(model));
    // Cleared first, so that unknown entries of an earlier load don't mix with those of this save.
    m_gameDataModelProvider.ClearUnknownDataModels();
    for (const auto& [key, value] : converted.unknownEntries) m_gameDataModelProvider.SetUnknownDataModel(key, value);
}

void Player::RequestWriteProgressSaveDataToExternal(std::string_view requester, bool immediate, bool synchronous,
                                                    bool forceOffline) {
    // As the models are when everything that belongs together has changed.
    if (engine::JointWrite::IsOpen()) {
        // One save for all who ask. It follows the goods to the backend, which hears of those at once.
        if (!forceOffline) m_playerStateController.Cloud().OnSaveWritten(true);
        // The name is copied because the view may not outlive this call. The models are collected
        // only when the lambda runs, and its fixed arguments replace the caller's: immediate, not
        // synchronous, offline.
        return engine::JointWrite::SaveAtEnd(this, [this, requester = std::string(requester)] {
            UpdateLocalSaveData();
            m_playerStateController.RequestSave(requester, true, false, true);
        });
    }
    // The models must be handed over before the request, or it would save their earlier state.
    UpdateLocalSaveData();
    m_playerStateController.RequestSave(requester, immediate, synchronous, forceOffline);
}

void Player::UpdateLocalSaveData() {
    // Runs before the models are collected, so what it changes in them is still saved.
    OnStartUpdatingLocalSaveData();
    m_playerStateController.SetSaveData(k_playerIdentifier, m_gameDataModelProvider.DataModels(),
                                        m_gameDataModelProvider.UnknownDataModels());
}

Velmora::Player& PlayerProvider::Player() {
    // Made at the first request; later calls return the same player.
    if (!m_player) m_player = m_playerFactory.Create();
    return *m_player;
}

}  // namespace Velmora
