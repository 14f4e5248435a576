/*
 * Registers the clock's offset from world time as a saved model, marked SavedAs::Trace.
 */
#include "core/persistence/savemodels/server_synced_time_service_data_model.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(ServerSyncedTimeServiceDataModel, SavedAs::Trace);

}  // namespace Velmora
