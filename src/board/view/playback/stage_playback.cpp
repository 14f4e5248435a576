#include "board/view/playback/stage_playback.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/view/actions/boost_actions.h"
#include "board/view/actions/claim_actions.h"
#include "board/view/actions/duplicator_actions.h"
#include "board/view/actions/effect_actions.h"
#include "board/view/actions/flight_actions.h"
#include "board/view/actions/marked_claim_action.h"
#include "board/view/actions/merge_actions.h"
#include "board/view/actions/movement_actions.h"
#include "board/view/actions/removal_actions.h"
#include "board/view/actions/swap_actions.h"
#include "board/view/actions/transform_actions.h"
#include "board/view/actions/visibility_actions.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

using namespace GridViewActions;

namespace {

template <class Records>
auto FindRecordOf(const Records& records, const GridEntity& entity) {
    const auto found = std::find_if(records.begin(), records.end(),
                                    [&entity](const auto& record) { return AreSameEntity(record->Entity(), &entity); });
    return found == records.end() ? nullptr : found->get();
}

// Throws for a record that is not of the class that its kind promises.
template <class Record>
const Record& As(const IResolutionActionData& record) {
    return dynamic_cast<const Record&>(record);
}
template <class Record>
std::shared_ptr<const Record> Share(const std::shared_ptr<IResolutionActionData>& record) {
    return std::dynamic_pointer_cast<const Record>(record);
}

template <class Records>
int IndexAmong(const Records& records, const IResolutionActionData& record) {
    const auto found =
        std::find_if(records.begin(), records.end(), [&record](const auto& other) { return other.get() == &record; });
    return static_cast<int>(found - records.begin());
}

bool Contains(const std::vector<GridEntityPtr>& entities, const GridEntity& entity) {
    return std::any_of(entities.begin(), entities.end(), [&entity](const auto& other) { return *other == entity; });
}

}  // namespace

StagePlayback::StagePlayback(PlaybackContext& board, MappedTimeModel& times, MovementContinuity& continuity,
                             Stage stage, Stage nextStage)
    : m_board(board),
      m_times(times),
      m_continuity(continuity),
      m_stage(std::move(stage)),
      m_nextStage(std::move(nextStage)),
      m_stagger(board.Layout()) {}

ViewActionList StagePlayback::Build() {
    HoldSynchronizedCells();
    CalculateStaggers();
    AddInputSwap();
    AddShuffle();
    AddConveyors();
    for (const auto& record : m_stage->ChronologicalActions()) {
        try {
            AddRecord(record);
        } catch (const std::exception& exception) {
            // The others are still shown, and the board is put right at the end of the playback.
            LogUtils::ExceptionLog(exception,
                                   fmt::format("the playback of {}", engine::EnumName(record->ActionType())));
        }
    }
    AddOutwardMovements();
    m_synchronization.SynchronizeGroups(m_times);
    return std::move(m_actions);
}

// --- making actions

template <class Action, class... Args>
std::shared_ptr<Action> StagePlayback::Add(Args&&... args) {
    auto action = std::make_shared<Action>(m_board, std::forward<Args>(args)...);
    AddAction(action);
    return action;
}

void StagePlayback::AddAction(std::shared_ptr<IGridViewAction> action) {
    action->CalculateViewTimings(m_times);
    action->ApplyViewTimings(m_times);
    m_actions.push_back(std::move(action));
}

void StagePlayback::BookFrom(std::span<const GridIndex> cells, float time, float duration) {
    if (!cells.empty()) m_times.SetTimeAtGridIndices(cells, time, duration, nullptr);
}

// --- before the records

