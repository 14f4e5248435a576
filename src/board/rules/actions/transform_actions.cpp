/*
 * Actions that read the current resolution stage and the grid model, decide what is to be created,
 * transformed, spread or withdrawn, and file that as records on the same stage. Later steps look
 * at the records of earlier ones: a spread skips cells that another spread has claimed, and an
 * entity that is already transformed is left alone. The order in which actions run in a stage
 * therefore changes their result. The two actions that transform selected targets share
 * TransformSettings::TryTransform, which yields null when nothing would change. Damage to cages is
 * handed to GridRuleUtils, which runs the rules of what it hits at once.
 */
#include "board/rules/actions/transform_actions.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/rules/grid_utils.h"
#include "board/rules/match_tokens.h"
#include "board/rules/rule_runner.h"
#include "board/rules/spreading.h"
#include "core/utils/log_utils.h"

namespace Velmora::MatchThree {

using namespace Grid;
using enum GridEntityPropertyType;

namespace {

bool Contains(const std::vector<GridIndex>& cells, GridIndex index) {
    return std::find(cells.begin(), cells.end(), index) != cells.end();
}

std::vector<GridIndex> CellsThatBlockSpread(const GridResolver& resolver) {
    std::vector<GridIndex> cells;
    for (const GridEntity* entity :
         resolver.RuleContainer().GetEntitiesWithRule(GridEntityRuleID::BlocksSpread, resolver.CurrentModel())) {
        cells.push_back(entity->Origin());
    }
    return cells;
}

// Sees only spreads that are on the stage by now, so of two that want the same cell the first one
// filed gets it.
bool IsSpreadInto(const GridResolutionStage& stage, GridIndex index) {
    const auto& spreads = stage.SpreadEntities();
    return std::any_of(spreads.begin(), spreads.end(),
                       [index](const auto& spread) { return spread->destinationIndex == index; });
}

}  // namespace

void GridActionCreatorSpawning::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const GridEntityModel& model = resolver.CurrentModel();
    const auto colour = model.GetProperty<SharedText>(MatchCategory, self.ID());
    const auto maxCharge = model.GetProperty<std::int32_t>(MaxCharge, self.ID());
    const auto created = model.GetProperty<SharedText>(CreatedEntityTemplateID, self.ID());
    // This and the discharge record come before the check for an empty colour, so a creator
    // without a colour still gets both. It only turns no tokens.
    MatchTokenCreatorUtils::GenerateResolutionActionResettingCharge(
        resolver, self, colour, created, maxCharge, model.GetProperty<bool>(ChargeRequiresMatchOfMyColour, self.ID()));
    const auto discharge = resolver.CurrentResolutionStage().File<EntityCreatorData>(&self);
    if (colour.empty()) return;
    for (const GridEntity* target : MatchTokenCreatorUtils::GetReplaceTargetsForCreator(resolver, colour, maxCharge)) {
        // The discharge record is on the stage already. Its list of cells grows in step with the
        // transforms filed below, so both name the same tokens.
        discharge->transformedEntities.push_back(target->Origin());
        MatchTokenCreatorUtils::AddTransformItemsActionToCurrentResolutionStage(resolver, *target, created, colour);
    }
}

// Works only on groups that are on the stage when it runs, so it has to come after the action that
// files the transforms. Self plays no part in it.
void GridActionSpawnEntityForTransformCollectionEntity::Invoke(const GridEntity&, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const auto& pairs = transformedCollectionEntityTemplateIDsToTospawnedEntityTemplateIDs;
    for (const auto& collection : stage.TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) {
            const GridEntity& entity = *transform->entity;
            // The first pair with this template wins, and a template without a pair spawns
            // nothing.
            const auto pair = std::find_if(pairs.begin(), pairs.end(), [&](const TemplateIDPair& candidate) {
                return candidate.transformedCollectionEntityTemplateIDToReplace == entity.GridEntityTemplateID();
            });
            if (pair == pairs.end()) continue;
            std::vector<GridEntityPropertyData> properties;
            // An entity without a colour leads to a spawn without that property, not to one with
            // an empty colour.
            const auto colour = stage.GridEntityModel().TryGetProperty<SharedText>(MatchCategory, entity.ID());
            if (colour) properties.emplace_back(MatchCategory, *colour);
            stage.File<EntitySpawnData>(
                GridEntityData(pair->spawnedEntityTemplateID, {entity.Origin()}, std::move(properties)));
        }
    }
}

