#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

#include "engine/base/describe.h"

namespace Velmora::Grid {

// Counter-clockwise from the right. A direction's number is also its bit in a ConnectionData.
enum class Direction : std::int32_t { Right, UpRight, Up, UpLeft, Left, DownLeft, Down, DownRight };
DESCRIBE_ENUM(Direction, Right, UpRight, Up, UpLeft, Left, DownLeft, Down, DownRight)

enum class RotationDirection : std::int32_t { Clockwise, CounterClockwise };
DESCRIBE_ENUM(RotationDirection, Clockwise, CounterClockwise)

// A set of directions: where a cell connects to its neighbours.
class ConnectionData {
public:
    constexpr ConnectionData() = default;
    constexpr ConnectionData(std::initializer_list<Direction> directions) {
        for (const Direction direction : directions) Set(direction);
    }
    template <class Directions>
    static constexpr ConnectionData Create(const Directions& directions) {
        ConnectionData connections;
        for (const Direction direction : directions) connections.Set(direction);
        return connections;
    }

    static constexpr std::int32_t GetMaskIndex(Direction direction) {
        return static_cast<std::int32_t>(1u << static_cast<std::uint32_t>(direction));
    }
    constexpr bool Get(Direction direction) const { return (m_data & GetMaskIndex(direction)) != 0; }
    constexpr void Set(Direction direction) { m_data |= GetMaskIndex(direction); }
    constexpr void Unset(Direction direction) { m_data &= ~GetMaskIndex(direction); }

    constexpr std::int32_t Data() const { return m_data; }
    constexpr void SetData(std::int32_t data) { m_data = data; }
    constexpr bool IsEmpty() const { return m_data == 0; }
    // Whether every direction of the other set is in this one, too.
    constexpr bool Contains(ConnectionData other) const { return (m_data & other.m_data) == other.m_data; }

    constexpr std::int32_t operator&(ConnectionData other) const { return m_data & other.m_data; }
    constexpr bool operator==(const ConnectionData&) const = default;
    // In binary digits, at least eight.
    std::string ToString() const;

private:
    std::int32_t m_data = 0;
};

}  // namespace Velmora::Grid
