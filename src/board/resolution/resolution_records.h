#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "board/model/grid_entity.h"
#include "board/model/grid_entity_data.h"
#include "board/model/grid_index.h"
#include "engine/base/describe.h"
#include "engine/base/ordered_map.h"

namespace Velmora {
namespace GameObjectiveDefs {
class CollectableObjective;
}
}  // namespace Velmora

// Rules and solvers don't change the board: they write down what shall happen. The next step of the board applies these
// records, the objectives count them, and the view plays them back.
// Records are shared and told apart by identity; they hold on to their entities.
namespace Velmora::Grid {

class GridDamageData;
class GridEntityView;
struct MatchData;
namespace GravityDefs {
class GravityTunnelData;
}
namespace ConveyorDefs {
class ConveyorMoveData;
}

enum class ResolutionActionType : std::int32_t {
    ChangeEntityVisibility,
    ClaimedObjective,
    ClaimedRewardFromEntity,
    CombineEntities,
    CollectionEntity,
    CopyEntityViewToContainer,
    RawDamageData,
    DamagedEntity,
    DamagedGridIndices,
    DuplicateAndClaimEntity,
    MatchedEntity,
    MovedEntity,
    NoMoves,
    PlayAnimation,
    PlayDirectionalReactionAnimation,
    PlayFX,
    PlayCascadeAudio,
    ProgressionObjective,
    RemovedEntity,
    SkipSpread,
    SpawnedEntity,
    SpawnedCollectionEntity,
    SpecialConvertedEntity,
    SpreadEntity,
    Synchronize,
    TransformEntity,
    UnspreadEntity,
    InGameBoostEntity,
    PreGameBoostTransform,
    SpawnFromCreator,
    SendUnlockTokenToTokenLock,
    InterTokenMovement,
    UnlockTokenLocks,
};
DESCRIBE_ENUM(ResolutionActionType, ChangeEntityVisibility, ClaimedObjective, ClaimedRewardFromEntity, CombineEntities,
              CollectionEntity, CopyEntityViewToContainer, RawDamageData, DamagedEntity, DamagedGridIndices,
              DuplicateAndClaimEntity, MatchedEntity, MovedEntity, NoMoves, PlayAnimation,
              PlayDirectionalReactionAnimation, PlayFX, PlayCascadeAudio, ProgressionObjective, RemovedEntity,
              SkipSpread, SpawnedEntity, SpawnedCollectionEntity, SpecialConvertedEntity, SpreadEntity, Synchronize,
              TransformEntity, UnspreadEntity, InGameBoostEntity, PreGameBoostTransform, SpawnFromCreator,
              SendUnlockTokenToTokenLock, InterTokenMovement, UnlockTokenLocks)

class IResolutionActionData {
public:
    virtual ~IResolutionActionData() = default;
    virtual ResolutionActionType ActionType() const = 0;
};

// A record about one entity.
class ISingleEntityResolutionAction : public IResolutionActionData {
public:
    explicit ISingleEntityResolutionAction(const GridEntity* about) : entity(about) {}
    const GridEntity* Entity() const { return entity.get(); }

    GridEntityPtr entity;
};

// A record about several entities at once.
class IMultiEntityResolutionAction : public IResolutionActionData {
public:
    virtual const std::vector<GridEntityPtr>& Entities() const = 0;
};

// A record that bundles others which are shown as one.
class ICollectionResolutionAction : public IResolutionActionData {
public:
    using Collection = std::vector<std::shared_ptr<ISingleEntityResolutionAction>>;
    virtual Collection CollectionData() const = 0;
    virtual void SetCollectionData(const Collection& collection) = 0;
};

template <ResolutionActionType k_type>
class SingleEntityAction : public ISingleEntityResolutionAction {
public:
    using ISingleEntityResolutionAction::ISingleEntityResolutionAction;
    ResolutionActionType ActionType() const override { return k_type; }
};

template <ResolutionActionType k_type>
class MultiEntityAction : public IMultiEntityResolutionAction {
public:
    explicit MultiEntityAction(std::vector<GridEntityPtr> about) : entities(std::move(about)) {}
    ResolutionActionType ActionType() const override { return k_type; }
    const std::vector<GridEntityPtr>& Entities() const override { return entities; }

