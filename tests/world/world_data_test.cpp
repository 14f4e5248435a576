/*
 * Checks how the world's data files, the player's saved choices and the chapter texts are read,
 * combined and tested against each other. Visit loads a world and lays the starting looks and the
 * saved choices over it, while Problems runs the data check to its end and returns the messages. A
 * test swaps a file by writing to files.texts before it builds the game or calls Problems; files
 * it leaves alone keep their usual content. The remaining tests cover path and name rules,
 * corrections applied to saves, and the packed form of the resource library, for which GraphWriter
 * builds the bytes.
 */
#include <gmock/gmock.h>

#include "engine/app/frame.h"
#include "engine/base/log.h"
#include "engine/scene/drawable.h"
#include "story_game.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/model/binary_resource_library.h"
#include "world/model/world_builder_data_override_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_model_loader.h"
#include "world/story/story_data_check.h"
#include "world/view/world_builder_resource_utils.h"

namespace Velmora {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class WorldData : public StoryTest {
protected:
    // What a visit would show.
    std::unique_ptr<WorldModel> Visit(StoryGame& game) {
        auto& container = game.container;
        // Null when the file can't be read. The changes are then skipped and the null is handed on
        // to the test.
        auto world = container.Get<WorldModelLoader>().TryGetWorldModel();
        if (world) {
            // Changes the loaded world in place. The progress may be changed too, since
            // corrections from the override settings are written into it here.
            WorldUtils::ApplyStartingAndChoiceDeltas(*world, game.Saved<WorldBuilderProgressModel>(),
                                                     container.Get<WorldBuilderDataOverrideController>(),
                                                     container.Get<WorldBuilderChoiceDataProvider>());
        }
        return world;
    }
    std::vector<std::string> Problems() {
        // A game of its own for each call, so that the texts the test has just put into files are
        // the ones that are read.
        StoryGame game(files);
        engine::SortingLayers::Set({"World"});
        game.container.Get<WorldModelLoader>().TryGetWorldModel();
        auto& check = game.container.Get<StoryDataCheck>();
        // The check is a routine that spreads over frames, and no game loop runs here, so the
        // frames are stepped by hand until it is done. Its problems are complete only then.
        const engine::RoutineHandle checking = engine::RoutineRunner::Start(check.Run(), &check);
        while (checking.IsRunning()) engine::Frame::Step(1.0 / 60, game.container);
        return check.Problems();
    }
};

TEST_F(WorldData, EachVisitBeginsWithTheFirstDayAndWhatThePlayerMadeOfIt) {
    StoryGame game(files);
    auto& selected = game.Saved<WorldBuilderProgressModel>().CurrentSelected;
    selected["STOVE"] = {"STOVE_IRON", "STOVE", "STOVE_IRON"};
    // A saved look for a place the world no longer has. It must be passed over, not bring the
    // place back.
    selected["GONE"] = {"STOVE_IRON", "GONE", "STOVE_IRON"};
    auto world = Visit(game);
    EXPECT_EQ(world->TryGetEntity("STOVE")->resourceID, "STOVE_IRON");
    EXPECT_EQ(world->TryGetEntity("SIGN")->resourceID, "SIGN_BEFORE");
    EXPECT_EQ(world->TryGetEntity("DOG")->resourceID, WorldModel::k_defaultResourceID);
    EXPECT_EQ(world->TryGetEntity("SIGN")->parentNode, "INN");
    EXPECT_EQ(world->TryGetEntity("GONE"), nullptr);

    // These changes go to the world in memory and not to the progress.
    EXPECT_TRUE(world->UpdateEntityResource("SIGN", "SIGN_FISH"));
    EXPECT_TRUE(world->CreateEntity({"NEW"}, "SIGN"));
    EXPECT_EQ(world->TryGetEntity("NEW")->parentNode, "SIGN");
    // With the saved choice gone, STOVE has to return to its starting look. SIGN and NEW were
    // changed in the old world alone, so if visits shared one model their changes would show up
    // again.
    game.Saved<WorldBuilderProgressModel>().Reset();
    world = Visit(game);
    EXPECT_EQ(world->TryGetEntity("SIGN")->resourceID, "SIGN_BEFORE") << "nothing of an earlier visit is left";
    EXPECT_EQ(world->TryGetEntity("STOVE")->resourceID, "STOVE_BEFORE");
    EXPECT_EQ(world->TryGetEntity("NEW"), nullptr);
}

TEST_F(WorldData, WhatTheDataLostFallsBackAndStaysInTheSave) {
    StoryGame game(files);
    auto& selected = game.Saved<WorldBuilderProgressModel>().CurrentSelected;
    selected["STOVE"] = {"STOVE_GOLD", "STOVE", "STOVE_GOLD"};        // neither the choice nor its picture
    selected["SIGN"] = {"SIGN_OLD_PICTURE", "SIGN", "SIGN_LANTERN"};  // the choice got a new picture
    selected["KITCHEN"] = {"KITCHEN_GOLD", "", "overridden"};         // nothing to choose there
    const auto world = Visit(game);
    // A lost choice falls back to an option of its group, not to the starting look STOVE_BEFORE.
    // If the choice is still known, its present picture wins over the saved one, and a place
    // without options gets its starting look.
    EXPECT_EQ(world->TryGetEntity("STOVE")->resourceID, "STOVE_TILED");
    EXPECT_EQ(world->TryGetEntity("SIGN")->resourceID, "SIGN_LANTERN");
    EXPECT_EQ(world->TryGetEntity("KITCHEN")->resourceID, "KITCHEN_BEFORE");
    // The fallback is for display; the saved entry stays as it was, so the look would be found
    // again if the data came back.
    EXPECT_EQ(selected["STOVE"].ResourceDataID, "STOVE_GOLD");
}

TEST_F(WorldData, ABrokenPlaceIsNamedAndTheRestStands) {
    // A has a value of the wrong kind and an unknown field; B is sound and has a child.
    files.texts["WORLD/World.json"] =
        R"({"EntityModels": [{"id": "A", "position": {"x": "left"}, "colour": 1}, {"id": "B", "children": [{"id": "C"}]}]})";
    StoryGame game(files);
    engine::LogCapture log;
    const auto world = game.container.Get<WorldModelLoader>().TryGetWorldModel();
    // The message gives the file and the path down to the faulty value, with the index in the list
    // instead of the id.
    EXPECT_TRUE(log.Has("WORLD/World.json: EntityModels[0].position.x: expected a number"));
    EXPECT_TRUE(log.Has("WORLD/World.json: EntityModels[0].colour"));
    // C comes after the faulty entry and sits one level deeper, and is still found by its id
    // alone.
    EXPECT_NE(world->TryGetEntity("C"), nullptr);

    // Text that isn't complete JSON leaves nothing to keep, so there is no world at all, unlike
    // the single bad fields above.
    files.texts["WORLD/World.json"] = "[";
    StoryGame again(files);
    EXPECT_EQ(Visit(again), nullptr);
    EXPECT_TRUE(log.Has("Unable to Load Velmora.WorldModel"));
}

// Runs over the data as it is, with no text replaced. A misspelt id in a data file makes this test
// fail, with the message that names the place.
TEST_F(WorldData, OfTheGameHasNoNamesThatLeadNowhere) { EXPECT_THAT(Problems(), IsEmpty()); }

TEST_F(WorldData, NamesThatLeadNowhereAreReportedWithTheirPlace) {
    // Two different faults: STOOVE is no entity, while SIGN is one but is given a resource that
    // doesn't exist.
    files.texts["WORLD/World_DATA.json"] = R"({"StartLocationData": {"STOOVE": "STOVE_BEFORE", "SIGN": "SIGN_AFTER"}})";
    // The group has two nodes, but the options of the choice set STOVE are made for one. As the
    // only group in the library, it also makes "SIGN" an unknown NodeGroup for the action below,
    // although SIGN is an entity.
    files.texts["WORLD/NodeGroupLibrary.json"] =
        R"({"entries": [{"nodeGroupID": "STOVE", "nodes": ["STOVE", "SIGN"], "choiceSetID": "STOVE"}]})";
    files.texts["TASK/DATA/E01C01.json"] = R"({"instances": ["A"], "unlockCosts": {"A": []}, "actions": {"A": [
        {"type": "RemoveEntities", "data": {"entityIDs": ["DUST"]}}, {"type": "CreateEntityFromOptions", "data": {"nodeGroupID": "SIGN"}}]}})";
    const auto problems = Problems();
    EXPECT_THAT(problems, Contains("WORLD/World_DATA.json: STOOVE: there is no entity \"STOOVE\""));
    EXPECT_THAT(problems, Contains("WORLD/World_DATA.json: SIGN: there is no resource \"SIGN_AFTER\""));
    EXPECT_THAT(problems, Contains(HasSubstr("STOVE: the group has 2 nodes, but the option \"STOVE_TILED\" has 1")));
    EXPECT_THAT(problems, Contains("TASK/DATA/E01C01.json: actions.A[0]: there is no Entity \"DUST\""));
    EXPECT_THAT(problems, Contains("TASK/DATA/E01C01.json: actions.A[1]: there is no NodeGroup \"SIGN\""));
    // A consequence of the replaced chapter file: its one task is A, so the task that the chapter
    // list refers to is gone.
    EXPECT_THAT(problems,
                Contains(HasSubstr("Chapters.E01C01: the chapter has no task \"T[E01C01T01_LIGHT_THE_STOVE]\"")));
}

