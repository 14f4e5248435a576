/*
 * Registers the level statistics and the chosen backgrounds as saved models, both under
 * SavedAs::Trace.
 */
#include "match3/levels/level_stats_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(Match3LevelStatsDataModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(MatchBackgroundModel, SavedAs::Trace);

}  // namespace Velmora
