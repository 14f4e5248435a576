/*
 * Collects what happens to the board in one step and sorts it for its readers. AddResolutionAction
 * lets IsAccepted turn away records about entities that the step before removed, then
 * AddToListOfItsKind sorts the record by its kind, and last it joins the list of all records. The
 * lists share the record objects. Copying a step makes its successor: board, objectives and
 * generator carry over, the records do not, and the list of removed entities is handed on as the
 * filter.
 */
#include "board/resolution/grid_resolution_stage.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

namespace Velmora::Grid {

GridResolutionStage::GridResolutionStage(const GameObjectiveModel& objectives,
                                         const GameObjectiveModel& transitionObjectives,
                                         const Grid::GridEntityModel& entityModel,
                                         std::shared_ptr<RandomNumberProvider> rng)
    : m_gridEntityModel(entityModel),
      m_objectiveModel(objectives),
      m_transitionObjectiveModel(transitionObjectives),
      m_rng(std::move(rng)),
      m_removedEntities(std::make_shared<Records<EntityRemovedData>>()) {}

GridResolutionStage::GridResolutionStage(const GridResolutionStage& other)
    : GridResolutionStage(other.m_objectiveModel, other.m_transitionObjectiveModel, other.m_gridEntityModel,
                          other.m_rng) {
    // Shared, not copied: a removal that the other step files after this copy was made is refused
    // here as well. The filter reaches back one step only.
    m_previousStateRemovedEntities = other.m_removedEntities;
}

void GridResolutionStage::AddResolutionAction(std::shared_ptr<IResolutionActionData> data) {
    if (!IsAccepted(*data)) return;
    // Goes first because it throws for kinds that cannot be filed: such a record then ends up in
    // no list at all. It takes the pointer by reference, since the move below empties it.
    AddToListOfItsKind(data);
    m_chronologicalActions.push_back(std::move(data));
}

// Entities are compared with their own ==, not by address. A null entity counts as not removed,
// which lets spawn records through.
bool GridResolutionStage::WasRemovedBefore(const GridEntity* entity) const {
    return entity && std::any_of(m_previousStateRemovedEntities->begin(), m_previousStateRemovedEntities->end(),
                                 [entity](const auto& removed) { return *removed->entity == *entity; });
}

bool GridResolutionStage::IsAccepted(IResolutionActionData& data) const {
    // A step without a predecessor has no list, and WasRemovedBefore would follow the null
    // pointer, so this test must come first.
    if (!m_previousStateRemovedEntities || m_previousStateRemovedEntities->empty()) return true;
    if (const auto* single = dynamic_cast<const ISingleEntityResolutionAction*>(&data)) {
        return !WasRemovedBefore(single->Entity());
    }
    if (const auto* multi = dynamic_cast<const IMultiEntityResolutionAction*>(&data)) {
        const auto& entities = multi->Entities();
        // One removed entity is enough to drop the whole record, even if the others in it are
        // still there.
        return std::none_of(entities.begin(), entities.end(),
                            [this](const GridEntityPtr& entity) { return WasRemovedBefore(entity.get()); });
    }
    // A collection is trimmed instead. Of three transforms with one about a removed entity, two
    // are filed; if all three are about removed ones, the record is dropped. CollectionData
    // returns a vector of its own, so the result must be written back, and the caller's record
    // changes with it.
    if (auto* collection = dynamic_cast<ICollectionResolutionAction*>(&data)) {
        auto actions = collection->CollectionData();
        std::erase_if(actions, [this](const auto& action) { return WasRemovedBefore(action->Entity()); });
        collection->SetCollectionData(actions);
        return !actions.empty();
    }
    return true;
}

void GridResolutionStage::AddToListOfItsKind(const std::shared_ptr<IResolutionActionData>& data) {
    // The cast is unchecked, so the kind that a record reports must belong to the class of the
    // list chosen below.
    const auto addTo = [&data]<class Record>(Records<Record>& records) {
        records.push_back(std::static_pointer_cast<Record>(data));
    };
    switch (data->ActionType()) {
        using enum ResolutionActionType;
        case ChangeEntityVisibility: return addTo(m_visibilityChangedEntities);
        case ClaimedObjective: return addTo(m_claimedObjectives);
        case ClaimedRewardFromEntity: return addTo(m_claimedRewardFromEntities);
        case CombineEntities: return addTo(m_combinedEntities);
        case CollectionEntity: return addTo(m_collectableEntities);
        case RawDamageData: return addTo(m_unfilteredGridDamageData);
        case DamagedEntity: return addTo(m_damagedEntities);
        case DamagedGridIndices: return addTo(m_filteredGridDamageData);
        case DuplicateAndClaimEntity: return addTo(m_duplicatedAndClaimedEntities);
        case MatchedEntity: return addTo(m_matchedEntities);
        case MovedEntity: return addTo(m_movedEntities);
        case ProgressionObjective: return addTo(m_progressionObjectives);
        case RemovedEntity: return addTo(*m_removedEntities);
        case SkipSpread: return addTo(m_skipSpreadEntities);
        case SpawnedEntity: return addTo(m_spawnedEntities);
        case SpawnedCollectionEntity: return addTo(m_spawnedCollectionEntities);
        case SpecialConvertedEntity: return addTo(m_specialConvertedEntities);
        case SpreadEntity: return addTo(m_spreadEntities);
        case TransformEntity:
            // Two classes report this kind, the single transform and the group, so the object
            // itself has to decide.
            if (dynamic_cast<const EntityTransformedData*>(data.get())) return addTo(m_transformedEntities);
            return addTo(m_transformedCollectionEntities);
        case UnspreadEntity: return addTo(m_unspreadEntities);
        // There is room for one boost: a second replaces the first here, while both stay in the
        // chronological list.
        case InGameBoostEntity: m_entityBoostActionData = std::static_pointer_cast<EntityBoostActionData>(data); return;
        case PreGameBoostTransform: return addTo(m_preGameBoostsTransformedEntities);
        // Only the view reads these, in the order of all records.
        case CopyEntityViewToContainer:
        case NoMoves:
        case PlayAnimation:
        case PlayDirectionalReactionAnimation:
        case PlayFX:
        case PlayCascadeAudio:
        case Synchronize:
        case SpawnFromCreator:
        case InterTokenMovement: return;
        case SendUnlockTokenToTokenLock:
        case UnlockTokenLocks: break;
    }
    // Reached by the two kinds that break above and by values outside the enum. The message gives
    // the number counted from 0, such as 30 for SendUnlockTokenToTokenLock.
    throw std::out_of_range(
        fmt::format("ActionType: no step keeps records of kind {}", static_cast<int>(data->ActionType())));
}

void GridResolutionStage::RemoveResolutionAction(const IResolutionActionData& action) {
    // Looks for the very object, so a separate record with the same content is not found. If a
    // record was filed twice, only its first entry goes.
    const auto found = std::find_if(m_chronologicalActions.begin(), m_chronologicalActions.end(),
                                    [&action](const auto& other) { return other.get() == &action; });
    if (found != m_chronologicalActions.end()) m_chronologicalActions.erase(found);
}

// Shared pointers compare by address here, too. The order of the remaining records is kept.
void GridResolutionStage::RemoveResolutionActions(const Records<IResolutionActionData>& actions) {
    std::erase_if(m_chronologicalActions, [&actions](const auto& action) {
        return std::find(actions.begin(), actions.end(), action) != actions.end();
    });
}

// Reads the lists by kind, so a record that was taken out of the chronological list still counts.
// Damage, matches and claims alone leave the answer false.
bool GridResolutionStage::AnyEntitiesChanged() const {
    return !m_combinedEntities.empty() || !m_movedEntities.empty() || !m_removedEntities->empty() ||
           !m_spawnedEntities.empty() || !m_spreadEntities.empty() || !m_transformedEntities.empty() ||
           !m_transformedCollectionEntities.empty() || !m_unspreadEntities.empty() ||
           !m_preGameBoostsTransformedEntities.empty();
}

}  // namespace Velmora::Grid
