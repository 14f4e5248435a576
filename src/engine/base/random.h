#pragma once

#include <cstdint>
#include <random>

namespace engine {

// Random numbers for what is only seen: particles, sounds, idle movements. Different in every run unless seeded.
// What the rules of the game depend on has seeded generators of its own.
class Random {
public:
    static void Seed(std::uint32_t seed) {
        s_generator.seed(seed);
        s_isSeeded = true;
    }
    // The run is to repeat itself; generators that would begin with the clock take a number from here instead.
    static bool IsSeeded() { return s_isSeeded; }

    // From 0 to 1.
    static float Value() { return static_cast<float>(s_generator()) / static_cast<float>(s_generator.max()); }
    static float Range(float min, float max) { return min + (max - min) * Value(); }
    // Without maxExclusive itself; min when there is nothing between.
    static int Range(int min, int maxExclusive) {
        if (maxExclusive <= min) return min;
        const auto count = static_cast<std::uint32_t>(maxExclusive) - static_cast<std::uint32_t>(min);
        return static_cast<int>(static_cast<std::uint32_t>(min) + s_generator() % count);
    }

private:
    static inline std::mt19937 s_generator{std::random_device{}()};
    static inline bool s_isSeeded = false;
};

}  // namespace engine
