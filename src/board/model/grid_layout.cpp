/*
 * Maps between cells, positions, directions and angles for a square and a flat-topped hexagonal
 * board. Each layout hands its direction lists and a table of offsets to IGridLayout, whose shared
 * methods look directions up in that table, while the layouts themselves supply the geometry.
 * GridLayoutUtils builds neighbours, inverses and rotations on top of those lists. The order of
 * the lists and tables matters throughout: positions in them serve as direction numbers, angle
 * sectors and steps of a turn.
 */
#include "board/model/grid_layout.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include <fmt/format.h>

namespace Velmora::Grid {

namespace {

using enum Direction;

// Counterclockwise from Right in quarter turns; GetDirectionFromAngle uses the sector number as
// the position in this list.
constexpr std::array k_squareAdjacency{Right, Up, Left, Down};
constexpr std::array k_squareDirections{Right, UpRight, Up, UpLeft, Left, DownLeft, Down, DownRight};
// Indexed by the number of the Direction, so the entries must keep the order of the enum.
constexpr std::array<CoordinateOffset, 8> k_squareOffsets{
    {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}}};

// Counterclockwise, with each entry covering 60 degrees from 0 on. Right and Left are left out,
// though they have offsets in the table below.
constexpr std::array k_hexagonDirections{UpRight, Up, UpLeft, DownLeft, Down, DownRight};
// Right and Left lead two columns across, at the same height.
constexpr std::array<CoordinateOffset, 8> k_hexagonOffsets{
    {{2, -1}, {1, 0}, {0, 1}, {-1, 1}, {-2, 1}, {-1, 0}, {0, -1}, {1, -1}}};

// Gives -1 for a direction that isn't in the list; callers that calculate with the result have to
// allow for that.
int PositionIn(std::span<const Direction> directions, Direction direction) {
    const auto found = std::find(directions.begin(), directions.end(), direction);
    return found == directions.end() ? -1 : static_cast<int>(found - directions.begin());
}

// A plain cast would cut towards zero and put -0.5 into cell 0 rather than cell -1.
int Floor(float value) { return static_cast<int>(std::floor(value)); }
// Brings angles from -360 upwards into the range from 0 to below 360: -90 becomes 270.
float TurnedPositive(float angle) { return std::fmod(angle + 360.0f, 360.0f); }

[[noreturn]] void ThrowUnknownRotation(RotationDirection rotation) {
    throw std::out_of_range(fmt::format("rotation: {} is no rotation", static_cast<int>(rotation)));
}

}  // namespace

// Pads with zeros to eight binary digits, so 5 reads 00000101.
std::string ConnectionData::ToString() const { return fmt::format("{:08b}", static_cast<std::uint32_t>(m_data)); }

CoordinateOffset IGridLayout::GetCoordinateOffsetFromDirection(Direction direction) const {
    const auto position = static_cast<std::size_t>(direction);
    // A negative direction number turns into a huge position in the cast, so this one comparison
    // catches it too.
    if (position >= m_coordinateOffsets.size()) {
        throw std::out_of_range(fmt::format("{} is no direction", static_cast<int>(direction)));
    }
    return m_coordinateOffsets[position];
}

Direction IGridLayout::GetDirectionOfGridIndex(GridIndex origin, GridIndex target) const {
    const CoordinateOffset distance = target - origin;
    // Only the signs of the distance count: on the square board, (5, -2) becomes (1, -1), which is
    // DownRight. Equal cells give (0, 0) and so k_noDirection.
    return GetDirectionFromCoordinateOffset({std::clamp(distance.x, -1, 1), std::clamp(distance.y, -1, 1)});
}

// Needs an exact match with a table entry; the position found is the direction's number.
Direction IGridLayout::GetDirectionFromCoordinateOffset(CoordinateOffset offset) const {
    const auto found = std::find(m_coordinateOffsets.begin(), m_coordinateOffsets.end(), offset);
    return found == m_coordinateOffsets.end() ? k_noDirection
                                              : static_cast<Direction>(found - m_coordinateOffsets.begin());
}

// The target is written even when it lies off the board, so the result must be checked before it
// is used. An unknown direction throws.
bool IGridLayout::TryGetAdjacentGridIndexInDirection(GridIndex origin, Direction direction, GridIndex& target) const {
    target = origin + GetCoordinateOffsetFromDirection(direction);
    return GridLayoutUtils::IsValidCoordinate(*this, target);
}

