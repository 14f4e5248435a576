/*
 * Feeds the gravity, tunnel and conveyor models from the entities on the board, and handles
 * logical entities, exits, followers and disabled rules. The gravity, tunnel, conveyor and
 * rule-disabling actions write straight into the resolver's models or rule container. The others
 * file records in the current stage, except the follower action, which extends movement records of
 * the previous stage. That one and the exit action therefore depend on what the step before has
 * filed.
 */
#include "board/rules/actions/setup_actions.h"

#include <algorithm>

#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "board/solvers/conveyor_model.h"
#include "board/solvers/gravity_model.h"

namespace Velmora::MatchThree {

using namespace Grid;
using enum GridEntityPropertyType;

void GridActionApplyGravity::Invoke(const GridEntity& self, GridResolver& resolver) const {
    // The type needs its Grid:: prefix, because the plain name Direction means the property here,
    // through the using enum above. The value is read once from self and applied to all selected
    // cells.
    const auto direction = resolver.CurrentModel().GetProperty<Grid::Direction>(Direction, self.ID());
    std::vector<GridIndex> cells;
    GridRuleUtils::TryGetGridIndexListFromSelector(resolver, Targets(), self, cells);
    for (const GridIndex index : cells) resolver.GravityModel().SetGravityDirectionAtGridIndex(index, direction);
}

void GridActionApplyTunnel::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const GridEntityModel& model = resolver.CurrentModel();
    resolver.GravityModel().AddTunnel(self, model.GetProperty<Grid::Direction>(DirectionBegin, self.ID()),
                                      model.GetProperty<Grid::Direction>(DirectionEnd, self.ID()));
}

void GridActionApplyConveyor::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const GridEntityModel& model = resolver.CurrentModel();
    const GridEntity* conveyor = GridUtils::FindEntityWithTemplateID(self.Origin(), conveyorEntityID, model);
    // Without an entity of that template in self's first cell nothing is registered.
    if (!conveyor) return;
    ConveyorDefs::RawConveyorData registration;
    registration.index = self.Origin();
    // The same name stands for two things: the setting holds a template's ID, the registration the
    // ID of the one entity found. Order and conveyor number come from self's properties, not from
    // that entity's.
    registration.conveyorEntityID = conveyor->ID();
    registration.OrderNumber = model.GetProperty<std::int32_t>(ConveyorOrder, self.ID());
    registration.ConveyorIDNumber = model.GetProperty<std::int32_t>(ConveyorID, self.ID());
    resolver.RuleContainer().ConveyorModel().SetRawConveyorDataAtGridIndex(registration);
}

void GridActionApplyLogicalEntitiy::Invoke(const GridEntity& self, GridResolver& resolver) const {
    for (const GridIndex index : self.GridIndices()) {
        // Each cell gets a spawn of its own, so a self that covers four cells files four one-cell
        // entities. The record is built by hand because the flag has to be set before it is filed.
        auto spawn = std::make_shared<EntitySpawnData>(GridEntityData(logicalTemplatedID, {index}), &self);
        spawn->logicalEntityOnly = true;
        resolver.CurrentResolutionStage().AddResolutionAction(std::move(spawn));
    }
}

void GridActionLogicalEntitiy::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const GridEntityModel& model = resolver.CurrentModel();
    // Health 1 or more stops the removal, 0 or less lets it through. With any other predicate
    // health isn't looked at and the entities go in every case.
    if (predicate == "HasZeroORLessHealth" &&
        resolver.RuleContainer().EntityDamageModel().GetEntityHealth(model, self.ID()) >= 1)
        return;
    for (const GridIndex index : self.GridIndices()) {
        for (const GridEntity* entity : model.EntitiesAt(index)) {
            if (entity->GridEntityTemplateID() != LogicalTemplateID) continue;
            resolver.CurrentResolutionStage().File<EntityRemovedData>(entity, entity->ID(), index);
        }
    }
}

void GridActionCanUseTokenExitRule::Invoke(const GridEntity& self, GridResolver& resolver) const {
    // If the previous stage already takes self away, a second removal must not be filed for it.
    const GridResolutionStage* previous = resolver.PreviousResolutionStage();
    if (previous && GridRuleUtils::WillEntityBeRemoved(self, *previous)) return;
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntity* exit =
        GridUtils::FindEntityWithTemplateID(self.Origin(), tokenExitTemplateId, stage.GridEntityModel());
    if (!exit) return;
    const CellEntities& entities = stage.GridEntityModel().EntitiesAt(self.Origin());
    // A cage whose removal is already filed in this stage no longer counts, so a token freed in
    // this step can leave in the same step. A cage that stays blocks the exit, and nothing is
    // filed.
    const bool isHeld = std::any_of(entities.begin(), entities.end(), [&](const GridEntity* entity) {
        return resolver.RuleContainer().GridEntityHasRule(*entity, GridEntityRuleID::Cage) &&
               !GridRuleUtils::WillEntityBeRemoved(*entity, stage);
    });
    if (!isHeld) stage.File<EntityRemovedData>(&self, exit->ID(), self.Origin(), true);
}

void GridActionFollowEntityMovement::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const GridResolutionStage* previous = resolver.PreviousResolutionStage();
    // The first stage has no predecessor, hence no movements to join.
    if (!previous) return;
    EntitiesWithIndices followers;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, {selector}, self, followers);
    for (const GridEntityWithIndex& follower : followers) {
        for (const auto& movement : previous->MovedEntities()) {
            // An empty list of causes follows nobody. The check below also rules out the
            // follower's own movement, so that an entity never follows itself.
            const bool isFollowed =
                std::find(movementCauses.begin(), movementCauses.end(), movement->cause) != movementCauses.end();
            if (!isFollowed || *movement->entity == *follower.Entity ||
                !movement->entity->IntersectsOther(*follower.Entity))
                continue;
            // Records tell how it was before, and by now this entity may have moved.
            const GridEntity* before = previous->GridEntityModel().Get(follower.Entity->ID());
            // The follower is attached to the existing record instead of getting a movement of its
            // own, which is why this has to run before that record is carried out. A follower that
            // wasn't on the board back then is left out.
            if (before) movement->AddFollower(before);
            // One movement per follower is enough; a second overlapping one would carry it along
            // twice.
            break;
        }
    }
}

void GridActionMoveEntityToOtherEntity::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    if (targets.empty()) return;
    // Only the first target counts, so the selector's order decides where self goes when several
    // entities fit.
    resolver.CurrentResolutionStage().File<InterTokenMovementData>(&self, targets.front().Entity.get(),
                                                                   travelOverrideTemplateID);
}

void GridActionDisableRules::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    GridEntityList entities;
    // These are borrowed pointers; targets has to stay alive until the call below returns.
    for (const GridEntityWithIndex& target : targets) entities.push_back(target.Entity.get());
    resolver.RuleContainer().RemoveIndexedEntitiesWithRules(entities, rules);
}

}  // namespace Velmora::MatchThree
