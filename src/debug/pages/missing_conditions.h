#pragma once

#include <string>
#include <vector>

#include "progression/prerequisites_service.h"

namespace Velmora {

// Those of the conditions that don't hold, as data has them: "MatchGameLevelIndex {MinLevelIndex: 4}". Empty when
// all do.
std::string MissingConditions(const KZRPrerequisitesService& prerequisites,
                              const std::vector<RawPrerequisite>& conditions,
                              PrerequisiteEvaluationService* context = nullptr);

}  // namespace Velmora