    std::vector<GridEntityPtr> entities;
};

std::vector<GridEntityPtr> HoldEntities(const GridEntityList& entities);

// A hidden or shown view. copyTime, here and below: the presentation starts just after the latest one that is booked
// on the entity's cells, instead of after all of them.
class ChangeEntityVisibilityData final : public SingleEntityAction<ResolutionActionType::ChangeEntityVisibility> {
public:
    ChangeEntityVisibilityData(const GridEntity* entity, bool isVisible, bool copyTime)
        : SingleEntityAction(entity), isVisible(isVisible), copyTime(copyTime) {}
    bool isVisible;
    bool copyTime;
};

class EntityRemovedData;

// An entity that counted for an objective, or that was taken back from it.
class ClaimedObjectiveData : public SingleEntityAction<ResolutionActionType::ClaimedObjective> {
public:
    ClaimedObjectiveData(const GridEntity* entity, GridIndex gridIndex, NumericID objectiveID, bool isAdding,
                         std::shared_ptr<EntityRemovedData> sync)
        : SingleEntityAction(entity),
          gridIndex(gridIndex),
          objectiveID(objectiveID),
          isAdding(isAdding),
          removeData(std::move(sync)) {}
    GridIndex gridIndex;  // where the claim is shown
    NumericID objectiveID;
    bool isAdding;
    std::shared_ptr<EntityRemovedData> removeData;  // the removal that is shown together with the claim, or none
};

// A claim that collects the mark which the entity carries.
class ClaimMarkedObjectiveData final : public ClaimedObjectiveData {
public:
    // The removal is not kept: a marked claim is shown on its own.
    ClaimMarkedObjectiveData(const GridEntity* entity, GridIndex gridIndex, NumericID objectiveID, bool isAdding,
                             bool collectMark, const std::shared_ptr<EntityRemovedData>& /*sync*/)
        : ClaimedObjectiveData(entity, gridIndex, objectiveID, isAdding, nullptr), CollectMark(collectMark) {}
    void SetSimultaniousClaimAction(std::shared_ptr<ClaimMarkedObjectiveData> other) {
        simultaneousClaimAction = std::move(other);
    }
    bool CollectMark;
    std::shared_ptr<ClaimMarkedObjectiveData> simultaneousClaimAction;  // shown at the same time, or none
};

class ClaimedRewardFromEntityData final : public SingleEntityAction<ResolutionActionType::ClaimedRewardFromEntity> {
public:
    ClaimedRewardFromEntityData(const GridEntity* entity, std::string rewardKey, std::int32_t rewardAmount)
        : SingleEntityAction(entity), rewardKey(std::move(rewardKey)), rewardAmount(rewardAmount) {}
    std::string rewardKey;
    std::int32_t rewardAmount;
};

// A collectable that gave up one of its pieces.
class CollectableObjectiveData final : public SingleEntityAction<ResolutionActionType::CollectionEntity> {
public:
    CollectableObjectiveData(const GridEntity* entity, std::shared_ptr<const GridDamageData> damageData,
                             GridIndex sourceIndex, std::int32_t spawnCount, GridEntityData entityPropertyData,
                             std::shared_ptr<const GameObjectiveDefs::CollectableObjective> objective)
        : SingleEntityAction(entity),
          damageData(std::move(damageData)),
          sourceIndex(sourceIndex),
          spawnCount(spawnCount),
          entityPropertyData(std::move(entityPropertyData)),
          Objective(std::move(objective)) {}
    std::shared_ptr<const GridDamageData> damageData;
    GridIndex sourceIndex;  // where the damage reached the entity
    std::int32_t spawnCount;
    GridEntityData entityPropertyData;                                         // the entity afterwards
    std::shared_ptr<const GameObjectiveDefs::CollectableObjective> Objective;  // as it was then, or none
};

class CopyEntityViewToContainerData final : public SingleEntityAction<ResolutionActionType::CopyEntityViewToContainer> {
public:
    CopyEntityViewToContainerData(const GridEntity* entity, const GridEntity* internalEntity, bool copyTime)
        : SingleEntityAction(entity), internalEntity(internalEntity), copyTime(copyTime) {}
    GridEntityPtr internalEntity;
    bool copyTime;
};

// An entity that was doubled, each copy claimed for an objective. The copies never stand on the board.
class DuplicateAndClaimEntitiesData final : public MultiEntityAction<ResolutionActionType::DuplicateAndClaimEntity> {
public:
    struct Duplicate {
        GridEntityPtr entity;
        NumericID objectiveID;
        bool isMarked = false;  // the objective asks for marked entities
    };
    DuplicateAndClaimEntitiesData(const GridEntity* spawner, const GridEntity* originalEntity,
                                  std::vector<Duplicate> duplicates, std::string cascadeAudioSetKey);
    GridEntityPtr spawner;
    GridEntityPtr originalEntity;  // the first of the entities; the copies follow
    std::vector<Duplicate> duplicatedToObjectiveMapping;
    std::string cascadeAudioSetKey;
};

class EntityBoostActionData final : public SingleEntityAction<ResolutionActionType::InGameBoostEntity> {
public:
    EntityBoostActionData(GridEntityData entityData, const GridEntity* spawner, bool hasDirection,
                          Direction spawnDirection, std::string boostID)
        : SingleEntityAction(nullptr),
          entityData(std::move(entityData)),
          spawner(spawner),
          hasDirection(hasDirection),
          spawnDirection(spawnDirection),
          boostIdentifier(std::move(boostID)) {}
    GridEntityData entityData;
    GridEntityPtr spawner;
    bool hasDirection;
    Direction spawnDirection;
    std::string boostIdentifier;
    // entity stays empty until the next step of the board creates it.
};

class EntityCombineData final : public MultiEntityAction<ResolutionActionType::CombineEntities> {
    using MultiEntityAction::MultiEntityAction;
};

// A creator that goes off, and the cells whose tokens it turns.
class EntityCreatorData final : public SingleEntityAction<ResolutionActionType::SpawnFromCreator> {
public:
    using SingleEntityAction::SingleEntityAction;
    std::vector<GridIndex> transformedEntities;
};

class EntityDamageData final : public SingleEntityAction<ResolutionActionType::DamagedEntity> {
public:
    EntityDamageData(const GridEntity* entity, NumericID sourceEntityID, GridIndex sourceIndex, GridIndex targetIndex,
                     bool fromMultiDamage, bool fromAdjacentDamage)
        : SingleEntityAction(entity),
          sourceEntityID(sourceEntityID),
          sourceIndex(sourceIndex),
          targetIndex(targetIndex),
          fromMultiDamage(fromMultiDamage),
          fromAdjacentDamage(fromAdjacentDamage) {}
    NumericID sourceEntityID;
    GridIndex sourceIndex;  // where the damage came from
    GridIndex targetIndex;  // the cell that was hit
    bool fromMultiDamage;
    bool fromAdjacentDamage;
};

class EntityMatchData final : public SingleEntityAction<ResolutionActionType::MatchedEntity> {
public:
    using Patterns = std::shared_ptr<const std::vector<MatchData>>;
    EntityMatchData(const GridEntity* entity, const GridEntity* sourceEntity, SharedText category, Patterns patterns)
        : SingleEntityAction(entity), category(category), patterns(std::move(patterns)), sourceEntity(sourceEntity) {}
    SharedText category;
    Patterns patterns;  // the matches that the entity belongs to
    GridEntityPtr sourceEntity;
};

enum class EntityMovementCause : std::int32_t {
    Conveyor,
    CombineEntity,
    DisplacedByInput,
    GravityCascade,
    GravityFall,
    PlayerInput,
    Shuffle,
    Tunnel,
};
DESCRIBE_ENUM(EntityMovementCause, Conveyor, CombineEntity, DisplacedByInput, GravityCascade, GravityFall, PlayerInput,
              Shuffle, Tunnel)

class EntityMovementData final : public SingleEntityAction<ResolutionActionType::MovedEntity> {
public:
    EntityMovementData(const GridEntity* entity, CoordinateOffset offset, EntityMovementCause cause,
                       std::shared_ptr<const GravityDefs::GravityTunnelData> tunnelData = nullptr,
                       std::shared_ptr<const ConveyorDefs::ConveyorMoveData> conveyorMoveData = nullptr)
        : SingleEntityAction(entity),
          offset(offset),
          cause(cause),
          tunnelData(std::move(tunnelData)),
          ConveyorMoveData(std::move(conveyorMoveData)) {}
    // A follower moves along; one that follows already is not added again.
    void AddFollower(const GridEntity* follower);

