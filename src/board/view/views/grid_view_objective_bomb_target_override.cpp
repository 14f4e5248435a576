/*
 * Registers the component, whose accessors are defined inline in its header.
 */
#include "board/view/views/grid_view_objective_bomb_target_override.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(GridViewObjectiveBombTargetOverride);

}  // namespace Velmora::Grid
