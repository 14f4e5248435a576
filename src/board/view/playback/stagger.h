#pragma once

#include <limits>
#include <span>
#include <vector>

#include "board/model/grid_connections.h"
#include "board/resolution/damage_data.h"
#include "board/view/playback/token_playback_information.h"

namespace Velmora::Grid {

// How long after an explosion each cell reacts, so that the reaction runs over the board instead of happening at once.
class StaggerValues {
public:
    explicit StaggerValues(const IGridLayout& layout);

    // 0 for a cell that nothing has reached.
    float Get(GridIndex index) const;
    // Where several explosions reach a cell, the earliest counts, or the latest.
    void SetStaggerTimeAtIndex(GridIndex index, float time, bool useLatestStaggerTime = false);

private:
    static constexpr float k_unset = std::numeric_limits<float>::max();

    std::int32_t m_width, m_height;
    CellTable<float> m_times;
};

// One explosion: where it came from and what it hit.
struct StaggerDataParameters {
    NumericID sourceEntityID;
    GridIndex sourceGridIndex;
    std::vector<GridIndex> damagedIndices;
    GridDamageData::Rays orderedIndices;
};

// How long after its beginning a wave from the source reaches the cell.
float ManhattanTiming(GridIndex source, GridIndex cell, const StaggerInformation& information);

// Works out the delays of all cells that one explosion hits. `sourceOrigin` is where the exploding piece stands.
void CalculateStaggerTime(StaggerValues& values, const StaggerInformation& information,
                          const StaggerDataParameters& parameters, GridIndex sourceOrigin);

}  // namespace Velmora::Grid
