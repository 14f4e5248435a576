#include "engine/animation/easing.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float k_pi = std::numbers::pi_v<float>;
constexpr float k_backSwing = 1.70158f;  // swings a tenth of the way beyond the goal

enum class Way { In, Out, InOut };

// Every kind is known by its way in; the way out is the same turned round, and in-out is half of each.
template <class In>
float Along(Way way, In in, float t) {
    if (way == Way::In) return in(t);
    if (way == Way::Out) return 1 - in(1 - t);
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

float Expo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float Elastic(float t) {
    if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * k_pi / 0.3f);
}

float Bounce(float t) {
    // From the landing backwards: four hops, each half as long as the next.
    const float left = 1 - t;
    constexpr float k_width = 2.75f, k_height = 7.5625f;
    const auto hop = [&](float middle, float top) {
        const float away = left - middle / k_width;
        return 1 - (k_height * away * away + top);
    };
    if (left < 1 / k_width) return hop(0, 0);
    if (left < 2 / k_width) return hop(1.5f, 0.75f);
    if (left < 2.5f / k_width) return hop(2.25f, 0.9375f);
    return hop(2.625f, 0.984375f);
}

// Let go at once, swings around the goal and comes to rest there.
float SpringBack(float t) {
    const float left = (1 - t) * (1 - t);
    return 1 - left * left * std::cos(t * 3 * k_pi);
}

}  // namespace

float Eased(Ease ease, float t) {
    t = Clamp01(t);
    if (ease == Ease::Linear) return t;
    if (ease == Ease::Spring) return SpringBack(t);
    const int number = static_cast<int>(ease);
    const auto way =
        static_cast<Way>((ease < Ease::Linear ? number : number - static_cast<int>(Ease::EaseInBounce)) % 3);
    switch (ease) {
        case Ease::EaseInQuad:
        case Ease::EaseOutQuad:
        case Ease::EaseInOutQuad:
            return Along(
                way, [](float x) { return x * x; }, t);
        case Ease::EaseInCubic:
        case Ease::EaseOutCubic:
        case Ease::EaseInOutCubic:
            return Along(
                way, [](float x) { return x * x * x; }, t);
        case Ease::EaseInQuart:
        case Ease::EaseOutQuart:
        case Ease::EaseInOutQuart:
            return Along(
                way, [](float x) { return x * x * x * x; }, t);
        case Ease::EaseInQuint:
        case Ease::EaseOutQuint:
        case Ease::EaseInOutQuint:
            return Along(
                way, [](float x) { return x * x * x * x * x; }, t);
        case Ease::EaseInSine:
        case Ease::EaseOutSine:
        case Ease::EaseInOutSine:
            return Along(
                way, [](float x) { return 1 - std::cos(x * k_pi / 2); }, t);
        case Ease::EaseInExpo:
        case Ease::EaseOutExpo:
        case Ease::EaseInOutExpo: return Along(way, Expo, t);
        case Ease::EaseInCirc:
        case Ease::EaseOutCirc:
        case Ease::EaseInOutCirc:
            return Along(
                way, [](float x) { return 1 - std::sqrt(1 - x * x); }, t);
        case Ease::EaseInBounce:
        case Ease::EaseOutBounce:
        case Ease::EaseInOutBounce: return Along(way, Bounce, t);
        case Ease::EaseInBack:
        case Ease::EaseOutBack:
        case Ease::EaseInOutBack: {
            // Half the way needs more swing to look the same.
            const float swing = way == Way::InOut ? k_backSwing * 1.525f : k_backSwing;
            return Along(
                way, [swing](float x) { return x * x * ((swing + 1) * x - swing); }, t);
        }
        case Ease::EaseInElastic:
        case Ease::EaseOutElastic:
        case Ease::EaseInOutElastic: return Along(way, Elastic, t);
        default: return t;  // a number from data that names no kind
    }
}

}  // namespace engine