    CoordinateOffset offset;  // for every cell of the entity
    EntityMovementCause cause;
    std::shared_ptr<const GravityDefs::GravityTunnelData> tunnelData;        // for moves through a tunnel
    std::shared_ptr<const ConveyorDefs::ConveyorMoveData> ConveyorMoveData;  // for moves by a conveyor
    std::vector<GridEntityPtr> followingEntities;
};

class EntityRemovedData : public SingleEntityAction<ResolutionActionType::RemovedEntity> {
public:
    EntityRemovedData(const GridEntity* entity, NumericID sourceEntityID, GridIndex sourceIndex,
                      bool removeFromSynchronization = false, bool forbidCollection = false,
                      bool forbidOnRemoveAction = false)
        : SingleEntityAction(entity),
          sourceEntityID(sourceEntityID),
          sourceIndex(sourceIndex),
          removeFromSynchronization(removeFromSynchronization),
          forbidCollection(forbidCollection),
          forbidOnRemoveAction(forbidOnRemoveAction) {}
    NumericID sourceEntityID;
    GridIndex sourceIndex;
    bool removeFromSynchronization;  // left out when the step's presentations are timed together
    bool forbidCollection;           // does not count for objectives that collect or uncover
    bool forbidOnRemoveAction;       // shown plainly, without the view's own removal
    GridEntityWithIndex sourceEntity;
    bool syncWithRemovedEntity = false;  // shown together with the removal of sourceEntity
    bool muteAudio = false;
    // Cells whose presentations the removal is timed with; a whole group shares one list.
    std::shared_ptr<const std::vector<GridIndex>> synchronisedIndices;
    bool syncWithIndices = false;
};

// The withdrawal of a spreading entity.
class SpreadableEntityRemovedData final : public EntityRemovedData {
    using EntityRemovedData::EntityRemovedData;
};

class EntitySpawnData final : public SingleEntityAction<ResolutionActionType::SpawnedEntity> {
public:
    explicit EntitySpawnData(GridEntityData entityData, const GridEntity* spawner = nullptr, bool hasDirection = false,
                             Direction spawnDirection = Direction::Right, bool copyTime = false)
        : SingleEntityAction(nullptr),
          entityData(std::move(entityData)),
          spawner(spawner),
          hasDirection(hasDirection),
          spawnDirection(spawnDirection),
          copyTime(copyTime) {}
    GridEntityData entityData;
    GridEntityPtr spawner;
    bool hasDirection;
    Direction spawnDirection;  // the side from which the new entity enters
    // The others of the same spawn. Weak, since they name this one, too.
    std::vector<std::weak_ptr<EntitySpawnData>> spawnedAlongWith;
    bool copyTime;
    bool logicalEntityOnly = false;  // nothing is shown
    // entity stays empty until the next step of the board creates it.
};

// An entity that merges into a special token. Not a record: a note for the one who shows the merge.
struct EntitySpawnedSpecialData {
    GridEntityPtr entity;
    GridIndex specialIndex;
    bool shouldExcludeFromMerge = false;
};

class EntitySpreadData final : public SingleEntityAction<ResolutionActionType::SpreadEntity> {
public:
    EntitySpreadData(const GridEntity* entity, bool hasDirection, Direction spreadDirection, GridIndex destinationIndex)
        : SingleEntityAction(entity),
          destinationIndex(destinationIndex),
          hasDirection(hasDirection),
          spreadDirection(spreadDirection) {}
    GridIndex destinationIndex;
    bool hasDirection;
    Direction spreadDirection;
};

class EntityTransformedData final : public SingleEntityAction<ResolutionActionType::TransformEntity> {
public:
    // The ReplaceEntity kinds give the entity a new view, the UpdateProperty kinds keep it. The Synced kinds are timed
    // with the change that caused them.
    enum class TransformType : std::int32_t {
        SyncedReplaceEntity,
        ReplaceEntity,
        SyncedUpdateProperty,
        UpdateProperty
    };
    enum class ReplaceEntityAnimation : std::int32_t { Clone, DestroyAndSpawn, CreatorSpawn, Shuffle };
    DESCRIBE_NESTED_ENUM(TransformType, SyncedReplaceEntity, ReplaceEntity, SyncedUpdateProperty, UpdateProperty)
    DESCRIBE_NESTED_ENUM(ReplaceEntityAnimation, Clone, DestroyAndSpawn, CreatorSpawn, Shuffle)

