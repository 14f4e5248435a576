/*
 * Reads JSON into described types, writes it back and calls methods by name, all through what
 * DESCRIBE lists. Reading changes an existing object instead of building a new one, and a wrong
 * value is noted as a problem while the rest is still read.
 */
#include "engine/base/json_mapping.h"
#include "engine/base/ref.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

enum class Fruit { Apple, Pear = 5 };
DESCRIBE_ENUM(Fruit, Apple, Pear)

struct Crate {
    int weight = 3;
    std::vector<std::string> labels{"old"};
    OrderedMap<std::string, double> prices;
    Fruit fruit = Fruit::Apple;
    std::optional<int> limit;
    DESCRIBE(Crate, (), weight, labels, prices, fruit, limit)
};

// Members are matched without their m_ prefix, so "crates" fills m_crates. m_opened isn't
// described and so stays out of the mapping.
class Harbour : public Tracked {
public:
    virtual ~Harbour() = default;
    void Open() { ++m_opened; }
    void Rename(const std::string& name) { m_name = name; }
    std::string m_name;
    int m_opened = 0;
    std::vector<Crate> m_crates;
    DESCRIBE(Harbour, (), m_name, m_crates, Open, Rename)
};

class BigHarbour : public Crate, public Harbour {
public:
    int m_piers = 1;
    DESCRIBE(BigHarbour, (Crate, Harbour), m_piers)
};

TEST(JsonMapping, FillsInPlaceAndAddsToLists) {
    Crate crate;
    JsonReader reader;
    reader.Read(
        crate,
        ParseJson(R"({"Weight": 7, "labels": ["new"], "prices": {"z": 1, "a": 0.1}, "fruit": 5, "other": 1})", "x"));
    EXPECT_TRUE(reader.Problems().empty());
    // "Weight" matched in spite of its capital, "other" was passed over, "new" joined the default
    // "old", and prices kept the order z, a.
    EXPECT_EQ(FormatJson(ToJson(crate)),
              R"({"weight":7,"labels":["old","new"],"prices":{"z":1.0,"a":0.1},"fruit":5,"limit":null})");
    EXPECT_EQ(JsonWriter().NameEnumerations().OmitNulls().Write(crate)["fruit"], "Pear");
}

TEST(JsonMapping, ErrorsNameSourcePlaceAndExpectation) {
    Harbour harbour;
    JsonReader reader("harbour.json");
    reader.Read(harbour,
                ParseJson(R"({"crates": [{}, {"weight": "heavy", "fruit": "Plum", "labels": {}}], "name": "A"})", "x"));
    ASSERT_EQ(reader.Problems().size(), 3u);
    EXPECT_EQ(reader.Problems()[0], "harbour.json: crates[1].weight: expected a whole number, found \"heavy\"");
    EXPECT_EQ(harbour.m_name, "A") << "the rest is still read";
    EXPECT_THROW(ParseJson("{\"a\": }", "broken.json"), DataError);
}

TEST(JsonMapping, CallsMethodsByNameAlsoOnSecondBases) {
    BigHarbour harbour;
    JsonReader reader;
    const TypeInfo& type = TypeOf<BigHarbour>();
    // Crate and Harbour can't both begin at the address of the whole object, so Call and Read have
    // to adjust the pointer for the base that declares a member.
    EXPECT_TRUE(type.Call(&harbour, "Open", nullptr, reader));
    EXPECT_TRUE(type.Call(&harbour, "Rename", "Tern Bay", reader));
    EXPECT_FALSE(type.Call(&harbour, "Close", nullptr, reader));
    EXPECT_EQ(harbour.m_opened, 1);
    EXPECT_EQ(harbour.m_name, "Tern Bay");
    reader.Read(harbour, ParseJson(R"({"piers": 4, "weight": 9, "name": "B"})", "x"));
    EXPECT_EQ(harbour.m_piers + harbour.weight, 13);
    EXPECT_EQ(harbour.m_name, "B");
}

}  // namespace
}  // namespace engine
