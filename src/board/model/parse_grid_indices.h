#pragma once

#include <string_view>
#include <vector>

#include "board/model/grid_index.h"

namespace Velmora::Grid {

// The cells that a text such as "3,4:3,5" names. Pieces that are no cells are passed over, with a warning.
std::vector<GridIndex> ParseGridIndices(std::string_view text);

}  // namespace Velmora::Grid
