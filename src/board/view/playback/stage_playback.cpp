/*
 * Turns the records of one resolution stage into a list of timed view actions. Each action reads
 * the time model for its start and then books its cells there, so the order in which actions are
 * added decides what waits for what. Moves by input, shuffle and conveyor come first, then the
 * explosions are planned, then the records follow in their own order, and last comes what depends
 * on the firing times gathered on the way. Falls that go on in the next stage are handed over
 * through the continuity map, which belongs to the caller. Build empties the action list into its
 * result, so it is meant for one call.
 */
#include "board/view/playback/stage_playback.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/rules/boost_data.h"
#include "board/view/actions/boost_view_actions.h"
#include "board/view/actions/claim_actions.h"
#include "board/view/actions/duplicator_actions.h"
#include "board/view/actions/effect_actions.h"
#include "board/view/actions/flight_actions.h"
#include "board/view/actions/inter_token_movement_view_action.h"
#include "board/view/actions/marked_claim_action.h"
#include "board/view/actions/merge_actions.h"
#include "board/view/actions/movement_actions.h"
#include "board/view/actions/removal_actions.h"
#include "board/view/actions/shape_actions.h"
#include "board/view/actions/swap_view_actions.h"
#include "board/view/actions/transform_view_actions.h"
#include "board/view/actions/transport_actions.h"
#include "board/view/actions/visibility_actions.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

using namespace GridViewActions;

namespace {

// Throws for a record that is not of the class that its kind promises.
template <class Record>
const Record& As(const IResolutionActionData& record) {
    // The bad_cast ends up in the catch of Build, so a wrong record costs only its own actions.
    return dynamic_cast<const Record&>(record);
}
template <class Record>
std::shared_ptr<const Record> Share(const std::shared_ptr<IResolutionActionData>& record) {
    // Unlike As, this gives null for another class, which AddRecord uses to tell the two kinds of
    // transform apart.
    return std::dynamic_pointer_cast<const Record>(record);
}

template <class Records>
int IndexAmong(const Records& records, const IResolutionActionData& record) {
    const auto found =
        std::find_if(records.begin(), records.end(), [&record](const auto& other) { return other.get() == &record; });
    // Compares addresses and not contents, so the record must be the very object in the list. One
    // that is not found gives the size of the list.
    return static_cast<int>(found - records.begin());
}

}  // namespace

// The stage and next stage parameters are moved into members before the helpers are built, so the
// helpers take the members. This relies on both members being declared ahead of m_events and
// m_pushes.
StagePlayback::StagePlayback(PlaybackContext& board, MappedTimeModel& times, MovementContinuity& continuity,
                             Stage previousStage, Stage stage, Stage nextStage)
    : m_board(board),
      m_times(times),
      m_continuity(continuity),
      m_stage(std::move(stage)),
      m_nextStage(std::move(nextStage)),
      m_events(board.rules, std::move(previousStage), m_stage, m_nextStage),
      m_pushes(board, times, m_events, *m_stage) {}

ViewActionList StagePlayback::Build() {
    HoldSynchronizedCells();
    AddInputSwap();
    AddShuffle();
    AddConveyors();
    // Planning reads the booked times, so it has to follow the moves above, and the record
    // handlers use the result without a check, so it has to precede them.
    m_explosions.emplace(m_board, m_times, m_events, *m_stage);
    for (const auto& record : m_stage->ChronologicalActions()) {
        // The try block sits inside the loop so that one failing record doesn't end the rest.
        // Actions that the record added before it threw stay in the list, along with their
        // bookings.
        try {
            AddRecord(record);
        } catch (const std::exception& exception) {
            // The others are still shown, and the board is put right at the end of the playback.
            LogUtils::ExceptionLog(exception,
                                   fmt::format("the playback of {}", engine::EnumName(record->ActionType())));
        }
    }
    // This and ShowRewards read the firing times that ShowExplosion collects, so neither can run
    // before the last record has been handled.
    HoldEmptyCells();
    ShowRewards();
    AddActions(m_pushes.FromMatches());
    // Groups are filled by matches, removals and claims in whatever order the records come, so
    // they are complete only now.
    m_synchronization.SynchronizeGroups(m_times);
    return std::move(m_actions);
}

// --- making actions

