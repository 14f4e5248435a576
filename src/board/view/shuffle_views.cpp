/*
 * Registers the two components that hold shuffle and removal animation data.
 */
#include "board/view/shuffle_views.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(ShuffleAnimationInformation);
REGISTER_COMPONENT(RemoveLinkedViewAnimationInformation);

}  // namespace Velmora::Grid
