#pragma once

#include <functional>
#include <vector>

#include "board/view/playback/grid_view_action.h"

namespace Velmora::Grid {

// Plays a board's view actions: each begins at its time, is updated every frame and ends. When the player moves while a
// playback still runs, what has begun finishes on its own clock beside the new one.
class GridDirector {
public:
    int CurrentStageIndex() const { return m_currentStageIndex; }
    float CurrentPlaybackTime() const { return m_currentPlaybackTime; }
    float PlaybackSpeedMultiplier = 1;

    // Starts the clock anew; what was queued before goes on with it.
    void InitializePlayback();
    // New actions go before those that wait for the same moment.
    void QueuePlaybackActions(ViewActionList actions);
    // Drops what belongs to steps that have not begun, and lets the rest finish beside the next playback. The caller
    // takes the dropped ones out of the time model.
    ViewActionList RemoveFutureStageActionsFromQueue();
    void Update(float deltaTime);

    bool HasIncompleteActions() const { return !m_queuedActions.empty() || !m_runningActions.empty(); }
    // Also counts what is left of earlier playbacks.
    bool IsPlaying() const { return HasIncompleteActions() || !m_leftoverActions.empty(); }
    // Whether a step is still to begin.
    bool HasFutureStages() const;
    // Ends running actions before their time.
    void FinishActions(const std::function<bool(const IGridViewAction&)>& matches);

private:
    struct Playback {
        ViewActionList queued;
        ViewActionList running;
        float timeOffset = 0;  // added to the director's time
    };

    static void ProcessViewActions(ViewActionList& running, float time);
    // Gives the highest step that began.
    static int RunQueuedActionsUntilTime(ViewActionList& queued, ViewActionList& running, float time);

    int m_currentStageIndex = 0;
    float m_currentPlaybackTime = 0;
    ViewActionList m_queuedActions;  // by their time
    ViewActionList m_runningActions;
    std::vector<Playback> m_leftoverActions;
};

}  // namespace Velmora::Grid