template <class Action, class... Args>
std::shared_ptr<Action> StagePlayback::Add(Args&&... args) {
    // The action is booked before it is returned. Callers can therefore read its settled start and
    // duration, and whatever they add next already sees its cells as taken.
    auto action = std::make_shared<Action>(m_board, std::forward<Args>(args)...);
    AddAction(action);
    return action;
}

void StagePlayback::AddAction(std::shared_ptr<IGridViewAction> action) {
    // The two calls must stay in this order, as an action that booked its cells first could end up
    // waiting for itself.
    action->CalculateViewTimings(m_times);
    action->ApplyViewTimings(m_times);
    m_actions.push_back(std::move(action));
}

void StagePlayback::AddActions(ViewActionList actions) {
    for (auto& action : actions) AddAction(std::move(action));
}

void StagePlayback::BookFrom(std::span<const GridIndex> cells, float time, float duration) {
    if (!cells.empty()) m_times.SetTimeAtGridIndices(cells, time, duration, nullptr);
}

// --- before the records

// What is matched, and all that moves with it, waits until the board has come to rest. What goes off does not, and
// neither does what it takes.
void StagePlayback::HoldSynchronizedCells() {
    // A stage that neither removes nor matches anything has nothing to line up, so its cells keep
    // their own times.
    if (m_stage->RemovedEntities().empty() && m_stage->MatchedEntities().empty()) return;
    std::unordered_set<GridIndex> ignored;
    for (const auto& damage : m_stage->UnfilteredGridDamage()) {
        // Only area damage frees its cells and its source from waiting. The cells of other damage
        // are still held.
        if (damage->damageType != GridDamageType::AreaEffect) continue;
        ignored.insert(damage->damagedIndices.begin(), damage->damagedIndices.end());
        if (const GridEntity* source = m_stage->GridEntityModel().Get(damage->sourceEntityID))
            ignored.insert(source->GridIndices().begin(), source->GridIndices().end());
    }
    bool isAnyLeftOut = false;
    for (const auto& removal : m_stage->RemovedEntities()) {
        if (!removal->removeFromSynchronization) continue;
        isAnyLeftOut = true;
        for (const GridIndex index : removal->entity->GridIndices()) ignored.insert(index);
    }
    // If a removal opts out and there is no match, nothing at all is held, not even the other
    // removals.
    if (isAnyLeftOut && m_stage->MatchedEntities().empty()) return;

    std::vector<GridIndex> held;
    const auto hold = [&](std::span<const GridIndex> cells) {
        // A piece is held whole or not at all. If it lies on cells 4 and 5 and only 5 is ignored,
        // neither is held, as its two halves would otherwise get different times.
        if (std::none_of(cells.begin(), cells.end(), [&](GridIndex index) { return ignored.contains(index); })) {
            held.insert(held.end(), cells.begin(), cells.end());
        }
    };
    for (const auto& removal : m_stage->RemovedEntities()) hold(removal->entity->GridIndices());
    for (const auto& movement : m_stage->MovedEntities()) {
        // Moved pieces are held even when a blast reaches them, so they bypass the check in hold.
        held.insert(held.end(), movement->entity->GridIndices().begin(), movement->entity->GridIndices().end());
    }
    for (const auto& spread : m_stage->SpreadEntities()) hold({&spread->destinationIndex, 1});
    for (const auto& unspread : m_stage->UnspreadEntities()) hold({&unspread->destinationIndex, 1});
    for (const auto& transform : m_stage->TransformedEntities()) {
        if (!transform->removeFromSynchronization) hold(transform->entity->GridIndices());
    }
    for (const auto& collection : m_stage->TransformedCollectionEntities()) {
        // The same goes for collective transforms, which are held without a look at the ignored
        // cells or at their own synchronization flag.
        for (const auto& transform : collection->entityTransformDataCollection) {
            const auto cells = transform->entity->GridIndices();
            held.insert(held.end(), cells.begin(), cells.end());
        }
    }
    // The latest time anywhere on the board becomes the common start of everything held.
    BookFrom(held, m_times.MaxTime());
}

