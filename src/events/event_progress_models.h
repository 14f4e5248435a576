#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/persistence/clock/personal_period.h"
#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"
#include "engine/base/ordered_map.h"

// The player's progress in live events and leagues, as it stands in the save.

namespace Velmora {

// One season, by the season-pass event's id.
struct SeasonPassEventProgress : PersonalPeriod {
    std::string ID;
    bool HasBeenActivated = false;
    bool IsArchived = false;
    bool HasSeenLockedHypePopup = false;
    bool HasSeenSeasonStartPopup = false;
    bool CanTerminate = false;
    bool HasNewTokens = false;
    int NewTokens = 0;
    int LastSeenTokenQuantity = 0;
    int LastSeenTier = 0;
    DateTime SinceLastSeenEndingSoonPopup;
    std::string Theme;
    DateTime LastTimeMidEventPopupSeen;
    std::set<std::string> CollectedFreeTierRewards;
    std::set<std::string> CollectedPremiumTierRewards;
    std::set<std::string> CompletedTaskIDs;
    // What the catalogue said of the season while the player was in it. He stays in it when it is listed no more.
    std::string RawGMCData;  // as a JSON text
    engine::OrderedMap<std::string, std::string> Localisations;

    DESCRIBE(SeasonPassEventProgress, (PersonalPeriod), ID, HasBeenActivated, IsArchived, HasSeenLockedHypePopup,
             HasSeenSeasonStartPopup, CanTerminate, HasNewTokens, NewTokens, LastSeenTokenQuantity, LastSeenTier,
             SinceLastSeenEndingSoonPopup, Theme, LastTimeMidEventPopupSeen, CollectedFreeTierRewards,
             CollectedPremiumTierRewards, CompletedTaskIDs, RawGMCData, Localisations)
};

struct SeasonPassProgressModel : DataModel<SeasonPassProgressModel> {
    engine::OrderedMap<std::string, SeasonPassEventProgress> Events;
    SavedVersion<1> Version;

    DESCRIBE(SeasonPassProgressModel, (), Events, Version)
};

enum class ItemIconType { Default, DropShadow, ThickOutline };
DESCRIBE_ENUM(ItemIconType, Default, DropShadow, ThickOutline)

// What the player holds of the currency of one event.
struct EventCurrencyData {
    std::string ID;
    std::string DisplayName;
    int Quantity = 0;
    engine::OrderedMap<ItemIconType, std::string> IconPaths;
    ItemIconType DefaultIconType = ItemIconType::Default;
    bool UsesTopMenuView = true;

    DESCRIBE(EventCurrencyData, (), ID, DisplayName, Quantity, IconPaths, DefaultIconType, UsesTopMenuView)
};

struct EventCurrencyProgressModel : DataModel<EventCurrencyProgressModel> {
    engine::OrderedMap<std::string, EventCurrencyData> EventCurrencies;
    SavedVersion<1> Version;

    DESCRIBE(EventCurrencyProgressModel, (), EventCurrencies, Version)
};

// The leagues that the player takes part in, with the settings that each began with, as JSON texts.
struct EoCLeagueModel : DataModel<EoCLeagueModel> {
    struct CachedLeagueModel {
        int Index = 0;
        std::string ID;
        std::string LeaderboardID;
        int MasteryLevelProgress = 0;

        DESCRIBE(CachedLeagueModel, (), Index, ID, LeaderboardID, MasteryLevelProgress)
    };

    engine::OrderedMap<std::string, CachedLeagueModel> CachedLeagueModels;
    engine::OrderedMap<std::string, std::string> CachedLeagueSettings;

    DESCRIBE(EoCLeagueModel, (), CachedLeagueModels, CachedLeagueSettings)
};

enum class LeaderboardScoreType { Trophy };
DESCRIBE_ENUM(LeaderboardScoreType, Trophy)

// The player's own entries on leaderboards.
struct LeaderboardModel : DataModel<LeaderboardModel> {
    struct LeaderboardData {
        std::string ID;
        DateTime StartDate;
        DateTime EndDate;
        LeaderboardScoreType ScoreType = LeaderboardScoreType::Trophy;
        std::string PlayerID;
        int PlayerScore = 0;

        DESCRIBE(LeaderboardData, (), ID, StartDate, EndDate, ScoreType, PlayerID, PlayerScore)
    };

    engine::OrderedMap<std::string, LeaderboardData> Leaderboards;

    DESCRIBE(LeaderboardModel, (), Leaderboards)
};

// The settings that each leaderboard of generated opponents began with, as JSON texts.
struct FakeLeaderboardCacheModel : DataModel<FakeLeaderboardCacheModel> {
    engine::OrderedMap<std::string, std::string> LeaderboardSettings;

    DESCRIBE(FakeLeaderboardCacheModel, (), LeaderboardSettings)
};

struct TriggerableEventProgressInfo {
    std::string Identifier;
    std::string InstanceId;
    bool Expired = false;
    int TimesActivated = 0;
    Nullable<DateTime> StartTime;
    Nullable<DateTime> ClosingTime;
    Nullable<DateTime> CooledDownTime;
    Nullable<TimeSpan> Cooldown;

    DESCRIBE(TriggerableEventProgressInfo, (), Identifier, InstanceId, Expired, TimesActivated, StartTime, ClosingTime,
             CooledDownTime, Cooldown)
};

// Progress of the offers that open for a limited time.
struct TriggerableEventUserData : DataModel<TriggerableEventUserData> {
    SavedVersion<1> Version;
    std::vector<TriggerableEventProgressInfo> ProgressInfos;

    DESCRIBE(TriggerableEventUserData, (), Version, ProgressInfos)
};

struct VaultInfo {
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    int PurchaseCount = 0;
    int CurrentCoins = 0;
    int PendingCoinAddition = 0;
    int CurrentTier = 0;
    bool Expired = false;

    DESCRIBE(VaultInfo, (), Identifier, PurchaseCount, CurrentCoins, PendingCoinAddition, CurrentTier, Expired)
};

struct VaultUserData : DataModel<VaultUserData> {
    SavedVersion<1> Version;
    SavedLibrary<VaultInfo> VaultsData;

    DESCRIBE(VaultUserData, (), Version, VaultsData)
};

}  // namespace Velmora

// The one enumeration that the save holds by name.
template <>
struct engine::JsonConverter<Velmora::LeaderboardScoreType> {
    static void Read(Velmora::LeaderboardScoreType& value, const JsonValue& json, JsonReader& reader) {
        if (json.is_number_integer()) value = static_cast<Velmora::LeaderboardScoreType>(json.get<int>());
        else if (const auto named =
                     EnumFromName<Velmora::LeaderboardScoreType>(json.is_string() ? json.get<std::string>() : ""))
            value = *named;
        else reader.Expected("the name of a score type", json);
    }
    static void Write(const Velmora::LeaderboardScoreType& value, JsonValue& json, JsonWriter&) {
        json = std::string(EnumName(value));
    }
};
