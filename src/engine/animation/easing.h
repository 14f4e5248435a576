#pragma once

#include "engine/base/describe.h"
#include "engine/base/math.h"

namespace engine {

// The usual ways of getting from here to there. Data names them, or gives their numbers.
enum class Ease {
    EaseInQuad,
    EaseOutQuad,
    EaseInOutQuad,
    EaseInCubic,
    EaseOutCubic,
    EaseInOutCubic,
    EaseInQuart,
    EaseOutQuart,
    EaseInOutQuart,
    EaseInQuint,
    EaseOutQuint,
    EaseInOutQuint,
    EaseInSine,
    EaseOutSine,
    EaseInOutSine,
    EaseInExpo,
    EaseOutExpo,
    EaseInOutExpo,
    EaseInCirc,
    EaseOutCirc,
    EaseInOutCirc,
    Linear,
    Spring,
    EaseInBounce,
    EaseOutBounce,
    EaseInOutBounce,
    EaseInBack,
    EaseOutBack,
    EaseInOutBack,
    EaseInElastic,
    EaseOutElastic,
    EaseInOutElastic,
};
DESCRIBE_ENUM(Ease, EaseInQuad, EaseOutQuad, EaseInOutQuad, EaseInCubic, EaseOutCubic, EaseInOutCubic, EaseInQuart,
              EaseOutQuart, EaseInOutQuart, EaseInQuint, EaseOutQuint, EaseInOutQuint, EaseInSine, EaseOutSine,
              EaseInOutSine, EaseInExpo, EaseOutExpo, EaseInOutExpo, EaseInCirc, EaseOutCirc, EaseInOutCirc, Linear,
              Spring, EaseInBounce, EaseOutBounce, EaseInOutBounce, EaseInBack, EaseOutBack, EaseInOutBack,
              EaseInElastic, EaseOutElastic, EaseInOutElastic)

// How much of the way is done at a fraction of the time, both from 0 to 1; some kinds swing beyond in between.
float Eased(Ease ease, float t);
inline float Eased(Ease ease, float from, float to, float t) { return Lerp(from, to, Eased(ease, t)); }

// A point of the path from p0 to p3 that p1 and p2 pull at, and the path's direction and speed there.
template <class Point>
Point CubicBezier(const Point& p0, const Point& p1, const Point& p2, const Point& p3, float t) {
    const float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}
template <class Point>
Point CubicBezierSlope(const Point& p0, const Point& p1, const Point& p2, const Point& p3, float t) {
    const float u = 1 - t;
    return (p1 - p0) * (3 * u * u) + (p2 - p1) * (6 * u * t) + (p3 - p2) * (3 * t * t);
}
// The point at a moment of an eased way.
template <class Point>
Point EasedCubicBezier(const Point& p0, const Point& p1, const Point& p2, const Point& p3, float time, Ease ease) {
    return CubicBezier(p0, p1, p2, p3, Eased(ease, time));
}

}  // namespace engine
