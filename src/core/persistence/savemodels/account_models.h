#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/persistence/json/naming.h"
#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"
#include "engine/base/ordered_map.h"

// Who the player is and how they play, as it stands in the save.

namespace Velmora {

// The names that the player gave.
struct PlayerProfileDataModel : DataModel<PlayerProfileDataModel> {
    static constexpr const char* k_typeName = "Core.Gameplay.Progression.PlayerProfileDataModel";

    SavedVersion<1> Version;
    std::string PlayerName;
    std::string CatName;
    std::string DogName;

    DESCRIBE(PlayerProfileDataModel, (), Version, PlayerName, CatName, DogName)
};

struct OnboardingModel : DataModel<OnboardingModel> {
    static constexpr const char* k_typeName = "Velmora.Core.OnboardingModel";

    SavedVersion<1> Version;
    bool HasReceivedOnboardingReward = false;

    // Saves have always spelt it in their own way.
    struct Naming {
        static std::string ResolvePropertyName(std::string_view name) {
            return name == "HasReceivedOnboardingReward" ? "HasRecievedOnBoardingReward" : std::string(name);
        }
    };
    DESCRIBE(OnboardingModel, (), Version, HasReceivedOnboardingReward)
};

// Which linked accounts have been rewarded.
struct SocialLoginModel : DataModel<SocialLoginModel> {
    static constexpr const char* k_typeName = "Velmora.Core.SocialLoginModel";

    SavedVersion<1> Version;
    bool HasAlreadyLinkedWithApple = false;
    bool HasAlreadyLinkedWithFacebook = false;

    DESCRIBE(SocialLoginModel, (), Version, HasAlreadyLinkedWithApple, HasAlreadyLinkedWithFacebook)
};

// When the player was asked to rate the game, and last declined.
struct RateUsDataModel : DataModel<RateUsDataModel> {
    using Naming = DeclaredNames;

    DateTime m_lastCancelTime;
    std::vector<DateTime> m_lastTriggerTimes;  // the oldest first
    SavedVersion<1> Version;

    DESCRIBE(RateUsDataModel, (), m_lastCancelTime, m_lastTriggerTimes, Version)
};

struct TransactionDataModel {
    std::string Type;
    std::string Data;

    DESCRIBE(TransactionDataModel, (), Type, Data)
};

// Things that the player did, by their time.
struct DatedTransactionDataModel {
    using Naming = DeclaredNames;

    engine::OrderedMap<DateTime, TransactionDataModel> m_transactions;

    DESCRIBE(DatedTransactionDataModel, (), m_transactions)
};

struct PlayerBehaviourDataModel : DataModel<PlayerBehaviourDataModel>, DatedTransactionDataModel {
    static constexpr int k_maxFindSlotLoopTime = 100;

    SavedVersion<1> Version;

    // Each entry has a second of its own: a taken one moves the new entry on.
    void AddTransaction(DateTime time, const std::string& type, const std::string& data);
    std::vector<std::pair<DateTime, TransactionDataModel>> GetTransactionsByType(const std::string& type) const;

    DESCRIBE(PlayerBehaviourDataModel, (DatedTransactionDataModel), Version)
};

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

}  // namespace Velmora

// The two computed times are written too, for those who read saves elsewhere.
template <>
struct engine::JsonConverter<Velmora::SessionData> {
    static void Read(Velmora::SessionData& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::SessionData& value, JsonValue& json, JsonWriter& writer);
};
