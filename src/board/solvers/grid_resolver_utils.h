#pragma once

#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"

// Yes-or-no questions about one cell of the current step. A cell off the board holds nothing.
namespace Velmora::Grid::GridResolverUtils {

inline bool HasEntitiesAtIndexWithRule(const GridResolver& resolver, GridIndex index, GridEntityRuleID rule) {
    return resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), index, rule) != nullptr;
}
inline bool HasEntitiesAtIndexWithTemplateID(const GridResolver& resolver, GridIndex index, SharedText templateID) {
    for (const GridEntity* entity : resolver.CurrentModel().EntitiesAt(index)) {
        if (entity->GridEntityTemplateID() == templateID) return true;
    }
    return false;
}
inline bool HasNoAutoSpreadRuleAtIndex(const GridResolver& resolver, GridIndex index) {
    return !HasEntitiesAtIndexWithRule(resolver, index, GridEntityRuleID::AutoSpread);
}
// Whether something there covers a single cell, whatever else is there.
inline bool HasNoMultiCellEntitiesAtIndex(const GridResolver& resolver, GridIndex index) {
    for (const GridEntity* entity : resolver.CurrentModel().EntitiesAt(index)) {
        if (!entity->MultiCell()) return true;
    }
    return false;
}
inline bool HasCageableEntitiesAtIndex(const GridResolver& resolver, GridIndex index) {
    return HasEntitiesAtIndexWithRule(resolver, index, GridEntityRuleID::Cageable);
}

}  // namespace Velmora::Grid::GridResolverUtils
