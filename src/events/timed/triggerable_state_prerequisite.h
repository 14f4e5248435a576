#pragma once

#include <string>

#include "progression/prerequisite.h"

namespace Velmora {

// Asks whether something that is on for a while may start, is on, or is over.
struct TriggerableStatePrerequisite : PrerequisiteOf<TriggerableStatePrerequisite, PrerequisiteType::TriggerableState> {
    std::string TriggerableID;  // without one it is never met
    bool CheckActive = true;
    bool CheckPending = false;
    bool CheckExpiring = false;
    bool Negate = false;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(TriggerableStatePrerequisite, (), TriggerableID, CheckActive, CheckPending, CheckExpiring, Negate)
};

}  // namespace Velmora
