#include "core/persistence/clock/personal_period.h"

#include <algorithm>

namespace Velmora {

bool PersonalPeriod::IsPossible(DateTime now) { return now >= DateTime(2025, 1, 1); }

void PersonalPeriod::Begin(DateTime now, TimeSpan length) {
    IndividualStartTime = now;
    IndividualEndTime = now + length;
    MovedStartTime.reset();
    HasRunOut = false;
}

void PersonalPeriod::HeedClock(DateTime now) {
    if (!IsPossible(now)) return;
    if (!IsPossible(IndividualStartTime)) return Begin(now, Length());
    // Earlier versions of the game have stored such times, too.
    if (MovedStartTime && !IsPossible(*MovedStartTime)) MovedStartTime.reset();
    // It has run out by a clock that was right, after the entry by one that was ahead.
    if (MovedStartTime && HasRunOut) return;
    if (now >= IndividualStartTime) {
        MovedStartTime.reset();
        HasRunOut = now >= IndividualEndTime;
        return;
    }
    MovedStartTime = std::min(now, MovedStartTime.value_or(now));
    HasRunOut = now >= *MovedStartTime + Length();
}

DateTime PersonalPeriod::GetEnd(DateTime now) const {
    const DateTime end = !IsPossible(now) ? now + Length()
                         : MovedStartTime ? *MovedStartTime + Length()
                                          : IndividualEndTime;
    return HasRunOut ? std::min(end, now) : end;
}

}  // namespace Velmora
