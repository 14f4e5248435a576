#pragma once

#include "board/creation/raw_grid_data.h"
#include "board/rules/grid_entity_library.h"

namespace Velmora::Grid {

// Refuses a level's grid that no board can be made of: unknown templates, missing or doubled sets, cells off the board,
// things that can't share a cell. Throws, naming the entry, its cell and what was expected.
void CheckGridData(const GridLoader::RawGridData& gridData, const GridEntityLibrary& library);

}  // namespace Velmora::Grid