// What is matched, and all that moves with it, waits until the board has come to rest. What an explosion takes does
// not.
void StagePlayback::HoldSynchronizedCells() {
    if (m_stage->RemovedEntities().empty() && m_stage->MatchedEntities().empty()) return;
    std::unordered_set<GridIndex> ignored;
    for (const auto& damage : m_stage->UnfilteredGridDamage()) {
        if (damage->damageType == GridDamageType::AreaEffect)
            ignored.insert(damage->damagedIndices.begin(), damage->damagedIndices.end());
    }
    bool isAnyLeftOut = false;
    for (const auto& removal : m_stage->RemovedEntities()) {
        if (!removal->removeFromSynchronization) continue;
        isAnyLeftOut = true;
        for (const GridIndex index : removal->entity->GridIndices()) ignored.insert(index);
    }
    if (isAnyLeftOut && m_stage->MatchedEntities().empty()) return;

    std::vector<GridIndex> held;
    const auto hold = [&](std::span<const GridIndex> cells) {
        if (std::none_of(cells.begin(), cells.end(), [&](GridIndex index) { return ignored.contains(index); })) {
            held.insert(held.end(), cells.begin(), cells.end());
        }
    };
    for (const auto& removal : m_stage->RemovedEntities()) hold(removal->entity->GridIndices());
    for (const auto& movement : m_stage->MovedEntities()) {
        held.insert(held.end(), movement->entity->GridIndices().begin(), movement->entity->GridIndices().end());
    }
    for (const auto& spread : m_stage->SpreadEntities()) hold({&spread->destinationIndex, 1});
    for (const auto& unspread : m_stage->UnspreadEntities()) hold({&unspread->destinationIndex, 1});
    for (const auto& transform : m_stage->TransformedEntities()) {
        if (!transform->removeFromSynchronization) hold(transform->entity->GridIndices());
    }
    BookFrom(held, m_times.MaxTime());
}

void StagePlayback::CalculateStaggers() {
    engine::OrderedMap<NumericID, std::vector<StaggerDataParameters>> bySource;
    for (const auto& damage : m_stage->UnfilteredGridDamage()) {
        bySource[damage->sourceEntityID].push_back(
            {damage->sourceEntityID, damage->sourceGridIndex, damage->damagedIndices, damage->orderedIndices});
    }
    const auto addTransform = [&](const EntityTransformedData& transform) {
        auto& explosions = bySource[transform.sourceEntityID];
        if (explosions.empty()) explosions.push_back({transform.sourceEntityID, transform.sourceGridIndex, {}, {}});
        const auto cells = transform.entity->GridIndices();
        explosions.back().damagedIndices.insert(explosions.back().damagedIndices.end(), cells.begin(), cells.end());
    };
    for (const auto& collection : m_stage->TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) addTransform(*transform);
    }
    for (const auto& [source, explosions] : bySource) ReadStagger(explosions);
}

void StagePlayback::ReadStagger(const std::vector<StaggerDataParameters>& explosions) {
    const NumericID sourceID = explosions.front().sourceEntityID;
    const GridEntity* source = m_stage->GridEntityModel().Get(sourceID);
    const GridEntityView* view = m_board.gridView.GetPlannedEntityView(sourceID);
    const bool staggers = source && view && !view->Playback().damageStagger.empty() && !MergesInto(*source);
    for (std::size_t i = 0; i < explosions.size(); ++i) {
        const StaggerDataParameters& explosion = explosions[i];
        if (staggers) {
            const auto& entries = view->Playback().damageStagger;
            CalculateStaggerTime(m_stagger, entries[std::min(i, entries.size() - 1)], explosion, source->Origin());
            continue;
        }
        // Whoever was set off by another explosion takes over its delay.
        const float inherited = m_stagger.Get(explosion.sourceGridIndex);
        for (const GridIndex index : explosion.damagedIndices) m_stagger.SetStaggerTimeAtIndex(index, inherited, true);
    }
}

void StagePlayback::AddInputSwap() {
    Movements movements;
    for (const auto& movement : m_stage->MovedEntities()) {
        if (movement->cause != EntityMovementCause::PlayerInput &&
            movement->cause != EntityMovementCause::DisplacedByInput)
            continue;
        const auto& combined = m_stage->CombinedEntities();
        const bool isCombined = std::any_of(combined.begin(), combined.end(), [&](const auto& combine) {
            return Contains(combine->entities, *movement->entity);
        });
        if (!isCombined) movements.push_back(movement);
    }
    if (!movements.empty()) Add<SwapAdjacent>(movements);
}

