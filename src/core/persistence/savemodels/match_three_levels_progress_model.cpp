/*
 * Registers the match-three level progress as a saved model, at namespace scope.
 */
#include "core/persistence/savemodels/match_three_levels_progress_model.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(MatchThreeLevelsProgressModel);

}  // namespace Velmora
