#pragma once

#include "board/creation/raw_grid_data.h"
#include "board/rules/grid_rule_container.h"

namespace Velmora::Grid {

// Refuses a level's grid that no board can be made of: unknown templates, missing or doubled sets, cells off the board,
// things that can't share a cell. Throws, naming the entry, its cell and what was expected.
void CheckGridData(const GridLoader::RawGridData& gridData, const GridEntityLibrary& library);

// Refuses a board on which things would fall in a circle, so that no move ever ends, or couldn't enter a tunnel.
void CheckGravity(const GravityModel& gravity, const GridEntityModel& board, const GridRuleContainer& ruleContainer);

}  // namespace Velmora::Grid
