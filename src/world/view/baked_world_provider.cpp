/*
 * Registers BakedWorldProvider as a component; its lookup is written in the header.
 */
#include "world/view/baked_world_provider.h"

namespace Velmora {

REGISTER_COMPONENT(BakedWorldProvider);

}  // namespace Velmora
