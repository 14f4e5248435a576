#pragma once

#include <string>
#include <vector>

#include "board/rules/actions/action_targets.h"
#include "board/rules/actions/grid_action.h"

// Set up how a board works from the entities on it, and tie movements together.
namespace Velmora::MatchThree {

// Cells fall in self's direction.
class GridActionApplyGravity final : public Grid::IGridAction, public SelectedTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionApplyGravity, (SelectedTargets))
};

// What falls into self's first cell comes out of its last.
class GridActionApplyTunnel final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionApplyTunnel, ())
};

// Self's cell is part of a conveyor, which the entity of this template in the cell shows.
class GridActionApplyConveyor final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText conveyorEntityID;

    DESCRIBE(GridActionApplyConveyor, (), conveyorEntityID)
};

// Lays an entity that is never seen under each of self's cells.
class GridActionApplyLogicalEntitiy final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText logicalTemplatedID;

    DESCRIBE(GridActionApplyLogicalEntitiy, (), logicalTemplatedID)
};

// Takes such entities away again; with "HasZeroORLessHealth" only once self has no health left.
class GridActionLogicalEntitiy final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText LogicalTemplateID;
    std::string predicate;

    DESCRIBE(GridActionLogicalEntitiy, (), LogicalTemplateID, predicate)
};

// Self leaves the board through an exit in its cell, unless a cage holds it.
class GridActionCanUseTokenExitRule final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText tokenExitTemplateId;

    DESCRIBE(GridActionCanUseTokenExitRule, (), tokenExitTemplateId)
};

// The selected entities move along with whoever moves out of their cells. Before the moves are carried out.
class GridActionFollowEntityMovement final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string selector = "Self";
    std::vector<Grid::EntityMovementCause> movementCauses;

    DESCRIBE(GridActionFollowEntityMovement, (), selector, movementCauses)
};

// Self travels to the first selected entity; the template may be shown travelling instead.
class GridActionMoveEntityToOtherEntity final : public Grid::IGridAction, public FilteredTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText travelOverrideTemplateID;

    DESCRIBE(GridActionMoveEntityToOtherEntity, (FilteredTargets), travelOverrideTemplateID)
};

// The selected entities don't carry these rules until the next step.
class GridActionDisableRules final : public Grid::IGridAction, public SelectedTargets {
public:
    GridActionDisableRules() { selector = "Intersecting"; }
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::vector<Grid::GridEntityRuleID> rules;

    DESCRIBE(GridActionDisableRules, (SelectedTargets), rules)
};

}  // namespace Velmora::MatchThree
