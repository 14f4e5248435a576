#pragma once

#include <unordered_map>
#include <unordered_set>

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"
#include "board/view/playback/stage_events.h"
#include "board/view/playback/stage_pushes.h"
#include "board/view/playback/stagger.h"

namespace Velmora::Grid {

// The last movement of each entity that goes on in the next step, so that it keeps its speed.
using MovementContinuity = std::unordered_map<NumericID, std::shared_ptr<IAcceleratingGridViewAction>>;

// Turns the records of one step of the board into the actions that show it. Each action is timed by what those before
// it have booked, and so the order in which they are made is the timing.
class StagePlayback {
public:
    using Stage = std::shared_ptr<const GridResolutionStage>;

    // The last step has no next one.
    StagePlayback(PlaybackContext& board, MappedTimeModel& times, MovementContinuity& continuity, Stage stage,
                  Stage nextStage);
    ViewActionList Build();

private:
    template <class Action, class... Args>
    std::shared_ptr<Action> Add(Args&&... args);
    void AddAction(std::shared_ptr<IGridViewAction> action);
    void AddActions(ViewActionList actions);
    // Lets all later actions on these cells wait.
    void BookFrom(std::span<const GridIndex> cells, float time, float duration = 0);

    void HoldSynchronizedCells();
    void CalculateStaggers();
    void ReadStagger(const std::vector<StaggerDataParameters>& explosions);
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
    void ShowDamage(const GridDamageData& damage);
    void ShowMatch(const EntityMatchData& match);
    void ShowClaim(const std::shared_ptr<const ClaimedObjectiveData>& claim);
    void ShowDuplicates(const std::shared_ptr<const DuplicateAndClaimEntitiesData>& duplicates);
    void ShowAnimation(const PlayAnimationData& animation);
    void ShowReaction(const PlayDirectionalAnimationReactionData& reaction);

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
    StaggerValues m_stagger;
    std::unordered_set<GridIndex> m_shownMerges;
    bool m_hasMatchSound = false;
};

}  // namespace Velmora::Grid