TEST_F(WorldData, TasksThatNobodyCanReachAreReported) {
    // Makes a prerequisite list that asks for one completed task. The doubled braces come out as
    // single ones, and the result is put into the chapter texts below.
    const auto needs = [](const char* task) {
        return fmt::format(R"([{{"type": "CompletedTask", "data": {{"taskID": "{}"}}}}])", task);
    };
    // LAST waits for FIRST, which is listed after it, and that is fine. EGG and HEN wait for each
    // other, and LOST waits for a misspelt name, so none of these three can be reached.
    files.texts["TASK/DATA/E01C01.json"] = fmt::format(
        R"({{"instances": ["LAST", "EGG", "HEN", "LOST", "FIRST"],
             "unlockCosts": {{"LAST": [], "EGG": [], "HEN": [], "LOST": [], "FIRST": []}},
             "prerequisites": {{"LAST": {}, "EGG": {}, "HEN": {}, "LOST": {}}}}})",
        needs("FIRST"), needs("HEN"), needs("EGG"), needs("FRIST"));
    // NEXT depends on a task of the chapter before it, so the search has to go beyond a single
    // chapter.
    files.texts["TASK/DATA/E01C02.json"] = fmt::format(
        R"({{"instances": ["NEXT"], "unlockCosts": {{"NEXT": []}}, "prerequisites": {{"NEXT": {}}}}})", needs("LAST"));
    // Both ask for "hen" in small letters. As a LevelID it passes, but as a TaskID it is reported,
    // since the task is called HEN and case counts.
    files.texts["TUTORIALS/universal.json"] = R"({"tutorials": [{"tutorialID": "Hens", "prerequisites": [
        {"type": "TaskComplete", "data": {"LevelID": "hen"}}, {"type": "IsTaskComplete", "data": {"TaskID": "hen"}}]}]})";
    std::vector<std::string> own;
    // Replacing the chapters also breaks names in other files that refer to their tasks. Those
    // messages are beside the point here, so just the ones about the replaced files are kept.
    std::ranges::copy_if(Problems(), std::back_inserter(own), [](const std::string& problem) {
        return problem.starts_with("TASK/DATA/E01") || problem.starts_with("TUTORIALS/universal");
    });
    // The list has to match exactly, so a false alarm about LAST, FIRST or NEXT would fail as
    // well. LOST appears twice, once as unreachable and once for the name that doesn't exist.
    EXPECT_THAT(
        own, UnorderedElementsAre("TASK/DATA/E01C01.json: prerequisites.EGG: no player can ever reach this task",
                                  "TASK/DATA/E01C01.json: prerequisites.HEN: no player can ever reach this task",
                                  "TASK/DATA/E01C01.json: prerequisites.LOST: no player can ever reach this task",
                                  "TASK/DATA/E01C01.json: prerequisites.LOST[0]: there is no Task \"FRIST\"",
                                  "TUTORIALS/universal.json: tutorials[0].prerequisites[1]: there is no Task \"hen\""));
}

