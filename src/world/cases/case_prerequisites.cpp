/*
 * Checks a prerequisite on a case by looking the case up in the case service and comparing its
 * shown state, not its pending one, so progress counts only once the player has seen it.
 */
#include "world/cases/case_prerequisites.h"

#include "world/cases/case_data_service.h"

namespace Velmora {

namespace {

// Not met for cases that nobody knows.
bool IsShownAs(const PrerequisiteEvaluationService& context, const std::string& caseID, CaseState state) {
    const auto* cases = context.Resolve<CaseDataService>();
    // Without a case service the prerequisite is simply not met.
    const AggregatedCaseData* found = cases ? cases->GetCaseData(caseID) : nullptr;
    return found && found->Shown().State == state;
}

}  // namespace

bool CaseStatePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    return IsShownAs(context, CaseID, State);
}

bool CaseClaimedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    return IsShownAs(context, CaseID, CaseState::Claimed);
}

}  // namespace Velmora
