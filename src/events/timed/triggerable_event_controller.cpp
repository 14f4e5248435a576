/*
 * Decides which timed items may start, are running or have ended, and keeps their progress in the
 * save. An item that may start is put on the pending list with its launch settings; activation
 * moves it to the active list and writes its times. When it ends it goes to the expiring list
 * until somebody closes it, and closing starts its cooldown. Initialise rebuilds the three lists
 * from the save and the remote data, so the lists can be thrown away but the saved progress can't.
 */
#include "events/timed/triggerable_event_controller.h"

#include <algorithm>
#include <tuple>

#include "core/utils/log_utils.h"
#include "core/utils/parse_enum.h"
#include "engine/base/log.h"
#include "progression/date_prerequisites.h"

namespace Velmora {

using namespace std::chrono_literals;

namespace {

// An end that has already passed counts as imminent too.
constexpr TimeSpan k_imminentTimeSpan = 1s;

bool Contains(const TriggerableEventController::Keys& keys, const std::string& key) {
    return std::ranges::find(keys, key) != keys.end();
}

// A broken condition must not keep everything else from starting.
template <class Answer, class Ask>
Answer UnlessBroken(const std::string& key, Answer otherwise, Ask ask) {
    try {
        // Just DataError is caught; other exceptions go on to the caller.
        return ask();
    } catch (const engine::DataError& error) {
        engine::Log::Error("[Triggerables] {}: {}", key, error.what());
        return otherwise;
    }
}

std::optional<DateTime> ToOptional(const Nullable<DateTime>& time) { return time; }

}  // namespace

// --- what is there

TriggerableEventController::Keys TriggerableEventController::OfType(const Keys& keys, TriggerableType type) const {
    // A list of its own in the same order, which later changes to the given keys don't reach.
    Keys found;
    std::ranges::copy_if(keys, std::back_inserter(found), [&](const auto& key) { return GetItemType(key) == type; });
    return found;
}

bool TriggerableEventController::IsItemActive(const std::string& key) const { return Contains(m_activeItems, key); }

TriggerableType TriggerableEventController::GetItemType(const std::string& key) const {
    const auto* item = m_dataManager.Find(key);
    const std::string text = item ? item->TriggerableType : std::string();
    if (const auto type = ParseEnum<TriggerableType>(text)) return *type;
    LogUtils::ErrorLog(key + " triggerType resolves to " + text + ", which is not parsable as TriggerType");
    // Count stands for an unknown key as well as for a type that can't be read.
    return TriggerableType::Count;
}

std::optional<DateTime> TriggerableEventController::GetStartTime(const std::string& key) const {
    const TriggerableEventProgressInfo* saved = m_dataManager.TryGetSavedState(key);
    return saved ? ToOptional(saved->StartTime) : std::nullopt;
}

std::optional<DateTime> TriggerableEventController::GetExpiryTime(const std::string& key) const {
    const TriggerableEventProgressInfo* saved = m_dataManager.TryGetSavedState(key);
    // The closing time written at activation goes before the dates in the data, so changed dates
    // don't move the end of a run that has one.
    if (saved && saved->ClosingTime) return saved->ClosingTime;
    const auto* dates = m_dataManager.TryGetGlobalPrerequisiteWithType(key, PrerequisiteType::BetweenTwoDates);
    if (!dates) return std::nullopt;
    return UnlessBroken(key, std::optional<DateTime>(), [&]() -> std::optional<DateTime> {
        const auto between = std::dynamic_pointer_cast<CurrentlyBetweenTwoDatesPrerequisite>(
            m_prerequisites.Factory().CreatePrerequisiteFromRawData(*dates));
        // The cast gives null if the factory made another kind of condition, and the item then has
        // no known end.
        return between ? std::optional(between->End()) : std::nullopt;
    });
}

bool TriggerableEventController::IsExpiringImminently(const std::string& key) const {
    const auto end = GetExpiryTime(key);
    return end && m_timeService.GetTimeUntil(*end) < k_imminentTimeSpan;
}

std::string TriggerableEventController::GetAssociatedID(const std::string& key) const {
    const auto* item = m_dataManager.Find(key);
    return item ? item->TriggerableIdentifier : std::string();
}

std::optional<std::string> TriggerableEventController::GetTriggerableUsingAssociatedID(
    const std::string& associatedID) const {
    for (const auto& [key, item] : m_dataManager.TriggeringRemoteData().TriggerableEventData) {
        // Items that are switched off are passed over, so a later one with the same associated id
        // can be found.
        if (item.TriggerableIdentifier == associatedID && !item.KillswitchActive) return item.TriggerIdentifier;
    }
    return std::nullopt;
}

void TriggerableEventController::SortListByAgeAndPriority(Keys& keys) const {
    // Lower priority numbers come first, and among equals the earlier start. Pending items that
    // have no start time are told apart by priority alone, and ties stay in the order they had.
    std::ranges::stable_sort(keys, {}, [this](const std::string& key) {
        const auto* validity = m_dataManager.GetValidationData(key);
        return std::tuple(validity ? validity->Priority : 0, GetStartTime(key).value_or(DateTime()));
    });
}

// --- what data and features say

bool TriggerableEventController::Holds(const std::string& key, const std::vector<RawPrerequisite>& conditions,
                                       bool emptyAnswer) const {
    // A broken condition counts as not met whatever emptyAnswer is: it keeps an item from
    // starting, but doesn't end one that runs. The answer for an empty list is the caller's: yes
    // for starting, no for expiring.
    return UnlessBroken(key, false,
                        [&] { return m_prerequisites.AreAllPrerequisitesMet(conditions, nullptr, emptyAnswer); });
}

bool TriggerableEventController::Says(const Checks& checks, const std::string& key) const {
    const auto check = checks.find(GetItemType(key));
    // A type without a check answers false.
    return check != checks.end() && check->second(key);
}

void TriggerableEventController::AddTypeSpecificClosureCheck(TriggerableType type, Check check) {
    // The first check for a type stays; a later one is logged and not used.
    if (m_typeSpecificClosureChecks.try_emplace(type, std::move(check)).second) return;
    LogUtils::ErrorLog(
        fmt::format("[Triggerables] {} already has a specific closure check added.", engine::EnumName(type)));
}

void TriggerableEventController::AddTypeSpecificValidityCheck(TriggerableType type, Check check) {
    if (m_typeSpecificValidityChecks.try_emplace(type, std::move(check)).second) return;
    LogUtils::ErrorLog(
        fmt::format("[Triggerables] {} already has a specific validity check added.", engine::EnumName(type)));
}

// --- coming home

void TriggerableEventController::Initialise() {
    Reset();
    RestoreRunningItems();
    Keys validItems;
    for (const auto& [key, item] : m_dataManager.TriggeringRemoteData().TriggerableEventData) {
        // Gathered before the expiry check below, so an item that ends in this pass isn't prepared
        // again in the same pass.
        if (!IsItemActive(key) && IsValid(key)) validItems.push_back(key);
    }
    CheckActiveItemsForExpiry();
    for (const std::string& key : validItems) CheckItemForActivation(key);
    SortListByAgeAndPriority(m_activeItems);
    SortListByAgeAndPriority(m_pendingItems);
    // Restoring may have corrected saved times, so this is written even if no item was added.
    Save();
    OnInitCompleteEvent.Raise();
}

void TriggerableEventController::CheckForActivation(const std::string& key) {
    // Launch settings exist for as long as an item is pending, so this keeps it from being listed
    // twice.
    if (!IsItemActive(key) && !m_launchSettings.contains(key) && IsValid(key)) CheckItemForActivation(key);
}

void TriggerableEventController::Reset() {
    m_pendingItems.clear();
    m_activeItems.clear();
    m_expiringItems.clear();
    m_launchSettings.clear();
}

// What was written while the clock was ahead would otherwise run or rest until that time comes again.
void TriggerableEventController::BringBackFromTheFuture(TriggerableEventProgressInfo& saved) const {
    const DateTime now = m_timeService.UtcNow();
    if (saved.StartTime && *saved.StartTime > now) {
        const TimeSpan ahead = *saved.StartTime - now;
        // All three times move by the same amount, so the run keeps its length. If it is 12:00 and
        // the save says 14:00 to 16:00, it becomes 12:00 to 14:00.
        for (auto* time : {&saved.StartTime, &saved.ClosingTime, &saved.CooledDownTime}) {
            if (*time) **time -= ahead;
        }
    }
    if (!saved.Expired || !saved.CooledDownTime) return;
    // A closed item has no start time to compare, so its rest is limited instead. At 12:00 with a
    // cooldown of 3 hours, a rest until 20:00 is cut to 15:00.
    const DateTime latest = now + RestOf(saved);
    if (*saved.CooledDownTime > latest) saved.CooledDownTime = latest;
}

void TriggerableEventController::RestoreRunningItems() {
    for (TriggerableEventProgressInfo& item : m_dataManager.SaveData().ProgressInfos) {
        BringBackFromTheFuture(item);
        const std::string& key = item.Identifier;
        if (item.Expired || m_dataManager.IsKillswitchActive(key, item.InstanceId) ||
            Says(m_typeSpecificValidityChecks, key))
            continue;
        (ShouldItemExpire(key) ? m_expiringItems : m_activeItems).push_back(key);
    }
    if (m_activeItems.empty()) return;
    // Listeners get a copy, since what they do may change the active list during the event.
    const Keys restored = m_activeItems;
    SortListByAgeAndPriority(m_activeItems);
    OnItemsBecomeActiveEvent.Raise(restored);
}

bool TriggerableEventController::IsValid(const std::string& key) const {
    return !m_dataManager.IsKillswitchActive(key) &&
           Holds(key, m_dataManager.GetValidationData(key)->GlobalPrerequisites, true);
}

bool TriggerableEventController::ShouldItemExpire(const std::string& key) const {
    const auto end = GetExpiryTime(key);
    // The end can come from the clock, from the item's own conditions, from those of the instance
    // that runs, or from the check of its type. One is enough.
    if (end && *end < m_timeService.UtcNow()) return true;
    const auto* validity = m_dataManager.GetValidationData(key);
    if (validity && Holds(key, validity->ExpiryPrerequisites, false)) return true;
    const TriggerableEventProgressInfo* saved = m_dataManager.TryGetSavedState(key);
    const Instance* instance = validity && saved ? validity->FindInstance(saved->InstanceId) : nullptr;
    if (instance && Holds(key, instance->ExpiryPrerequisites, false)) return true;
    return Says(m_typeSpecificClosureChecks, key);
}

void TriggerableEventController::CheckActiveItemsForExpiry() {
    Keys expired;
    std::ranges::copy_if(m_activeItems, std::back_inserter(expired),
                         [this](const std::string& key) { return ShouldItemExpire(key); });
    if (expired.empty()) return;
    // The lists are changed before the event, so a listener that asks finds the item inactive. The
    // item isn't marked as expired in the save yet, and ExpireItem raises the same event again on
    // closing, so listeners must bear hearing it twice.
    std::erase_if(m_activeItems, [&](const std::string& key) { return Contains(expired, key); });
    m_expiringItems.insert(m_expiringItems.end(), expired.begin(), expired.end());
    OnItemsBecomeInactiveEvent.Raise(expired);
}

bool TriggerableEventController::IsActiveOrResting(const std::string& key) const {
    const TriggerableEventProgressInfo* saved = m_dataManager.TryGetSavedState(key);
    if (!saved) return false;
    // The cooled-down time written at activation already includes the run, so one comparison
    // covers both running and resting.
    const auto end = saved->CooledDownTime ? ToOptional(saved->CooledDownTime) : GetExpiryTime(key);
    return end && m_timeService.UtcNow() < *end;
}

void TriggerableEventController::CheckItemForActivation(const std::string& key) {
    // An item that has ended must be closed before it can be prepared again.
    if (Contains(m_expiringItems, key) || IsActiveOrResting(key)) return;
    const auto& validity = *m_dataManager.GetValidationData(key);
    const TriggerableEventProgressInfo* saved = m_dataManager.TryGetSavedState(key);
    if (saved && saved->Expired && validity.OneTimeEvent) return;
    if (validity.TriggerableInstances.empty()) return PrepareItemForTriggering(key, nullptr);
    // The order in the data decides: the first instance that is switched on and whose conditions
    // hold is taken. If there is none, the item isn't prepared.
    const auto first = std::ranges::find_if(validity.TriggerableInstances, [&](const Instance& instance) {
        return !instance.KillswitchActive && Holds(key, instance.TriggeringPrerequisites, true);
    });
    if (first != validity.TriggerableInstances.end()) PrepareItemForTriggering(key, &*first);
}

void TriggerableEventController::PrepareItemForTriggering(const std::string& key, const Instance* instance) {
    m_pendingItems.push_back(key);
    // The instance is copied. An entry without a value still means prepared, just with no instance
    // of its own.
    m_launchSettings[key] = instance ? std::optional(*instance) : std::nullopt;
}

// --- beginning and end

bool TriggerableEventController::CanActivateItem(const std::string& key) const {
    const bool isPrepared = m_launchSettings.contains(key);
    if (isPrepared && !IsItemActive(key)) return true;
    LogUtils::WarningLog("[Triggerables] " + key +
                         (isPrepared ? " cannot be triggered as it's already active"
                                     : " cannot be triggered as it has not been prepared"));
    return false;
}

bool TriggerableEventController::TryActivateItem(const std::string& key, TriggerableType type,
                                                 const Activated& onActivated) {
    if (!CanActivateItem(key) || GetItemType(key) != type) return false;
    // The key may refer to an entry of the pending list, which ActivateItem erases, so it gets its
    // own copy.
    ActivateItem(std::string(key), onActivated);
    return true;
}

bool TriggerableEventController::TryActivateFirstPendingItem(TriggerableType type) {
    const Keys pending = GetPendingItemsOfType(type);
    return !pending.empty() && TryActivateItem(pending.front(), type);
}

void TriggerableEventController::ActivateItem(const std::string& key, const Activated& onActivated) {
    std::erase(m_pendingItems, key);
    // The key must be in the map here, which CanActivateItem has made sure of.
    const std::optional<Instance> instance = m_launchSettings.extract(key).mapped();
    m_activeItems.push_back(key);

    const auto* validity = m_dataManager.GetValidationData(key);
    Nullable<TimeSpan> duration = validity ? validity->Duration : Nullable<TimeSpan>();
    Nullable<TimeSpan> cooldown = validity ? validity->Cooldown : Nullable<TimeSpan>();
    // An instance's own times replace the item's, each separately, so it may change the duration
    // and keep the common cooldown.
    if (instance && instance->Duration) duration = instance->Duration;
    if (instance && instance->Cooldown) cooldown = instance->Cooldown;
    const DateTime now = m_timeService.UtcNow();
    const std::string instanceID = instance ? instance->InstanceID : k_globalInstance;

    TriggerableEventProgressInfo* saved = m_dataManager.TryGetSavedState(key);
    if (!saved)
        saved = &m_dataManager.SaveData().ProgressInfos.emplace_back(TriggerableEventProgressInfo{.Identifier = key});
    saved->InstanceId = instanceID;
    saved->Expired = false;
    saved->TimesActivated++;
    saved->StartTime = now;
    saved->ClosingTime = duration ? Nullable<DateTime>(now + *duration) : Nullable<DateTime>();
    // Started at 10:00 with a duration of 2 hours and a cooldown of 1, it closes at 12:00 and has
    // rested at 13:00. Without a duration it has no closing time, and the cooldown counts from the
    // start.
    saved->CooledDownTime = saved->ClosingTime.value_or(now) + cooldown.value_or(TimeSpan::zero());
    // Kept so that RestOf still has a cooldown when the item has gone from the data.
    saved->Cooldown = cooldown;
    Save();
    // Sorting reads the saved start time, so it has to come after the save entry is filled. The
    // caller's callback then runs before the event for everybody else.
    SortListByAgeAndPriority(m_activeItems);
    if (onActivated) onActivated(key, GetAssociatedID(key), instanceID);
    OnItemsBecomeActiveEvent.Raise({key});
}

void TriggerableEventController::CheckForExpiry(const std::string& key) {
    // This looks at all active items, not just the given one. Others that have ended move to the
    // expiring list and wait there for their own closure.
    CheckActiveItemsForExpiry();
    if (!IsItemActive(key)) ExpireItem(key);
}

TimeSpan TriggerableEventController::RestOf(const TriggerableEventProgressInfo& saved) const {
    const auto* validity = m_dataManager.GetValidationData(saved.Identifier);
    if (!validity) return saved.Cooldown.value_or(TimeSpan::zero());
    const Instance* instance = validity->FindInstance(saved.InstanceId);
    // The instance's cooldown goes before the item's, as at activation.
    if (instance && instance->Cooldown) return *instance->Cooldown;
    return validity->Cooldown.value_or(TimeSpan::zero());
}

void TriggerableEventController::ExpireItem(const std::string& key) {
    TriggerableEventProgressInfo* saved = m_dataManager.TryGetSavedState(key);
    if (!saved) return;
    saved->Expired = true;
    // The rest counts from the actual closing. If an item with a cooldown of 1 hour should have
    // ended at 12:00 but is closed at 12:30, it rests until 13:30.
    saved->CooledDownTime = m_timeService.UtcNow() + RestOf(*saved);
    // With the start and closing times gone, the item no longer looks like a run, and the old end
    // isn't given as its expiry time.
    saved->StartTime.reset();
    saved->ClosingTime.reset();
    // Copied first, because the key may refer to the very entry that is erased next, and the event
    // needs it afterwards.
    const Keys closed{key};
    std::erase(m_expiringItems, closed.front());
    OnItemsBecomeInactiveEvent.Raise(closed);
}

bool TriggerableEventController::RequestClosureOfActiveItem(const std::string& key) {
    if (!IsItemActive(key)) {
        LogUtils::WarningLog("[Triggerables] Requested closure of active item " + key +
                             ", but is not on the active items list");
        return false;
    }
    const std::string closed = key;
    std::erase(m_activeItems, closed);
    // It passes through the expiring list even when closed early, so ExpireItem treats both kinds
    // of closure alike. ExpireItem doesn't save, so its callers here do.
    m_expiringItems.push_back(closed);
    ExpireItem(closed);
    Save();
    return true;
}

bool TriggerableEventController::RequestClosureOfExpiredItem(const std::string& key) {
    if (Contains(m_expiringItems, key)) {
        ExpireItem(std::string(key));
        Save();
        return true;
    }
    LogUtils::WarningLog("[Triggerables] Requested closure of " + key + ", but is not on the expiring items list");
    return false;
}

void TriggerableEventController::CloseExpiredItems(TriggerableType type) {
    // Each closure saves and raises its own event, so three items mean three of both.
    for (const std::string& key : GetExpiringItemsOfType(type)) RequestClosureOfExpiredItem(key);
}

}  // namespace Velmora
