#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <span>

#include "board/model/direction.h"
#include "board/model/grid_index.h"
#include "engine/base/event.h"
#include "engine/base/math.h"

namespace Velmora::Grid {

// All cells of a board, column by column, each from the bottom up. Much of how a board resolves follows this order.
class GridIndexRange {
public:
    class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = GridIndex;
        using difference_type = std::ptrdiff_t;
        using pointer = const GridIndex*;
        using reference = GridIndex;

        Iterator() = default;
        Iterator(GridIndex index, std::int32_t height) : m_index(index), m_height(height) {}
        GridIndex operator*() const { return m_index; }
        Iterator& operator++() {
            if (++m_index.y >= m_height) m_index = {m_index.x + 1, 0};
            return *this;
        }
        Iterator operator++(int) {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const { return m_index == other.m_index; }

    private:
        GridIndex m_index;
        std::int32_t m_height = 0;
    };

    GridIndexRange(std::int32_t width, std::int32_t height)
        : m_width(width > 0 && height > 0 ? width : 0), m_height(height) {}
    Iterator begin() const { return {{0, 0}, m_height}; }
    Iterator end() const { return {{m_width, 0}, m_height}; }

private:
    std::int32_t m_width;
    std::int32_t m_height;
};

// The board's geometry: its size, which cells are neighbours, and where cells lie. The rules ask here and never
// assume a shape.
class IGridLayout {
public:
    virtual ~IGridLayout() = default;

    // The directions in which two cells count as neighbours. Every walk over neighbours follows this order.
    std::span<const Direction> AdjacencyDirections() const { return m_adjacencyDirections; }
    // Every direction that the layout knows, counter-clockwise.
    std::span<const Direction> AllDirections() const { return m_allDirections; }
    // By direction number.
    std::span<const CoordinateOffset, 8> CoordinateOffsets() const { return m_coordinateOffsets; }
    std::int32_t Width() const { return m_width; }
    std::int32_t Height() const { return m_height; }
    void SetWidth(std::int32_t width) { m_width = width; }
    void SetHeight(std::int32_t height) { m_height = height; }
    GridIndexRange GridIndices() const { return {m_width, m_height}; }

    // The cell under a place in board space, where each cell is one unit wide. False when it is off the board.
    virtual bool TryGetGridIndexAtPosition(engine::Vec2 position, GridIndex& index) const = 0;
    virtual engine::Vec2 GetPositionOfGridIndex(GridIndex index) const = 0;
    engine::Vec2 GetDimensionsOfGridIndex(GridIndex) const { return {1, 1}; }
    virtual engine::Rect GetDimensions() const = 0;

    // In degrees, counter-clockwise from the right.
    virtual float GetAngleFromDirection(Direction direction) const = 0;
    // One of the adjacency directions.
    virtual Direction GetDirectionFromAngle(float angle) const = 0;
    CoordinateOffset GetCoordinateOffsetFromDirection(Direction direction) const;
    // The direction from one cell towards another; k_noDirection for the same cell.
    Direction GetDirectionOfGridIndex(GridIndex origin, GridIndex target) const;
    // k_noDirection when the offset is not that of a direction.
    Direction GetDirectionFromCoordinateOffset(CoordinateOffset offset) const;
    // One step of the layout around (0, 0).
    virtual GridIndex RotateGridIndexAroundOrigin(GridIndex index, RotationDirection rotation) const = 0;

    // The target is set also when it lies off the board, which gives false.
    bool TryGetAdjacentGridIndexInDirection(GridIndex origin, Direction direction, GridIndex& target) const;
    virtual bool IsAdjacentGridIndex(GridIndex origin, GridIndex target) const = 0;