void StagePlayback::AddInputSwap() {
    Movements movements;
    for (const auto& movement : m_stage->MovedEntities()) {
        if (movement->cause != EntityMovementCause::PlayerInput &&
            movement->cause != EntityMovementCause::DisplacedByInput)
            continue;
        // A piece that is combined with another one is left to CombineTokens, which comes with its
        // own record. If that leaves no moves, no swap is shown.
        if (!m_events.IsCombined(*movement->entity)) movements.push_back(movement);
    }
    if (movements.empty()) return;
    if (m_stage->ActiveBoost == MatchThree::InGameBoostActions::k_freeSwap) Add<InGameBoostFreeSwapAction>(movements);
    else Add<SwapAdjacent>(movements);
}

void StagePlayback::AddShuffle() {
    bool isAnnounced = false;
    std::vector<std::shared_ptr<MoveByShuffle>> shuffled;
    for (const auto& movement : m_stage->MovedEntities()) {
        if (movement->cause != EntityMovementCause::Shuffle) continue;
        // The exchange lets only the first shuffled piece add the banner. It is added before any
        // shuffle timing is calculated, so the pieces can take its booking into account.
        if (!std::exchange(isAnnounced, true))
            Add<BannerCeremony>(IBoardSurroundings::Banner::Shuffle, m_board.settings.shuffleCeremonyLength);
        // Built directly and not through Add, which would book one piece before the next is
        // calculated. A piece that leaves a cell could then wait for the one that is on its way
        // there.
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
    Movements movements;
    for (const auto& movement : m_stage->MovedEntities()) {
        if (movement->cause == EntityMovementCause::Conveyor) movements.push_back(movement);
    }
    if (movements.empty()) return;
    // All belts run at once, whatever lies on them.
    std::vector<GridIndex> cells;
    for (const GridEntity* entity : m_stage->GridEntityModel().GridEntities()) {
        // The belts are found by rule and not by the moves, so empty belt cells are booked too.
        if (m_board.rules.GridEntityHasRuleNonCached(*entity, GridEntityRuleID::AppliesConveyor))
            cells.insert(cells.end(), entity->GridIndices().begin(), entity->GridIndices().end());
    }
    const PlaybackSettings& settings = m_board.settings;
    // Starting from the latest time on the board, all belt cells get the same pause, so no belt
    // sets out ahead of another.
    BookFrom(cells, m_times.MaxTime(), settings.preConveyorMovementDelay);
    // Has to be read before the moves are added, because each of them books cells and would shift
    // the result.
    const float start = m_times.GetSynchronizedTime(cells);
    for (const auto& movement : movements) {
        // A piece without a view gets no action, but the belt under it keeps its full running
        // time.
        if (m_board.ViewOf(*movement->entity)) Add<MoveByConveyor>(movement);
    }
    // Measured from the common start, so the belts are busy for one movement and one pause however
    // many pieces they carry.
    BookFrom(cells, start, settings.conveyorMovementTime + settings.postConveyorMovementDelay);
}

// --- the records

void StagePlayback::AddRecord(const std::shared_ptr<IResolutionActionData>& record) {
    using enum ResolutionActionType;
    // Handlers for records that show nothing new simply return. An exception from any case is
    // caught in Build, so the handlers need no error handling of their own.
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
        // Adds no action and only changes the time model, so it affects just the records that come
        // after it.
        case Synchronize: return m_times.SynchronizeAllGridTimes(nullptr);
        case TransformEntity:
            // Two record classes share this type. The single transform is tried first, and only
            // when that gives null is the record read as a collection, which throws if it is
            // neither.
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
            // The position among all conversions of the stage is passed along, so the action knows
            // which one in the row it is.
            Add<SpecialConversionEffectAction>(conversion.entity,
                                               IndexAmong(m_stage->SpecialConvertedEntities(), *record));
            return;
        }
        case SpawnFromCreator: {
            const auto& creator = As<EntityCreatorData>(*record);
            Add<PlayDischargeAction>(creator.entity, creator.transformedEntities);
            return;
        }
        case InterTokenMovement:
            Add<InterTokenMovementViewAction>(m_stage, Share<InterTokenMovementData>(record));
            return;
        case SpreadEntity: Add<GridViewActions::SpreadEntity>(*m_stage, As<EntitySpreadData>(*record)); return;
        case UnspreadEntity: Add<GridViewActions::UnspreadEntity>(As<EntityUnspreadData>(*record)); return;
        case SpawnedCollectionEntity: {
            // What nobody counts any more is not given away, but the piece still reacts.
            const auto& spawn = As<PermanentCollectableSpawnedEntityData>(*record);
            // A claimed one goes through ShowClaim instead, which looks up this spawn record by
            // itself.
            if (m_events.IsClaimed(*spawn.entity)) return;
            PlayAnimationData reaction({spawn.entity}, "Shoogle", "", false);
            // Without damage there is no other cell to line up with, so the reaction is timed by
            // the piece alone and the sync index keeps its default.
            reaction.SyncWithOtherIndex = spawn.damageData != nullptr;
            if (spawn.damageData) reaction.timingSyncIndex = spawn.damageData->sourceIndex;
            return ShowAnimation(reaction);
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
            // The boosts are taken from the board after the change, so without a next stage there
            // is nothing to bring in.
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
    // Moves by input, shuffle and conveyor were already added by Build before the records, and
    // would be shown twice if they passed here.
    if (movement->cause != GravityCascade && movement->cause != GravityFall && movement->cause != Tunnel) return;
    const NumericID id = movement->entity->ID();
    const auto previous = m_continuity.find(id);
    // Null means that the piece sets out from rest. The pointer is borrowed from the map, whose
    // entry is replaced or erased only after the new fall has been added and timed.
    const IAcceleratingGridViewAction* before = previous == m_continuity.end() ? nullptr : previous->second.get();
    std::shared_ptr<IAcceleratingGridViewAction> fall;
    // A tunnel move without tunnel data is shown as an ordinary fall.
    if (movement->cause == Tunnel && movement->tunnelData) fall = Add<MoveByTunnel>(movement, before);
    else fall = Add<FallWithGravity>(movement, before);
    // A piece that falls on in the next stage must not land in between. Its action is stored so
    // that the next fall can take over from it, as in a drop that is spread over three stages and
    // lands once, in the third.
    if (m_events.WillMoveOn(*movement->entity)) {
        m_continuity[id] = fall;
        return;
    }
    // Forgets the fall that has ended, or a much later one would carry on from it.
    m_continuity.erase(id);
    // The entity in the record still stands where the move began, so the landing cell is its
    // origin plus the offset.
    const GridIndex landing = movement->entity->Origin() + movement->offset;
    const Direction direction = m_board.settings.landUsingMovementDirection
                                    ? m_board.Layout().GetDirectionFromCoordinateOffset(movement->offset)
                                    : m_board.rules.GravityModel().AllGravityData()[landing].gravityDirection;
    Add<MovementLanding>(movement->entity, movement->offset, direction);
    // Followers have no fall of their own here, but each lands with the offset and direction of
    // the piece that they follow.
    for (const GridEntityPtr& follower : movement->followingEntities)
        Add<MovementLanding>(follower, movement->offset, direction);
}

void StagePlayback::ShowSpawn(const std::shared_ptr<const EntitySpawnData>& spawn) {
    if (spawn->logicalEntityOnly || !spawn->entity || !m_nextStage) return;
    const GridEntity& entity = *spawn->entity;
    // The special counts as merged if any of its cells is the target of a merge that is not
    // excluded, so one that spans several cells is matched too.
    const bool isMerged = std::any_of(
        m_stage->entitySpawnedSpecialInformation.begin(), m_stage->entitySpawnedSpecialInformation.end(),
        [&](const auto& merge) { return !merge.shouldExcludeFromMerge && entity.Covers(merge.specialIndex); });
    const bool isContained =
        std::any_of(spawn->spawnedAlongWith.begin(), spawn->spawnedAlongWith.end(), [&](const auto& weak) {
            // The other records are held weakly, so one that is gone is skipped and not treated as
            // a container.
            const auto other = weak.lock();
            return other && other->entity &&
                   m_board.rules.GridEntityHasRuleNonCached(*other->entity, GridEntityRuleID::EntityContainer);
        });
    // The last argument is true only for a piece that comes neither out of a merge nor along with
    // a container.
    const auto arrival =
        Add<GridViewActions::SpawnEntity>(spawn, m_nextStage->GridEntityModel(), !isMerged && !isContained);
    // What a boost hits waits until it has come down.
    if (!m_stage->ActiveBoost.empty()) BookFrom(entity.GridIndices(), arrival->StartTime(), arrival->Duration());
    // The piece lands at once only if it came from a direction, has no time to copy and stays put
    // in the next stage. In the other cases its arrival is stored, so that a fall that follows can
    // continue from it.
    if (spawn->hasDirection && !spawn->copyTime && !m_events.WillMoveOn(entity)) {
        Add<MovementLanding>(spawn->entity, CoordinateOffset{},
                             GridLayoutUtils::InverseDirection(m_board.Layout(), spawn->spawnDirection));
    } else {
        m_continuity[entity.ID()] = arrival;
    }
    // Comes after the arrival has been added, so the merge is timed on top of its bookings.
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
    // A change of properties alone has no action here, and without a next stage there is no board
    // to take the new look from.
    if (!transform->onlyProperties && m_nextStage)
        Add<GridViewActions::TransformEntity>(transform, m_nextStage->GridEntityModel());
}

void StagePlayback::ShowTransforms(const EntityCollectionTransformedData& transforms) {
    if (!m_nextStage) return;
    std::vector<GridIndex> cells;
    for (const auto& transform : transforms.entityTransformDataCollection) {
        const bool isHit = m_explosions->Find(transform->sourceEntityID) != nullptr;
        for (const GridIndex index : transform->entity->GridIndices()) {
            // A planned explosion gives each cell its own arrival time. Any other source gives all
            // cells the time of the cell that it acts from.
            const float time = isHit ? m_explosions->TimeAt(index) : m_times.AtGridIndex(transform->sourceGridIndex);
            // The cell never goes back to an earlier time. If it is ready at 0.8 and the blast
            // arrives at 1.2, it is booked from 1.2, but if it is ready at 1.5, it stays at 1.5.
            // This has to precede the transform, which reads the time.
            BookFrom({&index, 1}, std::max(m_times.AtGridIndex(index), time));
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
    // Uses the same test as ShowClaim, so the two agree on who shows the piece. If only one of
    // them changed, it would be shown twice or not at all.
    const bool flies = std::any_of(claims.begin(), claims.end(), [&](const auto& claim) {
        return *claim->entity == entity && FliesToObjective(*claim);
    });
    // Something else shows how it goes.
    if (flies || m_events.IsCombined(entity) || m_events.IsDuplicated(entity) || m_events.MergesInto(entity)) return;
    GridEntityView* view = m_board.gridView.GetPlannedEntityView(entity.ID());
    if (!view) return;

    // A record can forbid the effect of the view, and the piece then goes like one that has none.
    auto* effect = removal->forbidOnRemoveAction ? nullptr : view->Get<IOnRemoveAction>();
    std::shared_ptr<IGridViewAction> action;
    if (effect) action = ShowExplosion(*effect, removal->entity);
    else if (std::dynamic_pointer_cast<const SpreadableEntityRemovedData>(removal))
        action = Add<RemoveSpreadableEntity>(removal->entity);
    else
        action = Add<RemoveEntity>(removal,
                                   m_events.IsCovered(entity) ? m_board.settings.removeDurationScaleOnCoveringTile : 1);
    // The removal joins the group that ShowMatch may have set up for the same match. The groups
    // are evened out at the end of Build.
    m_synchronization.TryAddActionForEntity(entity.ID(), *action);
}

std::shared_ptr<IGridViewAction> StagePlayback::ShowExplosion(IOnRemoveAction& effect, const GridEntityPtr& entity) {
    const Explosion* planned = m_explosions->Find(entity->ID());
    // An effect that was not planned, such as one without stagger data, starts when the cells of
    // its piece are ready and keeps the default wind-up.
    const Explosion explosion =
        planned ? *planned : Explosion{.startTime = m_times.GetSynchronizedTime(entity->GridIndices())};
    auto action = Add<PlayOnRemoveAction>(effect, m_stage, entity, explosion);
    // Read after Add, which has the action work out its timings first. An effect that starts at
    // 1.0 and fires after 0.3 is stored as 1.3, and HoldEmptyCells and ShowRewards build on that.
    m_firingTimes[entity->ID()] = effect.StartTime() + effect.FiringTime();
    return action;
}

bool StagePlayback::IsMatched(GridIndex index) const {
    const auto& matches = m_stage->MatchedEntities();
    // Only the origin of a matched piece is compared, not the other cells it may cover.
    return std::any_of(matches.begin(), matches.end(),
                       [index](const auto& match) { return match->entity->Origin() == index; });
}

void StagePlayback::ShowDamage(const GridDamageData& damage) {
    const GridEntity* source = m_stage->GridEntityModel().Get(damage.sourceEntityID);
    if (m_explosions->Find(damage.sourceEntityID)) {
        for (const GridIndex index : damage.damagedIndices) {
            // Matched cells are skipped in all the damage bookings, so a match keeps the time that
            // it was held to.
            if (!IsMatched(index))
                BookFrom({&index, 1}, std::max(m_times.AtGridIndex(index), m_explosions->TimeAt(index)));
        }
        ShowBlastOverEmptyFloor(damage);
        const GridEntityView* view = m_board.gridView.GetPlannedEntityView(damage.sourceEntityID);
        if (damage.damageType == GridDamageType::AreaEffect)
            AddActions(m_pushes.FromExplosion(damage, *view, *m_explosions));
        return;
    }
    // Taken once before the loop, so the bookings made there can't delay the cells that come later
    // in the list. A source that is not on the board is replaced by the cell that the damage came
    // from.
    const float time =
        source ? m_times.GetSynchronizedTime(source->GridIndices()) : m_times.AtGridIndex(damage.sourceGridIndex);
    for (const GridIndex index : damage.damagedIndices) {
        // The cells of the source itself are left alone, as it must not wait for its own hit.
        if (!IsMatched(index) && !(source && source->Covers(index)))
            BookFrom({&index, 1}, std::max(m_times.AtGridIndex(index), time));
    }
}

// Nothing falls into it.
void StagePlayback::ShowBlastOverEmptyFloor(const GridDamageData& damage) {
    constexpr float k_blastTime = 0.15f;
    for (const auto& sweep : m_stage->UnfilteredGridDamage()) {
        // Only area sweeps by the same source from the same cell belong to this damage. A source
        // that blasts from two cells has each of them handled with its own record.
        if (sweep->sourceEntityID != damage.sourceEntityID || sweep->sourceGridIndex != damage.sourceGridIndex ||
            sweep->damageType != GridDamageType::AreaEffect)
            continue;
        for (const GridIndex index : sweep->damagedIndices) {
            // Takes the cells that the sweep passes without a hit in this record. If it sweeps 3,
            // 4 and 5 and hits 3 and 5, cell 4 is booked for 0.15 from the moment the blast gets
            // there. Cells with another token that goes off are left to that one.
            if (std::ranges::find(damage.damagedIndices, index) == damage.damagedIndices.end() && !IsMatched(index) &&
                !m_explosions->HasSourceAt(index))
                BookFrom({&index, 1}, std::max(m_times.AtGridIndex(index), m_explosions->TimeAt(index)), k_blastTime);
        }
    }
}

void StagePlayback::ShowMatch(const EntityMatchData& match) {
    // All pieces of a match share the ID of its source as their group. A piece without a source is
    // a group of its own.
    const NumericID source = match.sourceEntity ? match.sourceEntity->ID() : match.entity->ID();
    m_synchronization.AddEntityWithoutAction(match.entity->ID(), source);
    // One match sound is enough for a stage, however many pieces or matches it has.
    if (!std::exchange(m_hasMatchSound, true))
        Add<PlayCascadeAudioAction>(match.entity->Origin(), CascadeAudioPlayer::k_matchCascadeSetKey);
}

// --- objectives

bool StagePlayback::FliesToObjective(const ClaimedObjectiveData& claim) const {
    using GameObjectiveDefs::ObjectiveType;
    const IGameObjective* objective = m_stage->ObjectiveModel().FindByID(claim.objectiveID);
    // A flight needs a claim that adds, a known objective and a place on screen to fly to. If one
    // of these is missing, ShowClaim only updates the count.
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
    if (m_events.IsDuplicated(entity) || !objective ||
        objective->Type() == engine::EnumName(ObjectiveType::CollectableObjective))
        return;
    // Even without a flight the count is changed by an action, so it takes its turn in the
    // playback.
    if (!FliesToObjective(*claim)) {
        Add<UpdateGameObjective>(claim->entity, claim->objectiveID, claim->isAdding);
        return;
    }
    std::shared_ptr<IGridViewAction> flight;
    if (objective->Type() == engine::EnumName(ObjectiveType::PermanentCollectable)) {
        const auto& spawns = m_stage->SpawnedCollectionEntities();
        // The claim does not name its spawn, so it is found by the entity. Without one the action
        // gets null.
        const auto spawn = std::find_if(spawns.begin(), spawns.end(),
                                        [&entity](const auto& record) { return *record->entity == entity; });
        flight =
            Add<ClaimPermanentCollectableSpawnsObjective>(m_stage, claim, spawn == spawns.end() ? nullptr : *spawn);
    } else {
        const auto formation = m_events.FormationOf(entity);
        // The view itself can fly only if the piece leaves the board and is not needed for a
        // merge. A piece that stays, or that moves into a special token, sends a copy.
        const ClaimFlyer flyer = m_events.IsRemoved(entity) && !formation ? ClaimFlyer::OwnView : ClaimFlyer::Copy;
        const auto marked = std::dynamic_pointer_cast<const ClaimMarkedObjectiveData>(claim);
        // The marked claim is a kind of the general one, so it has to be tried first, or its extra
        // data would be ignored.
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
    // One action carries all the duplicates, so it is entered under the ID of each of them and
    // every group that holds one takes it into account.
    for (const GridEntityPtr& entity : duplicates->entities)
        m_synchronization.TryAddActionForEntity(entity->ID(), *flights);
}

// --- animations

void StagePlayback::ShowAnimation(const PlayAnimationData& animation) {
    const std::string& name = animation.UsesAnimationName() ? animation.animationName : animation.triggerName;
    for (const GridEntityPtr& entity : animation.entities) {
        const GridEntityView* view = m_board.ViewOf(*entity);
        // A piece without a view, or whose mapping lacks the name, is skipped silently, and the
        // others in the record still play.
        const ClipRef* clip = view ? view->Playback().animationMapping.Find(name) : nullptr;
        if (clip) Add<PlayAnimationClip>(entity, *clip, animation);
    }
}

// What would fall in before the last special token has gone off would seem to be spared by it.
void StagePlayback::HoldEmptyCells() {
    // Also keeps max_element from being dereferenced on an empty map.
    if (m_firingTimes.empty() || !m_nextStage) return;
    const float last =
        std::ranges::max_element(m_firingTimes, {}, [](const auto& time) { return time.second; })->second;
    const auto isTaken = [this](const GridEntity* entity) {
        return m_board.rules.GridEntityHasRuleNonCached(*entity, GridEntityRuleID::BlocksMove);
    };
    // Goes by the board after this stage, so cells that have just been cleared count as empty.
    // With firing times of 1.3 and 1.9, each cell without a blocking piece is booked from 1.9.
    for (const GridIndex index : m_board.Layout().GridIndices()) {
        if (std::ranges::none_of(m_nextStage->GridEntityModel().EntitiesAt(index), isTaken))
            BookFrom({&index, 1}, last);
    }
}

// Coins spring out of a special token as it goes off, and that is only known once all of them are planned.
void StagePlayback::ShowRewards() {
    int index = 0;
    for (const auto& reward : m_stage->ClaimedRewardFromEntities()) {
        const auto time = m_firingTimes.find(reward->entity->ID());
        // The running index tells the rewards of a stage apart. One whose piece did not go off
        // starts when the cells of the piece are ready.
        Add<ClaimRewardFromEntityAction>(
            reward->entity, reward->rewardAmount, index++,
            time == m_firingTimes.end() ? m_times.GetSynchronizedTime(reward->entity->GridIndices()) : time->second);
    }
}

void StagePlayback::ShowReaction(const PlayDirectionalAnimationReactionData& reaction) {
    for (const GridEntityPtr& entity : reaction.entities) {
        const GridEntityView* view = m_board.ViewOf(*entity);
        if (!view) continue;
        // The clip is picked by the direction of the reaction, and a piece with none for that
        // direction stays still.
        if (const ClipRef clip = ClipFor(view->Playback().adjacentMatchImmuneAnimations, reaction.direction)) {
            Add<PlayAnimationClip>(entity, clip, reaction);
        }
    }
}

}  // namespace Velmora::Grid
