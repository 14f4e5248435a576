#pragma once

#include "engine/base/math.h"

namespace engine {

// Where something lies in a larger rectangle.
enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
DESCRIBE_ENUM(Alignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// The same as fractions of the rectangle, from its bottom left.
inline Vec2 AlignmentPoint(Alignment alignment) {
    const int index = static_cast<int>(alignment);
    return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

}  // namespace engine
