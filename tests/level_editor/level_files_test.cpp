/*
 * Tests reading, writing and checking levels in the editor. Shipped levels must come back from a
 * round trip with the same text, the same meaning and the same course of play. Other tests paint a
 * level through the fixture and then save it, play it or ask whether its goals can be reached. The
 * last one follows the history through undo, redo and the saved state.
 */
#include <gmock/gmock.h>

#include "board/rules/swaps.h"
#include "edited_level.h"
#include "match3/editor/goals.h"

namespace Velmora::LevelEditor {
namespace {

using Grid::BoardGame;

class LevelFilesTest : public EditedLevel {};

// The same in whatever order a thing's properties stand, and whether they are written as numbers or texts.
void Tidy(std::vector<Pattern>& things) {
    for (Pattern& thing : things) {
        // Turned into text first, so that a number and the same number written as a text compare
        // as equal.
        for (auto& property : thing.properties) property.value = property.value.ToString();
        std::sort(thing.properties.begin(), thing.properties.end(),
                  [](const auto& a, const auto& b) { return a.name.ToString() < b.name.ToString(); });
    }
}

std::string Meaning(std::string_view json) {
    const auto level = LevelDataDefs::ParseLevelData(json, "level");
    auto grids = MatchThree::MatchGameDataDefs::LoadGameplayData(level, "level");
    std::string meaning = engine::FormatJson(engine::ToJson(level.mode)) +
                          engine::FormatJson(engine::ToJson(level.objectives)) +
                          engine::FormatJson(engine::ToJson(level.tags));
    for (auto& grid : grids) {
        Tidy(grid.tiles);
        Tidy(grid.tokens);
        // Each board gets a line of its own, so a difference in the texts shows which board it
        // lies in.
        meaning += '\n' + engine::FormatJson(engine::ToJson(grid));
    }
    return meaning;
}

// Which boards come up when the first possible move is made again and again.
std::string Played(std::string_view json) {
    const Grid::BoardLevel level = Grid::BoardLevel::Read(json, "level", Grid::Pictures());
    // The seed is fixed, so two levels that are the same must give the same boards. The picture
    // before the first move is included.
    BoardGame game(Grid::GameResources(), level, 1'234'567);
    std::string boards = Picture(game);
    for (int i = 0; i < 5 && !game.IsOver(); ++i) {
        const auto moves = Grid::GridRuleUtils::GetValidSwapActions(game.Resolver(), 1);
        // A board can run out of moves before the five swaps are made, and moves[0] needs at least
        // one.
        if (moves.empty()) break;
        game.Swap(moves[0]->entity->Origin(),
                  game.Resolver().Layout().GetDirectionFromCoordinateOffset(moves[0]->offset));
        boards += '\n' + Picture(game);
    }
    return boards;
}

TEST_F(LevelFilesTest, EveryLevelOfTheGameStaysAsItIs) {
    int count = 0;
    for (const engine::Path& path : engine::Files::ListBelow("assets/content/MATCH/LEVELS")) {
        // Only files that lie directly in a folder named LEVELS are taken; those in folders below
        // it are passed over.
        if (path.parent_path().filename() != "LEVELS") continue;
        SCOPED_TRACE(path);
        const std::string before = *engine::Files::Read(path);
        const std::string after = LevelFiles::SerializeLevel(files.Commit(files.LoadLevelData(before, path.string())));
        EXPECT_EQ(Meaning(after), Meaning(before));
        // Stricter than the comparison of meanings: the order of the properties and the way values
        // are written must stay, too.
        EXPECT_EQ(after, before) << "so that a changed number changes one line";
        EXPECT_EQ(Played(after), Played(before));
        ++count;
    }
    // Without a lower bound the test would pass even if no file were found.
    EXPECT_GE(count, 20);
}

TEST_F(LevelFilesTest, ANewLevelComesBackEmptyAndWithTheFiveColours) {
    const std::string text = LevelFiles::SerializeLevel(files.Commit(level));
    // Gaps are not written to the file. Loading puts them back, which gives the 9 x 9 = 81
    // entities below.
    EXPECT_EQ(text.find("Gap"), std::string::npos);
    const LevelData again = files.LoadLevelData(text, "new");
    const GridData& board = again.CurrentGrid();
    EXPECT_EQ(board.Layout.Width(), 9);
    EXPECT_EQ(board.EntityModel().GridEntities().size(), 81u) << "a gap in every cell";
    ASSERT_EQ(board.Settings.distributionSets.size(), 1u);
    EXPECT_EQ(board.Settings.distributionSets[0].items.size(), 5u);
    EXPECT_EQ(again.Objectives.size(), 1u);
}

TEST_F(LevelFilesTest, APaintedLevelCanBePlayed) {
    std::vector<Grid::GridIndex> cells, top;
    // x runs from 2 to 7 and y from 1 to 6, six cells each way. The pieces come in at y = 6, the
    // top row.
    for (int x = 2; x < 8; ++x) {
        for (int y = 1; y < 7; ++y) cells.push_back({x, y});
        top.push_back({x, 6});
    }
    Paint("Floor with piece", cells);
    Paint("Pieces come in", top);
    Paint("Crate 2", {{4, 3}, {5, 3}});
    const std::string text = LevelFiles::SerializeLevel(files.Commit(level));
    const Grid::BoardLevel played = Grid::BoardLevel::Read(text, "painted", Grid::Pictures());
    // The board was 9 cells wide in the editor. Saving cuts it down to the painted part.
    EXPECT_EQ(played.grid.width, 6);
    EXPECT_EQ(played.grid.height, 6);
    BoardGame game(Grid::GameResources(), played, 7'654'321);
    EXPECT_FALSE(Grid::GridRuleUtils::GetValidSwapActions(game.Resolver(), 1).empty());
    EXPECT_TRUE(game.FindHoles().empty());
}

TEST_F(LevelFilesTest, BoardsKeepWhatTheirFileSaysOfThem) {
    level.CurrentGrid().Settings.gridBackground = "first";
    level.InsertNewGrid(files.CreateEmptyGridData());
    // A newly inserted board becomes the current one, so this sets the second board's background.
    level.CurrentGrid().Settings.gridBackground = "second";
    int shown = 0;
    level.OnGridIndexChangedEvent.Add(this, [&shown](int) { ++shown; });
    level.SetCurrentGridIndex(0);
    level.RemoveCurrentGrid();
    // One call comes from choosing board 0 and one from removing it. The index is 0 both times,
    // but listeners must hear of it because the board behind it has changed.
    EXPECT_EQ(shown, 2) << "another board has the same number now";
    level.RemoveCurrentGrid();
    ASSERT_EQ(level.GridCount(), 1) << "the only board stays";
    const auto raw = files.Commit(level);
    EXPECT_EQ(MatchThree::MatchGameDataDefs::LoadGameplayData(raw, "level")[0].gridBackground, "second");
}

TEST_F(LevelFilesTest, FindsBoardsThatNobodyLeaves) {
    level.InsertNewGrid(files.CreateEmptyGridData());
    // The answer counts from 1 and means the first board, the one at index 0, which is given its
    // transition goals below.
    EXPECT_EQ(Goals::FindBoardWithoutWayOn(level), 1) << "the pieces that the level asks for keep falling in";
    level.SetCurrentGridIndex(0);
    // A transition goal gives the first board a way on to the second. The last board needs none.
    level.CurrentGrid().Settings.transitionObjectives = level.Objectives;
    EXPECT_EQ(Goals::FindBoardWithoutWayOn(level), std::nullopt);
    level.CurrentGrid().Settings.transitionObjectives.clear();
    level.Objectives = {Goals::Create(*library.Find("Crate"), 3)};
    EXPECT_EQ(Goals::FindBoardWithoutWayOn(level), std::nullopt) << "crates run out";
}

TEST_F(LevelFilesTest, TellsWhenAGoalAsksForMoreThanThereIs) {
    std::vector<Grid::GridIndex> floor;
    for (int x = 0; x < 6; ++x) {
        for (int y = 0; y < 4; ++y) floor.push_back({x, y});
    }
    Paint("Floor with piece", floor);
    Paint("Crate 2", {{0, 0}, {1, 0}});
    Paint("Parcel 1", {{2, 0}});
    Paint("Dirt", {{3, 0}, {4, 0}, {5, 0}});
    Paint("Cabinet", {{0, 2}});
    Paint("Coin", {{5, 3}});
    Paint("Carpet", {{4, 3}});
    Paint("Barnacles 1", {{4, 2}});
    // Asks how much of a thing the level can supply for a goal. A number is an upper limit, 0
    // means that there is none at all, and an empty result means that there is no limit.
    const auto supply = [&](const char* id) {
        return Goals::SupplyOf(Goals::Create(*library.Find(id), 1), level.Grids(), rules);
    };
    EXPECT_EQ(supply("Crate"), 2) << "things, however often they must be hit";
    EXPECT_EQ(supply("DirtTile"), 3) << "cells";
    EXPECT_EQ(supply("Cabinet"), 8) << "what is in it";
    EXPECT_EQ(supply("ProtectedTile"), 1);
    // 6 x 4 cells of floor, whatever is painted there already.
    EXPECT_EQ(supply("SpreadingTile"), 24) << "the whole floor";
    EXPECT_EQ(supply("SpreadableCage"), std::nullopt) << "they grow";
    EXPECT_EQ(supply("Token"), std::nullopt) << "they fall in";

    EntityLibraryData::Entity purple = *library.Find("Token");
    purple.properties = {{"MatchCategory", "Purple"}};
    // No piece on this board is purple and none falls in, so the supply is 0 and not unlimited as
    // for pieces of any colour.
    EXPECT_EQ(Goals::SupplyOf(Goals::Create(purple, 1), level.Grids(), rules), 0);
    Paint("Pink lantern", {{5, 2}});
    // The lantern is painted pink and then recoloured. One source of purple pieces is enough to
    // lift the limit.
    grid.Set(grid.FindAt({5, 2}, "CreatorStaticBlocker")->ID(), Grid::GridEntityPropertyType::MatchCategory,
             SharedText("Purple"));
    EXPECT_EQ(Goals::SupplyOf(Goals::Create(purple, 1), level.Grids(), rules), std::nullopt)
        << "the lantern makes them";

    Grid::RawObjective goal = Goals::Create(*library.Find("Crate"), 3);
    level.Objectives = {goal};
    EXPECT_EQ(Goals::FindGoalOutOfReach(level, rules), "a goal asks for 3 of Crate, and there are 2");
    // The goal now accepts both kinds, and 2 crates with 1 parcel make the 3 it asks for.
    ASSERT_TRUE(Goals::Include(goal, *library.Find("Parcel")));
    level.Objectives = {goal};
    EXPECT_EQ(Goals::FindGoalOutOfReach(level, rules), "");
    EXPECT_NE(Goals::PictureOf(goal), Goals::PictureOf(Goals::Create(*library.Find("Crate"), 3)));
    EXPECT_FALSE(Goals::Include(goal, *library.Find("Cabinet"))) << "it is emptied, not removed";
}

TEST_F(LevelFilesTest, AsksForMarksWhateverCarriesThem) {
    for (const auto& folder : library.children) {
        for (const auto& entry : folder.entries) {
            if (entry.name != "Pink, pearl") continue;
            // The goal names the mark but no colour, so a pearl on a piece of another colour
            // counts as well.
            EXPECT_EQ(Goals::Create(entry, 8).data, engine::ParseJson(R"({"goal": 8, "entries": [
                {"id": "Token", "properties": [{"name": "Marked", "value": "Pearl"}]}]})",
                                                                      "goal"));
            return;
        }
    }
    // Reached only when the loop has found no such entry, so that a renamed one does not let the
    // test pass unnoticed.
    FAIL() << "there is no pearl in the palette";
}

