#pragma once

#include "match3/editor/grid_editor.h"

namespace Velmora::LevelEditor {

// Numbers the pieces of covering blockers as they are painted, group by group, and lays one tile of the group below
// them.
class CoveringBlockerEditor {
public:
    explicit CoveringBlockerEditor(GridEditor& grid) : m_grid(grid) {}

    // With a GroupID in the pattern, the piece comes behind the others of its group.
    void AddPiece(const Pattern& pattern, Grid::GridIndex cell);
    // Belongs to the group of the piece that stands here.
    void AddTile(const Pattern& pattern, Grid::GridIndex cell);
    // Behind the others there, with the ground below it.
    void MoveToGroup(const Grid::GridEntity& piece, std::int32_t group);

private:
    std::optional<std::int32_t> GroupOf(const Grid::GridEntity& entity);
    std::int32_t NextOrder(std::int32_t group, const Grid::GridEntity& except);

    GridEditor& m_grid;
};

}  // namespace Velmora::LevelEditor
