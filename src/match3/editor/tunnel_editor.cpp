/*
 * Builds tunnels cell by cell under the brush and teleporters from two taps, each as a single
 * entity that spreads over its cells. Between calls only IDs are kept and looked up again, so an
 * entity that has gone meanwhile simply makes the next cell start a new one. A tunnel's cells stay
 * in the order of drawing, from which its two directions are worked out.
 */
#include "match3/editor/tunnel_editor.h"

#include <algorithm>

namespace Velmora::LevelEditor {

using Grid::Direction;
using Grid::GridEntity;
using Grid::GridEntityPropertyType;
using Grid::GridEntityPtr;
using Grid::GridEntityRuleID;
using Grid::GridIndex;

bool TunnelEditor::IsStrokeComplete() {
    const GridEntity* tunnel = m_tunnel ? m_grid.Model().Get(*m_tunnel) : nullptr;
    return !tunnel || tunnel->GridIndices().size() >= k_shortestTunnel;
}

void TunnelEditor::DrawTunnel(const Pattern& pattern, GridIndex cell) {
    const GridEntity* tunnel = m_tunnel ? m_grid.Model().Get(*m_tunnel) : nullptr;
    if (!tunnel) {
        m_tunnel = m_grid.Add(GridEditor::MovedTo(pattern, cell)).ID();
        return;
    }
    // Copied before the tunnel spreads, as it names the end that is about to become the inside.
    const GridIndex last = tunnel->GridIndices().back();
    if (tunnel->Covers(cell) || !m_grid.Layout().IsAdjacentGridIndex(last, cell)) return;
    m_grid.Spread(*m_tunnel, cell);
    FollowPath(*tunnel);
    // The entry and the newest cell keep what stands on them. After A, B and C the size is 3 and B
    // is cleared; after A and B it is 2 and A is left alone.
    if (tunnel->GridIndices().size() > 2) ClearInside(*tunnel, last);
    // Pieces come out onto floor.
    if (!m_grid.FindAt(cell, "BoardTile")) m_grid.Add({{cell}, "BoardTile", {}});
}

void TunnelEditor::ClearInside(const GridEntity& tunnel, GridIndex cell) {
    for (const GridEntityPtr& entity : m_grid.EntitiesAt(cell)) {
        if (*entity != tunnel && entity->GridEntityTemplateID() != "Gap") m_grid.Erase(*entity, cell);
    }
}

// Needs at least two cells, since each direction is taken from a pair of neighbours.
void TunnelEditor::FollowPath(const GridEntity& tunnel) {
    const auto cells = tunnel.GridIndices();
    const Grid::IGridLayout& layout = m_grid.Layout();
    SetDirections(tunnel, layout.GetDirectionOfGridIndex(cells[0], cells[1]),
                  layout.GetDirectionOfGridIndex(cells[cells.size() - 2], cells.back()));
}

void TunnelEditor::SetDirections(const GridEntity& entity, Direction begin, Direction end) {
    m_grid.Set(entity.ID(), GridEntityPropertyType::DirectionBegin, begin);
    m_grid.Set(entity.ID(), GridEntityPropertyType::DirectionEnd, end);
}

void TunnelEditor::AddTeleporter(const Pattern& pattern, GridIndex cell) {
    if (m_grid.FindAt(cell, pattern.id)) return;
    const GridEntity* teleporter = m_teleporter ? m_grid.Model().Get(*m_teleporter) : nullptr;
    if (!teleporter) {
        m_teleporter = m_grid.Add(GridEditor::MovedTo(pattern, cell)).ID();
        return;
    }
    m_grid.Spread(*m_teleporter, cell);
    SetDirections(*teleporter, m_grid.GetDirectionForIndex(teleporter->Origin()), m_grid.GetDirectionForIndex(cell));
    // Forgotten once it has its exit, so that the next tap places a new entry.
    m_teleporter.reset();
}

void TunnelEditor::CutTunnel(const GridEntity& tunnel, GridIndex cell) {
    const auto cells = tunnel.GridIndices();
    // A copy, because the tunnel loses cells in the loop below. The given cell must belong to the
    // tunnel, and it stays as the new exit.
    const std::vector<GridIndex> behind(std::find(cells.begin(), cells.end(), cell) + 1, cells.end());
    // Of five cells, a cut at the third leaves 5 - 2 = 3 and the tunnel lives; at the second it
    // leaves 2 and the tunnel goes.
    if (cells.size() - behind.size() < k_shortestTunnel) return m_grid.RemoveEntity(tunnel.ID());
    for (const GridIndex rest : behind) m_grid.TakeCell(tunnel.ID(), rest);
    FollowPath(tunnel);
}

}  // namespace Velmora::LevelEditor
