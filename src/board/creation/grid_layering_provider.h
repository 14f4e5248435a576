#pragma once

#include <cstdint>

#include "board/model/grid_connections.h"
#include "board/model/grid_entity_model.h"
#include "board/model/grid_layout.h"
#include "board/rules/grid_entity_library.h"

namespace Velmora::Grid {

class GravityModel;

// Tells how far down the flow of gravity a cell lies, so that falling tokens are drawn in front of the right others.
// Worked out once, when a board is made.
class GridLayeringProvider {
public:
    GridLayeringProvider(const GravityModel& gravityModel, const IGridLayout& layout,
                         const GridEntityModel& entityModel, const IGridRuleContainer& ruleContainer);

    // From 0, where tokens enter, to 1 at the deepest cell. 0 for cells that nothing falls into.
    float GetRelativeHeightAtIndex(GridIndex index) const;

private:
    std::int32_t m_layoutWidth;
    std::int32_t m_layoutHeight;
    // Steps from the nearest entry.
    CellTable<std::int32_t> m_respectiveHeightData;
    std::int32_t m_maxHeightValue = 0;
};

}  // namespace Velmora::Grid
