#pragma once

#include <optional>

#include "core/utils/date_time.h"
#include "progression/prerequisite.h"

// How long the player has been playing, and how long he was away.

namespace Velmora {

// Days on which he came, the first one not counted.
struct TotalDaysPlayingCountPrerequisite
    : PrerequisiteOf<TotalDaysPlayingCountPrerequisite, PrerequisiteType::TotalDaysPlayingCount> {
    std::optional<int> MaxCount;
    std::optional<int> MinCount;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(TotalDaysPlayingCountPrerequisite, (), MaxCount, MinCount)
};

// Needs both bounds. Counted by the calendar, the day of the first launch is day 1.
struct DaysSinceFirstLaunchPrerequisite
    : PrerequisiteOf<DaysSinceFirstLaunchPrerequisite, PrerequisiteType::DaysSinceFirstLaunch> {
    std::optional<int> MaxCount;
    std::optional<int> MinCount;
    bool CalendarDaysPassed = false;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(DaysSinceFirstLaunchPrerequisite, (), MaxCount, MinCount, CalendarDaysPassed)
};

// Since the visit before this one. Who is here for the first time was never away.
struct TimeSinceLastPlayPrerequisite
    : PrerequisiteOf<TimeSinceLastPlayPrerequisite, PrerequisiteType::TimSinceLastPlay> {
    std::optional<TimeSpan> Minimum;
    std::optional<TimeSpan> Maximum;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(TimeSinceLastPlayPrerequisite, (), Minimum, Maximum)
};

}  // namespace Velmora
