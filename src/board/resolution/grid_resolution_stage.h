#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "board/model/grid_entity_model.h"
#include "board/objectives/game_objectives.h"
#include "board/resolution/damage_data.h"
#include "board/resolution/resolution_records.h"
#include "core/utils/random_number_provider.h"

namespace Velmora::Grid {

// One step of a board that resolves: the board as it stands, and the records of what happens to it in this step.
// The next step is a copy to which the records are applied. Filled by one thread at a time.
class GridResolutionStage {
public:
    template <class Record>
    using Records = std::vector<std::shared_ptr<Record>>;

    // Copies the objectives and the board; the generator is shared.
    GridResolutionStage(const GameObjectiveModel& objectives, const GameObjectiveModel& transitionObjectives,
                        const Grid::GridEntityModel& entityModel, std::shared_ptr<RandomNumberProvider> rng);
    // The step after the other, before any of the other's records are applied.
    explicit GridResolutionStage(const GridResolutionStage& other);
    GridResolutionStage& operator=(const GridResolutionStage&) = delete;

    Grid::GridEntityModel& GridEntityModel() { return m_gridEntityModel; }
    const Grid::GridEntityModel& GridEntityModel() const { return m_gridEntityModel; }
    GameObjectiveModel& ObjectiveModel() { return m_objectiveModel; }
    const GameObjectiveModel& ObjectiveModel() const { return m_objectiveModel; }
    GameObjectiveModel& TransitionObjectiveModel() { return m_transitionObjectiveModel; }
    const GameObjectiveModel& TransitionObjectiveModel() const { return m_transitionObjectiveModel; }
    RandomNumberProvider& Random() const { return *m_rng; }

    // Files a record. One about an entity that the step before removed is dropped without a word.
    // Throws for kinds that have no record.
    void AddResolutionAction(std::shared_ptr<IResolutionActionData> data);
    template <class Record>
    void AddResolutionActions(const Records<Record>& datas) {
        for (const auto& data : datas) AddResolutionAction(data);
    }
    // Makes and files a record.
    template <class Record, class... Args>
    std::shared_ptr<Record> File(Args&&... args) {
        auto record = std::make_shared<Record>(std::forward<Args>(args)...);
        AddResolutionAction(record);
        return record;
    }
    // These leave the record in the list of its kind.
    void RemoveResolutionAction(const IResolutionActionData& action);
    void RemoveResolutionActions(const Records<IResolutionActionData>& actions);

    // Whether anything moves, comes, goes or changes in this step.
    bool AnyEntitiesChanged() const;

    // Every record in the order of filing; the lists below hold those of one kind.
    const Records<IResolutionActionData>& ChronologicalActions() const { return m_chronologicalActions; }
    const Records<ChangeEntityVisibilityData>& VisibilityChangedEntities() const { return m_visibilityChangedEntities; }
    const Records<ClaimedObjectiveData>& ClaimedObjectives() const { return m_claimedObjectives; }
    const Records<ClaimedRewardFromEntityData>& ClaimedRewardFromEntities() const {
        return m_claimedRewardFromEntities;
    }
    const Records<EntityCombineData>& CombinedEntities() const { return m_combinedEntities; }
    const Records<CollectableObjectiveData>& CollectableEntities() const { return m_collectableEntities; }
    const Records<GridDamageData>& UnfilteredGridDamage() const { return m_unfilteredGridDamageData; }
    const Records<EntityDamageData>& DamagedEntities() const { return m_damagedEntities; }
    const Records<GridDamageData>& FilteredGridDamage() const { return m_filteredGridDamageData; }
    const Records<DuplicateAndClaimEntitiesData>& DuplicatedAndClaimedEntities() const {
        return m_duplicatedAndClaimedEntities;
    }
    const Records<EntityMatchData>& MatchedEntities() const { return m_matchedEntities; }
    const Records<EntityMovementData>& MovedEntities() const { return m_movedEntities; }
    const Records<ProgressionObjectiveData>& ProgressionObjectives() const { return m_progressionObjectives; }
    const Records<EntityRemovedData>& RemovedEntities() const { return *m_removedEntities; }
    const Records<SkipSpreadData>& SkipSpreadEntities() const { return m_skipSpreadEntities; }
    const Records<EntitySpawnData>& SpawnedEntities() const { return m_spawnedEntities; }
    const Records<PermanentCollectableSpawnedEntityData>& SpawnedCollectionEntities() const {
        return m_spawnedCollectionEntities;
    }
    const Records<SpecialConversionEffectData>& SpecialConvertedEntities() const { return m_specialConvertedEntities; }
    const Records<EntitySpreadData>& SpreadEntities() const { return m_spreadEntities; }
    const Records<EntityTransformedData>& TransformedEntities() const { return m_transformedEntities; }
    const Records<EntityCollectionTransformedData>& TransformedCollectionEntities() const {
        return m_transformedCollectionEntities;
    }
    const Records<EntityUnspreadData>& UnspreadEntities() const { return m_unspreadEntities; }
    const Records<PregameBoostsTransformActionData>& PreGameBoostsTransformedEntities() const {
        return m_preGameBoostsTransformedEntities;
    }
    // The boost that was placed last in this step, or none.
    EntityBoostActionData* EntityBoostAction() const { return m_entityBoostActionData.get(); }

