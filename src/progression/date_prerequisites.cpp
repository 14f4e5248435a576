/*
 * Compares the context's server-synced clock, in UTC, with dates from data. All comparisons are
 * strict, and without a clock neither condition is met.
 */
#include "progression/date_prerequisites.h"

#include "core/persistence/clock/server_synced_time_service.h"

namespace Velmora {

bool DateIsBeforePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* clock = context.Resolve<ServerSyncedTimeService>();
    return clock && clock->UtcNow() < Date;
}

bool CurrentlyBetweenTwoDatesPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* clock = context.Resolve<ServerSyncedTimeService>();
    return clock && StartDate < clock->UtcNow() && clock->UtcNow() < EndDate;
}

}  // namespace Velmora
