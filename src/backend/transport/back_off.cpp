/*
 * Picks a random moment after the last attempt, within a ceiling that doubles with each attempt
 * until the given maximum caps it.
 */
#include "backend/transport/back_off.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/random.h"

namespace Velmora {

static constexpr double k_largest = 9223372036854775808.0;  // 2^63

double BackOffFunctions::Clamp(double value, double minimum, double maximum) {
    return std::min(std::max(minimum, value), maximum);
}

double BackOffFunctions::ClampedMultiply(double value, double multiplier) {
    // Dividing first finds out whether the product would pass the limit. An infinite value, which
    // exp2 gives from attempt 1024 on, ends at the limit too.
    return k_largest / multiplier < value ? k_largest : value * multiplier;
}

DateTime BackOffFunctions::FullJitterBackOff(DateTime lastAttemptTime, std::uint32_t attemptNumber,
                                             std::int64_t baseDelay, std::int64_t maxTimeInSeconds) {
    // Attempt 3 with a base delay of 5 gives 8 * 5 = 40 seconds as the ceiling, unless the maximum
    // is lower.
    const double grown = ClampedMultiply(std::exp2(attemptNumber), static_cast<double>(baseDelay));
    const double ceiling = Clamp(grown, 0, static_cast<double>(maxTimeInSeconds));
    // Converting a double beyond the range of int is undefined, so it is cut first.
    const int seconds = static_cast<int>(std::min<double>(ceiling, std::numeric_limits<int>::max()));
    return lastAttemptTime + std::chrono::seconds(engine::Random::Range(0, seconds));
}

}  // namespace Velmora
