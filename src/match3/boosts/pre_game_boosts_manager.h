#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/event_notifier.h"
#include "economy/player/advance_payments.h"
#include "economy/player/player.h"
#include "economy/player/unlimited_inventory_items_processor.h"
#include "economy/rewards/general_reward_handler.h"
#include "match3/settings/boosts_settings_models.h"

namespace Velmora::MatchThree {

// How one of the boosts stands that are chosen before a level.
struct PreGameBoostsStateInfo {
    std::string Id;
    int Amount = 0;
    bool IsUnlimited = false;
    DateTime EndTime;     // of the unlimited time
    TimeSpan Duration{};  // what is left of it while the boost can't be used
    bool LevelLocked = false;
    bool TutorialLocked = false;
    bool Selected = false;

    bool IsLocked() const { return LevelLocked || TutorialLocked; }
};

// Tells whether the player has come far enough for a boost. Until then its unlimited time stands still.
class PreGameBoostStateProvider final : public IUnlimitedItemStateProvider {
public:
    PreGameBoostStateProvider(EventNotifier& eventNotifier, GameDataModelProvider& gameDataModelProvider,
                              GlobalRemoteSettingsProvider& remoteSettings,
                              UnlimitedInventoryPauseTracker& pauseTracker);
    ~PreGameBoostStateProvider() override;

    const PreGameBoostsSettingsModel& Settings() const { return *m_settings; }
    bool IsLevelLocked(const std::string& boostID) const;
    // Some levels are played without these boosts, and without adverts for them.
    bool IsLevelWithoutBoosts() const;
    bool IsTutorialLocked(const std::string& boostID) const;
    bool IsPreGameBoostLocked(const std::string& boostID) const {
        return IsTutorialLocked(boostID) || IsLevelLocked(boostID);
    }

    bool CanProcessUnlimitedItemID(const std::string& itemId) const override { return !BoostOf(itemId).empty(); }
    bool IsUnlimitedItemPaused(const std::string& itemId) const override;

private:
    // Empty for other items.
    static std::string BoostOf(const std::string& unlimitedItemID);
    int CurrentLevel() const;
    void OnLevelProgress();

    EventNotifier& m_eventNotifier;
    GameDataModelProvider& m_gameDataModelProvider;
    const std::unique_ptr<PreGameBoostsSettingsModel> m_settings;
    engine::OrderedMap<std::string, bool> m_currentLockState;
};

// What the player has won by watching adverts and not played with yet.
struct AdRewardBoostsModel : DataModel<AdRewardBoostsModel> {
    std::vector<ItemInformation> Boosts;
    DESCRIBE(AdRewardBoostsModel, (), Boosts)
};

// The boosts that the player has and chooses before a level. The choice lasts until the level begins, which uses it up.
// What adverts have brought goes along without being asked.
class PreGameBoostsManager : public IAdRewardReceiver {
public:
    PreGameBoostsManager(PlayerProvider& playerProvider, ServerSyncedTimeService& clock,
                         UnlimitedInventoryItemsProcessor& unlimitedItems, PreGameBoostStateProvider& lockStates,
                         EventNotifier& eventNotifier, AdvancePayments& payments, GameDataModelProvider& gameData);
    ~PreGameBoostsManager() override;
    PreGameBoostsManager(const PreGameBoostsManager&) = delete;
    PreGameBoostsManager& operator=(const PreGameBoostsManager&) = delete;

    engine::Event<const PreGameBoostsStateInfo&> OnItemUpdated;
    engine::Event<const std::string&> OnPreGameBoostUsed;

    // As it stands now; the boost must be one of the three.
    PreGameBoostsStateInfo& GetUpdatedItemStateInfo(const std::string& boostID);
    // Chooses what costs nothing, and nothing else.
    void SelectUnlimitedItems();
    bool HasSelectedItems() const;
    // Takes the chosen boosts out of the inventory, and names them. Who loses the game before his first move gets them
    // back at the next start.
    std::vector<std::string> UseSelectedItems();
    void AddAdReward(const ItemInformation& item) override;
    const std::vector<ItemInformation>& AdRewards() const;
    // The player has had all of it: he has made a move, or left the level.
    void OnUsedItemsPlayed();

private:
    static constexpr const char* k_payment = "Boosts before a level";

    void Update(PreGameBoostsStateInfo& info);
    void OnInventoryChanged(const std::string& boostID);
    void PrepareBoostForTutorial(const std::string& boostID);

    engine::Ref<PlayerInventory> m_inventory;
    ServerSyncedTimeService& m_clock;
    UnlimitedInventoryItemsProcessor& m_unlimitedItems;
    PreGameBoostStateProvider& m_lockStates;
    EventNotifier& m_eventNotifier;
    AdvancePayments& m_payments;
    GameDataModelProvider& m_gameData;
    std::vector<PreGameBoostsStateInfo> m_boosts;
    std::set<std::string> m_lentBoosts;  // tutorials give one of each, which never was in the inventory
};

}  // namespace Velmora::MatchThree
