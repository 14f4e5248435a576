/*
 * Makes the two haptic components known to the engine's component registry.
 */
#include "core/services/haptic_components.h"

namespace Velmora {

REGISTER_COMPONENT(HapticMonoEventReceiver);
REGISTER_COMPONENT(HapticMonoTrigger);

}  // namespace Velmora
