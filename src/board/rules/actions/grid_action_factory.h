#pragma once

#include <memory>

#include "board/rules/grid_entity_library.h"

namespace Velmora::Grid {

class IGridAction;

// Makes the action that an entry of the rule library names, with its settings. None for types that do nothing.
// Throws when the settings don't fit.
std::shared_ptr<IGridAction> CreateGridAction(const RawDataWithType<GridEntityActionType>& entry);

}  // namespace Velmora::Grid
