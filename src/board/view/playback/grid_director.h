#pragma once

#include <functional>
#include <vector>

#include "board/view/playback/grid_view_action.h"

namespace Velmora::Grid {

// Plays a board's view actions: each begins at its time, is updated every frame and ends. When the player moves while a
// playback still runs, all of that goes on by its own clock beside the new one.
class GridDirector {
public:
    float CurrentPlaybackTime() const { return m_currentPlaybackTime; }
    float PlaybackSpeedMultiplier = 1;

    // Starts the clock anew.
    void InitializePlayback();
    // New actions go before those that wait for the same moment.
    void QueuePlaybackActions(ViewActionList actions);
    void Update(float deltaTime);

    bool IsPlaying() const { return !m_playback.IsOver() || !m_leftoverActions.empty(); }
    // Ends running actions before their time.
    void FinishActions(const std::function<bool(const IGridViewAction&)>& matches);

private:
    struct Playback {
        ViewActionList queued;  // by their time
        ViewActionList running;
        float timeOffset = 0;  // added to the director's time

        bool IsOver() const { return queued.empty() && running.empty(); }
        void Update(float time);
    };

    float m_currentPlaybackTime = 0;
    Playback m_playback;
    std::vector<Playback> m_leftoverActions;
};

}  // namespace Velmora::Grid
