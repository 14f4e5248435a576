/*
 * Writes cell offsets and cell indices as text such as "(3, -1)".
 */
#include "board/model/grid_index.h"

#include <fmt/format.h>

namespace Velmora::Grid {

std::string CoordinateOffset::ToString() const { return fmt::format("({}, {})", x, y); }
std::string GridIndex::ToString() const { return fmt::format("({}, {})", x, y); }

}  // namespace Velmora::Grid
