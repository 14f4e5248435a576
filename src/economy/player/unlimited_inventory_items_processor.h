#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/persistence/clock/server_synced_time_service.h"
#include "economy/inventory/item_information.h"
#include "engine/base/container.h"
#include "engine/base/event.h"

namespace Velmora {

class PlayerInventory;
struct UnlimitedInventoryTrackerDataModel;

// The end of an unlimited period stands in the inventory as a count: seconds since the beginning of 2020.
struct OffsetDateTimeConverter {
    static inline const DateTime DateOffset{2020, 1, 1, 0, 0, 0, DateTime::Kind::Utc};
    static int ConvertDateTimeToSeconds(DateTime date);
    static DateTime ConvertSecondsToDateTime(int seconds) { return DateOffset + std::chrono::seconds(seconds); }
};

// Tells for some unlimited items whether the player may use them yet.
class IUnlimitedItemStateProvider {
public:
    virtual ~IUnlimitedItemStateProvider() = default;
    // The item's id, and whether it is paused from now on.
    engine::Event<const std::string&, bool> OnUnlimitedItemPauseStatusUpdated;
    virtual bool CanProcessUnlimitedItemID(const std::string& itemId) const = 0;
    virtual bool IsUnlimitedItemPaused(const std::string& itemId) const = 0;
};

// Holds an unlimited period back while the player can't use the item, so that it does not run down unseen. Nor does it
// grow when the clock is set back: no more of it remains than when the game last looked.
class UnlimitedInventoryPauseTracker : public engine::Tracked, public engine::IUpdatable {
public:
    UnlimitedInventoryPauseTracker(ServerSyncedTimeService& timeService, GameDataModelProvider& dataModelProvider)
        : m_timeService(timeService), m_dataModelProvider(dataModelProvider) {}

    void SetPlayerInventory(PlayerInventory* playerInventory) { m_playerInventory = playerInventory; }
    // The first provider that knows an item decides.
    void RegisterStateProvider(IUnlimitedItemStateProvider& provider);

    bool IsUnlimitedPaused(const std::string& itemId) const;
    void BufferPendingUnlimitedItemQuantity(const std::string& itemId, int seconds);
    bool HasPendingLockedDurationInSeconds(const std::string& itemId) const;
    TimeSpan GetPendingLockedDurationInSeconds(const std::string& itemId) const;

    void Update() override;

private:
    void OnPauseStatusUpdated(const std::string& itemId, bool isPaused);
    void HoldBack(const std::string& itemId);
    void GiveBack(const std::string& itemId);
    void GiveBackWhatIsFree();
    const IUnlimitedItemStateProvider* ProviderOf(const std::string& itemId) const;
    UnlimitedInventoryTrackerDataModel& Model() const;
    engine::OrderedMap<std::string, int>& Buffer() const;
    void RequestSave();

    ServerSyncedTimeService& m_timeService;
    GameDataModelProvider& m_dataModelProvider;
    std::vector<IUnlimitedItemStateProvider*> m_inventoryStateProviders;
    PlayerInventory* m_playerInventory = nullptr;
    int m_savedLastSeen = 0;
};

// The arithmetic of items that are unlimited until a moment. What is added to one is a number of seconds.
class UnlimitedInventoryItemsProcessor {
public:
    static constexpr std::array<std::string_view, 3> UnlimitedItems{
        ItemBankTypes::k_boostM3PreGameAreaBombUnlimited, ItemBankTypes::k_boostM3PreGameColourBombUnlimited,
        ItemBankTypes::k_boostM3PreGameDoubleRocketUnlimited};

    UnlimitedInventoryItemsProcessor(ServerSyncedTimeService& timeService, UnlimitedInventoryPauseTracker& pauseTracker)
        : m_timeService(timeService), m_pauseTracker(pauseTracker) {}

    void SetInventory(PlayerInventory* inventory);

    static bool ItemIsUnlimited(std::string_view itemId);
    bool IsUnlimitedPaused(const std::string& itemId) const { return m_pauseTracker.IsUnlimitedPaused(itemId); }
    // What must be added to the stored count so that the item is unlimited for so many seconds more.
    int GetSecondsEncodedAmount(const std::string& itemId, int seconds) const;
    int GetEncodedSecondsFromNow(int seconds) const;
    void BufferPausedItemDuration(const std::string& itemId, int seconds) {
        m_pauseTracker.BufferPendingUnlimitedItemQuantity(itemId, seconds);
    }
    bool IsPausedWithPendingUnlimitedDuration(const std::string& itemId) const {
        return m_pauseTracker.HasPendingLockedDurationInSeconds(itemId);
    }
    TimeSpan GetPendingUnlimitedDuration(const std::string& itemId) const {
        return m_pauseTracker.GetPendingLockedDurationInSeconds(itemId);
    }
    DateTime GetDateFromSecondsWithOffset(int seconds) const {
        return OffsetDateTimeConverter::ConvertSecondsToDateTime(seconds);
    }

private:
    ServerSyncedTimeService& m_timeService;
    UnlimitedInventoryPauseTracker& m_pauseTracker;
    PlayerInventory* m_inventory = nullptr;
};

}  // namespace Velmora