void StagePlayback::AddShuffle() {
    bool isAnnounced = false;
    std::vector<std::shared_ptr<MoveByShuffle>> shuffled;
    for (const auto& movement : m_stage->MovedEntities()) {
        if (movement->cause != EntityMovementCause::Shuffle) continue;
        if (!std::exchange(isAnnounced, true))
            Add<BannerCeremony>(IBoardSurroundings::Banner::Shuffle, m_board.settings.shuffleCeremonyLength);
        shuffled.push_back(std::make_shared<MoveByShuffle>(m_board, movement));
    }
    // All of them set out together, before any of them books its cells.
    for (const auto& action : shuffled) action->CalculateViewTimings(m_times);
    for (const auto& action : shuffled) {
        action->ApplyViewTimings(m_times);
        m_actions.push_back(action);
    }
}

void StagePlayback::AddConveyors() {
    std::vector<std::shared_ptr<const EntityMovementData>> movements;
    std::vector<GridIndex> cells;
    for (const auto& movement : m_stage->MovedEntities()) {
        if (movement->cause != EntityMovementCause::Conveyor) continue;
        movements.push_back(movement);
        for (const GridIndex index : movement->entity->GridIndices()) {
            cells.push_back(index);
            cells.push_back(index + movement->offset);
        }
    }
    if (movements.empty()) return;
    const PlaybackSettings& settings = m_board.settings;
    BookFrom(cells, m_times.MaxTime(), settings.preConveyorMovementDelay);
    const float start = m_times.GetSynchronizedTime(cells);
    for (const auto& movement : movements) {
        if (m_board.ViewOf(*movement->entity)) Add<MoveByConveyor>(movement);
    }
    BookFrom(cells, start, settings.conveyorMovementTime + settings.postConveyorMovementDelay);
}

// --- the records

void StagePlayback::AddRecord(const std::shared_ptr<IResolutionActionData>& record) {
    using enum ResolutionActionType;
    switch (record->ActionType()) {
        case MovedEntity: return ShowMovement(Share<EntityMovementData>(record));
        case SpawnedEntity: return ShowSpawn(Share<EntitySpawnData>(record));
        case RemovedEntity: return ShowRemoval(Share<EntityRemovedData>(record));
        case DamagedGridIndices: return ShowDamage(As<GridDamageData>(*record));
        case MatchedEntity: return ShowMatch(As<EntityMatchData>(*record));
        case ClaimedObjective: return ShowClaim(Share<ClaimedObjectiveData>(record));
        case CollectionEntity: {
            const auto collectable = Share<CollectableObjectiveData>(record);
            Add<ClaimOrRemoveCollectableProperty>(m_stage, collectable);
            return ShowAnimation({{collectable->entity}, "Shake", "", false});
        }
        case DuplicateAndClaimEntity: return ShowDuplicates(Share<DuplicateAndClaimEntitiesData>(record));
        case PlayAnimation: return ShowAnimation(As<PlayAnimationData>(*record));
        case PlayDirectionalReactionAnimation: return ShowReaction(As<PlayDirectionalAnimationReactionData>(*record));
        case Synchronize: return m_times.SynchronizeAllGridTimes(nullptr);
        case TransformEntity:
            if (const auto transform = Share<EntityTransformedData>(record)) return ShowTransform(transform);
            return ShowTransforms(As<EntityCollectionTransformedData>(*record));
        case CombineEntities: Add<CombineTokens>(Share<EntityCombineData>(record)); return;
        case ChangeEntityVisibility:
            Add<GridViewActions::ChangeEntityVisibility>(Share<ChangeEntityVisibilityData>(record));
            return;
        case CopyEntityViewToContainer:
            Add<GridViewActions::CopyEntityViewToContainer>(Share<CopyEntityViewToContainerData>(record));
            return;
        case SpecialConvertedEntity: {
            const auto& conversion = As<SpecialConversionEffectData>(*record);
            Add<SpecialConversionEffectAction>(conversion.entity,
                                               IndexAmong(m_stage->SpecialConvertedEntities(), *record));
            return;
        }
        case ClaimedRewardFromEntity: {
            const auto& reward = As<ClaimedRewardFromEntityData>(*record);
            Add<ClaimRewardFromEntityAction>(reward.entity, reward.rewardAmount,
                                             IndexAmong(m_stage->ClaimedRewardFromEntities(), *record));
            return;
        }
        case SpawnFromCreator: {
            const auto& creator = As<EntityCreatorData>(*record);
            Add<PlayDischargeAction>(creator.entity, creator.transformedEntities);
            return;
        }
        case InterTokenMovement: {
            const auto& movement = As<InterTokenMovementData>(*record);
            Add<InterTokenMovementViewAction>(movement.entity, movement.otherEntity);
            return;
        }
        case SpreadEntity: {
            const auto& spread = As<EntitySpreadData>(*record);
            Add<ChangeShape>(spread.entity, spread.destinationIndex, true);
            return;
        }
        case UnspreadEntity: {
            const auto& unspread = As<EntityUnspreadData>(*record);
            Add<ChangeShape>(unspread.entity, unspread.destinationIndex, false);
            return;
        }
        case PlayFX: {
            const auto& effect = As<PlayFXData>(*record);
            for (const GridEntityPtr& entity : effect.entities) Add<PlayFXByKeyAction>(entity, effect.key);
            return;
        }
        case PlayCascadeAudio: {
            const auto& sound = As<PlayCascadeAudioData>(*record);
            Add<PlayCascadeAudioAction>(sound.entity->Origin(), sound.cascadeSetKey);
            return;
        }
        case PreGameBoostTransform:
            if (m_nextStage)
                Add<BringPreGameBoost>(Share<PregameBoostsTransformActionData>(record), m_nextStage->GridEntityModel());
            return;
        case NoMoves:
            Add<BannerCeremony>(IBoardSurroundings::Banner::NoMoves, m_board.settings.outOfMovesCeremonyLength);
            return;
        // The others have nothing to show.
        default: return;
    }
}