    EntityTransformedData(const GridEntity* entity, GridIndex sourceGridIndex, GridEntityData transformData,
                          NumericID sourceEntityID, TransformType transformType,
                          ReplaceEntityAnimation replaceEntityAnimation = ReplaceEntityAnimation::DestroyAndSpawn,
                          bool removeFromSynchronization = false)
        : SingleEntityAction(entity),
          sourceEntityID(sourceEntityID),
          sourceGridIndex(sourceGridIndex),
          transformData(std::move(transformData)),
          transformType(transformType),
          removeFromSynchronization(removeFromSynchronization),
          replaceEntityAnimation(replaceEntityAnimation) {}
    NumericID sourceEntityID;
    GridIndex sourceGridIndex;
    GridEntityData transformData;
    TransformType transformType;
    bool removeFromSynchronization;
    ReplaceEntityAnimation replaceEntityAnimation;
    bool onlyProperties = false;  // nothing is shown
};

// Transforms that are shown as one group.
class EntityCollectionTransformedData final : public ICollectionResolutionAction {
public:
    using Transforms = std::vector<std::shared_ptr<EntityTransformedData>>;
    explicit EntityCollectionTransformedData(Transforms transforms)
        : entityTransformDataCollection(std::move(transforms)) {}
    ResolutionActionType ActionType() const override { return ResolutionActionType::TransformEntity; }
    Collection CollectionData() const override;
    void SetCollectionData(const Collection& collection) override;

