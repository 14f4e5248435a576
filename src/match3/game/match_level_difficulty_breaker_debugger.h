#pragma once

#include <optional>

namespace Velmora::MatchThree {

// Lets a tester meet the levels as they are for players who need help: the next ones take the forced tier, whoever
// plays.
class MatchLevelDifficultyBreakerDebugger {
public:
    static bool IsForcingTierLevel() { return s_forcedTier.has_value(); }
    static int ForceTierLevel() { return s_forcedTier.value_or(0); }

    static void SetDifficultyBreakerDebugEnabled(bool isEnabled) {
        s_forcedTier = isEnabled ? std::optional(0) : std::nullopt;
    }
    // Behind the last tier comes the first.
    static void IncrementForceTierLevel(int tierCount) {
        if (s_forcedTier && tierCount > 0) s_forcedTier = (*s_forcedTier + 1) % tierCount;
    }

private:
    static inline std::optional<int> s_forcedTier;
};

}  // namespace Velmora::MatchThree
