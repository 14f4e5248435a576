#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"

namespace engine {

// The window as the game sees it: pixels, with the origin at the bottom left.
class Screen {
public:
    static Vec2 Size() { return s_size; }
    static float Aspect() { return s_size.x / s_size.y; }
    // Dots per inch; 0 when the display doesn't tell.
    static float Dpi() { return s_dpi; }
    // The part that no notch or rounded corner takes away.
    static Rect SafeArea() { return {0, 0, s_size.x, s_size.y}; }
    static Event<>& ResizedEvent();

    // For the main loop.
    static void Set(Vec2 size, float dpi);

private:
    static inline Vec2 s_size{1920, 1080};
    static inline float s_dpi = 0;
};

}  // namespace engine
