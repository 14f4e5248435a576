#pragma once

#include "match3/editor/grid_editor.h"

namespace Velmora::LevelEditor {

// Draws tunnels in one stroke from their entry to their exit, and places teleporters with two taps.
class TunnelEditor {
public:
    explicit TunnelEditor(GridEditor& grid) : m_grid(grid) {}

    void BeginStroke() { m_tunnel.reset(); }
    // False when the stroke has left a tunnel that is too short to lead anywhere.
    bool IsStrokeComplete();

    // The next cell of the stroke. Cells that don't touch the last one are passed over.
    void DrawTunnel(const Pattern& pattern, Grid::GridIndex cell);
    // The entry, or the exit of the one that waits for it.
    void AddTeleporter(const Pattern& pattern, Grid::GridIndex cell);
    // The cells behind this one go, and the whole tunnel when too little is left.
    void CutTunnel(const Grid::GridEntity& tunnel, Grid::GridIndex cell);

private:
    static constexpr std::size_t k_shortestTunnel = 3;

    void ClearInside(const Grid::GridEntity& tunnel, Grid::GridIndex cell);
    void SetDirections(const Grid::GridEntity& entity, Grid::Direction begin, Grid::Direction end);
    void FollowPath(const Grid::GridEntity& tunnel);

    GridEditor& m_grid;
    std::optional<NumericID> m_tunnel;      // under the brush
    std::optional<NumericID> m_teleporter;  // waits for its exit
};

}  // namespace Velmora::LevelEditor
