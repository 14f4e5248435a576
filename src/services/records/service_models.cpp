/*
 * Registers both record types as saved models, the second as a Trace.
 */
#include "services/records/service_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(SocialLoginModel);
REGISTER_SAVED_MODEL(RateUsDataModel, SavedAs::Trace);

}  // namespace Velmora