void StagePlayback::ShowMovement(const std::shared_ptr<const EntityMovementData>& movement) {
    using enum EntityMovementCause;
    if (movement->cause != GravityCascade && movement->cause != GravityFall && movement->cause != Tunnel) return;
    const NumericID id = movement->entity->ID();
    const auto previous = m_continuity.find(id);
    const IAcceleratingGridViewAction* before = previous == m_continuity.end() ? nullptr : previous->second.get();
    std::shared_ptr<IAcceleratingGridViewAction> fall;
    if (movement->cause == Tunnel && movement->tunnelData) fall = Add<MoveByTunnel>(movement, before);
    else fall = Add<FallWithGravity>(movement, before);
    if (WillMoveInNextStage(*movement->entity)) {
        m_continuity[id] = fall;
        return;
    }
    m_continuity.erase(id);
    const GridIndex landing = movement->entity->Origin() + movement->offset;
    const Direction direction = m_board.settings.landUsingMovementDirection
                                    ? m_board.Layout().GetDirectionFromCoordinateOffset(movement->offset)
                                    : m_board.rules.GravityModel().AllGravityData()[landing].gravityDirection;
    Add<MovementLanding>(movement->entity, movement->offset, direction);
    for (const GridEntityPtr& follower : movement->followingEntities)
        Add<MovementLanding>(follower, movement->offset, direction);
}

void StagePlayback::ShowSpawn(const std::shared_ptr<const EntitySpawnData>& spawn) {
    if (spawn->logicalEntityOnly || !spawn->entity || !m_nextStage) return;
    const GridEntity& entity = *spawn->entity;
    const bool isMerged = std::any_of(
        m_stage->entitySpawnedSpecialInformation.begin(), m_stage->entitySpawnedSpecialInformation.end(),
        [&](const auto& merge) { return !merge.shouldExcludeFromMerge && entity.Covers(merge.specialIndex); });
    const bool isContained =
        std::any_of(spawn->spawnedAlongWith.begin(), spawn->spawnedAlongWith.end(), [&](const auto& weak) {
            const auto other = weak.lock();
            return other && other->entity &&
                   m_board.rules.GridEntityHasRuleNonCached(*other->entity, GridEntityRuleID::EntityContainer);
        });
    const auto arrival =
        Add<GridViewActions::SpawnEntity>(spawn, m_nextStage->GridEntityModel(), !isMerged && !isContained);
    // What a boost hits waits until it has come down.
    if (!m_stage->ActiveBoost.empty()) BookFrom(entity.GridIndices(), arrival->StartTime(), arrival->Duration());
    if (spawn->hasDirection && !spawn->copyTime && !WillMoveInNextStage(entity)) {
        Add<MovementLanding>(spawn->entity, CoordinateOffset{},
                             GridLayoutUtils::InverseDirection(m_board.Layout(), spawn->spawnDirection));
    } else {
        m_continuity[entity.ID()] = arrival;
    }
    if (isMerged) ShowMerge(entity);
}

