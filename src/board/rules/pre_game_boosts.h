#pragma once

#include <cstdint>
#include <string>
#include <vector>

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
// The special tokens that a boost brings. Throws for an id that is no such boost.
std::vector<SharedText> GetTransformTokenTemplateId(const GridResolver& resolver, const std::string& boostID);
// Puts all of them on the board. When there is no token left to replace, the rest is left out.
void TransformRandomTokensToBoosts(GridResolver& resolver, const std::vector<std::string>& boostIDs);

}  // namespace Velmora::Grid::PreGameBoostRuleUtils
