#pragma once

#include <cstdint>

#include "board/resolution/grid_resolver.h"

// Pre-game boosts replace ordinary tokens before the first move. Tokens of a colour that the level asks for and can run
// out of are left alone.
namespace Velmora::Grid::PreGameBoostRuleUtils {

GridEntityList GetTokensAvailableForTransform(const GridResolver& resolver);
// Draws one and takes it out of the list, which must not be empty.
const GridEntity& GetRandomEntity(const GridResolver& resolver, GridEntityList& tokens);
// Puts an entity of this template in the token's place, in the current step itself.
void TransformItemsAction(GridResolver& resolver, const GridEntity& token, SharedText templateID,
                          std::int32_t placement);

}  // namespace Velmora::Grid::PreGameBoostRuleUtils
