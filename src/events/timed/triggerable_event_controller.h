#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/persistence/clock/server_synced_time_service.h"
#include "events/timed/triggerable_events_data_manager.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

// The one scheduler of what is on for a while: the gift of the day, offers, vaults, the league. By the rules in the
// settings it decides what may start, what is over and how long it then rests. It looks at them when the player comes
// home; what may start waits until its feature shows it to the player and activates it.
//
//     if (m_controller.TryActivateItem("FerryParcel", TriggerableType::SpecialOffer)) ShowOffer();
class TriggerableEventController {
public:
    using Keys = std::vector<std::string>;
    using Check = std::function<bool(const std::string& key)>;
    using Activated =
        std::function<void(const std::string& key, const std::string& associatedID, const std::string& instanceID)>;
    static constexpr const char* k_globalInstance = "Global";  // of an item that has only one form

    TriggerableEventController(KZRPrerequisitesService& prerequisites, TriggerableEventsDataManager& dataManager,
                               ServerSyncedTimeService& timeService, GameDataModelProvider& dataModels)
        : m_prerequisites(prerequisites),
          m_dataManager(dataManager),
          m_timeService(timeService),
          m_dataModels(dataModels) {}

    engine::Event<const Keys&> OnItemsBecomeActiveEvent;
    engine::Event<const Keys&> OnItemsBecomeInactiveEvent;
    engine::Event<> OnInitCompleteEvent;

    // Looks at everything anew. Running items go on, also after the game was closed.
    void Initialise();
    void Reset();
    // For features that know that the time of a closed item has come while the player is still at home.
    void CheckForActivation(const std::string& key);

    // --- what is there
    const Keys& PendingItems() const { return m_pendingItems; }    // may start when their feature wants it
    const Keys& ActiveItems() const { return m_activeItems; }      // the most important first
    const Keys& ExpiringItems() const { return m_expiringItems; }  // over, and not yet closed by their feature
    Keys GetPendingItemsOfType(TriggerableType type) const { return OfType(m_pendingItems, type); }
    Keys GetActiveItemsOfType(TriggerableType type) const { return OfType(m_activeItems, type); }
    Keys GetExpiringItemsOfType(TriggerableType type) const { return OfType(m_expiringItems, type); }
    bool IsItemActive(const std::string& key) const;
    // Count, with an error in the log, for a kind that nobody knows.
    TriggerableType GetItemType(const std::string& key) const;
    std::optional<DateTime> GetStartTime(const std::string& key) const;
    // None when time doesn't end it.
    std::optional<DateTime> GetExpiryTime(const std::string& key) const;
    bool IsExpiringImminently(const std::string& key) const;
    // The offer, vault or event that the item is about.
    std::string GetAssociatedID(const std::string& key) const;
    // The other way round; none when nothing leads to it.
    std::optional<std::string> GetTriggerableUsingAssociatedID(const std::string& associatedID) const;
    void SortListByAgeAndPriority(Keys& keys) const;
    const TriggerableEventsDataManager& DataManager() const { return m_dataManager; }

    // --- beginning and end
    bool CanActivateItem(const std::string& key) const;
    bool TryActivateItem(const std::string& key, TriggerableType type, const Activated& onActivated = {});
    // For kinds that start by themselves when the player comes home, one at a time.
    bool TryActivateFirstPendingItem(TriggerableType type);
    void ForceExpiryChecks() { CheckActiveItemsForExpiry(); }
    // Closes the item too, unless it goes on.
    void CheckForExpiry(const std::string& key);
    bool RequestClosureOfActiveItem(const std::string& key);
    bool RequestClosureOfExpiredItem(const std::string& key);
    // For kinds that end without a farewell.
    void CloseExpiredItems(TriggerableType type);
    // The rest counts from now. Whoever calls this saves.
    void ExpireItem(const std::string& key);

    // --- what only the features know
    // Ends a running item when it says so; one for each kind.
    void AddTypeSpecificClosureCheck(TriggerableType type, Check check);
    void RemoveTypeSpecificClosureCheck(TriggerableType type) { m_typeSpecificClosureChecks.erase(type); }
    // A saved run is left out when it says so, such as one whose data has become useless.
    void AddTypeSpecificValidityCheck(TriggerableType type, Check check);
    void RemoveTypeSpecificValidityCheck(TriggerableType type) { m_typeSpecificValidityChecks.erase(type); }

private:
    using Instance = IndividualTriggerableEventInstanceValiditySettingsModel;
    using Checks = std::map<TriggerableType, Check>;

    Keys OfType(const Keys& keys, TriggerableType type) const;
    bool Holds(const std::string& key, const std::vector<RawPrerequisite>& conditions, bool emptyAnswer) const;
    bool Says(const Checks& checks, const std::string& key) const;

    void BringBackFromTheFuture(TriggerableEventProgressInfo& saved) const;
    void RestoreRunningItems();
    bool IsValid(const std::string& key) const;
    bool ShouldItemExpire(const std::string& key) const;
    void CheckActiveItemsForExpiry();
    bool IsActiveOrResting(const std::string& key) const;
    void CheckItemForActivation(const std::string& key);
    void PrepareItemForTriggering(const std::string& key, const Instance* instance);
    void ActivateItem(const std::string& key, const Activated& onActivated);
    TimeSpan RestOf(const TriggerableEventProgressInfo& saved) const;
    void Save() const { m_dataModels.RequestWriteProgressSaveDataToExternal("TriggerableEventController"); }

    KZRPrerequisitesService& m_prerequisites;
    TriggerableEventsDataManager& m_dataManager;
    ServerSyncedTimeService& m_timeService;
    GameDataModelProvider& m_dataModels;
    Keys m_pendingItems;
    Keys m_activeItems;
    Keys m_expiringItems;
    std::map<std::string, std::optional<Instance>> m_launchSettings;  // how pending items will start
    Checks m_typeSpecificClosureChecks;
    Checks m_typeSpecificValidityChecks;
};

}  // namespace Velmora
