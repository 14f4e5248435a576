#pragma once

#include <unordered_map>

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"
#include "board/view/playback/stage_events.h"
#include "board/view/playback/stagger.h"

namespace Velmora::Grid {

// The special tokens that go off in one step of the board: when each of them begins to, and when what they hit reacts.
// A piece that several of them reach goes with the first.
class StageExplosions {
public:
    // Once everything is booked that comes before them. None begins too early for what it hits to be in its place.
    StageExplosions(const PlaybackContext& board, const MappedTimeModel& times, const StageEvents& events,
                    const GridResolutionStage& stage);

    // None for matches, and for whatever else hits cells without going off.
    const Explosion* Find(NumericID source) const;
    // Nothing can fall into the cell of a token that has yet to go off.
    bool HasSourceAt(GridIndex index) const;
    // When the explosions reach a cell.
    float TimeAt(GridIndex index) const { return m_reactions.Get(index); }

private:
    using Blasts = std::vector<StaggerDataParameters>;
    void Plan(const GridEntity& source, const TokenPlaybackInformation& playback, const Blasts& blasts,
              const MappedTimeModel& times, const StageEvents& events);
    // The pieces that it hits or changes.
    std::vector<GridIndex> FindVictims(const GridEntity& source) const;

    const IGridLayout& m_layout;
    const GridResolutionStage& m_stage;
    std::unordered_map<NumericID, Explosion> m_explosions;
    StaggerValues m_reactions;
};

}  // namespace Velmora::Grid
