#pragma once

#include <unordered_map>
#include <unordered_set>

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"
#include "board/view/playback/stage_events.h"
#include "board/view/playback/stage_explosions.h"
#include "board/view/playback/stage_pushes.h"

namespace Velmora::Grid {

// The last movement of each entity that goes on in the next step, so that it keeps its speed.
using MovementContinuity = std::unordered_map<NumericID, std::shared_ptr<IAcceleratingGridViewAction>>;

// Turns the records of one step of the board into the actions that show it. Each action is timed by what those before
// it have booked, and so the order in which they are made is the timing.
class StagePlayback {
public:
    using Stage = std::shared_ptr<const GridResolutionStage>;

    // The first step has none before it, and the last one has no next one.
    StagePlayback(PlaybackContext& board, MappedTimeModel& times, MovementContinuity& continuity, Stage previousStage,
                  Stage stage, Stage nextStage);
    ViewActionList Build();

private:
    template <class Action, class... Args>
    std::shared_ptr<Action> Add(Args&&... args);
    void AddAction(std::shared_ptr<IGridViewAction> action);
    void AddActions(ViewActionList actions);
    // Lets all later actions on these cells wait.
    void BookFrom(std::span<const GridIndex> cells, float time, float duration = 0);

    void HoldSynchronizedCells();
    void AddInputSwap();
    void AddShuffle();
    void AddConveyors();
    void AddRecord(const std::shared_ptr<IResolutionActionData>& record);

    void ShowMovement(const std::shared_ptr<const EntityMovementData>& movement);
    void ShowSpawn(const std::shared_ptr<const EntitySpawnData>& spawn);
    void ShowMerge(const GridEntity& special);
    void ShowTransform(const std::shared_ptr<const EntityTransformedData>& transform);
    void ShowTransforms(const EntityCollectionTransformedData& transforms);
    void ShowRemoval(const std::shared_ptr<const EntityRemovedData>& removal);
    std::shared_ptr<IGridViewAction> ShowExplosion(IOnRemoveAction& effect, const GridEntityPtr& entity);
    void ShowDamage(const GridDamageData& damage);
    void ShowBlastOverEmptyFloor(const GridDamageData& damage);
    bool IsMatched(GridIndex index) const;
    void ShowMatch(const EntityMatchData& match);
    void ShowClaim(const std::shared_ptr<const ClaimedObjectiveData>& claim);
    void ShowDuplicates(const std::shared_ptr<const DuplicateAndClaimEntitiesData>& duplicates);
    void ShowAnimation(const PlayAnimationData& animation);
    void ShowReaction(const PlayDirectionalAnimationReactionData& reaction);
    void HoldEmptyCells();
    void ShowRewards();

    bool FliesToObjective(const ClaimedObjectiveData& claim) const;

    PlaybackContext& m_board;
    MappedTimeModel& m_times;
    MovementContinuity& m_continuity;
    const Stage m_stage;
    const Stage m_nextStage;

    const StageEvents m_events;
    const StagePushes m_pushes;

    ViewActionList m_actions;
    EntitySynchronizationSet m_synchronization;
    std::optional<StageExplosions> m_explosions;         // from the first record on
    std::unordered_map<NumericID, float> m_firingTimes;  // of the special tokens that have been shown
    std::unordered_set<GridIndex> m_shownMerges;
    bool m_hasMatchSound = false;
};

}  // namespace Velmora::Grid