void StagePlayback::ShowMerge(const GridEntity& special) {
    std::vector<GridEntityPtr> merged;
    for (const EntitySpawnedSpecialData& merge : m_stage->entitySpawnedSpecialInformation) {
        if (!merge.shouldExcludeFromMerge && special.Covers(merge.specialIndex)) merged.push_back(merge.entity);
    }
    // A second special of the same match comes along with the first one.
    if (!m_shownMerges.insert(special.Origin()).second) merged.clear();
    Add<PlayOnSpawnByMergeAction>(GridEntityPtr(&special), std::move(merged));
}

void StagePlayback::ShowTransform(const std::shared_ptr<const EntityTransformedData>& transform) {
    if (!transform->onlyProperties && m_nextStage)
        Add<GridViewActions::TransformEntity>(transform, m_nextStage->GridEntityModel());
}

void StagePlayback::ShowTransforms(const EntityCollectionTransformedData& transforms) {
    if (!m_nextStage) return;
    std::vector<GridIndex> cells;
    for (const auto& transform : transforms.entityTransformDataCollection) {
        const float start = m_times.AtGridIndex(transform->sourceGridIndex);
        for (const GridIndex index : transform->entity->GridIndices()) {
            BookFrom({&index, 1}, std::max(m_times.AtGridIndex(index), start + m_stagger.Get(index)));
            cells.push_back(index);
        }
        Add<GridViewActions::TransformEntity>(transform, m_nextStage->GridEntityModel());
    }
    // They go on together.
    BookFrom(cells, m_times.GetSynchronizedTime(cells));
}

void StagePlayback::ShowRemoval(const std::shared_ptr<const EntityRemovedData>& removal) {
    const GridEntity& entity = *removal->entity;
    const auto& claims = m_stage->ClaimedObjectives();
    const bool flies = std::any_of(claims.begin(), claims.end(), [&](const auto& claim) {
        return *claim->entity == entity && FliesToObjective(*claim);
    });
    const auto& combined = m_stage->CombinedEntities();
    const bool isCombined = std::any_of(combined.begin(), combined.end(),
                                        [&](const auto& combine) { return Contains(combine->entities, entity); });
    // Something else shows how it goes.
    if (flies || isCombined || IsDuplicated(entity) || MergesInto(entity)) return;
    GridEntityView* view = m_board.gridView.GetPlannedEntityView(entity.ID());
    if (!view) return;

    auto* effect = removal->forbidOnRemoveAction ? nullptr : view->Get<IOnRemoveAction>();
    std::shared_ptr<IGridViewAction> action;
    if (effect) action = Add<PlayOnRemoveAction>(*effect, m_stage, removal->entity);
    else if (std::dynamic_pointer_cast<const SpreadableEntityRemovedData>(removal))
        action = Add<RemoveSpreadableEntity>(removal->entity);
    else
        action = Add<RemoveEntity>(removal, IsCovered(entity) ? m_board.settings.removeDurationScaleOnCoveringTile : 1);
    m_synchronization.TryAddActionForEntity(entity.ID(), *action);
}

