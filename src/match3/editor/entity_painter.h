#pragma once

#include "match3/editor/property_editor.h"
#include "match3/editor/tunnel_editor.h"

namespace Velmora::LevelEditor {

// Paints and erases things cell by cell, each kind by its own rules.
class EntityPainter {
public:
    // Tells the designer why something can't be placed.
    engine::Event<const std::string&> OnPlacementRefusedEvent;

    explicit EntityPainter(GridEditor& grid) : m_grid(grid) {}

    void BeginStroke();
    // False when the stroke has made nothing that could stay: take it back.
    bool IsStrokeComplete() { return m_tunnels.IsStrokeComplete(); }

    // The offset leads from the cell to the side that the pointer is nearest to.
    void AddEntityAtIndex(Grid::GridIndex cell, Grid::CoordinateOffset gapOffset, const Pattern& pattern);
    // Everything here that shares a layer with the pattern.
    void RemoveEntityAtIndex(Grid::GridIndex cell, Grid::CoordinateOffset gapOffset, SharedText templateID);
    // As the designer would erase it at each of its cells.
    void RemoveEntity(NumericID id);
    // Of things that stand there already.
    PropertyEditor& Properties() { return m_properties; }

private:
    bool IsAllowedToPlaceEntityAtIndex(const Pattern& pattern, Grid::GridIndex cell);
    bool IsThereAlready(const Pattern& pattern, Grid::GridIndex cell);
    void Place(const Pattern& pattern, Grid::GridIndex cell);
    void AddWallAtIndex(const Pattern& pattern, Grid::GridIndex cell, Grid::CoordinateOffset gapOffset);
    // The cells on both sides, the lower one first. None off the board, and for edges across the stroke: the pointer
    // passes them in the corners of cells.
    std::optional<Grid::GridIndexList> EdgeAt(Grid::GridIndex cell, Grid::CoordinateOffset gapOffset);
    void RemoveWallsAt(SharedText templateID, const Grid::GridIndexList& edge);

    GridEditor& m_grid;
    ConveyorEditor m_conveyors{m_grid};
    CoveringBlockerEditor m_coveringBlockers{m_grid};
    TunnelEditor m_tunnels{m_grid};
    PropertyEditor m_properties{m_grid, m_conveyors, m_coveringBlockers};
    std::optional<bool> m_areWallsUpright;  // in this stroke
};

}  // namespace Velmora::LevelEditor
