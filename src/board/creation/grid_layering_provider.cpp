/*
 * Floods the board's tiles along gravity, breadth first, and stores for each tile how many steps
 * it lies from the nearest entry. The constructor does all the work: it marks the tiles, queues
 * those that no other tile feeds, then walks outwards from them while it keeps track of the
 * largest step count. GetRelativeHeightAtIndex reads the finished table and divides by that
 * largest count.
 */
#include "board/creation/grid_layering_provider.h"

#include <algorithm>
#include <deque>

#include "board/rules/grid_utils.h"
#include "board/solvers/gravity_model.h"

namespace Velmora::Grid {

namespace {

// Whether a tile feeds this one. Entries are fed by none.
bool IsFed(const GravityModel& gravityModel, const CellTable<char>& tiles, GridIndex index) {
    for (const Direction incoming : gravityModel.AllGravityData()[index].incomingDirections) {
        GridIndex source;
        Direction sourceDirection;
        // Finding a source isn't enough: it must be a board tile, or a tile below a gap would not
        // count as an entry.
        if (gravityModel.TryGetGridIndexFromIncomingDirection(index, incoming, source, sourceDirection) &&
            tiles[source])
            return true;
    }
    return false;
}

}  // namespace

// All entries at once, step by step, so that every cell is first reached on its shortest way.
GridLayeringProvider::GridLayeringProvider(const GravityModel& gravityModel, const IGridLayout& layout,
                                           const GridEntityModel& entityModel, const IGridRuleContainer& ruleContainer)
    : m_layoutWidth(layout.Width()),
      m_layoutHeight(layout.Height()),
      m_respectiveHeightData(layout.Width(), layout.Height()) {
    CellTable<char> tiles(layout.Width(), layout.Height());
    for (const GridIndex index : layout.GridIndices())
        tiles[index] = GridUtils::IsBoardTile(entityModel, ruleContainer, index);

    std::deque<GridIndex> reached;
    for (const GridIndex index : layout.GridIndices()) {
        if (tiles[index] && !IsFed(gravityModel, tiles, index)) reached.push_back(index);
    }
    CellTable<char> known(layout.Width(), layout.Height());
    // Cells are marked when queued, not when taken out, so each is queued at most once and the
    // loop ends even where gravity runs in a circle.
    for (const GridIndex index : reached) known[index] = true;
    for (; !reached.empty(); reached.pop_front()) {
        const GridIndex index = reached.front();
        for (const Direction direction : gravityModel.AllGravityData()[index].OutgoingDirections()) {
            GridIndex target;
            if (!gravityModel.TryGetGridIndexInDirection(index, direction, target) || !tiles[target] || known[target])
                continue;
            known[target] = true;
            m_respectiveHeightData[target] = m_respectiveHeightData[index] + 1;
            m_maxHeightValue = std::max(m_maxHeightValue, m_respectiveHeightData[target]);
            reached.push_back(target);
        }
    }
}

float GridLayeringProvider::GetRelativeHeightAtIndex(GridIndex index) const {
    // A largest count of 0 would make the division 0 by 0. With a largest count of 8, a cell 2
    // steps down gives 0.25.
    if (m_maxHeightValue == 0 || index.x < 0 || index.y < 0 || index.x >= m_layoutWidth || index.y >= m_layoutHeight)
        return 0;
    return static_cast<float>(m_respectiveHeightData[index]) / static_cast<float>(m_maxHeightValue);
}

}  // namespace Velmora::Grid
