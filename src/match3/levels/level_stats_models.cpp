#include "match3/levels/level_stats_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(Match3LevelStatsDataModel);
REGISTER_SAVED_MODEL(MatchBackgroundModel);

}  // namespace Velmora
