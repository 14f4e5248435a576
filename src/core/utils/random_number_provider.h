#pragma once

#include <cstdint>

namespace Velmora {

// The game's own random numbers: the same seed gives the same numbers on every machine, so that boards, shuffles and
// invented opponents can be repeated. Two multiply-with-carry generators run side by side.
// Copying one forks its sequence. Seeds below 65536 leave one of the two at rest and give poor numbers.
class RandomNumberProvider {
public:
    // Seeded from the clock.
    RandomNumberProvider();
    explicit RandomNumberProvider(std::int64_t seedValue);

    std::uint32_t GetUint();
    // From 0 to 2147483646.
    std::int32_t Next();
    std::int32_t Next(std::int32_t maxValueExclusive);
    std::int32_t Next(std::int32_t minValue, std::int32_t maxValueExclusive);
    // Strictly between 0 and 1.
    double NextDouble();
    // Above 0 and at most 1: the largest numbers round up.
    float NextSingle();
    float NextSingle(float minValue, float maxValue);

private:
    void Seed(std::int64_t value);

    std::uint32_t m_a = 0;
    std::uint32_t m_b = 0;
};

}  // namespace Velmora
