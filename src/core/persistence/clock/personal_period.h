#pragma once

#include "core/persistence/json/value_converters.h"
#include "core/utils/date_time.h"

namespace Velmora {

// The weeks for which something is open to one player, from the moment in which he enters it. They outlive a clock that
// is wrong for a while: what he has entered by stays stored, and an earlier start is only held beside it.
struct PersonalPeriod {
    // False for a clock that stands decades behind, such as after a flat battery. It decides nothing.
    static bool IsPossible(DateTime now);

    DateTime IndividualStartTime;
    DateTime IndividualEndTime;
    // The earliest time since, while the clock stands before the start. It counts in its place.
    Nullable<DateTime> MovedStartTime;
    bool HasRunOut = false;

    void Begin(DateTime now, TimeSpan length);
    void HeedClock(DateTime now);
    // The whole length away while the clock can't be right.
    DateTime GetEnd(DateTime now) const;
    TimeSpan Length() const { return IndividualEndTime - IndividualStartTime; }

    DESCRIBE(PersonalPeriod, (), IndividualStartTime, IndividualEndTime, MovedStartTime, HasRunOut)
};

}  // namespace Velmora
