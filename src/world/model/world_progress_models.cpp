/*
 * Registers the player's world progress and pending choices as saved models.
 */
#include "world/model/world_progress_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(WorldBuilderProgressModel);
REGISTER_SAVED_MODEL(WorldBuilderPendingChoicesModel);

}  // namespace Velmora