// Self changes at most once here, however many neighbours were hit: a transform of self that is
// already on the stage ends the action, and only one hit is used.
void GridActionTransformCellsFromAdjacentDamage::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const auto& transforms = stage.TransformedEntities();
    const bool isTransformed =
        std::any_of(transforms.begin(), transforms.end(), [&](const auto& t) { return *t->entity == self; });
    if (isTransformed || !resolver.RuleContainer().GridEntityHasRule(self, GridEntityRuleID::Damageable)) return;

    const auto& hits = stage.DamagedEntities();
    // Takes the first hit in filing order whose entity is adjacent, origin to origin, and whose
    // source has a required template. When no templates are set, MatchesRequiredTemplateIDs lets
    // every source pass.
    const auto hit = std::find_if(hits.begin(), hits.end(), [&](const auto& record) {
        return resolver.Layout().IsAdjacentGridIndex(record->entity->Origin(), self.Origin()) &&
               GridRuleUtils::MatchesRequiredTemplateIDs(resolver, record->sourceEntityID, requiredTemplateIDs);
    });
    if (hit == hits.end()) return;
    const GridEntity& neighbour = *(*hit)->entity;
    // The random options and the target data stay empty, because the behaviour type alone has to
    // find the result from the neighbour and self.
    auto data = GridRuleUtils::GetNextTransformData({{}, {}, TransformBehaviorType::AdjacentToDamage}, resolver,
                                                    neighbour, self);
    if (!data) return;
    // Origin and ID are those of the neighbour, so the record names it, and not self, as the cause
    // of the change.
    stage.File<EntityTransformedData>(&self, neighbour.Origin(), std::move(*data), neighbour.ID(),
                                      EntityTransformedData::TransformType::SyncedReplaceEntity,
                                      replaceEntityAnimation);
}

void GridActionSpreadWithMove::Invoke(const GridEntity& self, GridResolver& resolver) const {
    std::vector<std::shared_ptr<EntityMovementData>> movements;
    if (selector.empty() || !GridRuleUtils::TryGetMovementDataFromSelector(resolver, selector, self, movements)) return;
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const std::vector<GridIndex> blocked = CellsThatBlockSpread(resolver);
    for (const auto& movement : movements) {
        const SharedText templateID = movement->entity->GridEntityTemplateID();
        // An empty list lets no movement through. This differs from RequiredTemplateIDs, where an
        // unset list means that everything passes.
        if (std::find(requiredTemplateIDs.begin(), requiredTemplateIDs.end(), templateID) == requiredTemplateIDs.end())
            continue;
        // The cell that the entity moves to, not the one it stands on: from (2, 3) with an offset
        // of (1, 0) self spreads to (3, 3).
        const GridIndex destination = movement->entity->Origin() + movement->offset;
        // The stage is asked anew for each movement, since the record filed for the one before may
        // have claimed this cell. The blockers come from the model and are gathered once.
        if (Contains(blocked, destination) || IsSpreadInto(stage, destination)) continue;
        stage.File<EntitySpreadData>(&self, true, resolver.Layout().GetDirectionFromCoordinateOffset(movement->offset),
                                     destination);
    }
}

void GridActionSkipSpread::Invoke(const GridEntity& self, GridResolver& resolver) const {
    resolver.CurrentResolutionStage().File<SkipSpreadData>(&self, spreadType);
}

// Files at most one removal, and only if self is not leaving in any stage and none of its cells is
// still covered.
void GridActionRemoveUncoveredSpreadable::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const auto& stages = resolver.AllResolutionStages();
    const auto removes = [&](const auto& stage) { return GridRuleUtils::WillEntityBeRemoved(self, *stage); };
    // Looks through all stages, not just the current one, so that an entity whose removal was
    // filed earlier is not removed a second time.
    if (std::any_of(stages.begin(), stages.end(), removes)) return;
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    for (const GridIndex index : self.GridIndices()) {
        for (const GridEntity* entity : stage.GridEntityModel().EntitiesAt(index)) {
            // A cover that is itself about to go in this stage no longer counts, so self can leave
            // together with its last cover. One cover that stays, on any cell of self, is enough
            // to keep it.
            if (entity->GridEntityTemplateID() == coveringTemplateID &&
                !GridRuleUtils::WillEntityBeRemoved(*entity, stage))
                return;
        }
    }
    stage.File<SpreadableEntityRemovedData>(&self, self.ID(), self.Origin());
}

