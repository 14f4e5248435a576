/*
 * Pins down the geometry that boards are built on: cell indices and offsets, the order in which
 * cells are visited, directions and rotations on square and hexagonal layouts, and the event of
 * the layout provider. Rows count upwards, so Up is a step of +1 in y. Most checks compare a
 * single call with a value worked out by hand.
 */
#include <gtest/gtest.h>

#include "board/model/grid_layout.h"

namespace Velmora::Grid {
namespace {

using enum Direction;
using Cells = std::vector<GridIndex>;

TEST(GridIndex, OrdersByColumnThenRowAndWrapsAround) {
    Cells cells{{1, 2}, {0, 5}, {1, 0}};
    std::sort(cells.begin(), cells.end(), [](GridIndex a, GridIndex b) { return a.CompareTo(b) < 0; });
    EXPECT_EQ(cells, (Cells{{0, 5}, {1, 0}, {1, 2}}));
    EXPECT_EQ((GridIndex{-1, 0}.GetHashCode()), -65536);
    // Overflow wraps to the smallest int, written as a difference because 2147483648 itself
    // doesn't fit an int.
    EXPECT_EQ((GridIndex{2147483647, 0} + CoordinateOffset{1, 0}).x, -2147483647 - 1);
    EXPECT_EQ((GridIndex{-1, 12}.ToString()), "(-1, 12)");
    EXPECT_FALSE((CoordinateOffset{0, 0}.IsCardinal()));
    EXPECT_TRUE((CoordinateOffset{0, -2}.IsCardinal()));
}

TEST(GridLayout, VisitsColumnsFromTheBottomUp) {
    const GridLayoutSquare layout(3, 2);
    const auto cells = layout.GridIndices();
    EXPECT_EQ(Cells(cells.begin(), cells.end()), (Cells{{0, 0}, {0, 1}, {1, 0}, {1, 1}, {2, 0}, {2, 1}}));
    const auto none = GridLayoutSquare(3, 0).GridIndices();
    EXPECT_EQ(none.begin(), none.end());
}

TEST(GridLayout, KnowsDirectionsOfASquareBoard) {
    const GridLayoutSquare layout(4, 4);
    // The signs of the difference decide, here (3, 7), at any distance and even past the edge of
    // the board. Turning an offset into a direction is stricter: (0, 3) gives none.
    EXPECT_EQ(layout.GetDirectionOfGridIndex({2, 2}, {5, 9}), UpRight);
    EXPECT_EQ(layout.GetDirectionOfGridIndex({2, 2}, {2, 2}), IGridLayout::k_noDirection);
    EXPECT_EQ(layout.GetDirectionFromCoordinateOffset({0, 3}), IGridLayout::k_noDirection);
    EXPECT_FALSE(layout.IsAdjacentGridIndex({1, 1}, {2, 2}));
    EXPECT_TRUE(layout.IsAdjacentGridIndex({1, 1}, {1, 0}));
    // Each quarter includes its lower bound: 45 is already Up, and 315 is Right again. Negative
    // angles wrap, so -90 is the same as 270.
    for (const auto& [angle, direction] :
         {std::pair{44.9f, Right}, {45.f, Up}, {314.9f, Down}, {315.f, Right}, {-90.f, Down}}) {
        EXPECT_EQ(layout.GetDirectionFromAngle(angle), direction) << angle;
    }
    EXPECT_EQ(layout.RotateGridIndexAroundOrigin({1, 0}, RotationDirection::CounterClockwise), (GridIndex{0, 1}));
    GridIndex target;
    EXPECT_FALSE(layout.TryGetAdjacentGridIndexInDirection({0, 0}, Left, target));
    // The target is written even when it lies off the board, so callers must go by the return
    // value.
    EXPECT_EQ(target, (GridIndex{-1, 0}));
    EXPECT_THROW(layout.GetCoordinateOffsetFromDirection(IGridLayout::k_noDirection), std::out_of_range);
    for (const auto& [offset, inLine] :
         {std::pair{CoordinateOffset{0, 0}, true}, {{0, -4}, true}, {{2, 1}, false}, {{2, 2}, false}}) {
        EXPECT_EQ(GridLayoutUtils::IsOffsetInAnyAdjacencyDirection(layout, offset), inLine) << offset.ToString();
    }
}

TEST(GridLayout, KnowsDirectionsOfAHexagonalBoard) {
    const GridLayoutHexagonFlatTop layout(3, 4);
    // Each column sits half a cell higher than the one before: row 1 in column 2 is at 1 + 2/2 =
    // 2. For the same reason four rows over three columns are 4 + 2/2 = 5 high.
    EXPECT_EQ(layout.GetPositionOfGridIndex({2, 1}), (engine::Vec2{2, 2}));
    GridIndex index;
    EXPECT_TRUE(layout.TryGetGridIndexAtPosition({2.5f, 2.2f}, index));
    EXPECT_EQ(index, (GridIndex{2, 1}));
    EXPECT_EQ(layout.GetDimensions().height, 5);
    EXPECT_EQ(layout.RotateGridIndexAroundOrigin({1, 0}, RotationDirection::Clockwise), (GridIndex{1, -1}));
    EXPECT_EQ(layout.RotateGridIndexAroundOrigin({0, 1}, RotationDirection::CounterClockwise), (GridIndex{-1, 1}));
    EXPECT_EQ(GridLayoutUtils::InverseDirection(layout, UpRight), DownLeft);
    EXPECT_EQ(GridLayoutUtils::InverseDirection(layout, Right), UpLeft);  // not one of its directions
}

TEST(GridLayout, TurnsDirections) {
    const GridLayoutSquare layout(2, 2);
    // Without a list, a turn is one of eight steps of 45 degrees; with the adjacency directions it
    // is a quarter.
    EXPECT_EQ(GridLayoutUtils::RotateDirection(layout, DownRight, RotationDirection::CounterClockwise), Right);
    EXPECT_EQ(GridLayoutUtils::RotateDirection(layout, Up, RotationDirection::Clockwise, layout.AdjacencyDirections()),
              Right);
    const ConnectionData turned = GridLayoutUtils::RotateConnectionData(
        layout, {Right, Up, DownLeft}, RotationDirection::Clockwise, layout.AdjacencyDirections());
    // DownLeft isn't among the directions given, so it is dropped instead of turned.
    EXPECT_EQ(turned, (ConnectionData{Down, Right}));
    EXPECT_EQ((ConnectionData{Right, Up}.ToString()), "00000101");
}

TEST(GridLayoutProvider, AnnouncesEveryAssignment) {
    struct Listener {
        void OnLayout(const IGridLayout&) { ++calls; }
        int calls = 0;
    } listener;
    GridLayoutProvider provider;
    provider.OnLayoutChangedEvent.Add(&listener, &Listener::OnLayout);
    const auto layout = std::make_shared<GridLayoutSquare>(2, 2);
    provider.SetLayout(layout);
    provider.SetLayout(layout);
    // Assigning the same layout again still raises the event, so listeners can't take a call as
    // proof of a change.
    EXPECT_EQ(listener.calls, 2);
}

}  // namespace
}  // namespace Velmora::Grid
