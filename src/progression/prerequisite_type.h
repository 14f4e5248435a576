#pragma once

#include <optional>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace Velmora {

// The kinds of prerequisite that data can name, by name or by number: the order must not change. Parts may add kinds of
// their own (NamedPrerequisite).
enum class PrerequisiteType {
    Always,
    EnteredScene,
    IsActionCompleted,
    IsActionNotCompleted,
    IsTutorialCompleted,
    IsTutorialNotCompleted,
    IsTutorialPlaying,
    IsTutorialNotPlaying,
    IsTaskPlaying,
    IsTaskComplete,
    MatchGameLevel,
    NoActiveTransitions,
    EligibleForSignInRewards,
    CaseClaimed,
    CaseStateIs,
    SpecialOfferIsActive,
    SpecialOfferIsPurchased,
    UnlockableIsAchievable,
    UnlockableIsObtained,
    UnlockableIsNotObtained,
    BoostUsedInDays,
    CoinsSpentInDays,
    MatchGameLevelIndex,
    HiddenObjectMasteryLevel,
    ChapterReached,
    EpisodeReached,
    TaskComplete,
    PurchaseCount,
    ItemTypeInInventoryCount,
    IndividualInstancePurchaseCount,
    BetweenTwoDates,
    TotalBoostInInventoryCount,
    TotalDaysPlayingCount,
    Purchaser,
    DaysSinceLastPurchase,
    DateIsBefore,
    WaitForEvent,
    EventState,
    RealWorldCurrencySpentInDays,
    RealWorldSpendTier,
    LeagueOfMasteryActive,
    OnceADayLimit,
    Never,
    TokenAndShopEventContentDependencyFulfilled,
    TokenAndShopEventActive,
    SeasonPassEventActive,
    SeasonPassTierRewardCollected,
    TokenAndShopEventPurchase,
    AverageIAPSpend,
    DaysSinceFirstLaunch,
    TimSinceLastPlay,
    MatchLevelFails,
    TimeSinceFirstPlayCurrentMatch,
    MatchTokenColours,
    TotalIAPSpend,
    VaultState,
    TriggerableState,
    GlobalFlagCheck
};

// The member of exactly this name or number.
std::optional<PrerequisiteType> ParsePrerequisiteType(std::string_view text);
std::string_view NameOf(PrerequisiteType type);
// For a kind that a single part brings along: data names it like the others, but never by number.
PrerequisiteType AddPrerequisiteType(std::string_view name);

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::PrerequisiteType> {
    static void Read(Velmora::PrerequisiteType& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::PrerequisiteType& value, JsonValue& json, JsonWriter& writer);
};
