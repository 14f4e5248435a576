#pragma once

#include <optional>
#include <string>

#include "core/utils/date_time.h"
#include "progression/prerequisite.h"

// What the player has come to in the match-three levels, and what kind of board he plays.

namespace Velmora::MatchThree {

// The level to play next. A bound of 0 is none.
class MatchLevelReachedPrerequisite
    : public PrerequisiteOf<MatchLevelReachedPrerequisite, PrerequisiteType::MatchGameLevelIndex> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    std::optional<int> MinLevelIndex;
    std::optional<int> MaxLevelIndex;
    DESCRIBE(MatchLevelReachedPrerequisite, (), MinLevelIndex, MaxLevelIndex)
};

// How long the player has been at the current level. The bounds themselves don't count.
class TimeSinceCurrentMatchGameLevelFirstPlayedPrerequisite
    : public PrerequisiteOf<TimeSinceCurrentMatchGameLevelFirstPlayedPrerequisite,
                            PrerequisiteType::TimeSinceFirstPlayCurrentMatch> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    std::string MatchGameMode;
    std::optional<TimeSpan> Minimum;
    std::optional<TimeSpan> Maximum;
    DESCRIBE(TimeSinceCurrentMatchGameLevelFirstPlayedPrerequisite, (), MatchGameMode, Minimum, Maximum)
};

// How many colours may come onto the board that is played; none between matches.
class MatchTokenColoursPrerequisite
    : public PrerequisiteOf<MatchTokenColoursPrerequisite, PrerequisiteType::MatchTokenColours> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    std::optional<int> Minimum;
    std::optional<int> Maximum;
    DESCRIBE(MatchTokenColoursPrerequisite, (), Minimum, Maximum)
};

}  // namespace Velmora::MatchThree
