/*
 * Keeps track of the boosts a player can choose before a level: whether they are locked, how many
 * there are, whether they are unlimited for a time, and which are selected. The state provider
 * derives the locks from level progress and raises an event when one changes. The manager
 * refreshes its entries from inventory, locks and clock whenever they are asked for, and pays for
 * the selected ones in UseSelectedItems. OnUsedItemsPlayed comes after that and redeems the
 * payments. Boosts lent for a tutorial pass by locks and payment once.
 */
#include "match3/boosts/pre_game_boosts_manager.h"

#include <algorithm>

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/persistence/serialization/saved_models.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora::MatchThree {

REGISTER_SAVED_MODEL(AdRewardBoostsModel, SavedAs::Trace);

PreGameBoostStateProvider::PreGameBoostStateProvider(EventNotifier& eventNotifier,
                                                     GameDataModelProvider& gameDataModelProvider,
                                                     GlobalRemoteSettingsProvider& remoteSettings,
                                                     UnlimitedInventoryPauseTracker& pauseTracker)
    : m_eventNotifier(eventNotifier),
      m_gameDataModelProvider(gameDataModelProvider),
      m_settings(remoteSettings.GetDataModelCopy<PreGameBoostsSettingsModel>()) {
    pauseTracker.RegisterStateProvider(*this);
    // The starting point for OnLevelProgress, which reports differences from these values only.
    for (const char* id : PreGameBoostsSettingsModel::k_boostIds) m_currentLockState[id] = IsPreGameBoostLocked(id);
    eventNotifier.AddListener(this, [this](const EventNotifierArgs& args) {
        if (args.EventID == "OnMatchGameLevelProgressUpdated") OnLevelProgress();
    });
}

PreGameBoostStateProvider::~PreGameBoostStateProvider() { m_eventNotifier.OnEventFiredEvent.RemoveAll(this); }

int PreGameBoostStateProvider::CurrentLevel() const {
    return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex;
}

bool PreGameBoostStateProvider::IsLevelLocked(const std::string& boostID) const {
    const PreGameBoostSettingModel* setting = m_settings->TryGet(boostID);
    // The unlock level itself is still locked: with UnlockLevel 5, the boost opens when the
    // current level index reaches 6. A boost without a setting isn't locked by level.
    return setting && setting->UnlockLevel >= CurrentLevel();
}

bool PreGameBoostStateProvider::IsLevelWithoutBoosts() const {
    const std::vector<int>& levels = m_settings->AdsLevelBlacklist;
    return std::find(levels.begin(), levels.end(), CurrentLevel()) != levels.end();
}

bool PreGameBoostStateProvider::IsTutorialLocked(const std::string& boostID) const {
    // The listed levels lock all boosts that have a setting; one without a setting stays open here
    // as well.
    return m_settings->TryGet(boostID) && IsLevelWithoutBoosts();
}

// Goes back from an unlimited item to its boost by building each boost's key and comparing. Empty
// for items that belong to no boost, and those are never paused by this provider.
std::string PreGameBoostStateProvider::BoostOf(const std::string& unlimitedItemID) {
    for (const char* id : PreGameBoostsSettingsModel::k_boostIds) {
        if (PreGameBoostsSettingsModel::GetUnlimitedItemKey(id) == unlimitedItemID) return id;
    }
    return {};
}

bool PreGameBoostStateProvider::IsUnlimitedItemPaused(const std::string& itemId) const {
    const std::string boostID = BoostOf(itemId);
    return !boostID.empty() && IsPreGameBoostLocked(boostID);
}

void PreGameBoostStateProvider::OnLevelProgress() {
    for (auto& [boostID, wasLocked] : m_currentLockState) {
        const bool isLocked = IsPreGameBoostLocked(boostID);
        // Stores the new state and compares the old one in one step, so progress that leaves a
        // lock as it was raises nothing.
        if (std::exchange(wasLocked, isLocked) == isLocked) continue;
        OnUnlimitedItemPauseStatusUpdated.Raise(PreGameBoostsSettingsModel::GetUnlimitedItemKey(boostID), isLocked);
    }
}

PreGameBoostsManager::PreGameBoostsManager(PlayerProvider& playerProvider, ServerSyncedTimeService& clock,
                                           UnlimitedInventoryItemsProcessor& unlimitedItems,
                                           PreGameBoostStateProvider& lockStates, EventNotifier& eventNotifier,
                                           AdvancePayments& payments, GameDataModelProvider& gameData)
    : m_inventory(&playerProvider.Player().Inventory()),
      m_clock(clock),
      m_unlimitedItems(unlimitedItems),
      m_lockStates(lockStates),
      m_eventNotifier(eventNotifier),
      m_payments(payments),
      m_gameData(gameData) {
    // A copy of the id as a string, which the callback below captures. The boost and its unlimited
    // item share that callback, so a change of either refreshes the same entry.
    for (const std::string id : PreGameBoostsSettingsModel::k_boostIds) {
        m_boosts.push_back({.Id = id});
        const auto onChange = [this, id](const ItemInformation&) { OnInventoryChanged(id); };
        m_inventory->RegisterInventoryCallback(id, this, onChange);
        m_inventory->RegisterInventoryCallback(PreGameBoostsSettingsModel::GetUnlimitedItemKey(id), this, onChange);
    }
    eventNotifier.AddListener(this, [this](const EventNotifierArgs& args) {
        const std::any* boostID = args.EventID == "markBoostAsUnlimited" ? args.Parameters.Find("BoostID") : nullptr;
        // The parameter has to hold a std::string; any other type makes any_cast throw.
        if (boostID) PrepareBoostForTutorial(std::any_cast<std::string>(*boostID));
    });
}

PreGameBoostsManager::~PreGameBoostsManager() {
    m_eventNotifier.OnEventFiredEvent.RemoveAll(this);
    if (!m_inventory) return;
    // The callbacks hold this object's address, so both that were registered for each boost are
    // removed.
    for (const PreGameBoostsStateInfo& boost : m_boosts) {
        m_inventory->RemoveInventoryCallback(boost.Id, this);
        m_inventory->RemoveInventoryCallback(PreGameBoostsSettingsModel::GetUnlimitedItemKey(boost.Id), this);
    }
}

// The reference points into m_boosts, so the next update of the same boost changes what the caller
// sees. An id that isn't in the list throws.
PreGameBoostsStateInfo& PreGameBoostsManager::GetUpdatedItemStateInfo(const std::string& boostID) {
    const auto found = std::find_if(m_boosts.begin(), m_boosts.end(),
                                    [&](const PreGameBoostsStateInfo& boost) { return boost.Id == boostID; });
    if (found == m_boosts.end()) throw std::out_of_range("there is no boost \"" + boostID + "\" before a level");
    Update(*found);
    return *found;
}

// Computes everything but Selected, which is left to the callers. The locks come first because
// they decide which time is read: a locked boost has a pending duration that waits, an open one
// has an end time that runs.
void PreGameBoostsManager::Update(PreGameBoostsStateInfo& info) {
    const std::string unlimitedItem = PreGameBoostsSettingsModel::GetUnlimitedItemKey(info.Id);
    info.Amount = m_inventory->TryGetItemQuantity(info.Id).value_or(0);
    info.LevelLocked = m_lockStates.IsLevelLocked(info.Id);
    info.TutorialLocked = m_lockStates.IsTutorialLocked(info.Id);
    if (info.IsLocked()) {
        info.Duration = m_unlimitedItems.GetPendingUnlimitedDuration(unlimitedItem);
    } else {
        const int seconds = m_inventory->TryGetItemQuantity(unlimitedItem).value_or(0);
        info.EndTime = m_unlimitedItems.GetDateFromSecondsWithOffset(seconds);
    }
    info.IsUnlimited =
        m_unlimitedItems.IsPausedWithPendingUnlimitedDuration(unlimitedItem) || info.EndTime > m_clock.UtcNow();
    // A loan overrides the real state, so it has to be applied last. The amount was read afresh
    // above, so repeated updates don't add up: with 0 in the inventory it shows 1 each time, until
    // UseSelectedItems ends the loan.
    if (!m_lentBoosts.contains(info.Id)) return;
    info.LevelLocked = info.TutorialLocked = info.IsUnlimited = false;
    ++info.Amount;
}

// Boosts that are used on the board go by another way.
void PreGameBoostsManager::PrepareBoostForTutorial(const std::string& boostID) {
    // Recorded before the updates, since Update looks the loan up. All entries are refreshed, but
    // listeners hear just about the lent boost.
    m_lentBoosts.insert(boostID);
    for (PreGameBoostsStateInfo& boost : m_boosts) {
        Update(boost);
        if (boost.Id == boostID) OnItemUpdated.Raise(boost);
    }
}

void PreGameBoostsManager::OnInventoryChanged(const std::string& boostID) {
    OnItemUpdated.Raise(GetUpdatedItemStateInfo(boostID));
}

void PreGameBoostsManager::SelectUnlimitedItems() {
    for (PreGameBoostsStateInfo& boost : m_boosts) {
        Update(boost);
        // Also takes back earlier choices: a boost that isn't unlimited, or is locked, ends up
        // unselected.
        boost.Selected = boost.IsUnlimited && !boost.IsLocked();
    }
}

bool PreGameBoostsManager::HasSelectedItems() const {
    return std::any_of(m_boosts.begin(), m_boosts.end(), [](const auto& boost) { return boost.Selected; });
}

std::vector<std::string> PreGameBoostsManager::UseSelectedItems() {
    // Lives until the return, so the payments for all selected boosts fall within it.
    const engine::JointWrite together;
    std::vector<std::string> used;
    for (PreGameBoostsStateInfo& boost : m_boosts) {
        // The selection is cleared before anything can fail, so a boost that turns out locked or
        // can't be paid for is unselected as well, and a second call uses nothing twice.
        if (!std::exchange(boost.Selected, false)) continue;
        // What was free when it was chosen stays free, even if the time has run out since.
        const bool isFree = boost.IsUnlimited;
        // Has to come after isFree is read, because it computes IsUnlimited anew: a boost chosen
        // at 11:59 whose time ended at 12:00 is still free at 12:01. It also has to come before
        // the loan is erased, or a lent boost could show up as locked here.
        Update(boost);
        if (boost.IsLocked()) continue;
        // The last one may have gone meanwhile.
        const bool isLent = m_lentBoosts.erase(boost.Id) > 0;
        // The order of the conditions matters: a lent or free boost never reaches TryPay, so
        // nothing is taken for it. When the payment fails, the boost is left out of the result and
        // no event is raised.
        if (!isLent && !isFree && !m_payments.TryPay(k_payment, {{boost.Id, 1}}, false)) continue;
        used.push_back(boost.Id);
        OnPreGameBoostUsed.Raise(boost.Id);
    }
    return used;
}

void PreGameBoostsManager::AddAdReward(const ItemInformation& item) {
    // Rewards are appended without merging, so the same item earned twice has two entries until
    // OnUsedItemsPlayed clears them.
    m_gameData.GetOrRegisterForCurrentPlayer<AdRewardBoostsModel>().Boosts.push_back(item);
    m_gameData.RequestWriteProgressSaveDataToExternal("Boosts");
}

const std::vector<ItemInformation>& PreGameBoostsManager::AdRewards() const {
    return m_gameData.GetOrRegisterForCurrentPlayer<AdRewardBoostsModel>().Boosts;
}

void PreGameBoostsManager::OnUsedItemsPlayed() {
    // Uses the key that UseSelectedItems paid under, and runs even when there are no ad rewards.
    // The save below is requested only if there was something to clear.
    m_payments.Redeem(k_payment);
    if (AdRewards().empty()) return;
    m_gameData.GetOrRegisterForCurrentPlayer<AdRewardBoostsModel>().Boosts.clear();
    m_gameData.RequestWriteProgressSaveDataToExternal("Boosts");
}

}  // namespace Velmora::MatchThree
