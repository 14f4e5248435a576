#pragma once

#include <algorithm>
#include <array>

#include "economy/player/player.h"
#include "economy/rewards/general_reward_handler.h"
#include "economy/unlockables/unlockable_service.h"

namespace Velmora {

// What is counted goes into the inventory.
class InventoryRewardHandlingStrategy : public IRewardHandlingStrategy {
public:
    bool Handle(const ItemInformation& item, bool silent) override {
        return m_playerProvider->Player().Inventory().TryExchange({}, {item}, !silent);
    }

private:
    engine::Inject<PlayerProvider> m_playerProvider;
};

class CurrencyRewardHandlingStrategy : public InventoryRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override {
        return std::find(m_supportedIDs.begin(), m_supportedIDs.end(), itemId) != m_supportedIDs.end();
    }

private:
    static constexpr std::array<std::string_view, 4> m_supportedIDs{ItemBankTypes::k_coin, ItemBankTypes::k_energy,
                                                                    ItemBankTypes::k_lives, ItemBankTypes::k_star};
};

// Boosts that are chosen before a level, those that are unlimited for a time among them.
class PreGameBoostRewardHandlingStrategy : public InventoryRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override { return itemId.starts_with("BoostM3PreGame"); }
};

// Boosts that are used during a level.
class InGameBoostRewardHandlingStrategy : public InventoryRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override { return itemId.starts_with("BoostM3InGame"); }
};

class UnlockableRewardHandlingStrategy : public IRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override {
        return m_unlockableService->IsValidUnlockable(itemId);
    }
    bool Handle(const ItemInformation& item, bool) override {
        m_unlockableService->AwardUnlockable(item.ItemID);
        return true;
    }

private:
    engine::Inject<UnlockableService> m_unlockableService;
};

class RewardablePreGameBoostRewardHandlingStrategy : public IRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override { return itemId.starts_with("Rewardable"); }
    bool Handle(const ItemInformation& item, bool) override {
        m_receiver->AddAdReward(item);
        return true;
    }

private:
    engine::Inject<IAdRewardReceiver> m_receiver;
};

}  // namespace Velmora
