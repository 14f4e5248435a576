#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/persistence/json/naming.h"
#include "core/persistence/json/value_converters.h"
#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"
#include "core/utils/decimal.h"

// The player's purchases and the clocks of the economy, as they stand in the save.

namespace Velmora {

// The money spent in all, and by day over the last days.
struct PurchaseHistory {
    static constexpr std::size_t k_maximumDays = 10;

    struct DayData {
        std::vector<Decimal> purchaseCosts;
        DateTime date;  // local time of the day's first purchase

        DESCRIBE(DayData, (), purchaseCosts, date)
    };

    Decimal allTimeTotalSpend;
    Decimal allTimeTotalPurchaseCount;
    std::vector<DayData> purchases;  // the oldest first

    // Counts a purchase for the current day.
    void AddPurchase(Decimal amount);
    // Forgets the oldest day when there are too many; one at a time.
    static void ClampHistoryDays(PurchaseHistory& history);

    DESCRIBE(PurchaseHistory, (), allTimeTotalSpend, allTimeTotalPurchaseCount, purchases)
};

struct IAPInfo {
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    int PurchaseCount = 0;

    DESCRIBE(IAPInfo, (), Identifier, PurchaseCount)
};

struct PurchasableDataInstance {
    int GlobalPurchases = 0;
    int IndividualPurchases = 0;
    std::string InstanceID;

    DESCRIBE(PurchasableDataInstance, (), GlobalPurchases, IndividualPurchases, InstanceID)
};

// Counters of something that is sold in several instances, one after the other.
struct InstancedPurchasableData {
    std::string Identifier;
    std::vector<PurchasableDataInstance> PurchasableInstances;

    DESCRIBE(InstancedPurchasableData, (), Identifier, PurchasableInstances)
};

struct SpecialOfferProgressInfo {
    std::string Identifier;
    std::string InstanceID;
    int GlobalPurchases = 0;
    int IndividualPurchases = 0;
    int TimesActivated = 0;
    Nullable<DateTime> StartTime;
    Nullable<DateTime> ClosingTime;
    Nullable<DateTime> CooledDownTime;
    Nullable<TimeSpan> Cooldown;
    Nullable<int> MaxIndividualPurchases;

    DESCRIBE(SpecialOfferProgressInfo, (), Identifier, InstanceID, GlobalPurchases, IndividualPurchases, TimesActivated,
             StartTime, ClosingTime, CooledDownTime, Cooldown, MaxIndividualPurchases)
};

// What the player bought with real money.
struct IAPUserData : DataModel<IAPUserData> {
    bool Purchaser = false;
    DateTime LastPurchased;
    SavedVersion<2> Version;
    SavedLibrary<IAPInfo> IAPInfos;
    PurchaseHistory purchaseHistory;
    std::vector<InstancedPurchasableData> InstancedPurchasableDataList;
    std::vector<SpecialOfferProgressInfo> SpecialOfferInfos;

    // Both are made when there are none yet.
    IAPInfo& GetOrCreateIAPInfo(const std::string& productId);
    PurchasableDataInstance& GetOrCreatePurchasableDataInstance(const std::string& purchasableId,
                                                                const std::string& instanceId);
    // How often one instance was bought, and from when on that counts anew.
    void IncrementPurchaseCount(const std::string& purchasableId, const std::string& instanceId);
    void ResetIndividualPurchaseCount(const std::string& purchasableId, const std::string& instanceId) {
        GetOrCreatePurchasableDataInstance(purchasableId, instanceId).IndividualPurchases = 0;
    }
    void UpdateLastPurchased(DateTime time) {
        LastPurchased = time;
        Purchaser = true;
    }
    DESCRIBE(IAPUserData, (), Purchaser, LastPurchased, Version, IAPInfos, purchaseHistory,
             InstancedPurchasableDataList, SpecialOfferInfos)
};

// Seconds of unlimited items that are held back while the items are paused, by item.
struct UnlimitedInventoryTrackerDataModel : DataModel<UnlimitedInventoryTrackerDataModel> {
    SavedVersion<1> Version;
    engine::OrderedMap<std::string, int> UnlimitedItemQuantitiesBuffer;
    int LastSeen = 0;  // when the game last looked at the clock, counted like the ends of the periods

    DESCRIBE(UnlimitedInventoryTrackerDataModel, (), Version, UnlimitedItemQuantitiesBuffer, LastSeen)
};

// When something that comes back with time was counted last, and until when it is unlimited; in Unix seconds.
struct ResourceStatusModel {
    bool Dirty = false;
    std::int64_t TimeOfLastRegenerationCheck = ToUnixSeconds(DateTime::UtcNow());
    std::int64_t UnlimitedResourcesEnd = 0;

    void SetTimeOfLastResourceAwardedFromUtc(DateTime time) { TimeOfLastRegenerationCheck = ToUnixSeconds(time); }
    DateTime GetDateTimeOfLastResourceAwarded() const { return FromUnixSeconds(TimeOfLastRegenerationCheck); }
    DateTime GetEndDateTimeOfInfiniteResources() const { return FromUnixSeconds(UnlimitedResourcesEnd); }

    static std::int64_t ToUnixSeconds(DateTime utc);
    static DateTime FromUnixSeconds(std::int64_t seconds);

    DESCRIBE(ResourceStatusModel, (), Dirty, TimeOfLastRegenerationCheck, UnlimitedResourcesEnd)
};
struct PlayerLivesStatusModel : DataModel<PlayerLivesStatusModel>, ResourceStatusModel {
    DESCRIBE(PlayerLivesStatusModel, (ResourceStatusModel))
};
struct EnergyStatusModel : DataModel<EnergyStatusModel>, ResourceStatusModel {
    DESCRIBE(EnergyStatusModel, (ResourceStatusModel))
};

// When the player last declined and last collected the daily reward.
struct DailyRewardDataModel : DataModel<DailyRewardDataModel> {
    using Naming = DeclaredNames;

    DateTime m_lastCancelTime;
    DateTime m_lastConsumedTime;
    SavedVersion<1> Version;

    DESCRIBE(DailyRewardDataModel, (), m_lastCancelTime, m_lastConsumedTime, Version)
};

// The rewarded adverts of the last day on which there were any.
struct RewardAdDataModel : DataModel<RewardAdDataModel> {
    DateTime LastConsumedTime;
    int DailyCount = 0;
    SavedVersion<1> Version;

    DESCRIBE(RewardAdDataModel, (), LastConsumedTime, DailyCount, Version)
};

}  // namespace Velmora