TEST_F(LevelFilesTest, ProposesTheFilesNameOrTheTime) {
    EXPECT_EQ(LevelFiles::GetSaveFilename("LEVELS/level_12.json"), "level_12");
    // Without a path the name is made of a year beginning with 20, five groups of two characters
    // and one of three.
    EXPECT_THAT(LevelFiles::GetSaveFilename(""), testing::MatchesRegex("20.._.._.._.._.._.._..."));
}

TEST_F(LevelFilesTest, HistoryTakesEditsBackAndKnowsWhatIsSaved) {
    History history;
    // The history only hands out frames. This handler puts them into the level, so without it Undo
    // would leave the level as it is.
    history.HistoryChangedEvent.Add(this, [this](const LevelData& frame) { level.AssignFromLevelData(frame); });
    history.ResetAll(level);
    EXPECT_FALSE(history.CanUndo() || history.CanRedo() || history.HasUnsavedChanges());
    for (const int moves : {21, 22}) {
        level.Mode.moves = moves;
        // 21 moves go with floor at x = 1 and 22 moves with floor at x = 2, so each frame can be
        // recognised by both its number and its cells.
        Paint("Bare floor", {{moves - 20, 0}});
        history.RecordFrame(level);
    }
    EXPECT_TRUE(history.HasUnsavedChanges());
    history.SetCurrentFrameAsSavePoint();
    history.Undo();
    EXPECT_EQ(level.Mode.moves, 21);
    EXPECT_EQ(At({1, 0}), "BoardTile");
    EXPECT_EQ(At({2, 0}), "Gap");
    history.Redo();
    // Redo has come back to the frame marked as saved. The save point belongs to that frame and
    // not to the latest edit.
    EXPECT_FALSE(history.HasUnsavedChanges());
    history.Undo();
    history.Undo();
    EXPECT_EQ(level.Mode.moves, 20);
    // Recording after two steps back drops the frames with 21 and 22 moves. The second was the
    // save point, so no undo or redo can lead back to a saved state.
    history.RecordFrame(level);
    EXPECT_FALSE(history.CanRedo()) << "what was taken back is gone";
    EXPECT_TRUE(history.HasUnsavedChanges()) << "the saved level is gone, too";
}

}  // namespace
}  // namespace Velmora::LevelEditor
