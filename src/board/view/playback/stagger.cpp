/*
 * Turns the stagger settings of an explosion into a delay for each cell that it hits.
 * CalculateStaggerTime picks the path by type: some types write nothing, queues and arms need the
 * whole list or its rays, and the rest get their time cell by cell from TimeOfCell. All results go
 * through SetStaggerTimeAtIndex, which settles what happens when a cell is reached twice. One
 * StaggerValues can thus collect several explosions, and should be read once they are all in.
 */
#include "board/view/playback/stagger.h"

#include <algorithm>
#include <cmath>

namespace Velmora::Grid {

namespace {

using engine::Vec2;

float Distance(GridIndex a, GridIndex b) { return (b - a).ToVector2().Length(); }

// Between two directions, in degrees; 0 for one without length.
float AngleBetween(Vec2 a, Vec2 b) {
    const float lengths = a.Length() * b.Length();
    // Rounding can take the quotient slightly past 1, where acos would give NaN, hence the clamp.
    return lengths > 0 ? std::acos(std::clamp((a.x * b.x + a.y * b.y) / lengths, -1.0f, 1.0f)) * 57.29578f : 0;
}

float LogarithmicTiming(float distance, const StaggerInformation& information) {
    // The source cell gets 0 whatever the offset is. With magnitude 0.2 and offset 1, distance 3
    // gives 0.2 * ln 4, about 0.28.
    return distance > 0 ? information.logMagnitude * std::log(information.logOffset + distance) : 0;
}

void CalculateQueue(StaggerValues& values, const StaggerInformation& information,
                    const StaggerDataParameters& parameters, bool farthestFirst) {
    std::vector<GridIndex> cells = parameters.damagedIndices;
    // Stable, so that cells at the same distance keep their order in the damage list.
    std::stable_sort(cells.begin(), cells.end(), [&](GridIndex a, GridIndex b) {
        const float toA = Distance(parameters.sourceGridIndex, a), toB = Distance(parameters.sourceGridIndex, b);
        return farthestFirst ? toA > toB : toA < toB;
    });
    for (std::size_t i = 0; i < cells.size(); ++i) {
        // The delay grows by rank, not by distance: with step 0.1 and delay 0.5, the third cell
        // gets 0.7. A cell that already has a time keeps the later one.
        values.SetStaggerTimeAtIndex(cells[i], information.stepTime * static_cast<float>(i) + information.delay, true);
    }
}

// The arms of a cross run one after the other.
void CalculateArms(StaggerValues& values, const StaggerInformation& information,
                   const StaggerDataParameters& parameters) {
    for (const auto& ray : parameters.orderedIndices) {
        float armDelay = 0;
        if (ray.direction == Direction::Right || ray.direction == Direction::Left)
            armDelay = information.horizontalManhattanDelay;
        if (ray.direction == Direction::Up || ray.direction == Direction::Down)
            armDelay = information.verticalManhattanDelay;
        for (const GridIndex cell : ray.indices) {
            // Steps count from the first cell of the ray, not from the source. The extra for
            // leaving that cell is added once, however far the arm runs.
            const int steps = GridIndex::ManhattanDistance(ray.indices.front(), cell);
            const float away = steps != 0 ? information.staggerAwayFromOrigin : 0;
            values.SetStaggerTimeAtIndex(
                cell, away + information.startDelay + armDelay + information.stepTime * static_cast<float>(steps));
        }
    }
}

float TimeOfCell(const StaggerInformation& information, const StaggerDataParameters& parameters, GridIndex sourceOrigin,
                 GridIndex cell) {
    const GridIndex source = parameters.sourceGridIndex;
    const Vec2 way = (cell - source).ToVector2();
    switch (information.staggerType) {
        case StaggerType::CartesianDistance: return way.Length() * information.stepTime + information.startDelay;
        case StaggerType::HalfRadial: return AngleBetween({-1, 0}, way) * information.stepTime + information.delay;
        case StaggerType::Logarithmic: return LogarithmicTiming(way.Length(), information) + information.startDelay;
        case StaggerType::LogarithmicFirstThenManhattan:
            // The logarithmic part is the same for all cells of one explosion; only the Manhattan
            // part differs between them.
            return LogarithmicTiming(Distance(sourceOrigin, source), information) + information.startDelay +
                   ManhattanTiming(source, cell, information);
        case StaggerType::Manhattan:
            return ManhattanTiming(source, cell, information) + information.startDelay +
                   (cell == source ? 0 : information.delay);
        case StaggerType::Radial:
            // The factor runs from 180 at (0, 1) through 270 at (1, 0) and 360 at (0, -1) to 450
            // at (-1, 0), and on towards 540.
            return (360 - (way.x >= 0 ? 1.0f : -1.0f) * AngleBetween({0, -1}, way)) * information.stepTime +
                   information.delay;
        case StaggerType::MaxTimeByQuantity: {
            // All cells share this time. Ten cells with step 0.05 and delay 0.1 give 0.6, or 0.4
            // if maxTime is 0.4; a maxTime of 0 sets no limit.
            const float time =
                information.delay + information.stepTime * static_cast<float>(parameters.damagedIndices.size());
            return information.maxTime > 0 ? std::min(time, information.maxTime) : time;
        }
        default: return 0;
    }
}

}  // namespace

float ManhattanTiming(GridIndex source, GridIndex cell, const StaggerInformation& information) {
    // The delay is included even at distance 0.
    return information.stepTime * static_cast<float>(GridIndex::ManhattanDistance(source, cell)) + information.delay;
}

StaggerValues::StaggerValues(const IGridLayout& layout)
    : m_width(layout.Width()), m_height(layout.Height()), m_times(m_width, m_height) {
    // Zero is a real delay, so untouched cells need a mark of their own.
    for (const GridIndex index : layout.GridIndices()) m_times[index] = k_unset;
}

float StaggerValues::Get(GridIndex index) const {
    if (index.x < 0 || index.y < 0 || index.x >= m_width || index.y >= m_height) return 0;
    return m_times[index] == k_unset ? 0 : m_times[index];
}

void StaggerValues::SetStaggerTimeAtIndex(GridIndex index, float time, bool useLatestStaggerTime) {
    if (index.x < 0 || index.y < 0 || index.x >= m_width || index.y >= m_height) return;
    float& stored = m_times[index];
    // The first time has to replace the mark outright, since std::max would keep the mark for
    // good.
    if (stored == k_unset) stored = time;
    else stored = useLatestStaggerTime ? std::max(stored, time) : std::min(stored, time);
}

void CalculateStaggerTime(StaggerValues& values, const StaggerInformation& information,
                          const StaggerDataParameters& parameters, GridIndex sourceOrigin) {
    switch (information.staggerType) {
        case StaggerType::Instant:
        // The values stay as they are, so Get gives 0 unless another explosion has written there.
        case StaggerType::StaggeredFromBoardTopLeft: return;
        case StaggerType::Queue: return CalculateQueue(values, information, parameters, false);
        case StaggerType::ReverseQueue: return CalculateQueue(values, information, parameters, true);
        case StaggerType::XHorizontalThenStaggeredVertical:
        case StaggerType::XVerticalThenStaggeredHorizontal: return CalculateArms(values, information, parameters);
        default: break;
    }
    for (const GridIndex cell : parameters.damagedIndices) {
        // Without the last argument the earliest time wins: a cell reached at 0.3 and 0.2 keeps
        // 0.2.
        values.SetStaggerTimeAtIndex(cell, TimeOfCell(information, parameters, sourceOrigin, cell));
    }
}

}  // namespace Velmora::Grid