GridLayoutSquare::GridLayoutSquare(std::int32_t width, std::int32_t height)
    : IGridLayout(width, height, k_squareAdjacency, k_squareDirections, k_squareOffsets) {}

// A cell reaches from its index up to, but not including, the next whole number: (2.7, 0.2) lies
// in cell (2, 0). The index is also set when the result is false.
bool GridLayoutSquare::TryGetGridIndexAtPosition(engine::Vec2 position, GridIndex& index) const {
    index = {Floor(position.x), Floor(position.y)};
    return GridLayoutUtils::IsValidCoordinate(*this, index);
}

engine::Vec2 GridLayoutSquare::GetPositionOfGridIndex(GridIndex index) const {
    return {static_cast<float>(index.x), static_cast<float>(index.y)};
}

engine::Rect GridLayoutSquare::GetDimensions() const {
    return {0, 0, static_cast<float>(Width()), static_cast<float>(Height())};
}

float GridLayoutSquare::GetAngleFromDirection(Direction direction) const {
    return static_cast<float>(direction) * 45.0f;
}

Direction GridLayoutSquare::GetDirectionFromAngle(float angle) const {
    // Adding 45 centres each quarter on its direction, so 50 degrees gives Up. From 315 degrees on
    // the sector is 4, which the remainder below leads back to Right.
    const int sector = static_cast<int>((TurnedPositive(angle) + 45.0f) / 90.0f);
    return k_squareAdjacency[static_cast<std::size_t>(sector % 4)];
}

// A quarter turn about cell (0, 0): clockwise, (1, 0) becomes (0, -1). Results can have negative
// coordinates. A rotation outside the enum leaves the switch and throws.
GridIndex GridLayoutSquare::RotateGridIndexAroundOrigin(GridIndex index, RotationDirection rotation) const {
    switch (rotation) {
        case RotationDirection::Clockwise: return {index.y, -index.x};
        case RotationDirection::CounterClockwise: return {-index.y, index.x};
    }
    ThrowUnknownRotation(rotation);
}

bool GridLayoutSquare::IsAdjacentGridIndex(GridIndex origin, GridIndex target) const {
    // Diagonal neighbours have a distance of 2 and don't count.
    return (target - origin).ManhattanDistance() == 1;
}

GridLayoutHexagonFlatTop::GridLayoutHexagonFlatTop(std::int32_t width, std::int32_t height)
    : IGridLayout(width, height, k_hexagonDirections, k_hexagonDirections, k_hexagonOffsets) {}

bool GridLayoutHexagonFlatTop::TryGetGridIndexAtPosition(engine::Vec2 position, GridIndex& index) const {
    index.x = Floor(position.x);
    // Each column sits half a cell higher than the one to its left, so the column has to be known
    // before the row. For (1.2, 0.7) the column is 1 and the row is the floor of 0.2, which is 0.
    index.y = Floor(position.y - 0.5f * static_cast<float>(index.x));
    return GridLayoutUtils::IsValidCoordinate(*this, index);
}

engine::Vec2 GridLayoutHexagonFlatTop::GetPositionOfGridIndex(GridIndex index) const {
    return {static_cast<float>(index.x), 0.5f * static_cast<float>(index.x) + static_cast<float>(index.y)};
}

// The last column is raised by half a cell for each column before it, which adds to the height: 3
// columns of 4 rows are 5 high.
engine::Rect GridLayoutHexagonFlatTop::GetDimensions() const {
    return {0, 0, static_cast<float>(Width()), static_cast<float>(Width() - 1) * 0.5f + static_cast<float>(Height())};
}

float GridLayoutHexagonFlatTop::GetAngleFromDirection(Direction direction) const {
    if (direction == Right) return 0;
    if (direction == Left) return 180;
    const int value = static_cast<int>(direction);
    // The six directions lie 60 degrees apart, starting at 30 for UpRight. Left takes up a number
    // between UpLeft and DownLeft, so from DownLeft on the formula takes off 30 instead of adding
    // it: Down, number 6, gives 270.
    return static_cast<float>((value - 1) * 60 + (value < 5 ? 30 : -30));
}

Direction GridLayoutHexagonFlatTop::GetDirectionFromAngle(float angle) const {
    const int sector = static_cast<int>(TurnedPositive(angle) / 60.0f);
    return k_hexagonDirections[static_cast<std::size_t>(sector % 6)];
}

