/*
 * Checks how dotted names tie the economy's content together. Paths become branches of a tree that
 * holds the entries, and an entry with wildcards serves the single things it matches by making
 * real entries on demand. The other tests follow products to their store name and contents,
 * quantities to the label the player reads, and collection choices to keys and back.
 */
#include <gmock/gmock.h>

#include "economy/inventory/item_information_utils.h"
#include "economy/settings/economy_settings_model.h"
#include "economy/unlockables/unlockable.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "engine/base/log.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

std::vector<std::string> Names(const std::vector<PathTree::Branch*>& branches) {
    std::vector<std::string> names;
    for (const auto* branch : branches) names.push_back(branch->FullName());
    return names;
}
std::vector<std::string> Ids(const UnlockableLibrary& unlockables) {
    std::vector<std::string> ids;
    for (const auto& unlockable : unlockables) ids.push_back(unlockable->ID);
    return ids;
}
UnlockablePointer Entry(const std::string& id) {
    return std::make_shared<Unlockable>(
        Unlockable{id, std::make_shared<PrerequisiteList>(), std::make_shared<PrerequisiteList>()});
}

TEST(PathTree, SharesWhatPathsHaveInCommon) {
    PathTree tree;
    // The repeated A.B is accepted but adds nothing, so A ends up with two branches, B and C.
    for (const char* path : {"A.B", "A.C", "D", "A.B"}) {
        EXPECT_TRUE(tree.TryAddBranch(*tree.CreateBranchFromParts(tree.CreatePartsFromString(path)), true, false));
    }
    // With the first flag false, a path that isn't in the tree yet is refused, even though its
    // first part is there.
    EXPECT_FALSE(tree.TryAddBranch(*tree.CreateBranchFromParts({"A", "X"}), false, false));
    EXPECT_THAT(Names(tree.FindMatchingBranches("A")), ElementsAre("A"));
    EXPECT_THAT(Names(tree.FindMatchingBranches("A.C.X")), ElementsAre());
    const auto* branch = tree.GetBranch("A.C");
    EXPECT_EQ(branch->Depth(), 1);
    EXPECT_EQ(branch->Base(), tree.GetBranch("A"));
    EXPECT_EQ(tree.GetBranch("A")->Branches().size(), 2u);
    EXPECT_EQ(tree.GetBranch(""), nullptr);
}

TEST(Unlockables, EntriesForManyAdmitSingleThings) {
    UnlockableTree tree;
    // Boosts.X.Y comes before its parent here, yet the listing below gives the parent first; the
    // false there leaves out the wildcard entry.
    tree.BuildFromLibrary({Entry("World.*.*"), Entry("Boosts.X.Y"), Entry("Boosts.X")});
    EXPECT_THAT(Ids(tree.GetAllUnlockables(false)), ElementsAre("Boosts.X", "Boosts.X.Y"));
    // World.Sea is shorter than the entry, but with true it still finds World.*.*, whose first two
    // parts it fits.
    EXPECT_THAT(Ids(tree.GetUnlockablesForPath("World.Sea", true)), ElementsAre("World.*.*"));

    // The library has no such entry, so one is made from World.*.*: it gets an ID of its own but
    // shares the prerequisite list by pointer. It is kept in the tree, so the second call returns
    // the same object.
    const auto tree1 = tree.GetOrCreateUnlockable("World.Sea.Boat");
    ASSERT_TRUE(tree1);
    EXPECT_EQ(tree1->ID, "World.Sea.Boat");
    EXPECT_EQ(tree1->UnlockPrerequisites, tree.GetUnlockable("World.*.*")->UnlockPrerequisites);
    EXPECT_EQ(tree.GetOrCreateUnlockable("World.Sea.Boat"), tree1);
    EXPECT_THAT(Ids(tree.GetUnlockablesForPath("World.**", false)), ElementsAre("World.Sea.Boat"));
    EXPECT_THAT(Ids(tree.GetUnlockablesForPath("World.Sea.Boat", true)), ElementsAre("World.Sea.Boat", "World.*.*"));

    engine::LogCapture log;
    EXPECT_FALSE(tree.GetOrCreateUnlockable("Moon.Rock"));
    EXPECT_TRUE(log.Has("Search for unlockable Moon.Rock returned no branches"));
}

