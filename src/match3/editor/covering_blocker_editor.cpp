/*
 * Keeps the order numbers of covering blocker pieces and the tiles below them in step with their
 * groups. A piece gets its number once it is on the grid, and a tile takes the group of the piece
 * on its cell. Moving a piece to another group combines both: the old ground goes, the piece is
 * renumbered, and new ground is laid.
 */
#include "match3/editor/covering_blocker_editor.h"

#include <algorithm>

namespace Velmora::LevelEditor {

using Grid::GridEntity;
using Grid::GridEntityPropertyType;
using Grid::GridIndex;

namespace {

constexpr const char* k_piece = "CoveringBlocker";
constexpr const char* k_tile = "CoveringBlockerTile";

}  // namespace

std::optional<std::int32_t> CoveringBlockerEditor::GroupOf(const GridEntity& entity) {
    return m_grid.Model().TryGetProperty<std::int32_t>(GridEntityPropertyType::GroupID, entity.ID());
}

// With orders 0, 1 and 2 in the group the result is 3, in an empty group 0. The piece to be
// numbered already stands on the grid, so it is left out.
std::int32_t CoveringBlockerEditor::NextOrder(std::int32_t group, const GridEntity& except) {
    std::int32_t order = 0;
    for (const GridEntity* entity : m_grid.Model().GridEntities()) {
        if (entity->GridEntityTemplateID() != k_piece || GroupOf(*entity) != group || *entity == except) continue;
        const auto own = m_grid.Model().GetProperty<std::int32_t>(GridEntityPropertyType::GroupOrder, entity->ID());
        order = std::max(order, own + 1);
    }
    return order;
}

void CoveringBlockerEditor::AddPiece(const Pattern& pattern, GridIndex cell) {
    if (m_grid.FindAt(cell, k_piece)) return;
    m_grid.ClearOutExistingEntitiesAtThisLocation(cell, pattern.id);
    const GridEntity& piece = m_grid.Add(GridEditor::MovedTo(pattern, cell));
    if (const auto group = GroupOf(piece))
        m_grid.Set(piece.ID(), GridEntityPropertyType::GroupOrder, NextOrder(*group, piece));
}

void CoveringBlockerEditor::AddTile(const Pattern& pattern, GridIndex cell) {
    if (m_grid.FindAt(cell, k_tile)) return;
    const GridEntity* piece = m_grid.FindAt(cell, k_piece);
    const auto group = piece ? GroupOf(*piece) : std::nullopt;
    // A group's existing tile is spread over the cell instead of adding a second one.
    if (group) {
        for (const GridEntity* entity : m_grid.Model().GridEntities()) {
            if (entity->GridEntityTemplateID() == k_tile && GroupOf(*entity) == group)
                return m_grid.Spread(entity->ID(), cell);
        }
    }
    const GridEntity& tile = m_grid.Add(GridEditor::MovedTo(pattern, cell));
    if (group) m_grid.Set(tile.ID(), GridEntityPropertyType::GroupID, *group);
}

void CoveringBlockerEditor::MoveToGroup(const GridEntity& piece, std::int32_t group) {
    const GridIndex cell = piece.Origin();
    // Must go first, since AddTile does nothing where a tile lies. The new GroupID must be set
    // before AddTile too, which reads it from the piece.
    if (const GridEntity* tile = m_grid.FindAt(cell, k_tile)) m_grid.TakeCell(tile->ID(), cell);
    m_grid.Set(piece.ID(), GridEntityPropertyType::GroupID, group);
    m_grid.Set(piece.ID(), GridEntityPropertyType::GroupOrder, NextOrder(group, piece));
    AddTile({{cell}, k_tile, {}}, cell);
}

}  // namespace Velmora::LevelEditor