    static constexpr Direction k_noDirection{-1};

protected:
    IGridLayout(std::int32_t width, std::int32_t height, std::span<const Direction> adjacencyDirections,
                std::span<const Direction> allDirections, std::span<const CoordinateOffset, 8> coordinateOffsets)
        : m_width(width),
          m_height(height),
          m_adjacencyDirections(adjacencyDirections),
          m_allDirections(allDirections),
          m_coordinateOffsets(coordinateOffsets) {}

private:
    std::int32_t m_width;
    std::int32_t m_height;
    std::span<const Direction> m_adjacencyDirections;
    std::span<const Direction> m_allDirections;
    std::span<const CoordinateOffset, 8> m_coordinateOffsets;
};

// The layout of every board in the game: square cells with four neighbours.
class GridLayoutSquare final : public IGridLayout {
public:
    GridLayoutSquare(std::int32_t width, std::int32_t height);

    bool TryGetGridIndexAtPosition(engine::Vec2 position, GridIndex& index) const override;
    engine::Vec2 GetPositionOfGridIndex(GridIndex index) const override;
    engine::Rect GetDimensions() const override;
    float GetAngleFromDirection(Direction direction) const override;
    Direction GetDirectionFromAngle(float angle) const override;
    GridIndex RotateGridIndexAroundOrigin(GridIndex index, RotationDirection rotation) const override;
    bool IsAdjacentGridIndex(GridIndex origin, GridIndex target) const override;
};

// Flat-topped hexagons: each column stands half a cell higher than the one on its left.
class GridLayoutHexagonFlatTop final : public IGridLayout {
public:
    GridLayoutHexagonFlatTop(std::int32_t width, std::int32_t height);

    bool TryGetGridIndexAtPosition(engine::Vec2 position, GridIndex& index) const override;
    engine::Vec2 GetPositionOfGridIndex(GridIndex index) const override;
    engine::Rect GetDimensions() const override;
    float GetAngleFromDirection(Direction direction) const override;
    Direction GetDirectionFromAngle(float angle) const override;
    GridIndex RotateGridIndexAroundOrigin(GridIndex index, RotationDirection rotation) const override;
    bool IsAdjacentGridIndex(GridIndex origin, GridIndex target) const override;
};

// Holds the layout of the current board and tells whoever prepares data for it that it changed.
class GridLayoutProvider {
public:
    const IGridLayout* Layout() const { return m_layout.get(); }
    // Every assignment is announced, also that of the same layout.
    void SetLayout(std::shared_ptr<const IGridLayout> layout) {
        m_layout = std::move(layout);
        OnLayoutChangedEvent.Raise(*m_layout);
    }

    engine::Event<const IGridLayout&> OnLayoutChangedEvent;

private:
    std::shared_ptr<const IGridLayout> m_layout;
};

// What can be asked of any layout.
namespace GridLayoutUtils {

inline bool IsValidCoordinate(const IGridLayout& layout, std::int32_t x, std::int32_t y) {
    return x >= 0 && y >= 0 && x < layout.Width() && y < layout.Height();
}
inline bool IsValidCoordinate(const IGridLayout& layout, GridIndex index) {
    return IsValidCoordinate(layout, index.x, index.y);
}
bool TryGetGridIndexAtCoordinate(const IGridLayout& layout, std::int32_t x, std::int32_t y, GridIndex& index);
bool TryGetGridIndexAtCoordinate(const IGridLayout& layout, GridIndex source, GridIndex& destination);

// The neighbours in the order of the adjacency directions, those off the board included.
std::vector<GridIndex> GetAdjacentGridIndices(const IGridLayout& layout, GridIndex index);
// Whether a straight line of neighbours leads along the offset.
bool IsOffsetInAnyAdjacencyDirection(const IGridLayout& layout, CoordinateOffset offset);
bool IsCoordinateOffsetMultipleOfCoordinateOffset(CoordinateOffset lhs, CoordinateOffset rhs);

Direction InverseDirection(const IGridLayout& layout, Direction direction);
// One step along the list; an empty list means all directions of the layout.
Direction RotateDirection(const IGridLayout& layout, Direction direction, RotationDirection rotation,
                          std::span<const Direction> directions = {});
// Turns every direction of the set that is in the list, and drops the others.
ConnectionData RotateConnectionData(const IGridLayout& layout, ConnectionData connections, RotationDirection rotation,
                                    std::span<const Direction> directions = {});

}  // namespace GridLayoutUtils

}  // namespace Velmora::Grid