TEST(EconomySettings, ProductsTakeTheStoresNameOrTheCommonOne) {
    const auto settings = engine::FromJson<EconomySettingsModel>(engine::ParseJson(R"({
        "purchasebaleBundles": {"pack": {"Content": [{"ID": "Coin", "Amount": 500}, {"ID": "Star", "Amount": 1}]}},
        "gameCurrencyPurchaseable": {"hammer": {"bundleIdentifier": "pack", "Requirements": [{"ID": "Coin", "Amount": 900}]}}})",
                                                                                   "test"));
    EXPECT_EQ(settings.TryGet("hammer")->Requirements.front().Amount, 900);
    EXPECT_EQ(settings.TryGet("saw"), nullptr);

    // Google has no name of its own here and takes the one under All, com.coins; Amazon has one
    // and takes it.
    auto product =
        engine::FromJson<RealCurrencyPurchaseableModel>(engine::ParseJson(R"({"purchaseableIdentifier": "coins",
        "bundleIdentifier": "pack", "storeIDs": {"productIdPerStore": {"All": "com.coins", "Amazon": "amazon.coins"}}})",
                                                                          "test"));
    EXPECT_EQ(product.ToIProductInformation(settings, StoreName::Google)->storeProductID, "com.coins");
    const auto amazon = product.ToIProductInformation(settings, StoreName::Amazon);
    EXPECT_EQ(amazon->storeProductID, "amazon.coins");
    EXPECT_THAT(amazon->contentList, ElementsAre(ItemInformation{"Coin", 500}, ItemInformation{"Star", 1}));
    // An empty name counts as none, so Amazon falls back to All as well.
    product.storeIDs.productIdPerStore[StoreName::Amazon].clear();
    EXPECT_EQ(product.ToIProductInformation(settings, StoreName::Amazon)->storeProductID, "com.coins");
    engine::LogCapture log;
    product.bundleIdentifier = "peck";
    EXPECT_FALSE(product.ToIProductInformation(settings)) << "who pays must get something";
    // The good bundle is put back so that the missing store names alone cause the next refusal.
    product.bundleIdentifier = "pack";
    product.storeIDs.productIdPerStore.clear();
    EXPECT_FALSE(product.ToIProductInformation(settings, StoreName::Google));
}

class ItemLabels : public GameFoldersTest {};

TEST_F(ItemLabels, CountsAndDurations) {
    const Core::Localisation::LocalisationManager english(Core::Localisation::KZRLanguageProvider(), {});
    const auto label = [&](const char* itemId, int quantity) {
        return ItemInformationUtils::GetLocalisedItemQuantity({itemId, quantity}, english);
    };
    EXPECT_EQ(label("Coin", 1200), "x1,200");
    EXPECT_EQ(label("Heart", 3), "+3");
    // For unlimited items the quantity is a time in seconds: 5400 / 3600 gives an hour and a half.
    // The next case shows that capitals in the word don't matter and that a day stays 24 hours.
    EXPECT_EQ(label("BoostM3PreGameColourBombUnlimited", 5400), "1 hour 30 min");
    EXPECT_EQ(label("unLIMITED", 86400), "24 hours");
}

TEST(Unlockables, NameLooksForTheWorldByCollectionPlotAndChoice) {
    using Utils = WorldBuilderUnlockableUtils;
    const std::string rose = Utils::UnlockableKeyForCollectionPlotChoice("Garden", "Plot1", "Rose");
    EXPECT_EQ(rose, "WorldBuilder.Collections.Garden.Plot1.Rose");
    EXPECT_EQ(Utils::TryParseWBCollectionFromID(rose), (Utils::CollectionChoice{"Garden", "Plot1", "Rose"}));
    EXPECT_EQ(Utils::UnlockableQueryForAllChoicesInCollection("Garden"), "WorldBuilder.Collections.Garden.*.*");
    for (const char* other : {"WorldBuilder.Collections.Garden.Plot1", "WorldBuilder.Collections.Garden.Plot1.Rose.Red",
                              "Worldbuilder.Collections.Garden.Plot1.Rose", "Coin"})
        EXPECT_FALSE(Utils::TryParseWBCollectionFromID(other)) << other;

    engine::LogCapture log;
    // Parts are counted from 0, so element 2 of X.Y.A.B.C is A. The first two parts needn't be the
    // usual ones here; A is listed once though two entries have it, and Q, with a single part, is
    // logged and skipped.
    const UnlockableLibrary owned{Entry("X.Y.A.B.C"), Entry("X.Y.A.D.E"), Entry("Q")};
    EXPECT_THAT(Utils::GetCollectionListFromUnlockableList(owned), ElementsAre("A"));
    EXPECT_THAT(Utils::GetCollectionPlotListsFromUnlockableList(owned).at("A"), ElementsAre("B", "D"));
    EXPECT_TRUE(log.Has("Can't parse collection from Q because element 2 doesn't exist"));
}

}  // namespace
}  // namespace Velmora
