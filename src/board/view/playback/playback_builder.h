#pragma once

#include "board/play/board_view_interfaces.h"
#include "board/view/playback/grid_director.h"
#include "board/view/playback/stage_playback.h"

namespace Velmora::Grid {

// Takes the finished steps of a board as they come, and gives the director what the player shall see of them.
class PlaybackBuilder {
public:
    PlaybackBuilder(PlaybackContext& board, GridDirector& director, MappedTimeModel& times)
        : m_board(board), m_director(director), m_times(times) {}

    void AddSteps(const StagesToShow& steps);
    // Shows why a move came to nothing. Only once the board has stopped working on it.
    void ShowInputFeedback(GridResolver& resolver);

    // Whether everything that followed the last move was queued.
    bool IsComplete() const { return m_isComplete; }
    // Whether nothing more will vanish or change: what is still to come only falls into its place, and keeps the cells
    // busy that it needs. From here on the player sees what can be matched.
    bool IsSettled() const { return m_isComplete && m_director.CurrentPlaybackTime() >= m_lastChangeTime; }
    // The board as it stands at the end of what was queued; none before the first step.
    const GridResolutionStage* LastStage() const { return m_stages.empty() ? nullptr : m_stages.back().get(); }

private:
    void StartPlayback(bool followsMove);
    void AddDebugMarkers(const StagesToShow::Stages::value_type& stage, ViewActionList& actions) const;
    void QueueNow(std::shared_ptr<IGridViewAction> action);

    PlaybackContext& m_board;
    GridDirector& m_director;
    MappedTimeModel& m_times;
    StagesToShow::Stages m_stages;
    std::size_t m_builtCount = 0;
    bool m_isComplete = true;
    float m_lastChangeTime = 0;
    MovementContinuity m_continuity;
};

}  // namespace Velmora::Grid
