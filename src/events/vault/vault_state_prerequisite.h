#pragma once

#include <string>

#include "progression/prerequisite.h"

namespace Velmora {

// Asks whether a vault may begin, is on, or is over.
struct VaultStatePrerequisite : PrerequisiteOf<VaultStatePrerequisite, PrerequisiteType::VaultState> {
    std::string VaultID;  // the scheduler's key; any vault when it is empty
    bool CheckActive = true;
    bool CheckPending = false;
    bool CheckExpiring = false;
    bool Negate = false;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(VaultStatePrerequisite, (), VaultID, CheckActive, CheckPending, CheckExpiring, Negate)
};

}  // namespace Velmora
