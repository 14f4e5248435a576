/*
 * Leads from the ID of an in-game boost through the configured action name to an action object,
 * and tells which rule a target of that boost needs. The two lookups are independent: TargetRule
 * does not look at the settings.
 */
#include "board/rules/boost_data.h"

#include <array>
#include <stdexcept>

#include <fmt/format.h>

#include "board/rules/actions/boost_actions.h"

namespace Velmora::MatchThree {

InGameBoostActions::InGameBoostActions()
    : InGameBoostActions(ActionIDs{{k_removeOne, "GridActionInGameBoostRemoveOne"},
                                   {k_removeMultiple, "GridActionInGameBoostRemoveMultiple"},
                                   {k_freeSwap, "GridActionInGameBoostFreeSwap"}}) {}

const Grid::IGridAction* InGameBoostActions::Find(const std::string& boostID) const {
    // The actions are static because callers get a bare pointer to them. They live on after the
    // call and are shared by every instance of this class.
    static const GridActionPlaceInGameBoostDamageCell k_damageCell;
    static const GridActionPlaceInGameBoostDamageCross k_damageCross;
    static const GridActionPlaceInGameBoostSwap k_swap;
    const std::string* actionID = m_gridActionIDs.Find(boostID);
    if (!actionID) return nullptr;
    // These are the names used in the settings, which differ from the class names.
    if (*actionID == "GridActionInGameBoostRemoveOne") return &k_damageCell;
    if (*actionID == "GridActionInGameBoostRemoveMultiple") return &k_damageCross;
    if (*actionID == "GridActionInGameBoostFreeSwap") return &k_swap;
    return nullptr;
}

Grid::GridEntityRuleID InGameBoostActions::TargetRule(const std::string& boostID) {
    if (boostID == k_removeOne || boostID == k_removeMultiple) return Grid::GridEntityRuleID::InGameBoostTargetable;
    if (boostID == k_freeSwap) return Grid::GridEntityRuleID::InGameBoostSwapTargetable;
    throw std::out_of_range(fmt::format("there is no in-game boost \"{}\"", boostID));
}

}  // namespace Velmora::MatchThree
