#pragma once

#include <string>

#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"
#include "engine/base/ordered_map.h"

// What is counted of the player's sessions and adverts, as it stands in the save.

namespace Velmora {

// One session of play and the sums over all of them, for the analytics.
struct SessionData {
    int SessionNumber = 0;
    DateTime StartTime;
    DateTime EndTime;
    int ActiveDays = 0;
    int ContinuousDays = 0;
    engine::OrderedMap<std::string, int> AdsRequested, AdsShown, AdsSeen, AdsSeenContext;
    int AdsUnfilled = 0;
    float LoadTime = 0;
    float LoadTimeLoginToGm = 0;
    float LoadTimeInitDLCService = 0;
    float LoadTimeEnterContentRoot = 0;
    float LoadTimeInitPlayerSave = 0;
    float LoadTimeLoadPlayerSave = 0;
    float LoadTimeInitInventory = 0;
    float LoadTimeConflictResolution = 0;
    float LoadTimeGDPR = 0;
    float WorldLoadMean = 0;
    float WorldLoadMedian = 0;
    float WorldLoadFirst = 0;
    float DLCWaitTime = 0;
    DateTime EndOfPreviousSession;  // not saved

    double SessionTime() const { return TotalSeconds(EndTime - StartTime); }
    double TransientSessionTime() const { return TotalSeconds(DateTime::UtcNow() - StartTime); }

    DESCRIBE(SessionData, (), SessionNumber, StartTime, EndTime, ActiveDays, ContinuousDays, AdsRequested, AdsShown,
             AdsSeen, AdsSeenContext, AdsUnfilled, LoadTime, LoadTimeLoginToGm, LoadTimeInitDLCService,
             LoadTimeEnterContentRoot, LoadTimeInitPlayerSave, LoadTimeLoadPlayerSave, LoadTimeInitInventory,
             LoadTimeConflictResolution, LoadTimeGDPR, WorldLoadMean, WorldLoadMedian, WorldLoadFirst, DLCWaitTime)
};

struct SessionDataModel : DataModel<SessionDataModel> {
    static constexpr const char* k_typeName = "Velmora.Core.Session.SessionDataModel";

    SessionData session;

    DESCRIBE(SessionDataModel, (), session)
};

// What the analytics keep between sessions.
struct AnalyticsDataModel : DataModel<AnalyticsDataModel> {
    static constexpr const char* k_typeName = "Velmora.Core.Analytics.AnalyticsDataModel";

    engine::OrderedMap<std::string, engine::JsonValue> Data;

    DESCRIBE(AnalyticsDataModel, (), Data)
};

// When adverts were shown last and how many today, by placement.
struct AdsDataModel : DataModel<AdsDataModel> {
    static constexpr const char* k_typeName = "Velmora.Core.Ads.AdsDataModel";

    engine::OrderedMap<std::string, DateTime> lastPlacementTime;
    engine::OrderedMap<std::string, int> placementsToday;

    DESCRIBE(AdsDataModel, (), lastPlacementTime, placementsToday)
};

}  // namespace Velmora

// The two computed times are written too, for those who read saves elsewhere.
template <>
struct engine::JsonConverter<Velmora::SessionData> {
    static void Read(Velmora::SessionData& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::SessionData& value, JsonValue& json, JsonWriter& writer);
};
