/*
 * Two conditions on the present moment, with bounds that data fills in through DESCRIBE. Their
 * answers change as time passes, so a result should not be kept for later.
 */
#pragma once

#include "core/utils/date_time.h"
#include "progression/prerequisite.h"

namespace Velmora {

// Met up to Date, but no longer at that very moment.
class DateIsBeforePrerequisite : public PrerequisiteOf<DateIsBeforePrerequisite, PrerequisiteType::DateIsBefore> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    DateTime Date;
    DESCRIBE(DateIsBeforePrerequisite, (), Date)
};

// Neither of the two moments themselves counts.
class CurrentlyBetweenTwoDatesPrerequisite
    : public PrerequisiteOf<CurrentlyBetweenTwoDatesPrerequisite, PrerequisiteType::BetweenTwoDates> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    const DateTime& End() const { return EndDate; }

private:
    DateTime StartDate;
    DateTime EndDate;
    DESCRIBE(CurrentlyBetweenTwoDatesPrerequisite, (), StartDate, EndDate)
};

}  // namespace Velmora
