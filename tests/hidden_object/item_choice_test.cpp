/*
 * Checks how the things to be found in a hidden object level are chosen, from JSON item groups
 * down to the final list. Groups turns short JSON into the loader's type, and ItemChoice or the
 * loader picks from it with a seeded random number provider. Where the result is random, the tests
 * look at what holds over many draws or seeds. The last ones cover levels and names that lie
 * beyond the settings.
 */
#include "hidden_object/levels/item_choice.h"

#include <set>

#include <gmock/gmock.h>

namespace Velmora::HiddenObject {
namespace {

using Items = std::vector<std::string>;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::UnorderedElementsAre;
using testing::UnorderedElementsAreArray;

ItemGroups Groups(const char* json) {
    return HiddenObjectGameplayDataLoader::CreateItemGroups(
        engine::FromJson<RawHiddenObjectItemCollectionData>(engine::ParseJson(json, "test")));
}

TEST(ItemChoice, AsksInTheStoryForEachThingOnceAndShowsTheRest) {
    HiddenObjectTaskGameplayData data;
    data.ItemPlacement = Groups(R"({"fixedItems": ["wall", "lamp"]})");
    data.ItemSelection =
        Groups(R"({"fixedItems": ["key", "log"], "groups": [{"type": "Fixed", "data": {"items": ["lamp"]}}]})");
    data.ClueItemIDs = {"log"};
    RandomNumberProvider random(123456789);
    const ItemChoice choice = ItemChoice::ForTask(data, random);
    EXPECT_THAT(choice.Selection, ElementsAre("key", "log", "lamp"));
    // The lamp is both placed in the picture and asked for, yet it appears once here, among the
    // placed things that come first.
    EXPECT_THAT(choice.ItemsToDisplay(), ElementsAre("wall", "lamp", "key", "log"));
}

TEST(ItemChoice, MixesNestedGroupsAndRefusesWhatCantBeChosen) {
    RandomNumberProvider random(123456789);
    const ItemGroups mixed = Groups(
        R"({"groups": [{"type": "ShuffledGroups", "data": {"fixedItems": ["a", "b"], "groups": [{"type": "ShuffledGroups", "data": {"fixedItems": ["c", "d"]}}]}}]})");
    std::set<Items> orders;
    for (int i = 0; i < 200; ++i)
        orders.insert(HiddenObjectGameplayDataLoader::GetIDsFromItemCollection(mixed, random));
    // Four things have 4! = 24 orders. If c and d stayed together as a block there could be no
    // more than 3! * 2 = 12, so passing 20 shows that the nested group is mixed in with the outer
    // one.
    EXPECT_GT(orders.size(), 20u) << "of 24 orders";
    const ItemGroups distribution =
        Groups(R"({"groups": [{"type": "Distribution", "data": {"Category": "hats", "Quantity": 2}}]})");
    EXPECT_THROW(HiddenObjectGameplayDataLoader::GetIDsFromItemCollection(distribution, random), std::out_of_range);
}

// Things of earlier levels: p1 to p4; new ones: n1 to n4. Those that were asked for before: p1, p2, n1.
struct Pick : testing::TestWithParam<std::pair<ItemsPickingConfig, Items>> {};

TEST_P(Pick, PrefersWhatIsNewToThePlayer) {
    const auto isUsed = [](const std::string& id) { return id == "p1" || id == "p2" || id == "n1"; };
    for (int seed = 100000; seed < 100020; ++seed) {
        RandomNumberProvider random(seed);
        const Items picked = ItemChoice::PickMasteryObjects({"p1", "p2", "p3", "p4"}, {"n1", "n2", "n3", "n4"},
                                                            GetParam().first, isUsed, random);
        // A superset, because what fills the remaining places differs from seed to seed. The next
        // two checks rule out duplicates and cap the count at the eight things that exist.
        EXPECT_THAT(picked, IsSupersetOf(GetParam().second));
        EXPECT_EQ(std::set<std::string>(picked.begin(), picked.end()).size(), picked.size());
        EXPECT_EQ(static_cast<int>(picked.size()), std::min(GetParam().first.NumPickTotal, 8));
    }
}

// The three numbers are things of earlier levels, new things and the total. {2, 3, 5} takes p3 and
// p4, which weren't asked for yet, and n2 to n4. {0, 1, 4} takes one of n2 to n4 and fills the
// other three places with p1, p2 and n1.
INSTANTIATE_TEST_SUITE_P(All, Pick,
                         testing::Values(std::pair{ItemsPickingConfig{0, 3, 3}, Items{"n2", "n3", "n4"}},
                                         std::pair{ItemsPickingConfig{2, 3, 5}, Items{"p3", "p4", "n2", "n3", "n4"}},
                                         // More than there are: used ones follow.
                                         std::pair{ItemsPickingConfig{0, 4, 4}, Items{"n1", "n2", "n3", "n4"}},
                                         // Others fill up, those that were asked for before first.
                                         std::pair{ItemsPickingConfig{0, 1, 4}, Items{"p1", "p2", "n1"}},
                                         std::pair{ItemsPickingConfig{0, 0, 20},
                                                   Items{"p1", "p2", "p3", "p4", "n1", "n2", "n3", "n4"}}));

TEST(ItemChoice, GoesOnWhereTheSettingsEnd) {
    HOGSettingsModel settings;
    settings.ItemsPicking = {{0, 1, 1}, {0, 2, 2}};
    settings.ReplayPrices = {{{"Energy", 10}}, {{"Coin", 5}, {"Energy", 15}}};
    HiddenObjectMasteryGameplayData data;
    data.MasteryLevel = 5;
    // Level 5 is an index here, so six entries are needed. ItemsPicking has just two, and its last
    // one, {0, 2, 2}, goes on to apply: two of the three things are picked.
    data.MasteryItems.resize(6);
    data.MasteryItems[5] = Groups(R"({"fixedItems": ["a", "b", "c"]})");
    RandomNumberProvider random(123456789);
    EXPECT_EQ(ItemChoice::ForMastery(data, settings, {}, random).Selection.size(), 2u);
    EXPECT_EQ(EnergyIn(settings.PricesFor(9)), 15);
    EXPECT_EQ(EnergyIn(settings.PricesFor(0)), 10);
}

TEST(GameplayData, FindsItsPictureByName) {
    RawHiddenObjectGameplayData raw;
    raw.variantPaths = {{"Evening", "AtticEvening"}, {"Morning", "AtticMorning"}};
    EXPECT_EQ(raw.FindVariantPath("Morning"), "AtticMorning");
    EXPECT_EQ(raw.FindVariantPath("Night"), "AtticEvening") << "the first one stands in";
    // With this entry, a name that isn't there gets "Attic" instead of "AtticEvening".
    raw.variantPaths["Default"] = "Attic";
    EXPECT_EQ(raw.FindVariantPath("Night"), "Attic");
}

}  // namespace
}  // namespace Velmora::HiddenObject