void StagePlayback::ShowDamage(const GridDamageData& damage) {
    const GridEntity* source = m_stage->GridEntityModel().Get(damage.sourceEntityID);
    const float start =
        source ? m_times.GetSynchronizedTime(source->GridIndices()) : m_times.AtGridIndex(damage.sourceGridIndex);
    const auto isMatched = [this](GridIndex index) {
        const auto& matches = m_stage->MatchedEntities();
        return std::any_of(matches.begin(), matches.end(),
                           [index](const auto& match) { return match->entity->Origin() == index; });
    };
    for (const GridIndex index : damage.damagedIndices) {
        const bool isOwnCell = source && source->Covers(index);
        if (!isOwnCell && !isMatched(index))
            BookFrom({&index, 1}, std::max(m_times.AtGridIndex(index), start + m_stagger.Get(index)));
    }
    const GridEntityView* view = source ? m_board.gridView.GetPlannedEntityView(source->ID()) : nullptr;
    if (view && damage.damageType == GridDamageType::AreaEffect) PushNeighbours(damage, *view);
}

void StagePlayback::PushNeighbours(const GridDamageData& damage, const GridEntityView& source) {
    const auto& models = source.Playback().areaEffects;
    if (models.empty()) return;
    const AreaEffectModel& model = models[std::min(ExplosionNumber(damage), models.size() - 1)];
    const auto isShielded = [&damage](GridIndex index) {
        const auto has = [index](const auto& list) {
            return list && std::find(list->begin(), list->end(), index) != list->end();
        };
        return has(damage.aoeBlockers) || has(damage.aoeOccludedIndices);
    };
    std::unordered_set<GridIndex> visited;
    const auto push = [&](GridIndex index) {
        if (isShielded(index) || !GridLayoutUtils::IsValidCoordinate(m_board.Layout(), index) ||
            !visited.insert(index).second)
            return;
        for (const GridEntity* entity : m_stage->GridEntityModel().EntitiesAt(index)) {
            if (!m_board.rules.GridEntityHasRuleNonCached(*entity, GridEntityRuleID::FallsWithGravity) ||
                IsHidden(*entity) || IsClaimed(*entity))
                continue;
            const engine::Vec2 way = (entity->Origin() - damage.sourceGridIndex).ToVector2();
            const float start = m_times.AtGridIndex(damage.sourceGridIndex) + m_stagger.Get(index);
            Add<PushAction>(GridEntityPtr(entity), start,
                            [way, model] { return std::make_unique<AreaEffectTransformEffect>(way, model); });
        }
    };
    for (const GridIndex index : damage.damagedIndices) {
        if (isShielded(index)) continue;
        push(index);
        for (const GridIndex neighbour : GridLayoutUtils::GetAdjacentGridIndices(m_board.Layout(), index))
            push(neighbour);
    }
}

// How many times its source went off before, in this step.
std::size_t StagePlayback::ExplosionNumber(const GridDamageData& damage) const {
    std::size_t number = 0;
    for (const auto& other : m_stage->UnfilteredGridDamage()) {
        if (other->sourceEntityID != damage.sourceEntityID) continue;
        if (other->sourceGridIndex == damage.sourceGridIndex) break;
        ++number;
    }
    return number;
}

void StagePlayback::ShowMatch(const EntityMatchData& match) {
    const NumericID source = match.sourceEntity ? match.sourceEntity->ID() : match.entity->ID();
    m_synchronization.AddEntityWithoutAction(match.entity->ID(), source);
    if (!std::exchange(m_hasMatchSound, true))
        Add<PlayCascadeAudioAction>(match.entity->Origin(), CascadeAudioPlayer::k_matchCascadeSetKey);
}

// --- objectives

bool StagePlayback::FliesToObjective(const ClaimedObjectiveData& claim) const {
    using GameObjectiveDefs::ObjectiveType;
    const IGameObjective* objective = m_stage->ObjectiveModel().FindByID(claim.objectiveID);
    if (!claim.isAdding || !objective || !m_board.surroundings.GetLocationOfObjectiveView(claim.objectiveID))
        return false;
    const auto type = engine::EnumFromName<ObjectiveType>(objective->Type());
    return type == ObjectiveType::RemoveEntities || type == ObjectiveType::CollectProgressionObjective ||
           type == ObjectiveType::UncoverObjectives || type == ObjectiveType::PermanentCollectable;
}

