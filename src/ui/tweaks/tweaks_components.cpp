/*
 * Registers the UI components whose methods are written entirely in their headers.
 */
#include "ui/tweaks/animated_ui_component.h"
#include "ui/tweaks/object_shake_controller.h"

namespace Velmora::UI {

REGISTER_COMPONENT(AnimatedUIComponent);
REGISTER_COMPONENT(ObjectShakeController);
REGISTER_COMPONENT(ObjectShakeManager);

}  // namespace Velmora::UI