TEST(WorldFiles, HaveTheirSecondFileBesideThem) {
    EXPECT_EQ(WorldModelLoader::ConvertWorldLocationToWorldDataLocation("WORLD/World.json"), "WORLD/World_DATA.json");
    // The ending is looked for in the file name alone. Splitting at the last dot of the whole path
    // would give "A_DATA.B/World".
    EXPECT_EQ(WorldModelLoader::ConvertWorldLocationToWorldDataLocation("A.B/World"), "A.B/World_DATA");
}

TEST(NodeGroups, APlaceOfItsOwnIsFoundByItsId) {
    const auto groups = engine::FromJson<NodeGroupLibrary>(engine::ParseJson(R"({"entries": [
        {"nodeGroupID": "PAIR", "nodes": ["A", "B"]}, {"nodeGroupID": "A1", "nodes": ["A"]}, {"nodeGroupID": "A2", "nodes": ["A"]}]})",
                                                                             "test"));
    // A is in all three groups. PAIR doesn't count because it has two nodes, and of the two groups
    // with A alone the later one wins. B has no group to itself, so the answer is null.
    EXPECT_EQ(groups.TryGetNodeGroupEntryFromNode("A")->NodeGroupID, "A2");
    EXPECT_EQ(groups.TryGetNodeGroupEntryFromNode("B"), nullptr);
}