    // This step received a move that was refused, or a boost.
    bool AttemptedPlayerInput = false;
    bool SuccessfulPlayerInput = false;
    // The in-game boost used in this step, or empty.
    std::string ActiveBoost;
    // Who merges into which new special token.
    std::vector<EntitySpawnedSpecialData> entitySpawnedSpecialInformation;

private:
    bool IsAccepted(IResolutionActionData& data) const;
    bool WasRemovedBefore(const GridEntity* entity) const;
    void AddToListOfItsKind(const std::shared_ptr<IResolutionActionData>& data);

    Grid::GridEntityModel m_gridEntityModel;
    GameObjectiveModel m_objectiveModel;
    GameObjectiveModel m_transitionObjectiveModel;
    std::shared_ptr<RandomNumberProvider> m_rng;

    Records<IResolutionActionData> m_chronologicalActions;
    Records<ChangeEntityVisibilityData> m_visibilityChangedEntities;
    Records<ClaimedObjectiveData> m_claimedObjectives;
    Records<ClaimedRewardFromEntityData> m_claimedRewardFromEntities;
    Records<EntityCombineData> m_combinedEntities;
    Records<CollectableObjectiveData> m_collectableEntities;
    Records<GridDamageData> m_unfilteredGridDamageData;
    Records<EntityDamageData> m_damagedEntities;
    Records<GridDamageData> m_filteredGridDamageData;
    Records<DuplicateAndClaimEntitiesData> m_duplicatedAndClaimedEntities;
    Records<EntityMatchData> m_matchedEntities;
    Records<EntityMovementData> m_movedEntities;
    Records<ProgressionObjectiveData> m_progressionObjectives;
    Records<SkipSpreadData> m_skipSpreadEntities;
    Records<EntitySpawnData> m_spawnedEntities;
    Records<PermanentCollectableSpawnedEntityData> m_spawnedCollectionEntities;
    Records<SpecialConversionEffectData> m_specialConvertedEntities;
    Records<EntitySpreadData> m_spreadEntities;
    Records<EntityTransformedData> m_transformedEntities;
    Records<EntityCollectionTransformedData> m_transformedCollectionEntities;
    Records<EntityUnspreadData> m_unspreadEntities;
    Records<PregameBoostsTransformActionData> m_preGameBoostsTransformedEntities;
    std::shared_ptr<EntityBoostActionData> m_entityBoostActionData;
    // Shared with the next step, which refuses records about these entities.
    std::shared_ptr<Records<EntityRemovedData>> m_removedEntities;
    std::shared_ptr<const Records<EntityRemovedData>> m_previousStateRemovedEntities;
};

}  // namespace Velmora::Grid
