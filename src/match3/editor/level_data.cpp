/*
 * Keeps the current index within the boards while they are exchanged, added or removed, and tells
 * listeners of the board that shows, except in SetGrids.
 */
#include "match3/editor/level_data.h"

#include <algorithm>

namespace Velmora::LevelEditor {

void LevelData::SetCurrentGridIndex(int index) {
    index = std::clamp(index, 0, GridCount() - 1);
    // With three boards, 7 becomes 2; if 2 was current already, nobody is told.
    if (index == std::exchange(m_currentGridIndex, index)) return;
    OnGridIndexChangedEvent.Raise(index);
}

void LevelData::SetGrids(std::vector<GridData> grids) {
    m_grids = std::move(grids);
    m_currentGridIndex = 0;
}

void LevelData::InsertNewGrid(GridData grid) {
    m_grids.insert(m_grids.begin() + m_currentGridIndex + 1, std::move(grid));
    SetCurrentGridIndex(m_currentGridIndex + 1);
}

void LevelData::RemoveCurrentGrid() {
    if (GridCount() < 2) return;
    m_grids.erase(m_grids.begin() + m_currentGridIndex);
    // Removing the last of three boards moves the index from 2 to 1; otherwise the next board
    // slides into the same number.
    m_currentGridIndex = std::min(m_currentGridIndex, GridCount() - 1);
    // Another board shows, whether or not its number is new.
    OnGridIndexChangedEvent.Raise(m_currentGridIndex);
}

}  // namespace Velmora::LevelEditor
