/*
 * Checks what the level painter does to a grid when named palette entries are painted or template
 * names erased. A test paints, then reads the grid back through the template names in a cell, the
 * property values of one thing, or the cell lists of the things of one template. The tests share
 * one level through the fixture, so within a test the steps build on each other and the expected
 * numbers depend on what was painted before. The last test paints nothing: it compares the
 * palette's library with the board's look settings.
 */
#include <gmock/gmock.h>

#include "board/view/views/grid_entity_object_factory.h"
#include "edited_level.h"

namespace Velmora::LevelEditor {
namespace {

using Grid::Direction;
using Grid::GridEntity;
using Grid::GridIndex;
using Property = Grid::GridEntityPropertyType;
using testing::ElementsAre;

// Adds short forms for cell lists and belt numbers to EditedLevel. Cells are written {x, y};
// directions in the tests show that Up means a greater y.
class Painting : public EditedLevel {
protected:
    // Both ends are included: Row(1, 5, 2) gives five cells from {1, 2} to {5, 2}. If from is
    // greater than to, the list is empty.
    static std::vector<GridIndex> Row(int from, int to, int y) {
        std::vector<GridIndex> cells;
        for (int x = from; x <= to; ++x) cells.push_back({x, y});
        return cells;
    }
    // Reads the number from the ConveyorBlocker, not from the ConveyorTile below it. The results
    // follow the order of the cells given, so ElementsAre(0, 1, 2) also checks which way the
    // numbers run.
    std::vector<int> Orders(const std::vector<GridIndex>& cells) {
        std::vector<int> orders;
        for (const GridIndex cell : cells)
            orders.push_back(ValueOf<std::int32_t>("ConveyorBlocker", cell, Property::ConveyorOrder));
        return orders;
    }
    // The cells of each thing of this template.
    std::vector<std::vector<GridIndex>> All(std::string_view templateID) {
        // Things come in the order of the model and cells in the order that the thing holds them.
        // Tests that split or regroup things therefore compare the outer list unordered, but the
        // inner one in order, since a belt's or tunnel's cells form a path.
        std::vector<std::vector<GridIndex>> all;
        for (const GridEntity* entity : grid.Model().GridEntities()) {
            if (entity->GridEntityTemplateID() == templateID)
                all.emplace_back(entity->GridIndices().begin(), entity->GridIndices().end());
        }
        return all;
    }
};

TEST_F(Painting, ThingsOfOneLayerTakeEachOthersPlace) {
    Paint("Floor with piece", Row(0, 4, 0));
    Paint("Floor with piece", Row(0, 4, 1));
    EXPECT_EQ(At({1, 0}), "BoardTile, Token");
    // The cell reads the same before and after: the red piece has replaced the one that came with
    // the floor, or there would be two Tokens. The cage lies in another layer and joins it
    // instead.
    Paint("Red", {{1, 0}});
    EXPECT_EQ(At({1, 0}), "BoardTile, Token");
    Paint("Cage 2", {{1, 0}});
    EXPECT_EQ(At({1, 0}), "BoardTile, Token, Cage");
    // Placed at {2, 0}, the cabinet also covers {3, 1} and pushes out the pieces there. That is
    // why two rows of floor were painted.
    Paint("Cabinet", {{2, 0}});
    EXPECT_EQ(At({3, 1}), "BoardTile, Cabinet");
    // Hitting one cell of the cabinet clears its other cells too. {2, 0} is left with bare floor,
    // as its piece went when the cabinet came.
    Paint("Blue", {{3, 1}});
    EXPECT_EQ(At({2, 0}), "BoardTile") << "the cabinet goes as a whole";
    Erase("Token", {{1, 0}});
    EXPECT_EQ(At({1, 0}), "BoardTile, Cage");
    // Taking the floor away also takes the cage that was still standing on it.
    Erase("BoardTile", {{1, 0}});
    EXPECT_EQ(At({1, 0}), "Gap") << "nothing stands without floor";
}

TEST_F(Painting, RefusesWhatCanNotStandThere) {
    const engine::LogCapture log;
    std::vector<std::string> reasons;
    painter.OnPlacementRefusedEvent.Add(this, [&](const std::string& reason) { reasons.push_back(reason); });
    Paint("Bare floor", {{8, 8}});
    // Painting the floor counts as a change. It is taken here so that the check below speaks only
    // of the two refused strokes.
    grid.TakeChange();
    Paint("Red", {{1, 0}});
    // There is floor at {8, 8}, so this refusal is about size: the cabinet would also need {9, 9},
    // which the board doesn't have.
    Paint("Cabinet", {{8, 8}});
    EXPECT_FALSE(grid.TakeChange());
    EXPECT_THAT(reasons, ElementsAre("Put floor there first.", "Cabinet would reach beyond the board"));
    // The listener gets a sentence for the designer, while the log names the template and what it
    // clashes with.
    EXPECT_TRUE(log.Has("Can't place Token here because of a conflicting combination: Gap"));
}

TEST_F(Painting, DirtIsOnePatch) {
    Paint("Bare floor", Row(0, 8, 0));
    Paint("Dirt", {{0, 0}, {1, 0}});
    // This cell touches neither of the others and comes in a later stroke, yet it joins the same
    // thing instead of starting a second patch.
    Paint("Dirt", {{7, 0}});
    EXPECT_THAT(All("DirtTile"), ElementsAre(ElementsAre(GridIndex{0, 0}, GridIndex{1, 0}, GridIndex{7, 0})));
    // Ice takes {1, 0} away from the patch, and losing its floor takes {7, 0}. The patch shrinks
    // to what is left and is not removed as a whole, unlike the cabinet.
    Paint("Ice 1", {{1, 0}});
    Erase("BoardTile", {{7, 0}});
    EXPECT_THAT(All("DirtTile"), ElementsAre(ElementsAre(GridIndex{0, 0})));
    // With its last cell the patch itself goes; no thing without cells stays behind in the model.
    Erase("DirtTile", {{0, 0}});
    EXPECT_TRUE(All("DirtTile").empty());
}

TEST_F(Painting, WallsStandOnTheNearestEdge) {
    Paint("Bare floor", Row(0, 2, 0));
    // The last argument is the side of the cell. The left side of {1, 0} and the right side of {0,
    // 0} are one edge, so the second wall replaces the first.
    Paint("Wall", {{1, 0}}, {-1, 0});
    Paint("Weak wall", {{0, 0}}, {1, 0});
    EXPECT_TRUE(All("PermanentWall").empty()) << "it is the same edge";
    EXPECT_THAT(All("BreakableWall"), ElementsAre(ElementsAre(GridIndex{0, 0}, GridIndex{1, 0})));
    // These edges lie between x = -1 and 0 and between x = 8 and 9. A wall needs a cell on both
    // sides, so neither is placed.
    Paint("Wall", {{0, 0}}, {-1, 0});
    Paint("Wall", {{8, 0}}, {1, 0});
    EXPECT_TRUE(All("PermanentWall").empty()) << "there is nothing to part at the border";
    // This is the edge between {1, 0} and {2, 0}, where no wall stands, so the one on the other
    // side of the cell must stay.
    painter.RemoveEntityAtIndex({1, 0}, {1, 0}, "PermanentWall");
    EXPECT_EQ(All("BreakableWall").size(), 1u);
    // The name given is PermanentWall, but a BreakableWall stands there and is removed: the edge
    // decides, not the kind of wall.
    painter.RemoveEntityAtIndex({1, 0}, {-1, 0}, "PermanentWall");
    EXPECT_TRUE(All("BreakableWall").empty());
}

TEST_F(Painting, AStrokeDrawsWallsInOneLine) {
    palette.UpdateSelection(*library.Find("PermanentWall"), library);
    // The painter is called directly because the test needs two different sides of one cell within
    // a single stroke. BeginStroke has to come first, as the direction of the line is kept per
    // stroke.
    painter.BeginStroke();
    for (const Grid::CoordinateOffset side : {Grid::CoordinateOffset{1, 0}, {0, 1}})
        painter.AddEntityAtIndex({3, 3}, side, palette.Patterns[0]);
    // The first side, {1, 0}, sets the line. {0, 1} at the same cell is then ignored, while {1, 0}
    // one cell further up continues it, which makes two walls and not three.
    painter.AddEntityAtIndex({3, 4}, {1, 0}, palette.Patterns[0]);
    EXPECT_THAT(All("PermanentWall"), ElementsAre(ElementsAre(GridIndex{3, 3}, GridIndex{4, 3}),
                                                  ElementsAre(GridIndex{3, 4}, GridIndex{4, 4})));
}

TEST_F(Painting, ExitsLeadTheWayThatPiecesFall) {
    Paint("Bare floor", Row(0, 1, 0));
    // An exit takes its direction from the cell below it: Left where the fall was changed, Down
    // where nothing was said. The falling direction must be painted before the exit.
    Paint("Falls left", {{0, 0}});
    Paint("Way out", {{0, 0}, {1, 0}});
    EXPECT_EQ((ValueOf<Direction>("TokenExit", {0, 0}, Property::Direction)), Direction::Left);
    EXPECT_EQ((ValueOf<Direction>("TokenExit", {1, 0}, Property::Direction)), Direction::Down);
}

TEST_F(Painting, BeltsCountTheirCells) {
    Paint("Floor with piece", Row(0, 6, 2));
    // The belt takes the place of the pieces, and its direction and numbers come from the order of
    // the cells in the stroke: left to right gives Right and 0 to 4.
    Paint("Belt 2", Row(1, 5, 2));
    EXPECT_EQ(At({1, 2}), "BoardTile, ConveyorTile, ConveyorBlocker");
    EXPECT_THAT(Orders(Row(1, 5, 2)), ElementsAre(0, 1, 2, 3, 4));
    EXPECT_EQ((ValueOf<Direction>("ConveyorTile", {1, 2}, Property::DirectionBegin)), Direction::Right);
    EXPECT_EQ((ValueOf<Direction>("ConveyorTile", {1, 2}, Property::DirectionEnd)), Direction::Right);

    // {2, 2} is the second cell of the belt, so the opening carries its number 1. {6, 2} lies just
    // past the end and stays as it was.
    Paint("Opening", {{2, 2}, {6, 2}});
    EXPECT_EQ((ValueOf<std::int32_t>("ConveyorOpening", {2, 2}, Property::ConveyorOrder)), 1);
    EXPECT_EQ(At({6, 2}), "BoardTile, Token") << "openings belong on belts";
    // The cell gets its blocker back with the old number, so the count has no hole.
    Erase("ConveyorOpening", {{2, 2}});
    EXPECT_THAT(Orders(Row(1, 5, 2)), ElementsAre(0, 1, 2, 3, 4));

    // {0, 2} touches the start of the belt, not its end, so a second belt begins. Its number still
    // goes on from the five cells of the first one, hence 5.
    Paint("Belt 2", {{0, 2}});
    EXPECT_EQ(All("ConveyorTile").size(), 2u) << "a belt only goes on at its end";
    EXPECT_THAT(Orders({{0, 2}}), ElementsAre(5));
    // The first cell is a whole belt and vanishes; the second cuts the long belt into 1 to 2 and 4
    // to 5. The numbers close up over both parts: 0, 1 and 2, 3.
    Erase("ConveyorTile", {{0, 2}, {3, 2}});
    EXPECT_THAT(All("ConveyorTile"), testing::UnorderedElementsAre(ElementsAre(GridIndex{1, 2}, GridIndex{2, 2}),
                                                                   ElementsAre(GridIndex{4, 2}, GridIndex{5, 2})));
    EXPECT_THAT(Orders({{1, 2}, {2, 2}, {4, 2}, {5, 2}}), ElementsAre(0, 1, 2, 3));
    // Losing the floor counts like erasing the belt there. Three cells are left, so {5, 2} moves
    // from 3 to 2.
    Erase("BoardTile", {{4, 2}});
    EXPECT_EQ(At({4, 2}), "Gap");
    EXPECT_THAT(Orders({{5, 2}}), ElementsAre(2));
}

TEST_F(Painting, MarksSplitBelts) {
    // The marked cell {2, 0} goes to a different half each time. An exit ends the first belt,
    // which keeps cells 0 to 2; an entrance begins the second, which leaves the first with cells 0
    // and 1.
    const struct {
        const char* mark;
        std::size_t firstLength;
    } cases[] = {{"Out, up", 3}, {"In, up", 2}};
    for (const auto& [mark, firstLength] : cases) {
        SCOPED_TRACE(mark);
        // Without a fresh level, the second case would paint over the belts of the first.
        level.AssignFromLevelData(files.CreateEmptyLevelData());
        Paint("Bare floor", Row(0, 4, 0));
        Paint("Belt 1", Row(0, 4, 0));
        Paint(mark, {{2, 0}});
        ASSERT_EQ(All("ConveyorTile").size(), 2u);
        EXPECT_EQ(grid.FindAt({0, 0}, "ConveyorTile")->GridIndices().size(), firstLength);
        // Only the outer end at the mark turns Up: the end of the first half for an exit, the
        // beginning of the second for an entrance. The numbers run on over the cut.
        const bool isExit = firstLength == 3;
        EXPECT_EQ(
            (ValueOf<Direction>("ConveyorTile", {2, 0}, isExit ? Property::DirectionEnd : Property::DirectionBegin)),
            Direction::Up);
        EXPECT_THAT(Orders(Row(0, 4, 0)), ElementsAre(0, 1, 2, 3, 4));
    }
}

TEST_F(Painting, CoveringBlockersOpenInTheOrderOfPainting) {
    Paint("Floor with piece", Row(0, 3, 0));
    Paint("Cover 2, hit once", Row(0, 2, 0));
    const auto order = [&](int x) { return ValueOf<std::int32_t>("CoveringBlocker", {x, 0}, Property::GroupOrder); };
    EXPECT_THAT((std::vector{order(0), order(1), order(2)}), ElementsAre(0, 1, 2));
    EXPECT_THAT(All("CoveringBlockerTile"),
                ElementsAre(ElementsAre(GridIndex{0, 0}, GridIndex{1, 0}, GridIndex{2, 0})));
    EXPECT_EQ((ValueOf<std::int32_t>("CoveringBlockerTile", {0, 0}, Property::GroupID)), 2);
    // The ground tile follows its blocker: {1, 0} keeps neither of them.
    Erase("CoveringBlocker", {{1, 0}});
    EXPECT_EQ(At({1, 0}), "BoardTile");
    // Two blockers are left, but the new one gets 3 and not 2. Unlike belts, covers don't close
    // the hole left by an erased number, and both kinds of Cover 2 share one count.
    Paint("Cover 2, hit twice", {{3, 0}});
    EXPECT_EQ(order(3), 3);
}

TEST_F(Painting, TunnelsAreDrawnInOneStroke) {
    Paint("Floor with piece", Row(2, 4, 2));
    // {2, 5} isn't next to {4, 2} and is skipped; {4, 3} is and continues the path. The cells
    // between the ends lose their floor, while the end at {4, 3} gets one, although none was
    // painted there.
    Paint("Tunnel", {{2, 2}, {3, 2}, {4, 2}, {2, 5}, {4, 3}});
    EXPECT_TRUE(painter.IsStrokeComplete());
    EXPECT_THAT(All("Tunnel"),
                ElementsAre(ElementsAre(GridIndex{2, 2}, GridIndex{3, 2}, GridIndex{4, 2}, GridIndex{4, 3})));
    EXPECT_EQ(At({3, 2}), "Tunnel, Gap");
    EXPECT_EQ(At({4, 3}), "Tunnel, BoardTile");
    EXPECT_EQ((ValueOf<Direction>("Tunnel", {2, 2}, Property::DirectionBegin)), Direction::Right);
    EXPECT_EQ((ValueOf<Direction>("Tunnel", {2, 2}, Property::DirectionEnd)), Direction::Up);
    // The erased cell becomes the new end and what lies beyond it is cut off. Three cells remain,
    // and the last step now goes from {3, 2} to {4, 2}, so the end points Right.
    Erase("Tunnel", {{4, 2}});
    EXPECT_EQ(All("Tunnel")[0].size(), 3u);
    EXPECT_EQ((ValueOf<Direction>("Tunnel", {2, 2}, Property::DirectionEnd)), Direction::Right);
    // Cutting here would leave two cells, which is too short for a tunnel, so the whole thing
    // goes. A new stroke of two cells is incomplete for the same reason.
    Erase("Tunnel", {{3, 2}});
    EXPECT_TRUE(All("Tunnel").empty());
    Paint("Tunnel", {{2, 2}, {3, 2}});
    EXPECT_FALSE(painter.IsStrokeComplete());
}

// Numbered cells without their belt would stop pieces from falling.
TEST_F(Painting, TunnelsCutTheBeltsThatTheyCross) {
    Paint("Bare floor", Row(0, 4, 2));
    Paint("Belt 1", Row(0, 4, 2));
    // The tunnel runs downwards and crosses the belt with its middle cell, which becomes a gap.
    // The belt is cut there and its four remaining cells are numbered anew.
    Paint("Tunnel", {{2, 3}, {2, 2}, {2, 1}});
    EXPECT_EQ(At({2, 2}), "Tunnel, Gap");
    EXPECT_THAT(All("ConveyorTile"), testing::UnorderedElementsAre(ElementsAre(GridIndex{0, 2}, GridIndex{1, 2}),
                                                                   ElementsAre(GridIndex{3, 2}, GridIndex{4, 2})));
    EXPECT_THAT(Orders({{0, 2}, {1, 2}, {3, 2}, {4, 2}}), ElementsAre(0, 1, 2, 3));
}

TEST_F(Painting, TeleportersTakeTwoTaps) {
    Paint("Bare floor", {{1, 1}, {6, 7}});
    Paint("Falls left", {{6, 7}});
    Paint("Teleporter", {{1, 1}});
    EXPECT_EQ(LevelFiles::SerializeLevel(files.Commit(level)).find("Teleporter"), std::string::npos)
        << "files have no half teleporters";
    // The second tap completes the waiting half instead of starting another. Its cell falls to the
    // left, so that becomes the end direction, while the first cell gives Down as the beginning.
    Paint("Teleporter", {{6, 7}});
    EXPECT_THAT(All("Teleporter"), ElementsAre(ElementsAre(GridIndex{1, 1}, GridIndex{6, 7})));
    EXPECT_EQ((ValueOf<Direction>("Teleporter", {1, 1}, Property::DirectionBegin)), Direction::Down);
    EXPECT_EQ((ValueOf<Direction>("Teleporter", {1, 1}, Property::DirectionEnd)), Direction::Left);
    // Erasing either end removes both, as half a teleporter has no use.
    Erase("Teleporter", {{6, 7}});
    EXPECT_TRUE(All("Teleporter").empty());
}

// What has no look for its new state takes a hit without any sign of it.
TEST_F(Painting, ThingsChangeWhereTheyStand) {
    // Collects the IDs first and makes one call, so that the things change together as a selection
    // does. The template must be present in each of the cells, since the result of FindAt is used
    // directly.
    const auto change = [&](std::string_view templateID, const std::vector<GridIndex>& cells, Property type,
                            int steps) {
        std::vector<Velmora::NumericID> things;
        for (const GridIndex cell : cells) things.push_back(grid.FindAt(cell, templateID)->ID());
        painter.Properties().Change(things, type, steps);
    };
    Paint("Floor with piece", Row(0, 6, 0));
    Paint("Crate 1", Row(0, 1, 0));
    change("Crate", Row(0, 1, 0), Property::Health, 2);
    EXPECT_EQ((ValueOf<std::int32_t>("Crate", {1, 0}, Property::Health)), 3);
    // 3 - 10 would be -7, but health stops at 1: changing a property never removes the thing. The
    // other crate keeps its 3.
    change("Crate", {{0, 0}}, Property::Health, -10);
    EXPECT_EQ((ValueOf<std::int32_t>("Crate", {0, 0}, Property::Health)), 1);

    Paint("Cover 1, hit once", Row(2, 3, 0));
    Paint("Cover 2, hit once", {{4, 0}});
    // Groups count by themselves: {3, 0} was second in group 1 and comes after the 0 of {4, 0} in
    // group 2. Its ground moves along and is added at the end of that group's cells.
    change("CoveringBlocker", {{3, 0}}, Property::GroupID, 1);
    EXPECT_EQ((ValueOf<std::int32_t>("CoveringBlocker", {3, 0}, Property::GroupOrder)), 1) << "behind the other one";
    EXPECT_THAT(
        All("CoveringBlockerTile"),
        testing::UnorderedElementsAre(ElementsAre(GridIndex{2, 0}), ElementsAre(GridIndex{4, 0}, GridIndex{3, 0})));

    // The ground may be picked out along with a piece; it still follows what stands on it.
    painter.Properties().Change(
        {grid.FindAt({2, 0}, "CoveringBlockerTile")->ID(), grid.FindAt({3, 0}, "CoveringBlocker")->ID()},
        Property::GroupID, -1);
    // One step down takes the blocker at {3, 0} from group 2 back to group 1, behind {2, 0}. The
    // two cells share one ground tile again, so the tile that was picked along didn't move away by
    // itself.
    EXPECT_THAT(
        All("CoveringBlockerTile"),
        testing::UnorderedElementsAre(ElementsAre(GridIndex{4, 0}), ElementsAre(GridIndex{2, 0}, GridIndex{3, 0})));
    Paint("Coin", {{6, 0}});
    change("ProtectedTile", {{6, 0}}, Property::Health, 1);
    EXPECT_EQ((ValueOf<std::int32_t>("ProtectedTile", {6, 0}, Property::Health)), 0) << "it can't be hit";

    Paint("Floor with piece", Row(0, 6, 2));
    Paint("Belt 1", Row(0, 2, 2));
    Paint("Belt 2", Row(4, 6, 2));
    // Only two of three cells are picked, but the belt changes as a whole, ground included. 1 + 1
    // would be 2, which would merge it with the other belt, so the step goes on to 3.
    change("ConveyorBlocker", Row(0, 1, 2), Property::ConveyorID, 1);
    for (const GridIndex cell : Row(0, 2, 2)) {
        EXPECT_EQ((ValueOf<std::int32_t>("ConveyorBlocker", cell, Property::ConveyorID)), 3) << "another one has the 2";
        EXPECT_EQ((ValueOf<std::int32_t>("ConveyorTile", cell, Property::ConveyorID)), 3);
    }
    Paint("In, right", {{0, 2}});
    // One step from Right leads to Down, and the beginning of the belt has to follow its entrance.
    change("ConveyorEntrance", {{0, 2}}, Property::Direction, 1);
    EXPECT_EQ((ValueOf<Direction>("ConveyorTile", {0, 2}, Property::DirectionBegin)), Direction::Down);
}

TEST_F(Painting, EveryHitOnAThingCanBeSeen) {
    const auto looks = engine::Resources::Record<Grid::GridViewSettings>("Settings/BoardLooks");
    const auto check = [&](const EntityLibraryData::Entity& entry, const std::string& property, std::int64_t from,
                           std::int64_t to) {
        const Grid::GridEntityLook* look = looks->templates.Find(entry.id.ToString());
        // Templates without a look or without states are passed over. For the others each value in
        // the range needs its own state: a crate with health 3 needs 1, 2 and 3, and a thing that
        // waits needs 0 as well.
        for (; look && !look->states.empty() && from <= to; ++from) {
            EXPECT_TRUE(std::any_of(
                look->states.begin(), look->states.end(),
                [&](const auto& state) { return state.property == property && state.value == std::to_string(from); }))
                << entry.name << " with " << property << " " << from;
        }
    };
    for (const auto& folder : library.children) {
        for (const auto& entry : folder.entries) {
            // These stay with nothing left until all others are done.
            const bool waits = entry.id == "LinkedBlocker" || entry.id == "CoveringBlocker";
            for (const auto& property : entry.properties) {
                if (property.name == "Health")
                    check(entry, "Health", waits ? 0 : 1, std::get<std::int64_t>(property.value));
                // The library names the upper limit MaxCharge, but the look goes by the current
                // Charge, which starts from 0.
                if (property.name == "MaxCharge") check(entry, "Charge", 0, std::get<std::int64_t>(property.value));
            }
        }
    }
}

}  // namespace
}  // namespace Velmora::LevelEditor
