#pragma once

#include <optional>
#include <string>

#include "progression/prerequisite.h"

namespace Velmora::HiddenObject {

// Met when a hidden-object level's mastery lies in a range. A level that was never played meets none.
class HiddenObjectLevelReachedPrerequisite final : public Prerequisite<HiddenObjectLevelReachedPrerequisite> {
public:
    std::string PrerequisiteType() const override { return "HiddenObjectMasteryLevel"; }
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::HiddenObjectLevel, LevelID}}; }

private:
    std::string LevelID;
    // Below 1 they don't count.
    std::optional<int> MinMasteryLevelIndex;
    std::optional<int> MaxMasteryLevelIndex;

    DESCRIBE(HiddenObjectLevelReachedPrerequisite, (), LevelID, MinMasteryLevelIndex, MaxMasteryLevelIndex)
};

}  // namespace Velmora::HiddenObject
