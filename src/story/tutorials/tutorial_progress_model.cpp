/*
 * Registers the tutorial progress as a saved model, under SavedAs::Trace.
 */
#include "story/tutorials/tutorial_progress_model.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(TutorialProgressModel, SavedAs::Trace);

}  // namespace Velmora
