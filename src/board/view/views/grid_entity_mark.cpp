/*
 * Registers the mark component, whose short methods stand in the header.
 */
#include "board/view/views/grid_entity_mark.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(GridEntityMark);

}  // namespace Velmora::Grid
