#pragma once

#include <optional>
#include <string>

#include "board/rules/actions/action_targets.h"
#include "board/rules/actions/grid_action.h"
#include "board/rules/damage.h"

// Deal damage on behalf of self.
namespace Velmora::MatchThree {

class GridActionDamageCells final : public Grid::IGridAction, public FilteredTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string damageSourceSelector;  // the first cell of it is where the damage comes from, else self's origin
    Grid::GridDamageType damageType = Grid::GridDamageType::AreaEffect;

    DESCRIBE(GridActionDamageCells, (FilteredTargets), damageSourceSelector, damageType)
};

// Also hits what ordinary damage has hit already.
class GridActionMultiDamageCells final : public Grid::IGridAction, public FilteredTargets {
public:
    GridActionMultiDamageCells() { selectorParams.emplace()["ApplyMultiDamage"] = "ApplyMultiDamage"; }
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::GridDamageType damageType = Grid::GridDamageType::AreaEffect;

    DESCRIBE(GridActionMultiDamageCells, (FilteredTargets), damageType)
};

class GridActionDamageEntities final : public Grid::IGridAction, public FilteredTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionDamageEntities, (FilteredTargets))
};

// A blast in the shape of an area pattern around each origin.
class GridActionDamageArea final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string areaPatternID;
    std::string origin = "Self";

    DESCRIBE(GridActionDamageArea, (), areaPatternID, origin)
};

// Passes damage on to the selected cells next to it.
class GridActionDamageCellsFromAdjacentDamage final : public Grid::IGridAction, public SelectedTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::optional<std::string> predicate;  // of the damaged cell
    Grid::GridDamageType damageType = Grid::GridDamageType::AreaEffect;
    Grid::GridRuleUtils::RequiredTemplateIDs requiredTemplateIDs;

    DESCRIBE(GridActionDamageCellsFromAdjacentDamage, (SelectedTargets), predicate, damageType, requiredTemplateIDs)
};

// A match next to self damages it.
class GridActionDamageCellsFromAdjacentMatch final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::GridDamageType damageType = Grid::GridDamageType::AreaEffect;
    std::optional<std::string> predicate;  // of the matched entity's cell

    DESCRIBE(GridActionDamageCellsFromAdjacentMatch, (), damageType, predicate)
};

// A wall between two cells takes damage that passes through both.
class RecieveUnfilteredDamageBetweenGridIndices final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::vector<Grid::SharedText> IgnoredTemplateIDs;  // sources that don't count

    DESCRIBE(RecieveUnfilteredDamageBetweenGridIndices, (), IgnoredTemplateIDs)
};

}  // namespace Velmora::MatchThree
