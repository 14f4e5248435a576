/*
 * Two conditions with a fixed answer, whatever the context holds: one is met, the other is not.
 * Neither has fields, so data need only name the type.
 */
#pragma once

#include "progression/prerequisite.h"

namespace Velmora {

class TutorialPrerequisiteAlways : public PrerequisiteOf<TutorialPrerequisiteAlways, PrerequisiteType::Always> {
public:
    bool IsMet(const PrerequisiteEvaluationService&) override { return true; }
    DESCRIBE(TutorialPrerequisiteAlways, ())
};

class NeverPrerequisite : public PrerequisiteOf<NeverPrerequisite, PrerequisiteType::Never> {
public:
    bool IsMet(const PrerequisiteEvaluationService&) override { return false; }
    DESCRIBE(NeverPrerequisite, ())
};

}  // namespace Velmora
