/*
 * Pins down the text forms of records, durations, flags, money and versions, which have to stay
 * readable for files and peers. Most tests are tables of a text and the value expected from it,
 * where an empty value means that the text is refused. Offer brings the field types together in
 * one record, to show how they are written and what happens to those that cannot be read.
 */
#include <gtest/gtest.h>

#include "core/persistence/json/json.h"
#include "core/utils/version.h"
#include "engine/base/log.h"

namespace Velmora {

// The values are bits that can be combined; All has every bit of a positive int set.
enum class Switches { None = 0, Linking = 1, Sharing = 2, All = 2147483647 };
DESCRIBE_ENUM(Switches, None, Linking, Sharing, All)

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::Switches> : Velmora::FlagConverter<Velmora::Switches> {};

namespace Velmora {
namespace {

// DeclaredNames keeps the names as they stand in the code, so m_name appears in the JSON with its
// prefix.
struct Offer {
    std::string m_name;
    ShortTimeSpan Duration;
    Nullable<TimeSpan> Cooldown;
    Nullable<DateTime> Start;
    Nullable<int> Most;
    Decimal Price;

    using Naming = DeclaredNames;
    DESCRIBE(Offer, (), m_name, Duration, Cooldown, Start, Most, Price)
};

TEST(Json, WritesRecordsInTheOneFormThatFilesAndPeersRelyOn) {
    Offer offer;
    offer.m_name = "Spring";
    // 200 seconds are 3 minutes and 20 seconds. The short form ends at minutes, so the 20 seconds
    // are lost in writing.
    offer.Duration = std::chrono::hours(26) + std::chrono::seconds(200);
    offer.Cooldown = std::chrono::minutes(90);
    offer.Price = *Decimal::FromText("4.99");
    EXPECT_EQ(
        Json::Serialize(offer),
        R"({"m_name":"Spring","Duration":"1d 02h 03m","Cooldown":"01:30:00","Start":null,"Most":null,"Price":4.99})");
    EXPECT_EQ(Json::Serialize(offer, false, Json::Settings().OmitNulls()),
              R"({"m_name":"Spring","Duration":"1d 02h 03m","Cooldown":"01:30:00","Price":4.99})");
}

TEST(Json, OptionalValuesThatCannotBeReadDoNotSpoilTheRecord) {
    engine::LogCapture log;
    // Names match without regard to case and unknown ones are skipped. Nullable fields that cannot
    // be read become null with a log entry, and Cooldown takes the short form as well: 3 days and
    // 4 hours are 76 hours.
    const auto offer = Json::Deserialize<Offer>(
        R"({"M_NAME": "Spring", "Most": "abc", "Start": "soon", "Cooldown": "3d 04h", "Price": 0.1, "new": {}})");
    EXPECT_EQ(offer.m_name, "Spring");
    EXPECT_FALSE(offer.Most);
    EXPECT_FALSE(offer.Start);
    EXPECT_EQ(offer.Cooldown, TimeSpan(std::chrono::hours(76)));
    EXPECT_TRUE(log.Has("Nullable int not convertible from \"abc\" to int. null returned"));
    EXPECT_TRUE(log.Has("Nullable DateTime not convertible"));

    try {
        // Duration is not nullable, so a wrong value fails the whole record. The error names the
        // source and the field.
        Json::Deserialize<Offer>(R"({"Duration": 5})", "offers.json");
        FAIL();
    } catch (const engine::DataError& error) {
        EXPECT_STREQ(error.what(), "offers.json: Duration: expected a duration such as \"1d 02h 03m\", found 5");
    }
}

TEST(Json, ShortDurations) {
    using namespace std::chrono_literals;
    // Units go from large to small without a gap, and the spaces stand between all parts or none.
    // A part that would fill the next larger unit is refused, so "24h" must be "1d"; so are a
    // third digit for hours and a number of days that is too large.
    const std::pair<const char*, std::optional<TimeSpan>> cases[] = {
        {"1d 02h 03m", 26h + 3min},
        {"1d2h3m", 26h + 3min},
        {"2h30m", 150min},
        {"2h 30m", 150min},
        {"3d", 72h},
        {"3d 4h", 76h},
        {"30m", 30min},
        {"24h", {}},
        {"60m", {}},
        {"1d 3m", {}},
        {"1d 2h3m", {}},
        {"", {}},
        {"5", {}},
        {"-1d", {}},
        {"1d ", {}},
        {"3m 2h", {}},
        {"002h", {}},
        {"1d  2h", {}},
        {"123456789d", {}},
        {"2 h", {}},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(ParseShortTimeSpan(text), expected) << text;
}

TEST(Json, FlagSetsStandAsNames) {
    // 3 is 1 + 2 and becomes two names. 9 contains a bit without a name, so the whole value is
    // written as a number in quotes.
    const std::pair<int, const char*> cases[] = {
        {0, R"(["None"])"}, {1, R"(["Linking"])"}, {3, R"(["Linking","Sharing"])"}, {9, R"(["9"])"}};
    for (const auto& [value, text] : cases) {
        EXPECT_EQ(Json::Serialize(static_cast<Switches>(value)), text);
        EXPECT_EQ(Json::Deserialize<Switches>(text), static_cast<Switches>(value));
    }
    // A name outside a list reads as None without an error, whereas an unknown name inside a list
    // throws.
    EXPECT_EQ(Json::Deserialize<Switches>(R"("Linking")"), Switches::None);
    EXPECT_THROW(Json::Deserialize<Switches>(R"(["Blinking"])"), engine::DataError);
}

TEST(Json, BackendNamesAreHyphenated) {
    // A hyphen goes before each capital letter, the first one included, so "ABC" starts with one.
    // Digits and underscores stay as they are.
    const std::pair<const char*, const char*> cases[] = {{"sessionExpires", "session-expires"},
                                                         {"ABC", "-a-b-c"},
                                                         {"a1B", "a1-b"},
                                                         {"resource_id", "resource_id"},
                                                         {"", ""}};
    for (const auto& [name, expected] : cases) EXPECT_EQ(HyphenatedNamingStrategy::ResolvePropertyName(name), expected);
}

TEST(Decimal, SumsOfMoneyAreExact) {
    Decimal sum;
    // With binary fractions 0.1 would be slightly off and the error would grow with every
    // addition.
    for (int i = 0; i < 1000; ++i) sum += *Decimal::FromText("0.1");
    EXPECT_EQ(sum, Decimal(100));
    EXPECT_EQ((*Decimal::FromText("4.99") * 3).ToText(), "14.97");
    // Quotients are rounded to eight decimals, to the nearest: a third ends in 3, two thirds in 7.
    EXPECT_EQ((Decimal(-1) / 3).ToText(), "-0.33333333");
    EXPECT_EQ((Decimal(2) / 3).ToText(), "0.66666667");
    EXPECT_EQ(Json::Deserialize<Decimal>("1e3"), Decimal(1000));
    for (const char* text : {"", ".", "1,5", "--1", "1.2.3", "99999999999999999999"})
        EXPECT_FALSE(Decimal::FromText(text)) << text;
}

TEST(Version, ComparesByPartsAndReadsTwoToFour) {
    // Parts are compared as numbers, so 1.10 comes after 1.9. A missing part ranks below a zero,
    // which puts 1.4 before 1.4.0.
    EXPECT_LT(Version::FromText("1.2.0"), Version::FromText("1.3"));
    EXPECT_LT(Version::FromText("1.9"), Version::FromText("1.10"));
    EXPECT_LT(Version::FromText("1.4"), Version::FromText("1.4.0"));
    EXPECT_EQ(Version::FromText("1.4.0.12")->ToText(), "1.4.0.12");
    for (const char* text : {"", "1", "1.", "1.2.3.4.5", "1.-2", "a.b", "1.2 "})
        EXPECT_FALSE(Version::FromText(text)) << text;
}

}  // namespace
}  // namespace Velmora
