/*
 * Two prerequisites on a case, one for a state given in the data and one fixed to Claimed. Both
 * report their case id through Mentions.
 */
#pragma once

#include <string>

#include "progression/prerequisite.h"
#include "world/cases/case_progress_models.h"

// How far the player is with a case, as he was shown it.

namespace Velmora {

// The state must match exactly and is no minimum: a case that is already Claimed doesn't meet a
// prerequisite for Complete.
class CaseStatePrerequisite : public PrerequisiteOf<CaseStatePrerequisite, PrerequisiteType::CaseStateIs> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Case, CaseID}}; }

private:
    std::string CaseID;
    CaseState State = CaseState::Locked;
    DESCRIBE(CaseStatePrerequisite, (), CaseID, State)
};

class CaseClaimedPrerequisite : public PrerequisiteOf<CaseClaimedPrerequisite, PrerequisiteType::CaseClaimed> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Case, CaseID}}; }

private:
    std::string CaseID;
    DESCRIBE(CaseClaimedPrerequisite, (), CaseID)
};

}  // namespace Velmora
