/*
 * Registers the component; its badge check sits in the header.
 */
#include "world/ui/replays/hog_button_call_to_action_controller.h"

namespace Velmora {

REGISTER_COMPONENT(HOGButtonCallToActionController);

}  // namespace Velmora
