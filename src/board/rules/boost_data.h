#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "board/rules/rule_types.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Grid {
class IGridAction;
}

namespace Velmora::MatchThree {

// The in-game boost that the player has chosen; empty when there is none.
struct InGameBoostData {
    std::string SelectedBoostID;
    std::string FocusedBoostID;
};

// What each in-game boost does on the board. The settings name an action for each boost.
class InGameBoostActions {
public:
    using ActionIDs = engine::OrderedMap<std::string, std::string>;

    static constexpr const char* k_removeOne = "BoostM3InGameRemoveOne";
    static constexpr const char* k_removeMultiple = "BoostM3InGameRemoveMultiple";
    static constexpr const char* k_freeSwap = "BoostM3InGameFreeSwap";

    // Every boost with the action that is meant for it.
    InGameBoostActions();
    explicit InGameBoostActions(ActionIDs gridActionIDs) : m_gridActionIDs(std::move(gridActionIDs)) {}

    // None for a boost without settings or with an unknown action.
    const Grid::IGridAction* Find(const std::string& boostID) const;
    // The rule that an entity needs to be this boost's target. Throws for an id that is none of the three.
    static Grid::GridEntityRuleID TargetRule(const std::string& boostID);

private:
    ActionIDs m_gridActionIDs;
};

}  // namespace Velmora::MatchThree