    Transforms entityTransformDataCollection;
};

class EntityUnspreadData final : public SingleEntityAction<ResolutionActionType::UnspreadEntity> {
public:
    EntityUnspreadData(const GridEntity* entity, GridIndex destinationIndex, bool hasDirection, Direction direction)
        : SingleEntityAction(entity),
          destinationIndex(destinationIndex),
          hasDirection(hasDirection),
          direction(direction) {}
    GridIndex destinationIndex;  // the cell that the entity leaves
    bool hasDirection;
    Direction direction;
};

class InterTokenMovementData final : public SingleEntityAction<ResolutionActionType::InterTokenMovement> {
public:
    InterTokenMovementData(const GridEntity* entity, const GridEntity* otherEntity, SharedText travelOverrideTemplateID)
        : SingleEntityAction(entity), otherEntity(otherEntity), travelOverrideTemplateID(travelOverrideTemplateID) {}
    GridEntityPtr otherEntity;
    SharedText travelOverrideTemplateID;  // the template that is shown travelling instead, or empty
};

// The board had no move left.
class NoMovesData final : public IResolutionActionData {
public:
    ResolutionActionType ActionType() const override { return ResolutionActionType::NoMoves; }
};

// Everything recorded after it is shown after everything recorded before it.
class SynchronizeData final : public IResolutionActionData {
public:
    ResolutionActionType ActionType() const override { return ResolutionActionType::Synchronize; }
};

class PermanentCollectableSpawnedEntityData final
    : public SingleEntityAction<ResolutionActionType::SpawnedCollectionEntity> {
public:
    PermanentCollectableSpawnedEntityData(const GridEntity* entity, std::shared_ptr<const EntityDamageData> damageData,
                                          GridIndex sourceIndex, std::int32_t spawnCount)
        : SingleEntityAction(entity),
          damageData(std::move(damageData)),
          sourceIndex(sourceIndex),
          spawnCount(spawnCount) {}
    std::shared_ptr<const EntityDamageData> damageData;  // what triggered it, or none
    GridIndex sourceIndex;
    std::int32_t spawnCount;
};

// How an animation that rules ask for is timed.
struct AnimationTiming {
    bool SyncWithOtherIndex = false;
    GridIndex timingSyncIndex;
    bool AllowAnimationInteruption = false;
    bool resetTriggersFirst = false;
};

class PlayAnimationData final : public MultiEntityAction<ResolutionActionType::PlayAnimation>, public AnimationTiming {
public:
    PlayAnimationData(std::vector<GridEntityPtr> entities, std::string animationName, std::string triggerName,
                      bool resetTriggersFirst)
        : MultiEntityAction(std::move(entities)),
          animationName(std::move(animationName)),
          triggerName(std::move(triggerName)) {
        this->resetTriggersFirst = resetTriggersFirst;
    }
    // Of a clip by its path; only the board view does this.
    static std::shared_ptr<PlayAnimationData> OfClip(std::vector<GridEntityPtr> entities, std::string animationClip,
                                                     bool resetTriggersFirst);
    bool UsesAnimatorTrigger() const { return !triggerName.empty(); }
    bool UsesAnimationName() const { return !animationName.empty(); }
    bool UsesAnimationClip() const { return !animationClip.empty(); }