void StagePlayback::ShowClaim(const std::shared_ptr<const ClaimedObjectiveData>& claim) {
    using GameObjectiveDefs::ObjectiveType;
    const GridEntity& entity = *claim->entity;
    const IGameObjective* objective = m_stage->ObjectiveModel().FindByID(claim->objectiveID);
    // Collectables and duplicates have records of their own.
    if (IsDuplicated(entity) || !objective ||
        objective->Type() == engine::EnumName(ObjectiveType::CollectableObjective))
        return;
    if (!FliesToObjective(*claim)) {
        Add<UpdateGameObjective>(claim->entity, claim->objectiveID, claim->isAdding);
        return;
    }
    std::shared_ptr<IGridViewAction> flight;
    if (objective->Type() == engine::EnumName(ObjectiveType::PermanentCollectable)) {
        const auto& spawns = m_stage->SpawnedCollectionEntities();
        const auto spawn = std::find_if(spawns.begin(), spawns.end(),
                                        [&entity](const auto& record) { return *record->entity == entity; });
        flight =
            Add<ClaimPermanentCollectableSpawnsObjective>(m_stage, claim, spawn == spawns.end() ? nullptr : *spawn);
    } else {
        const auto formation = FormationOf(entity);
        const ClaimFlyer flyer = IsRemoved(entity) && !formation ? ClaimFlyer::OwnView : ClaimFlyer::Copy;
        const auto marked = std::dynamic_pointer_cast<const ClaimMarkedObjectiveData>(claim);
        if (marked) flight = Add<ClaimMarkedTokenRemovedObjective>(m_stage, marked, flyer, formation);
        else flight = Add<ClaimTokenRemovedObjective>(m_stage, claim, flyer, formation);
    }
    m_synchronization.TryAddActionForEntity(entity.ID(), *flight);
}

void StagePlayback::ShowDuplicates(const std::shared_ptr<const DuplicateAndClaimEntitiesData>& duplicates) {
    if (!duplicates->cascadeAudioSetKey.empty())
        Add<PlayCascadeAudioAction>(duplicates->spawner->Origin(), duplicates->cascadeAudioSetKey);
    const auto& merges = m_stage->entitySpawnedSpecialInformation;
    const bool isMerged = std::any_of(merges.begin(), merges.end(), [&](const EntitySpawnedSpecialData& merge) {
        return *merge.entity == *duplicates->originalEntity;
    });
    const auto flights = Add<DuplicateAndClaimObjective>(m_stage, duplicates, isMerged);
    for (const GridEntityPtr& entity : duplicates->entities)
        m_synchronization.TryAddActionForEntity(entity->ID(), *flights);
}

// --- animations

void StagePlayback::ShowAnimation(const PlayAnimationData& animation) {
    const std::string& name = animation.UsesAnimationName() ? animation.animationName : animation.triggerName;
    for (const GridEntityPtr& entity : animation.entities) {
        const GridEntityView* view = m_board.ViewOf(*entity);
        const ClipRef* clip = view ? view->Playback().animationMapping.Find(name) : nullptr;
        if (clip) Add<PlayAnimationClip>(entity, *clip, animation);
    }
}

void StagePlayback::ShowReaction(const PlayDirectionalAnimationReactionData& reaction) {
    for (const GridEntityPtr& entity : reaction.entities) {
        const GridEntityView* view = m_board.ViewOf(*entity);
        if (!view) continue;
        if (const ClipRef clip = ClipFor(view->Playback().adjacentMatchImmuneAnimations, reaction.direction)) {
            Add<PlayAnimationClip>(entity, clip, reaction);
        }
    }
}

