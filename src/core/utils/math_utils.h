#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace Velmora {

class MathExtensions {
public:
    // 0 for 0, so that progress along something without length stays at its start.
    static double Reciprocal(double value) { return SafeReciprocal(value); }
    static float Reciprocal(float value) { return SafeReciprocal(value); }

private:
    template <class T>
    static T SafeReciprocal(T value) {
        return std::abs(value) > std::numeric_limits<T>::denorm_min() ? 1 / value : 0;
    }
};

class MathUtils {
public:
    template <class T>
    static bool IsBetweenInclusive(T value, T start, T end) {
        return start <= value && value <= end;
    }
    template <class T>
    static bool IsBetweenExclusive(T value, T start, T end) {
        return start < value && value < end;
    }
    static float RadianToDegree(float value) { return value * 57.295776f; }
    static float MinFloat(float clamp, float value) { return std::min(clamp, value); }
    static float MaxFloat(float max, float value) { return std::max(max, value); }
    static int MaxInteger(int max, int value) { return std::max(max, value); }

    // Never negative for a positive modulus: -1 becomes the last number of the circle.
    static int BetterModulo(int x, int modulus) { return (x % modulus + modulus) % modulus; }
    static int WrapMax(int value, int max) { return BetterModulo(value, max); }
};

}  // namespace Velmora
