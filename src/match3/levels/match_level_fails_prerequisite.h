#pragma once

#include <optional>
#include <string>

#include "progression/prerequisite.h"

namespace Velmora::MatchThree {

// Met when the current level was lost that many times since it was last won. With it, settings can help players who are
// stuck.
class MatchLevelFailsPrerequisite final
    : public PrerequisiteOf<MatchLevelFailsPrerequisite, PrerequisiteType::MatchLevelFails> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    std::string MatchGameMode;
    std::optional<int> Minimum;
    std::optional<int> Maximum;

    DESCRIBE(MatchLevelFailsPrerequisite, (), MatchGameMode, Minimum, Maximum)
};

}  // namespace Velmora::MatchThree