    std::string animationName;
    std::string triggerName;
    std::string animationClip;
};

class PlayDirectionalAnimationReactionData final
    : public MultiEntityAction<ResolutionActionType::PlayDirectionalReactionAnimation>,
      public AnimationTiming {
public:
    PlayDirectionalAnimationReactionData(std::vector<GridEntityPtr> entities, std::string animationTypeName,
                                         Direction direction, bool resetTriggersFirst)
        : MultiEntityAction(std::move(entities)),
          animationTypeName(std::move(animationTypeName)),
          direction(direction) {
        this->resetTriggersFirst = resetTriggersFirst;
    }
    std::string animationTypeName;
    Direction direction;
};

class PlayCascadeAudioData final : public SingleEntityAction<ResolutionActionType::PlayCascadeAudio> {
public:
    PlayCascadeAudioData(const GridEntity* entity, std::string cascadeSetKey)
        : SingleEntityAction(entity), cascadeSetKey(std::move(cascadeSetKey)) {}
    std::string cascadeSetKey;
};

class PlayFXData final : public MultiEntityAction<ResolutionActionType::PlayFX> {
public:
    PlayFXData(std::vector<GridEntityPtr> entities, std::string key)
        : MultiEntityAction(std::move(entities)), key(std::move(key)) {}
    std::string key;
};

class PregameBoostsTransformActionData final : public SingleEntityAction<ResolutionActionType::PreGameBoostTransform> {
public:
    PregameBoostsTransformActionData(const GridEntity* entity, SharedText type, const GridEntity* newEntity,
                                     std::int32_t id)
        : SingleEntityAction(entity), newEntity(newEntity), index(entity->Origin()), itemType(type), id(id) {}
    GridEntityPtr newEntity;
    GridIndex index;
    SharedText itemType;  // the boost's template
    std::int32_t id;      // counts the placements of the level
};

class ProgressionObjectiveData final : public SingleEntityAction<ResolutionActionType::ProgressionObjective> {
    using SingleEntityAction::SingleEntityAction;
};

class SkipSpreadData final : public SingleEntityAction<ResolutionActionType::SkipSpread> {
public:
    static constexpr const char* k_skipAllTypes = "All";

    SkipSpreadData(const GridEntity* entity, SharedText spreadType)
        : SingleEntityAction(entity), spreadType(spreadType) {}
    // Whoever asks about all types is skipped by every record.
    bool ShouldSkipType(SharedText type) const { return spreadType == type || type == k_skipAllTypes; }
    SharedText spreadType;
};

class SpecialConversionEffectData final : public SingleEntityAction<ResolutionActionType::SpecialConvertedEntity> {
    using SingleEntityAction::SingleEntityAction;
};

}  // namespace Velmora::Grid
