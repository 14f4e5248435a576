/*
 * Does the integer arithmetic of board cells: the difference of two indices is an offset, and an
 * index plus an offset is another index. Sums, products and negations go through the three Wrapped
 * functions, so that extreme coordinates stay defined. GridIndex leaves its differences, distances
 * and hashes to CoordinateOffset, so both types order and hash alike.
 */
#pragma once

#include <cstdint>
#include <cstdlib>
#include <functional>
#include <string>

#include "engine/base/describe.h"
#include "engine/base/math.h"

namespace Velmora::Grid {

// Coordinates wrap around at the ends of their range instead of overflowing.
constexpr std::int32_t WrappedSum(std::int32_t a, std::int32_t b) {
    // Unsigned arithmetic wraps by definition, whereas signed overflow would be undefined
    // behaviour.
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) + static_cast<std::uint32_t>(b));
}
constexpr std::int32_t WrappedProduct(std::int32_t a, std::int32_t b) {
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) * static_cast<std::uint32_t>(b));
}
// The lowest value, -2147483648, has no positive counterpart and comes back unchanged.
constexpr std::int32_t WrappedNegative(std::int32_t a) {
    return static_cast<std::int32_t>(0u - static_cast<std::uint32_t>(a));
}

// A move between cells: so many columns to the right, so many rows up.
struct CoordinateOffset {
    std::int32_t x = 0;
    std::int32_t y = 0;

    static constexpr CoordinateOffset Create(std::int32_t x, std::int32_t y) { return {x, y}; }

    // Along one axis only.
    constexpr bool IsCardinal() const { return (x == 0) != (y == 0); }
    // Adds the sizes of both parts: (-2, 3) gives 5.
    constexpr std::int32_t ManhattanDistance() const {
        return WrappedSum(x < 0 ? WrappedNegative(x) : x, y < 0 ? WrappedNegative(y) : y);
    }
    engine::Vec2 ToVector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
    std::string ToString() const;

    // Orders by column, then by row. Only the sign counts.
    constexpr std::int32_t CompareTo(CoordinateOffset other) const { return (*this - other).GetHashCode(); }
    // The column weighs 65536 times the row, so (2, 3) gives 131075. CompareTo relies on this: the
    // column decides as long as both differences stay within 32767 either way. Distinct cells
    // further apart can share a hash, as (1, 0) and (0, 65536) do.
    constexpr std::int32_t GetHashCode() const { return WrappedSum(y, WrappedProduct(x, 65536)); }

    constexpr bool operator==(const CoordinateOffset&) const = default;
    constexpr CoordinateOffset operator-() const { return {WrappedNegative(x), WrappedNegative(y)}; }
    constexpr CoordinateOffset operator+(CoordinateOffset other) const {
        return {WrappedSum(x, other.x), WrappedSum(y, other.y)};
    }
    constexpr CoordinateOffset operator-(CoordinateOffset other) const { return *this + -other; }
    constexpr CoordinateOffset operator*(std::int32_t factor) const {
        return {WrappedProduct(x, factor), WrappedProduct(y, factor)};
    }

    DESCRIBE(CoordinateOffset, (), x, y)
};

// Names a cell of the board: its column from the left and its row from the bottom, both from 0.
struct GridIndex {
    std::int32_t x = 0;
    std::int32_t y = 0;

    static constexpr GridIndex Create(std::int32_t x, std::int32_t y) { return {x, y}; }
    static const GridIndex Zero;

    static constexpr std::int32_t ManhattanDistance(GridIndex source, GridIndex destination) {
        return (destination - source).ManhattanDistance();
    }
    std::string ToString() const;

    constexpr std::int32_t CompareTo(GridIndex other) const { return (*this - other).GetHashCode(); }
    constexpr std::int32_t GetHashCode() const { return CoordinateOffset{x, y}.GetHashCode(); }

    constexpr bool operator==(const GridIndex&) const = default;
    constexpr CoordinateOffset operator-(GridIndex other) const {
        return CoordinateOffset{x, y} - CoordinateOffset{other.x, other.y};
    }
    constexpr GridIndex operator+(CoordinateOffset offset) const {
        return {WrappedSum(x, offset.x), WrappedSum(y, offset.y)};
    }
    constexpr GridIndex operator-(CoordinateOffset offset) const { return *this + -offset; }
    // Takes the second index as an offset from the origin.
    constexpr GridIndex operator+(GridIndex other) const { return *this + CoordinateOffset{other.x, other.y}; }
    constexpr GridIndex& operator+=(CoordinateOffset offset) { return *this = *this + offset; }

    DESCRIBE(GridIndex, (), x, y)
};
// Defined outside the struct because GridIndex is still incomplete within its own body.
inline constexpr GridIndex GridIndex::Zero{0, 0};

}  // namespace Velmora::Grid

template <>
struct std::hash<Velmora::Grid::GridIndex> {
    std::size_t operator()(Velmora::Grid::GridIndex index) const {
        // The cast to unsigned keeps a negative hash within 32 bits instead of extending its sign:
        // -1 becomes 4294967295.
        return static_cast<std::uint32_t>(index.GetHashCode());
    }
};
