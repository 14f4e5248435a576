/*
 * Plays gravity on boards drawn as text, with the top row first, and compares the picture once
 * everything has come to rest. Two further tests run a single gravity pass and look at what the
 * resolution stage recorded: the moves, and how far the random numbers advanced. The gravity and
 * conveyor models are also tested alone, without a game, by setting raw directions or belt cells,
 * building the derived data and querying it.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"
#include "board/solvers/conveyor_model.h"
#include "board/solvers/gravity_model.h"
#include "board/solvers/gravity_solver.h"

namespace Velmora::Grid {
namespace {

// Used by the tunnel case, which enters at (0, 2) and comes out at (0, 0), past the gap in (0, 1).
const GridLoader::RawEntityPropertyData k_fromAbove{"DirectionBegin", std::string("Down")};
const GridLoader::RawEntityPropertyData k_outBelow{"DirectionEnd", std::string("Down")};

TEST(Gravity, LetsEverythingComeToRest) {
    // Each case gives the board before, extra tiles and the board at rest. In the second, r can't
    // fall through the crate at (0, 1), so it slides from (0, 2) to (1, 1) and then drops to (1,
    // 0). A wall is given by the two cells it stands between.
    const struct {
        const char* what;
        const char* before;
        std::vector<GridLoader::RawGridEntityData> tiles;
        const char* after;
    } cases[] = {
        {"columns close their gaps", "r b\n. g\ny .\n", {}, ". .\nr b\ny g\n"},
        {"what can't fall slides past", "r .\n1 .\n. .\n", {}, ". .\n1 .\n. r\n"},
        {"what can't fall slides around gaps", "r b\n_ .\n. .\n", {}, ". .\n_ .\nr b\n"},
        {"walls stop a fall", "r\n.\n", {Thing("PermanentWall", {{0, 0}, {0, 1}})}, "r\n.\n"},
        {"a wall between columns stops a slide",
         "r .\n1 .\n",
         {Thing("PermanentWall", {{0, 0}, {1, 0}})},
         "r .\n1 .\n"},
        {"gravity may turn",
         "r . .\n",
         {Thing("GravityTile", {{0, 0}, {1, 0}}, {{"Direction", std::string("Right")}})},
         ". . r\n"},
        {"tunnels lead past gaps",
         "r\n.\n_\n.\n",
         {Thing("Tunnel", {{0, 2}, {0, 1}, {0, 0}}, {k_fromAbove, k_outBelow})},
         ".\n.\n_\nr\n"},
    };
    for (const auto& [what, before, tiles, after] : cases) {
        BoardLevel level = LevelOf(before);
        // One that turns the gravity of several cells needs one tile for each.
        for (const auto& tile : tiles) {
            if (tile.id != "GravityTile") level.grid.tiles.push_back(tile);
            else
                for (const GridIndex index : tile.gridIndices)
                    level.grid.tiles.push_back(Thing("GravityTile", {index}, tile.properties));
        }
        BoardGame game(GameResources(), level, 1'000'000);
        LetFall(game);
        EXPECT_EQ(Picture(game), Tidy(after)) << what;
    }
}

TEST(Gravity, MovesAWholeColumnInOnePass) {
    BoardGame game(GameResources(), LevelOf("r\nb\ng\n.\n"), 1'000'000);
    MatchThree::MatchGameResolutionActions::ResolutionAction_ApplyGravity(game.Resolver());
    const auto& moves = game.Resolver().CurrentResolutionStage().MovedEntities();
    ASSERT_EQ(moves.size(), 3u);
    for (std::size_t i = 0; i < moves.size(); ++i) {
        // These are the cells the tokens came from: g from row 1, b from row 2, r from row 3.
        // Lowest first, each token falls into the cell just vacated below it.
        EXPECT_EQ(moves[i]->entity->Origin(), (GridIndex{0, static_cast<int>(i) + 1}));  // the lowest first
        EXPECT_EQ(moves[i]->cause, EntityMovementCause::GravityFall);
    }
}

TEST(Gravity, DrawsOnlyBetweenTwoThatCouldSlideIntoACell) {
    // Both tokens stand on crates; the cell between the crates is open to either.
    BoardGame game(GameResources(), LevelOf("r . b\n1 . 1\n"), 1'000'000);
    GridResolver& resolver = game.Resolver();
    RandomNumberProvider expected = resolver.CurrentResolutionStage().Random();
    // The copy makes the one draw between two candidates that the pass should make. If the pass
    // drew more or fewer numbers, the next values compared below would come from different places
    // in the sequence.
    expected.Next(2);
    MatchThree::MatchGameResolutionActions::ResolutionAction_ApplyGravity(resolver);
    EXPECT_EQ(resolver.CurrentResolutionStage().MovedEntities().size(), 1u);
    EXPECT_EQ(resolver.CurrentResolutionStage().Random().Next(), expected.Next());
}

TEST(GravityModel, KnowsWhoFeedsWhom) {
    const auto layout = std::make_shared<GridLayoutSquare>(3, 3);
    GravityModel gravity(layout);
    gravity.ApplyPrevailingGravityDirection(Direction::Down);
    gravity.SetGravityDirectionAtGridIndex({2, 1}, Direction::Left);
    // The incoming directions are derived from the directions set above, so this comes after them.
    // Cell (1, 1) is fed by the three cells above it, straight or sliding, and from the right by
    // (2, 1), which points left.
    gravity.GenerateConnectedDirectionData();
    using Directions = GravityDefs::DirectionList;
    EXPECT_EQ(gravity.AllGravityData()(1, 1).incomingDirections,
              (Directions{Direction::UpLeft, Direction::Up, Direction::Right, Direction::UpRight}));
    EXPECT_EQ(gravity.AllGravityData()(0, 2).incomingDirections, Directions{});
    GridIndex target;
    EXPECT_FALSE(gravity.TryGetGridIndexInDirection({0, 0}, Direction::Down, target));
    // The cell to the left falls down, so nothing points back.
    EXPECT_TRUE(gravity.IsValidGridIndexInDirection({2, 1}, Direction::Left));
    // Now (1, 1) and (2, 1) point at each other, and neither may feed the other in a circle. The
    // check sees the change without the connected data being generated again.
    gravity.SetGravityDirectionAtGridIndex({1, 1}, Direction::Right);
    EXPECT_FALSE(gravity.IsValidGridIndexInDirection({2, 1}, Direction::Left));
}

TEST(Conveyors, AreClosedLoops) {
    ConveyorModel conveyors;
    const GridIndex loop[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // The third value is the position along the belt. Cell 0 leads to (1, 0) and is fed from (0,
    // 1), the last cell, whose own destination wraps back to (0, 0).
    for (int i = 0; i < 4; ++i) conveyors.SetRawConveyorDataAtGridIndex({loop[i], NumericID(7), i, 1});
    conveyors.SetRawConveyorDataAtGridIndex({{3, 3}, NumericID(8), 0, 2});
    conveyors.BuildModelFromRawConveyorData(GridLayoutSquare(4, 4));
    for (int i = 0; i < 4; ++i) {
        const auto route = conveyors.MappedConveyorBelts().GetMappedConveyorMoveData(loop[i]);
        ASSERT_TRUE(route);
        EXPECT_EQ(route->DestIndex(), loop[(i + 1) % 4]);
        EXPECT_EQ(route->SourceIndex(), loop[(i + 3) % 4]);
        EXPECT_TRUE(route->DestConnected() && route->SourceConnected());
    }
    const auto alone = conveyors.MappedConveyorBelts().GetMappedConveyorMoveData({3, 3});
    // A belt of one cell leads to itself and counts as unconnected.
    EXPECT_EQ(alone->DestIndex(), (GridIndex{3, 3}));
    EXPECT_FALSE(alone->DestConnected());
}

}  // namespace
}  // namespace Velmora::Grid
