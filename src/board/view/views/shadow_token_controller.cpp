/*
 * Registers the component; its trigger calls do nothing while no animator is set.
 */
#include "board/view/views/shadow_token_controller.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(ShadowTokenController);

}  // namespace Velmora::Grid