// A sixth of a turn about cell (0, 0): clockwise, (1, 0) becomes (1, -1), that is UpRight becomes
// DownRight. The other case undoes it exactly.
GridIndex GridLayoutHexagonFlatTop::RotateGridIndexAroundOrigin(GridIndex index, RotationDirection rotation) const {
    switch (rotation) {
        case RotationDirection::Clockwise: return {index.x + index.y, -index.x};
        case RotationDirection::CounterClockwise: return {-index.y, index.x + index.y};
    }
    ThrowUnknownRotation(rotation);
}

bool GridLayoutHexagonFlatTop::IsAdjacentGridIndex(GridIndex origin, GridIndex target) const {
    return GetDirectionFromCoordinateOffset(target - origin) != k_noDirection;
}

namespace GridLayoutUtils {

bool TryGetGridIndexAtCoordinate(const IGridLayout& layout, std::int32_t x, std::int32_t y, GridIndex& index) {
    index = {x, y};
    return IsValidCoordinate(layout, index);
}

bool TryGetGridIndexAtCoordinate(const IGridLayout& layout, GridIndex source, GridIndex& destination) {
    return TryGetGridIndexAtCoordinate(layout, source.x, source.y, destination);
}

// Neighbours beyond the edge of the board are included, in the order of AdjacencyDirections;
// callers that need real cells must check each one.
std::vector<GridIndex> GetAdjacentGridIndices(const IGridLayout& layout, GridIndex index) {
    std::vector<GridIndex> neighbours;
    for (const Direction direction : layout.AdjacencyDirections()) {
        neighbours.push_back(index + layout.GetCoordinateOffsetFromDirection(direction));
    }
    return neighbours;
}

bool IsOffsetInAnyAdjacencyDirection(const IGridLayout& layout, CoordinateOffset offset) {
    // The comparison of sizes below would refuse the zero offset, so it is accepted here.
    if (offset == CoordinateOffset{}) return true;
    const auto directions = layout.AdjacencyDirections();
    return std::any_of(directions.begin(), directions.end(), [&](Direction direction) {
        return IsCoordinateOffsetMultipleOfCoordinateOffset(offset, layout.GetCoordinateOffsetFromDirection(direction));
    });
}

// Equal cross products mean that both offsets lie on one line, and the opposite direction passes
// as well. The adjacency offsets have a part of 1 or -1, so for them this means a whole multiple:
// (3, 0) passes for (1, 0). The products are plain ints and must not overflow.
bool IsCoordinateOffsetMultipleOfCoordinateOffset(CoordinateOffset lhs, CoordinateOffset rhs) {
    return std::abs(lhs.x) >= std::abs(rhs.x) && std::abs(lhs.y) >= std::abs(rhs.y) && lhs.x * rhs.y == rhs.x * lhs.y;
}

// The opposite direction lies half the list further on: UpRight at position 1 of 8 leads to 5,
// DownLeft. The direction must be in AllDirections, which on the hexagonal board leaves out Right
// and Left.
Direction InverseDirection(const IGridLayout& layout, Direction direction) {
    const auto all = layout.AllDirections();
    const int count = static_cast<int>(all.size());
    return all[static_cast<std::size_t>((PositionIn(all, direction) + count / 2) % count)];
}

Direction RotateDirection(const IGridLayout& layout, Direction direction, RotationDirection rotation,
                          std::span<const Direction> directions) {
    // The size of a turn depends on the list: one step is 45 degrees with all eight square
    // directions and 90 with the four sides. A list given by the caller has to run
    // counterclockwise too. Right turned clockwise among eight gives (16 + 0 - 1) % 8 = 7,
    // DownRight.
    if (directions.empty()) directions = layout.AllDirections();
    const int count = static_cast<int>(directions.size());
    const int step = rotation == RotationDirection::Clockwise ? -1 : 1;
    // Clockwise from the position of an unknown direction would lead before the list.
    return directions[static_cast<std::size_t>((2 * count + PositionIn(directions, direction) + step) % count)];
}

ConnectionData RotateConnectionData(const IGridLayout& layout, ConnectionData connections, RotationDirection rotation,
                                    std::span<const Direction> directions) {
    if (directions.empty()) directions = layout.AllDirections();
    // Collected in a new set, so that a connection already turned isn't read and turned again.
    // Connections in directions outside the list are dropped.
    ConnectionData rotated;
    for (const Direction direction : directions) {
        if (connections.Get(direction)) rotated.Set(RotateDirection(layout, direction, rotation, directions));
    }
    return rotated;
}

}  // namespace GridLayoutUtils

}  // namespace Velmora::Grid
