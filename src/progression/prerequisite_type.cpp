/*
 * Maps prerequisite types to their names and back, for the JSON converters and the provider
 * groups. Built-in names sit in a fixed table whose index is the enum value; names added at run
 * time sit in a second list and take the values after it. Parsing searches the table, then the
 * added names, and tries the text as a number last. An added kind must be registered before data
 * that names it is parsed, or the text is not recognised.
 */
#include "progression/prerequisite_type.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <deque>
#include <string>

namespace Velmora {

namespace {

// More than the usual description of an enumeration has room for.
constexpr std::array<std::string_view, 58> k_names{"Always",
                                                   "EnteredScene",
                                                   "IsActionCompleted",
                                                   "IsActionNotCompleted",
                                                   "IsTutorialCompleted",
                                                   "IsTutorialNotCompleted",
                                                   "IsTutorialPlaying",
                                                   "IsTutorialNotPlaying",
                                                   "IsTaskPlaying",
                                                   "IsTaskComplete",
                                                   "MatchGameLevel",
                                                   "NoActiveTransitions",
                                                   "EligibleForSignInRewards",
                                                   "CaseClaimed",
                                                   "CaseStateIs",
                                                   "SpecialOfferIsActive",
                                                   "SpecialOfferIsPurchased",
                                                   "UnlockableIsAchievable",
                                                   "UnlockableIsObtained",
                                                   "UnlockableIsNotObtained",
                                                   "BoostUsedInDays",
                                                   "CoinsSpentInDays",
                                                   "MatchGameLevelIndex",
                                                   "HiddenObjectMasteryLevel",
                                                   "ChapterReached",
                                                   "EpisodeReached",
                                                   "TaskComplete",
                                                   "PurchaseCount",
                                                   "ItemTypeInInventoryCount",
                                                   "IndividualInstancePurchaseCount",
                                                   "BetweenTwoDates",
                                                   "TotalBoostInInventoryCount",
                                                   "TotalDaysPlayingCount",
                                                   "Purchaser",
                                                   "DaysSinceLastPurchase",
                                                   "DateIsBefore",
                                                   "WaitForEvent",
                                                   "EventState",
                                                   "RealWorldCurrencySpentInDays",
                                                   "RealWorldSpendTier",
                                                   "LeagueOfMasteryActive",
                                                   "OnceADayLimit",
                                                   "Never",
                                                   "TokenAndShopEventContentDependencyFulfilled",
                                                   "TokenAndShopEventActive",
                                                   "SeasonPassEventActive",
                                                   "SeasonPassTierRewardCollected",
                                                   "TokenAndShopEventPurchase",
                                                   "AverageIAPSpend",
                                                   "DaysSinceFirstLaunch",
                                                   "TimSinceLastPlay",
                                                   "MatchLevelFails",
                                                   "TimeSinceFirstPlayCurrentMatch",
                                                   "MatchTokenColours",
                                                   "TotalIAPSpend",
                                                   "VaultState",
                                                   "TriggerableState",
                                                   "GlobalFlagCheck"};
// Ties the table's size to the last enum member, but not its order: swapping two names would still
// compile and make data select the wrong type. A new member therefore goes at the end of both,
// with the array size raised and this line naming the new last member.
static_assert(k_names.size() == static_cast<std::size_t>(PrerequisiteType::GlobalFlagCheck) + 1);

// What parts have added; their numbers go on where the others end. Texts in a deque stay where they are.
std::deque<std::string>& AddedNames() {
    // Being local, the list is created on first use, so a registration that runs during static
    // initialisation finds it ready. NameOf hands out views into these strings, which is why
    // entries are only appended and the container must not move them.
    static std::deque<std::string> s_names;
    return s_names;
}

}  // namespace

std::optional<PrerequisiteType> ParsePrerequisiteType(std::string_view text) {
    const auto named = std::find(k_names.begin(), k_names.end(), text);
    // The position is the value: "EnteredScene" stands at index 1 and gives PrerequisiteType 1.
    if (named != k_names.end()) return static_cast<PrerequisiteType>(named - k_names.begin());
    const auto& addedNames = AddedNames();
    const auto added = std::find(addedNames.begin(), addedNames.end(), text);
    // With 58 built-in names, the first added one gets value 58 and the second 59. These values
    // depend on the order of registration, so they hold only within one run.
    if (added != addedNames.end())
        return static_cast<PrerequisiteType>(k_names.size() + static_cast<std::size_t>(added - addedNames.begin()));
    int number = -1;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be a number within the built-in range: "35" gives DateIsBefore, while
    // "35x", "-1" and a number too large for int give none. "58" is refused even when an added
    // kind has that value, since another run could give it to a different kind.
    const bool isMember = error == std::errc{} && end == text.data() + text.size() && number >= 0 &&
                          number < static_cast<int>(k_names.size());
    return isMember ? std::optional(static_cast<PrerequisiteType>(number)) : std::nullopt;
}

// The view stays valid for the rest of normal running, as it points into the constant table or the
// added list. A value beyond both gives an empty view; a negative one does too, because the cast
// turns it into a huge index.
std::string_view NameOf(PrerequisiteType type) {
    const auto index = static_cast<std::size_t>(type);
    if (index < k_names.size()) return k_names[index];
    const std::size_t added = index - k_names.size();
    return added < AddedNames().size() ? AddedNames()[added] : std::string_view{};
}

// Adding a name twice, or one that is already built in, appends nothing and returns the existing
// value. The second parse can't fail, since the name is in the list by then.
PrerequisiteType AddPrerequisiteType(std::string_view name) {
    if (!ParsePrerequisiteType(name)) AddedNames().emplace_back(name);
    return *ParsePrerequisiteType(name);
}

}  // namespace Velmora

namespace engine {

void JsonConverter<Velmora::PrerequisiteType>::Read(Velmora::PrerequisiteType& value, const JsonValue& json,
                                                    JsonReader& reader) {
    // A JSON number is turned back into its digits, so 35 and "35" take the same path, whereas
    // 35.0 keeps its fraction and is refused. The temporary string outlives the call, and the
    // result holds no view of it.
    const auto type = Velmora::ParsePrerequisiteType(json.is_string() ? json.get<std::string>() : json.dump());
    // On failure the old value stays and the problem goes to the reader.
    if (type) value = *type;
    else reader.Expected("the name or number of a PrerequisiteType", json);
}

void JsonConverter<Velmora::PrerequisiteType>::Write(const Velmora::PrerequisiteType& value, JsonValue& json,
                                                     JsonWriter&) {
    // Written as a name even if it was read as a number, because an added kind's number could not
    // be read back.
    json = std::string(Velmora::NameOf(value));
}

}  // namespace engine
