#pragma once

#include <string>
#include <vector>

#include "board/resolution/grid_resolver.h"

namespace Velmora::Grid::PreGameBoostRuleUtils {

// Puts the special tokens that these pre-game boosts bring in the place of ordinary tokens. Tokens of a colour that the
// level asks for and can run out of are left alone; when there is no other one, the rest is left out. Throws for an id
// that is no such boost.
void TransformRandomTokensToBoosts(GridResolver& resolver, const std::vector<std::string>& boostIDs);

}  // namespace Velmora::Grid::PreGameBoostRuleUtils
