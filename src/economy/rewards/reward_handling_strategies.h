#pragma once

#include <algorithm>
#include <array>

#include "economy/player/player.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "economy/rewards/general_reward_handler.h"
#include "economy/unlockables/unlockable_service.h"

namespace Velmora {

// What is counted goes into the inventory: boosts, those that are unlimited for a time among them, and whatever else
// the catalogue names.
class InventoryRewardHandlingStrategy : public IRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override {
        return std::ranges::find(k_countedElsewhere, itemId) == k_countedElsewhere.end() &&
               m_playerProvider->Player().Inventory().IsValidItemID(itemId);
    }
    bool Handle(const ItemInformation& item, bool silent) override {
        return m_playerProvider->Player().Inventory().TryExchange({}, {item}, !silent);
    }

private:
    // The league and the vault keep their own accounts.
    static constexpr std::array<std::string_view, 2> k_countedElsewhere{ItemBankTypes::k_zeveTrophy,
                                                                        ItemBankTypes::k_vault};

    engine::Inject<PlayerProvider> m_playerProvider;
};

// Goes first, so that nobody can take the currencies for something else.
class CurrencyRewardHandlingStrategy : public InventoryRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override {
        return std::ranges::find(m_supportedIDs, itemId) != m_supportedIDs.end();
    }

private:
    static constexpr std::array<std::string_view, 4> m_supportedIDs{ItemBankTypes::k_coin, ItemBankTypes::k_energy,
                                                                    ItemBankTypes::k_lives, ItemBankTypes::k_star};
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

// Some time in which no heart is lost; the settings of lives say how long.
class UnlimitedLivesRewardHandlingStrategy : public IRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override { return itemId == ItemBankTypes::k_infiniteLives; }
    bool Handle(const ItemInformation& item, bool) override {
        m_lives->AddUnlimitedPeriods(item.Quantity);
        return true;
    }

private:
    engine::Inject<PlayerLivesController> m_lives;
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