void GridActionUpdateShape::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    std::vector<GridIndex> cells;
    // The result is not checked: with no cells selected both loops below have nothing to do.
    GridRuleUtils::TryGetGridIndexListFromSelector(resolver, Targets(), self, cells);
    if (!requiredTemplateID.empty()) {
        std::erase_if(cells, [&](GridIndex i) {
            return !GridRuleUtils::EntityWithTemplateIDExistsAtGridIndex(resolver, requiredTemplateID, i);
        });
    }
    // The area is taken from the stage and read once, before anything is filed. Cells that this
    // call adds are caught by IsSpreadInto, and cells that it withdraws by the look at the
    // unspread records.
    const std::vector<GridIndex> own = GridRuleUtils::FindAreaOfSpreadingEntity(stage, self);
    if (operation == "AddCells") {
        const std::vector<GridIndex> blocked = CellsThatBlockSpread(resolver);
        for (const GridIndex index : cells) {
            // Adding skips what self has, what blocks spreading and what a spread has claimed. The
            // last test also drops a cell that was selected twice.
            if (Contains(own, index) || Contains(blocked, index) || IsSpreadInto(stage, index)) continue;
            stage.File<EntitySpreadData>(&self, false, Grid::Direction::Right, index);
        }
    } else if (operation == "RemoveCells") {
        const auto& unspreads = stage.UnspreadEntities();
        const auto& damages = stage.FilteredGridDamage();
        for (const GridIndex index : cells) {
            // A cell that was given up earlier in this stage is not withdrawn again, which also
            // covers duplicates in the selection.
            const bool isLeft = std::any_of(unspreads.begin(), unspreads.end(),
                                            [&](const auto& u) { return u->destinationIndex == index; });
            if (!Contains(own, index) || isLeft) continue;
            // The first damage that reached the cell decides from which side it is withdrawn.
            const auto hit = std::find_if(damages.begin(), damages.end(),
                                          [&](const auto& d) { return Contains(d->damagedIndices, index); });
            // A hit that starts on the cell itself has no direction. With the source at (1, 1) and
            // the cell at (1, 2) there is one; with both at (1, 1) the flag is false and Right
            // only fills the parameter.
            const bool hasDirection = hit != damages.end() && (*hit)->sourceGridIndex != index;
            stage.File<EntityUnspreadData>(
                &self, index, hasDirection,
                hasDirection ? resolver.Layout().GetDirectionOfGridIndex((*hit)->sourceGridIndex, index)
                             : Grid::Direction::Right);
        }
    } else {
        // The operation is compared letter by letter, so a different spelling ends here and
        // changes nothing.
        LogUtils::ErrorLog(fmt::format("Unrecognised operation type {}", operation));
    }
}

// Has to run before the first TryTransform of a random transform, which reads randomOptions and
// not the raw data. For other behaviours the options stay empty.
void TransformSettings::AfterRead() {
    if (transformBehavior.type != TransformBehaviorType::SelectRandom) return;
    randomOptions = engine::FromJson<TransformRandomData>(transformBehavior.data, "transformBehavior.data").options;
}

std::shared_ptr<EntityTransformedData> TransformSettings::TryTransform(
    const GridEntity& target, const GridEntity& self, GridResolver& resolver,
    const GridLoader::RawGridEntityData* mask) const {
    auto data = GridRuleUtils::GetNextTransformData({randomOptions, targetEntityData, transformBehavior.type, mask},
                                                    resolver, target, self);
    // Dropping a transform into the same thing keeps the stage free of a replacement that would
    // change nothing. Callers must expect null.
    if (!data || data->MatchesEntity(target, resolver.CurrentModel())) return nullptr;
    return std::make_shared<EntityTransformedData>(&target, self.Origin(), std::move(*data), self.ID(),
                                                   EntityTransformedData::TransformType::ReplaceEntity,
                                                   replaceEntityAnimation);
}

void GridActionTransformEntities::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    EntityCollectionTransformedData::Transforms transforms;
    for (const GridEntityWithIndex& target : targets) {
        // The mask is passed as a pointer into this action's own settings, null when none is set,
        // so nothing is copied for each target.
        auto transform = TryTransform(*target.Entity, self, resolver,
                                      targetPropertyMaskEntityData ? &*targetPropertyMaskEntityData : nullptr);
        if (transform) transforms.push_back(std::move(transform));
    }
    // The group is filed even if it is empty, whereas the action for caged cells files only a
    // group with something in it.
    resolver.CurrentResolutionStage().File<EntityCollectionTransformedData>(std::move(transforms));
}

void GridActionTransformOrDamageCellsIfCaged::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    EntityCollectionTransformedData::Transforms transforms;
    std::vector<GridIndex> caged;
    for (const GridEntityWithIndex& target : targets) {
        // The cage is looked up at the selected cell, not at the target's origin, which matters
        // for a target that covers several cells.
        if (resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), target.Index,
                                                                  GridEntityRuleID::Cage)) {
            caged.push_back(target.Index);
        } else if (auto transform = TryTransform(*target.Entity, self, resolver, nullptr)) {
            transforms.push_back(std::move(transform));
        }
    }
    // The transforms go first, because applying damage runs rules straight away, and those can
    // then find the transforms on the stage.
    if (!transforms.empty())
        resolver.CurrentResolutionStage().File<EntityCollectionTransformedData>(std::move(transforms));
    if (caged.empty()) return;

    GridIndex source = self.Origin();
    std::vector<GridIndex> sources;
    if (!damageSourceSelector.empty()) {
        GridRuleUtils::TryGetGridIndexListFromSelector(resolver, Selected(damageSourceSelector), self, sources);
        // Only the first selected cell counts as the source. Without a selector, or when it finds
        // nothing, the damage starts from self's origin.
        if (!sources.empty()) source = sources.front();
    }
    GridRuleUtils::ApplyDamageAtGridIndices(resolver, GridDamageData(std::move(caged), source, self.ID(), damageType));
}

}  // namespace Velmora::MatchThree
