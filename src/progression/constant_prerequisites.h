#pragma once

#include "progression/prerequisite.h"

namespace Velmora {

class TutorialPrerequisiteAlways : public Prerequisite<TutorialPrerequisiteAlways> {
public:
    std::string PrerequisiteType() const override { return "Always"; }
    bool IsMet(const PrerequisiteEvaluationService&) override { return true; }
    DESCRIBE(TutorialPrerequisiteAlways, ())
};

class NeverPrerequisite : public Prerequisite<NeverPrerequisite> {
public:
    std::string PrerequisiteType() const override { return "Never"; }
    bool IsMet(const PrerequisiteEvaluationService&) override { return false; }
    DESCRIBE(NeverPrerequisite, ())
};

}  // namespace Velmora
