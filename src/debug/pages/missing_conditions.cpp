/*
 * Asks the service about the conditions one by one and joins those not met into a single line, in
 * the order given, each as its type and dumped data.
 */
#include "debug/pages/missing_conditions.h"

namespace Velmora {

std::string MissingConditions(const KZRPrerequisitesService& prerequisites,
                              const std::vector<RawPrerequisite>& conditions, PrerequisiteEvaluationService* context) {
    std::string missing;
    for (const RawPrerequisite& condition : conditions) {
        if (prerequisites.IsPrerequisiteMet(condition, context)) continue;
        // The comma goes in front, so none is left over at the end.
        missing += fmt::format("{}{} {}", missing.empty() ? "" : ", ", condition.type, condition.data.dump());
    }
    return missing;
}

}  // namespace Velmora
