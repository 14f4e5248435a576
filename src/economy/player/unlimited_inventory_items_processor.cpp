/*
 * Turns unlimited periods into stored end times and keeps them from running down while the item is
 * paused. The inventory asks the processor how much to add; when a provider reports a pause, the
 * tracker moves what remains from the inventory into a buffer in the save, and back when the pause
 * ends. Update handles a clock that was set back and pauses that ended unreported. SetInventory
 * must come before a provider raises its event or an amount is asked for, since both use the
 * inventory.
 */
#include "economy/player/unlimited_inventory_items_processor.h"

#include <algorithm>

#include "economy/player/economy_models.h"
#include "economy/player/player_inventory.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

namespace {

// A killed game may give so much of a period back.
constexpr int k_secondsBetweenSaves = 60;

}  // namespace

int OffsetDateTimeConverter::ConvertDateTimeToSeconds(DateTime date) {
    // Parts of a second fall away, and the clamp keeps far dates in range: 2 January 2020 gives
    // 86400, dates past January 2088 the highest int.
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(date - DateOffset).count();
    return static_cast<int>(
        std::clamp<std::int64_t>(seconds, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

void UnlimitedInventoryPauseTracker::RegisterStateProvider(IUnlimitedItemStateProvider& provider) {
    // Only the pointer is kept, and nothing takes it out again: the provider must outlive the
    // tracker.
    m_inventoryStateProviders.push_back(&provider);
    provider.OnUnlimitedItemPauseStatusUpdated.Add(this, &UnlimitedInventoryPauseTracker::OnPauseStatusUpdated);
}

const IUnlimitedItemStateProvider* UnlimitedInventoryPauseTracker::ProviderOf(const std::string& itemId) const {
    const auto found = std::ranges::find_if(m_inventoryStateProviders, [&itemId](const auto* provider) {
        return provider->CanProcessUnlimitedItemID(itemId);
    });
    return found == m_inventoryStateProviders.end() ? nullptr : *found;
}

bool UnlimitedInventoryPauseTracker::IsUnlimitedPaused(const std::string& itemId) const {
    const auto* provider = ProviderOf(itemId);
    return provider && provider->IsUnlimitedItemPaused(itemId);
}

UnlimitedInventoryTrackerDataModel& UnlimitedInventoryPauseTracker::Model() const {
    // A new player has no model yet; what is held back must be kept all the same.
    return m_dataModelProvider.GetOrRegisterForCurrentPlayer<UnlimitedInventoryTrackerDataModel>();
}
engine::OrderedMap<std::string, int>& UnlimitedInventoryPauseTracker::Buffer() const {
    return Model().UnlimitedItemQuantitiesBuffer;
}

void UnlimitedInventoryPauseTracker::Update() {
    const int now = OffsetDateTimeConverter::ConvertDateTimeToSeconds(m_timeService.UtcNow());
    // A second that was dealt with is not looked at again, except on the first pass after the
    // start, when m_savedLastSeen is still 0.
    if (!m_playerInventory || (m_savedLastSeen != 0 && Model().LastSeen == now)) return;
    bool isAnyKnown = false, isAnyRunning = false;
    for (const std::string_view id : UnlimitedInventoryItemsProcessor::UnlimitedItems) {
        const std::string itemId(id);
        const auto end = m_playerInventory->TryGetItemQuantity(itemId);
        if (!end) continue;
        isAnyKnown = true;
        // Last look at 1000, end 1300, clock now at 900: min gives 1000, so 100 s are taken and
        // 300 remain as before. An end of 950 was already over and moves to 900, so nothing
        // revives.
        const int latestEnd = std::min(Model().LastSeen, *end);
        if (latestEnd > now) m_playerInventory->SubtractItemFromInventory(itemId, latestEnd - now, true);
        isAnyRunning |= *end > now;
    }
    // Without an inventory nothing was looked at.
    if (!isAnyKnown) return;
    // Only after the loop: a period given back earlier would be shortened by the same correction.
    GiveBackWhatIsFree();
    Model().LastSeen = now;
    // While something runs, a save is due once the clock is 60 s or more away from the last one,
    // in either direction. LastSeen in the model moves on regardless.
    if (m_savedLastSeen != 0 && (!isAnyRunning || std::abs(now - m_savedLastSeen) < k_secondsBetweenSaves)) return;
    m_savedLastSeen = now;
    if (isAnyRunning) RequestSave();
}

void UnlimitedInventoryPauseTracker::RequestSave() {
    m_dataModelProvider.RequestWriteProgressSaveDataToExternal("Unlimited Item Update", true);
}

void UnlimitedInventoryPauseTracker::BufferPendingUnlimitedItemQuantity(const std::string& itemId, int seconds) {
    Buffer()[itemId] += seconds;
    RequestSave();
}

bool UnlimitedInventoryPauseTracker::HasPendingLockedDurationInSeconds(const std::string& itemId) const {
    return IsUnlimitedPaused(itemId) && GetPendingLockedDurationInSeconds(itemId) > TimeSpan::zero();
}

TimeSpan UnlimitedInventoryPauseTracker::GetPendingLockedDurationInSeconds(const std::string& itemId) const {
    const int* seconds = Buffer().Find(itemId);
    return std::chrono::seconds(seconds ? *seconds : 0);
}

void UnlimitedInventoryPauseTracker::OnPauseStatusUpdated(const std::string& itemId, bool isPaused) {
    if (isPaused) HoldBack(itemId);
    else GiveBack(itemId);
}

void UnlimitedInventoryPauseTracker::HoldBack(const std::string& itemId) {
    const auto end = m_playerInventory->TryGetItemQuantity(itemId);
    if (!end) return;
    const engine::JointWrite together;
    const int remaining = *end - OffsetDateTimeConverter::ConvertDateTimeToSeconds(m_timeService.UtcNow());
    // An end of 1300 at 1000 puts 300 into the buffer and falls to 1000. A second pause finds 0
    // left and adds nothing.
    if (remaining > 0) {
        Buffer()[itemId] += remaining;
        m_playerInventory->SubtractItemFromInventory(itemId, remaining, true);
    }
    RequestSave();
}

void UnlimitedInventoryPauseTracker::GiveBack(const std::string& itemId) {
    int* held = Buffer().Find(itemId);
    if (!held) return;
    const engine::JointWrite together;
    // Emptied first: if the provider still calls the item paused, AddItemToInventory puts the
    // seconds into this same entry, and clearing it afterwards would lose them.
    const int seconds = std::exchange(*held, 0);
    // No result means that the inventory isn't loaded or doesn't know the item, so the seconds go
    // on waiting.
    if (!m_playerInventory->AddItemToInventory(itemId, seconds, true)) Buffer()[itemId] += seconds;
    RequestSave();
}

// Levels also open without a win, and while the game isn't running: then nobody has told.
void UnlimitedInventoryPauseTracker::GiveBackWhatIsFree() {
    for (const std::string_view id : UnlimitedInventoryItemsProcessor::UnlimitedItems) {
        const std::string itemId(id);
        const auto* provider = ProviderOf(itemId);
        // Asks the provider itself, because IsUnlimitedPaused also says no for an item without
        // one; its seconds wait until one is registered.
        if (provider && !provider->IsUnlimitedItemPaused(itemId) &&
            GetPendingLockedDurationInSeconds(itemId) > TimeSpan::zero())
            GiveBack(itemId);
    }
}

void UnlimitedInventoryItemsProcessor::SetInventory(PlayerInventory* inventory) {
    m_inventory = inventory;
    m_pauseTracker.SetPlayerInventory(inventory);
}

bool UnlimitedInventoryItemsProcessor::ItemIsUnlimited(std::string_view itemId) {
    return std::find(UnlimitedItems.begin(), UnlimitedItems.end(), itemId) != UnlimitedItems.end();
}

int UnlimitedInventoryItemsProcessor::GetEncodedSecondsFromNow(int seconds) const {
    return OffsetDateTimeConverter::ConvertDateTimeToSeconds(m_timeService.UtcNow() + std::chrono::seconds(seconds));
}

int UnlimitedInventoryItemsProcessor::GetSecondsEncodedAmount(const std::string& itemId, int seconds) const {
    const auto end = m_inventory->TryGetItemQuantity(itemId);
    if (!end) return GetEncodedSecondsFromNow(seconds);
    // With the end at 1000 and 300 s to add: at 400 it still runs, and 300 makes the end 1300. At
    // 1600 it is over, and 1900 - 1000 = 900 makes the end 1900.
    const bool isRunning = GetDateFromSecondsWithOffset(*end) > m_timeService.UtcNow();
    return isRunning ? seconds : GetEncodedSecondsFromNow(seconds) - *end;
}

}  // namespace Velmora