// The pieces around a match give way for a moment.
void StagePlayback::AddOutwardMovements() {
    struct Push {
        engine::Vec2 way;
        float startTime = 0;
    };
    std::unordered_set<GridIndex> matched;
    for (const auto& match : m_stage->MatchedEntities()) {
        for (const GridIndex index : match->entity->GridIndices()) matched.insert(index);
    }
    if (matched.empty() || m_board.settings.outwardMovementPosition.IsEmpty()) return;
    engine::OrderedMap<GridIndex, Push> pushes;
    for (const auto& match : m_stage->MatchedEntities()) {
        for (const GridIndex index : match->entity->GridIndices()) {
            for (const GridIndex neighbour : GridLayoutUtils::GetAdjacentGridIndices(m_board.Layout(), index)) {
                if (matched.contains(neighbour)) continue;
                Push& push = pushes[neighbour];
                push.way += (neighbour - index).ToVector2();
                push.startTime = std::max(push.startTime, m_times.LastStartTime(index));
            }
        }
    }
    for (const auto& [index, push] : pushes) {
        for (const GridEntity* entity : m_stage->GridEntityModel().EntitiesAt(index)) {
            if (!m_board.rules.GridEntityHasRuleNonCached(*entity, GridEntityRuleID::FallsWithGravity) ||
                IsHidden(*entity))
                continue;
            const bool isSideways = std::abs(push.way.x) > std::abs(push.way.y);
            const engine::Vec2 direction = isSideways ? engine::Vec2{push.way.x < 0 ? -1.0f : 1.0f, 0}
                                                      : engine::Vec2{0, push.way.y < 0 ? -1.0f : 1.0f};
            const engine::Curve& position = m_board.settings.outwardMovementPosition;
            Add<PushAction>(GridEntityPtr(entity), push.startTime, [direction, &position] {
                return std::make_unique<OutwardMovementTransformEffect>(direction, position);
            });
        }
    }
}

// --- questions

bool StagePlayback::WillMoveInNextStage(const GridEntity& entity) const {
    return m_nextStage && FindRecordOf(m_nextStage->MovedEntities(), entity) != nullptr;
}

bool StagePlayback::IsHidden(const GridEntity& entity) const {
    if (m_stage->GridEntityModel()
            .TryGetProperty<bool>(GridEntityPropertyType::HideEntityView, entity.ID())
            .value_or(false))
        return true;
    const ChangeEntityVisibilityData* change = FindRecordOf(m_stage->VisibilityChangedEntities(), entity);
    return change && change->isVisible;
}

bool StagePlayback::IsRemoved(const GridEntity& entity) const {
    return FindRecordOf(m_stage->RemovedEntities(), entity) != nullptr;
}

bool StagePlayback::IsClaimed(const GridEntity& entity) const {
    return FindRecordOf(m_stage->ClaimedObjectives(), entity) != nullptr;
}

bool StagePlayback::IsCovered(const GridEntity& entity) const {
    const auto covers = [this](const GridEntity* other) {
        return m_board.rules.GridEntityHasRuleNonCached(*other, GridEntityRuleID::Covering);
    };
    const auto cells = entity.GridIndices();
    return std::any_of(cells.begin(), cells.end(), [&](GridIndex index) {
        const auto& there = m_stage->GridEntityModel().EntitiesAt(index);
        return std::any_of(there.begin(), there.end(), covers);
    });
}

bool StagePlayback::IsDuplicated(const GridEntity& entity) const {
    const auto& duplicated = m_stage->DuplicatedAndClaimedEntities();
    return std::any_of(duplicated.begin(), duplicated.end(),
                       [&entity](const auto& record) { return Contains(record->entities, entity); });
}

std::optional<SpecialFormation> StagePlayback::FormationOf(const GridEntity& entity) const {
    const std::optional<GridIndex> special = MergesInto(entity);
    if (!special) return std::nullopt;
    const auto& merges = m_stage->entitySpawnedSpecialInformation;
    const auto count = std::count_if(merges.begin(), merges.end(),
                                     [&special](const auto& merge) { return merge.specialIndex == *special; });
    return SpecialFormation{*special, static_cast<int>(count)};
}

std::optional<GridIndex> StagePlayback::MergesInto(const GridEntity& entity) const {
    for (const EntitySpawnedSpecialData& merge : m_stage->entitySpawnedSpecialInformation) {
        if (!merge.shouldExcludeFromMerge && *merge.entity == entity) return merge.specialIndex;
    }
    return std::nullopt;
}

}  // namespace Velmora::Grid
