/*
 * Registers the case progress model with the saved models.
 */
#include "world/cases/case_progress_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(CaseProgressModel);

}  // namespace Velmora
