/*
 * Registers the set of owned ids as a model for saves.
 */
#include "economy/unlockables/unlockable_data_model.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(UnlockableDataModel);

}  // namespace Velmora