TEST(WorldArt, LiesWhereItsAbstractPathSays) {
    using Utils = WorldBuilderResourceUtils;
    EXPECT_EQ(Utils::ResolveTerrainVirtualPath("Inn/FLOOR"), "WORLD/ASSETS/PLOTS/Inn/FLOOR.png");
    const std::string medium =
        Utils::ResolveQualityEntityAssetDatabasePath("Inn/STOVE", Content::ContentQuality::Medium);
    // The quality becomes a folder of its own in front of the abstract path, and the folder Inn
    // gets an underscore that the way back has to take off again.
    EXPECT_EQ(medium, "Assets/Content/Resources/_WORLD/_ASSETS/_PLOTS/Q_ME/_Inn/STOVE.prefab");
    EXPECT_EQ(Utils::ConvertBasePathToAbstractPath(medium), "Inn/STOVE");
    EXPECT_FALSE(Utils::IsDefaultQualityAssetPath(medium));
    // From medium to the default quality and back has to give the same path, or the two versions
    // of an asset could not be matched.
    const std::string high = Utils::GetDefaultQualityPath(medium);
    EXPECT_TRUE(Utils::IsDefaultQualityAssetPath(high));
    EXPECT_EQ(Utils::ConvertDefaultQualityToQualityAssetDatabasePath(high, Content::ContentQuality::Medium), medium);
    // A path outside the known folders loses its folders as well as its ending; the bare name is
    // all that is left.
    EXPECT_EQ(Utils::ConvertBasePathToAbstractPath("Elsewhere/STOVE.prefab"), "STOVE");
}

TEST(Collections, HavePacksOfTheirOwn) {
    // The prefix is cut off and the remaining underscores are dropped, so "Spring_Fair" becomes
    // "SpringFair". With nothing after the prefix, or without the prefix, the default pack is
    // used.
    for (const auto& [id, pack] :
         {std::pair{"Collection_Spring_Fair", "SpringFair"}, {"Collection_", "Default"}, {"Fair", "Default"}}) {
        EXPECT_EQ(ChoiceCollectionUtils::GetPackNameFromCollectionID(id), pack);
    }
}

// --- corrections of saved worlds

TEST_F(WorldData, IsSetRightInASaveOnce) {
    // FIX sets four places and also resets one of them, SIGN. OTHER would reset STOVE, but is
    // meant for saves of version 7.
    files.texts["WORLD/NodeResourceOverrideSettings.json"] = R"([
        {"OverrideID": "FIX", "NodeResourceOverrides": [{"NodeID": "STOVE"}, {"NodeID": "KITCHEN", "ResourceID": "KITCHEN_WARM"},
                                                        {"NodeID": "STAIRS"}, {"NodeID": "SIGN"}], "NodeResourceResets": ["SIGN"]},
        {"OverrideID": "OTHER", "CompatibleSaveDataVersionNumber": 7, "NodeResourceResets": ["STOVE"]}])";
    StoryGame game(files);
    auto& progress = game.Saved<WorldBuilderProgressModel>();
    Visit(game);
    EXPECT_TRUE(progress.CurrentSelected.empty()) << "the switch is on";

    // Releases the switch for the same game and save, so the next Visit does what the first one
    // left undone.
    game.Set("kz.world-builder-data-override-settings-model.v1", R"({"KillSwitchEngaged": false})");
    EXPECT_EQ(Visit(game)->TryGetEntity("KITCHEN")->resourceID, "KITCHEN_WARM");
    // FIX names no resource for STOVE, so it gets an option of its group. That the entry is there
    // at all shows that OTHER was not applied.
    EXPECT_EQ(progress.CurrentSelected["STOVE"].ChoiceID, "STOVE_TILED");
    // There is nothing to choose in KITCHEN, so the id of the correction is saved in place of a
    // choice.
    EXPECT_EQ(progress.CurrentSelected["KITCHEN"].ChoiceID, "FIX");
    // The correction also gives the player the looks of the stove as bought, not just the one now
    // on show.
    EXPECT_THAT(progress.PurchasedChoices["STOVE"], ElementsAre("STOVE_BRICK", "STOVE_IRON", "STOVE_TILED"));
    // SIGN is both set and reset by FIX, and the reset prevails. STAIRS is named without a
    // resource and gets no entry either.
    EXPECT_FALSE(progress.CurrentSelected.contains("SIGN"));
    EXPECT_FALSE(progress.CurrentSelected.contains("STAIRS"));

    // Clears the choices, but not the knowledge that FIX has been applied. A second Visit
    // therefore adds nothing, and a correction can't overrule what the player does later.
    progress.Reset();
    Visit(game);
    EXPECT_TRUE(progress.CurrentSelected.empty());
}

