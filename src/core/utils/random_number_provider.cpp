/*
 * Produces a repeatable sequence of numbers from one seed. Seed spreads the value over two 32-bit
 * states, GetUint advances both and joins them, and the other methods shape its result into ranges
 * and fractions. Each number costs one step, so an added or dropped call shifts what later calls
 * return.
 */
#include "core/utils/random_number_provider.h"

#include "core/utils/date_time.h"
#include "core/utils/log_utils.h"
#include "engine/base/random.h"

namespace Velmora {

namespace {

// A little less than 1 / 2^32, so that the largest number stays below 1.
constexpr double k_invIntMaxPlusTwo = 2147483647.0 / 9223372036854775808.0;

// Steps of 100 nanoseconds since 1601; in a run that is to repeat itself, a number that does.
std::int64_t ClockSeed() {
    // The added 2^32 keeps the first state above zero, whatever the drawn number is.
    if (engine::Random::IsSeeded()) return (1LL << 32) + engine::Random::Range(1 << 16, 1 << 30);
    return (DateTime::UtcNow() - DateTime(1601, 1, 1)).count();
}

}  // namespace

RandomNumberProvider::RandomNumberProvider() { Seed(ClockSeed()); }

RandomNumberProvider::RandomNumberProvider(std::int64_t seedValue) {
    // Zero would set both states to 0, where they stay, and GetUint would return nothing but 0.
    if (seedValue == 0) {
        LogUtils::WarningLog("Attempted to instantiate RandomNumberProvider with seed value 0");
        seedValue = ClockSeed();
    }
    Seed(seedValue);
}

void RandomNumberProvider::Seed(std::int64_t value) {
    m_a = static_cast<std::uint32_t>(value >> 16);
    m_b = static_cast<std::uint32_t>(value);
}

std::uint32_t RandomNumberProvider::GetUint() {
    // The low 16 bits are the digit, the high 16 the carry. The sum can't overflow: at most 18001
    // * 65535, and 36970 * 65535 for the other state.
    m_a = 18000 * (m_a & 0xFFFF) + (m_a >> 16);
    m_b = 36969 * (m_b & 0xFFFF) + (m_b >> 16);
    return (m_b << 16) + m_a;
}

std::int32_t RandomNumberProvider::Next() { return static_cast<std::int32_t>(GetUint() % 2147483647u); }

std::int32_t RandomNumberProvider::Next(std::int32_t maxValueExclusive) {
    const std::int32_t number = Next();
    // Zero means no limit here, which also avoids a division by zero.
    return maxValueExclusive == 0 ? number : number % maxValueExclusive;
}

std::int32_t RandomNumberProvider::Next(std::int32_t minValue, std::int32_t maxValueExclusive) {
    // Unsigned sums wrap around where signed ones must not.
    const auto low = static_cast<std::uint32_t>(minValue);
    // For Next(-3, 4) the range is 7; a draw of 10 leaves 3, and the result is 0.
    const auto range = static_cast<std::int32_t>(static_cast<std::uint32_t>(maxValueExclusive) - low);
    return static_cast<std::int32_t>(low + static_cast<std::uint32_t>(Next(range)));
}

// Adding 1 keeps a draw of 0 above zero.
double RandomNumberProvider::NextDouble() { return (GetUint() + 1.0) * k_invIntMaxPlusTwo; }
float RandomNumberProvider::NextSingle() { return static_cast<float>(NextDouble()); }
float RandomNumberProvider::NextSingle(float minValue, float maxValue) {
    return (maxValue - minValue) * NextSingle() + minValue;
}

}  // namespace Velmora
