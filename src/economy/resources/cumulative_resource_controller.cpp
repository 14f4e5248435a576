/*
 * Keeps a regenerating resource up to date from two things: the quantity in the inventory and a
 * saved status with the time of the last regeneration and the end of the unlimited period. Update
 * runs the cycle: it corrects the times against the clock, derives the mode and, below the soft
 * maximum, awards the units that have come due. Spending, refilling and unlimited periods change
 * the same status, and StatusChanged marks it and requests the save. Settings must have been
 * fetched before any of this runs.
 */
#include "economy/resources/cumulative_resource_controller.h"

#include <algorithm>

#include "engine/base/storage/joint_write.h"

namespace Velmora {

namespace {

// Some resources come back every few seconds. The frame must not wait for the disk that often, so a worker writes their
// time down: after a crash in that moment one of them may come again.
constexpr std::int64_t k_secondsBetweenJointSaves = 60;

std::int64_t NowSeconds() { return ResourceStatusModel::ToUnixSeconds(DateTime::UtcNow()); }

}  // namespace

CumulativeResourceController::CumulativeResourceController(PlayerProvider& playerProvider,
                                                           GameDataModelProvider& dataModelProvider,
                                                           GlobalRemoteSettingsProvider& globalRemoteSettingsProvider)
    : m_dataModelProvider(dataModelProvider),
      m_globalRemoteSettingsProvider(globalRemoteSettingsProvider),
      m_playerProvider(playerProvider) {
    // The settings are not fetched here, because FetchSettings is still pure virtual while this
    // constructor runs; ResourceController does it in its own constructor.
    Inventory().OnItemQuantityChangedEvent.Add(
        this, [this](const std::string& itemId, int) { OnInventoryItemQuantityChanged(itemId); });
    m_globalRemoteSettingsProvider.OnRemoteSettingsUpdated.Add(this,
                                                               &CumulativeResourceController::UpdateResourceSettings);
}

// The old settings object is destroyed, so a reference from GetResourceSettingsModel must not be
// kept across an update. A new soft maximum shows in the mode at the next UpdateResourceState.
void CumulativeResourceController::UpdateResourceSettings() { m_resourceSettingsModel = FetchSettings(); }

void CumulativeResourceController::OnInventoryItemQuantityChanged(const std::string& itemId) {
    if (itemId == ResourceId()) UpdateResourceState();
}

void CumulativeResourceController::UpdateResourceState() {
    const auto quantity = TryGetItemQuantityForResource();
    // An unknown quantity also reads as infinite, and a running period wins over any quantity.
    // Otherwise, with a soft maximum of 5: 0 is Empty, 4 BelowMax, 5 AtSoftMax and 6 AboveSoftMax.
    if (!quantity || DateTime::UtcNow() < GetEndTimeOfInfiniteResources()) m_resourceState = ResourceMode::Infinite;
    else if (*quantity <= 0) m_resourceState = ResourceMode::Empty;
    else if (*quantity < GetItemSoftMax()) m_resourceState = ResourceMode::BelowMax;
    else m_resourceState = *quantity == GetItemSoftMax() ? ResourceMode::AtSoftMax : ResourceMode::AboveSoftMax;
}

void CumulativeResourceController::Update() {
    // Once set it stays set, even if the quantity is unknown later.
    m_isInitialised |= TryGetItemQuantityForResource().has_value();
    if (!m_isInitialised) return;
    CheckClock();
    // Another player's save and goods may have taken the place of all that was known.
    UpdateResourceState();
    // Asks the getter, not the field, so that suppression reads as Infinite and ends the update
    // here.
    const ResourceMode mode = GetResourcesState();
    if (mode != ResourceMode::Empty && mode != ResourceMode::BelowMax) return;
    if (GetTimeOfNextResourceAward() < DateTime::UtcNow()) TryAwardRegeneratedResources();
}

// A clock that goes back while the game runs shifts the unlimited end by the same amount: from
// 1000 to 400, an end of 1300 becomes 700, and 300 seconds are still left. On the first call
// m_lastSeen is 0, so no shift is seen and only the upper limit applies.
void CumulativeResourceController::CheckClock() {
    ResourceStatusModel& status = ResourceStatus();
    const std::int64_t now = NowSeconds();
    // Nothing would ever come back after a time that lies ahead, or that no clock has shown.
    if (status.TimeOfLastRegenerationCheck > now || status.TimeOfLastRegenerationCheck < 0) SetTimeOfLastCheck(now);
    // What is left of an unlimited time stays as long as it was.
    const std::int64_t setBack = std::max<std::int64_t>(std::exchange(m_lastSeen, now) - now, 0);
    const std::int64_t latestEnd = now + std::int64_t{k_mostPeriodsAhead} * SecondsOfAnUnlimitedPeriod();
    const std::int64_t end = std::min(status.UnlimitedResourcesEnd - setBack, latestEnd);
    // A period that is over, or an end that needs no correction, is left alone; otherwise each
    // update would request a save.
    if (status.UnlimitedResourcesEnd <= now || status.UnlimitedResourcesEnd == end) return;
    status.UnlimitedResourcesEnd = end;
    StatusChanged();
}

void CumulativeResourceController::TryAwardRegeneratedResources() {
    const auto quantity = TryGetItemQuantityForResource();
    const std::int64_t period = m_resourceSettingsModel->SecondsPerResource();
    // The period is a divisor below, so zero must not get past this line.
    if (!quantity || period <= 0) return;
    ResourceStatusModel& status = ResourceStatus();
    const std::int64_t last = status.TimeOfLastRegenerationCheck;
    // Takes the smaller of what is missing and what has come due. With a period of 1800, 4000
    // seconds gone and 4 missing, 2 units are awarded, the time moves on by 3600 and 400 seconds
    // carry over. The limit also keeps the award within what TryAwardResources accepts.
    const std::int64_t count =
        std::min<std::int64_t>(std::int64_t{GetItemSoftMax()} - *quantity, (NowSeconds() - last) / period);
    if (count < 1) return;
    // By whole units only: what has passed of the next one still counts.
    status.TimeOfLastRegenerationCheck = last + period * count;
    // Set directly instead of through StatusChanged, which would move m_jointlySavedTime and so
    // keep the gap from ever adding up to the next joint save. With a period of 20, two awards go
    // the quick way and the third, at 60, is saved jointly.
    status.Dirty = true;
    if (status.TimeOfLastRegenerationCheck - m_jointlySavedTime < k_secondsBetweenJointSaves) {
        TryAwardResources(static_cast<int>(count));
        return m_dataModelProvider.RequestWriteProgressSaveDataToExternal(ResourceId(), false, false, true);
    }
    // A named local, so that it lasts until the function ends and covers both the new time and the
    // added goods.
    const engine::JointWrite together;
    StatusChanged();
    TryAwardResources(static_cast<int>(count));
}

DateTime CumulativeResourceController::GetTimeOfNextResourceAward() {
    return ResourceStatus().GetDateTimeOfLastResourceAwarded() +
           std::chrono::seconds(m_resourceSettingsModel->SecondsPerResource());
}

std::optional<DateTime> CumulativeResourceController::TryGetTimeOfResourcesRefill() {
    const ResourceMode mode = GetResourcesState();
    const auto quantity = TryGetItemQuantityForResource();
    if (!quantity || (mode != ResourceMode::Empty && mode != ResourceMode::BelowMax)) return std::nullopt;
    // Counted from the last award, not from now: 3 missing at 1800 seconds each means full 5400
    // seconds after it.
    const std::int64_t missing = std::int64_t{GetItemSoftMax()} - *quantity;
    return ResourceStatus().GetDateTimeOfLastResourceAwarded() +
           std::chrono::seconds(missing * m_resourceSettingsModel->SecondsPerResource());
}

bool CumulativeResourceController::TryAwardResources(int resourcesDelta) {
    const auto quantity = TryGetItemQuantityForResource();
    if (m_suppressFunctionality || resourcesDelta < 1 || !quantity) return false;
    // All or nothing: at 4 of 5, an award of 2 is refused rather than cut to 1. The sum is widened
    // so that it cannot overflow an int.
    if (std::int64_t{*quantity} + resourcesDelta > GetItemSoftMax()) return false;
    Add(resourcesDelta);
    return true;
}

void CumulativeResourceController::AwardExtraResource() {
    // May go above the soft maximum, but unlike AwardExtraResources does nothing while suppressed.
    if (!m_suppressFunctionality) Add(1);
}

bool CumulativeResourceController::CanDeductResources(int numberOfResources) {
    const auto quantity = TryGetItemQuantityForResource();
    // A running unlimited period makes no difference here: the quantity must still suffice, and
    // TryDeductResources still takes from it.
    return !m_suppressFunctionality && quantity && *quantity >= numberOfResources;
}

bool CumulativeResourceController::TryDeductResources(int numberOfResources) {
    if (!CanDeductResources(numberOfResources)) return false;
    const engine::JointWrite together;
    // It was full, so nothing has been waited for yet.
    if (TryGetItemQuantityForResource() == GetItemSoftMax()) RestartWaiting();
    // Comes after the test for a full stock, which would no longer hold once something is taken.
    // Without the restart, the old time could bring the unit back at the next update.
    Inventory().SubtractItemFromInventory(ResourceId(), numberOfResources, true);
    return true;
}

void CumulativeResourceController::RestartWaiting() { SetTimeOfLastCheck(NowSeconds()); }

void CumulativeResourceController::AddResourcesToMax() {
    const auto quantity = TryGetItemQuantityForResource();
    // A stock already at or above the soft maximum is kept as it is.
    if (quantity && *quantity < GetItemSoftMax()) Add(GetItemSoftMax() - *quantity);
}

void CumulativeResourceController::RefillResources() {
    if (m_suppressFunctionality) return;
    const engine::JointWrite together;
    AddResourcesToMax();
    RestartWaiting();
}

void CumulativeResourceController::TriggerUnlimitedResources() {
    if (m_suppressFunctionality) return;
    BeUnlimitedUntil(NowSeconds() + SecondsOfAnUnlimitedPeriod());
}

void CumulativeResourceController::AddUnlimitedPeriods(int count) {
    // An end in the past is ignored. With 600 seconds left and periods of 1800, two more end 4200
    // seconds from now. CheckClock later cuts whatever lies beyond k_mostPeriodsAhead periods.
    const std::int64_t start = std::max(NowSeconds(), ResourceStatus().UnlimitedResourcesEnd);
    BeUnlimitedUntil(start + std::int64_t{count} * SecondsOfAnUnlimitedPeriod());
}

void CumulativeResourceController::BeUnlimitedUntil(std::int64_t end) {
    const engine::JointWrite together;
    ResourceStatus().UnlimitedResourcesEnd = end;
    // The mode is derived after the end is set and before the event, so listeners that ask for it
    // already see the new period.
    UpdateResourceState();
    OnInfiniteResourceTriggeredEvent();
    AddResourcesToMax();
    StatusChanged();
}

void CumulativeResourceController::SetTimeOfLastCheck(std::int64_t seconds) {
    ResourceStatus().TimeOfLastRegenerationCheck = seconds;
    StatusChanged();
}

void CumulativeResourceController::StatusChanged() {
    ResourceStatus().Dirty = true;
    // Callers change the status first: the time copied here is where the next count towards
    // k_secondsBetweenJointSaves begins.
    m_jointlySavedTime = ResourceStatus().TimeOfLastRegenerationCheck;
    m_dataModelProvider.RequestWriteProgressSaveDataToExternal(ResourceId());
}

}  // namespace Velmora