// --- the packed form of the resources

// Writes the records of such a file.
struct GraphWriter {
    std::string bytes;
    // Returns the writer, so that the parts of a record can be chained in the order in which they
    // stand in the file.
    GraphWriter& Byte(int value) {
        bytes += static_cast<char>(value);
        return *this;
    }
    // Lowest byte first, whatever the machine's own order: 1 becomes 01 00 00 00 and -1 becomes
    // four times FF.
    GraphWriter& Int(int value) {
        for (int shift = 0; shift < 32; shift += 8) Byte(value >> shift & 0xFF);
        return *this;
    }
    // The length takes a single byte, which is enough for the short names used here; a longer text
    // would need another form.
    GraphWriter& Text(const std::string& text) {
        Byte(static_cast<int>(text.size()));
        bytes += text;
        return *this;
    }
    GraphWriter& String(int id, const std::string& text) { return Byte(6).Int(id).Text(text); }
};

TEST(PackedResources, ReadLikeTheirSource) {
    GraphWriter file;
    file.Byte(0).Int(1).Int(-1).Int(1).Int(0);
    file.Byte(12).Int(2).Text("Game");
    file.Byte(5).Int(1).Text("Velmora.WorldBuilder.WorldBuilderResourceDataLibrary").Int(1).Text("resourceData");
    file.Byte(4).Text("Velmora.WorldBuilder.WorldBuilderResourceData[]").Int(2).Int(2);
    file.Byte(9).Int(3);  // the array comes later
    file.Byte(7).Int(3).Byte(0).Int(1).Int(4).Byte(4).Text("Velmora.WorldBuilder.WorldBuilderResourceData").Int(2);
    // The array holds references to the objects 4 and 5, which are written after it. The reader
    // has to remember such ids and fill them in later.
    file.Byte(9).Int(4).Byte(9).Int(5).Byte(13).Byte(2);
    file.Byte(5).Int(4).Text("Velmora.WorldBuilder.WorldBuilderResourceData").Int(3);
    file.Text("dataID").Text("resourceID").Text("unlockCriteria").Byte(1).Byte(1).Byte(1).Int(2);
    file.String(6, "STOVE_IRON").String(7, "Inn/Stove").Byte(10);
    // Object 5 refers to object 4 for its fields and doesn't list them again. Its resource is a
    // reference to string 7, so it shares "Inn/Stove" with the first entry.
    file.Byte(1).Int(5).Int(4).String(8, "SIGN_FISH").Byte(9).Int(7).Byte(10);
    file.Byte(11);

    const auto library = ReadBinaryResourceLibrary(file.bytes, "test");
    ASSERT_TRUE(library);
    EXPECT_EQ(library->resourceData.size(), 2u);
    EXPECT_EQ(library->resourceData.TryGet("STOVE_IRON")->resourceID, "Inn/Stove");
    EXPECT_EQ(library->resourceData.TryGet("SIGN_FISH")->resourceID, "Inn/Stove");

    engine::LogCapture log;
    // Cuts the file at each length from nothing to one byte short. Even without just the closing
    // record it has to be refused, with no half-filled library returned.
    for (std::size_t length = 0; length < file.bytes.size(); ++length) {
        EXPECT_FALSE(ReadBinaryResourceLibrary(file.bytes.substr(0, length), "cut.bytes")) << length;
    }
    EXPECT_TRUE(log.Has("cut.bytes can't be read"));
}

}  // namespace
}  // namespace Velmora
