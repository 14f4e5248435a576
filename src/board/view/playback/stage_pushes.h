#pragma once

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"
#include "board/view/playback/stage_events.h"
#include "board/view/playback/stage_explosions.h"

namespace Velmora::Grid {

// How the pieces around an explosion, or around a match, give way for a moment. Nobody waits for that.
class StagePushes {
public:
    StagePushes(PlaybackContext& board, const MappedTimeModel& times, const StageEvents& events,
                const GridResolutionStage& stage)
        : m_board(board), m_times(times), m_events(events), m_stage(stage) {}

    ViewActionList FromExplosion(const GridDamageData& damage, const GridEntityView& source,
                                 const StageExplosions& explosions) const;
    ViewActionList FromMatches() const;

private:
    std::size_t ExplosionNumber(const GridDamageData& damage) const;

    PlaybackContext& m_board;
    const MappedTimeModel& m_times;
    const StageEvents& m_events;
    const GridResolutionStage& m_stage;
};

}  // namespace Velmora::Grid
