#pragma once

#include <array>
#include <memory>
#include <vector>

#include <boost/container/small_vector.hpp>

#include "board/model/grid_connections.h"
#include "board/model/grid_entity_model.h"
#include "board/model/grid_layout.h"

namespace Velmora::Grid {

class GridResolver;

namespace GravityDefs {

using DirectionList = boost::container::small_vector<Direction, 8>;

// Where the contents of a cell fall, and where they come from.
struct GravityData {
    Direction gravityDirection = Direction::Right;
    // Where they slide when they can't fall: one step clockwise, then one counter-clockwise.
    std::array<Direction, 2> cascadeDirections{};
    // Towards the neighbours that may feed this cell.
    DirectionList incomingDirections;

    // The fall, then the two slides.
    std::array<Direction, 3> OutgoingDirections() const {
        return {gravityDirection, cascadeDirections[0], cascadeDirections[1]};
    }
};

// Whatever falls into a tunnel's entrance comes out at its exit.
class GravityTunnelData {
public:
    GravityTunnelData(NumericID entityID, Direction directionBegin, Direction directionEnd, GridIndex srcIndex,
                      GridIndex dstIndex)
        : m_entityID(entityID),
          m_directionBegin(directionBegin),
          m_directionEnd(directionEnd),
          m_srcIndex(srcIndex),
          m_dstIndex(dstIndex) {}
    NumericID EntityID() const { return m_entityID; }
    Direction DirectionBegin() const { return m_directionBegin; }  // in which entities enter
    Direction DirectionEnd() const { return m_directionEnd; }      // in which they come out
    GridIndex SrcIndex() const { return m_srcIndex; }
    GridIndex DstIndex() const { return m_dstIndex; }

private:
    NumericID m_entityID;
    Direction m_directionBegin;
    Direction m_directionEnd;
    GridIndex m_srcIndex;
    GridIndex m_dstIndex;
};
using Tunnel = std::shared_ptr<const GravityTunnelData>;

// The tunnels by the cells where they begin and end.
class MappedGravityTunnels {
public:
    explicit MappedGravityTunnels(const IGridLayout& layout);
    void AddTunnel(NumericID entityID, Direction directionBegin, Direction directionEnd, GridIndex entrance,
                   GridIndex exit);

    // None without a tunnel at the cell, or when it leads in another direction.
    const Tunnel& TryGetEntrance(GridIndex index) const { return m_entrances[index]; }
    const Tunnel& TryGetExit(GridIndex index) const { return m_exits[index]; }
    const GravityTunnelData* TryGetEntranceInDirection(GridIndex index, Direction direction) const;
    const GravityTunnelData* TryGetExitInDirection(GridIndex index, Direction direction) const;

private:
    CellTable<Tunnel> m_entrances;
    CellTable<Tunnel> m_exits;
};

// Moves that something between two cells, such as a wall, makes impossible.
class InterGridIndexPathData {
public:
    InterGridIndexPathData(NumericID entityID, GridIndex srcIndex, GridIndex dstIndex, DirectionList directions)
        : m_entityID(entityID), m_srcIndex(srcIndex), m_dstIndex(dstIndex), m_directions(std::move(directions)) {}
    NumericID EntityID() const { return m_entityID; }
    GridIndex SrcIndex() const { return m_srcIndex; }
    GridIndex DstIndex() const { return m_dstIndex; }
    const DirectionList& Directions() const { return m_directions; }  // closed ones, from the source

    bool CrossesInterGridPath(GridIndex source, GridIndex destination) const {
        return source == m_srcIndex && destination == m_dstIndex;
    }
    bool ContainsDirectionFromSource(GridIndex source, Direction direction) const;

private:
    NumericID m_entityID;
    GridIndex m_srcIndex;
    GridIndex m_dstIndex;
    DirectionList m_directions;
};

}  // namespace GravityDefs

// Tells for every cell of a board in which direction its contents fall and slide, and which cells feed it. Made with
// the board and only read afterwards.
class GravityModel {
public:
    explicit GravityModel(std::shared_ptr<const IGridLayout> layout);

    void ApplyPrevailingGravityDirection(Direction direction);
    // Forgets who feeds the cell: see GenerateConnectedDirectionData.
    void SetGravityDirectionAtGridIndex(GridIndex index, Direction direction);
    // Lets the entities of the board turn the gravity of their cells and dig their tunnels.
    void InvokeEntityRulesForGravity(GridResolver& resolver, const GridEntityModel& entityModel);
    // Finds out who feeds whom. Once for each board.
    void GenerateConnectedDirectionData();
    // From the entity's first cell to its last.
    void AddTunnel(const GridEntity& entity, Direction directionBegin, Direction directionEnd);

    // Where something goes that leaves the cell in this direction: through a tunnel or to the neighbour.
    bool TryGetGridIndexInDirection(GridIndex index, Direction direction, GridIndex& target) const;
    // Who feeds the cell from there, and in which direction the fed entity leaves it.
    bool TryGetGridIndexFromIncomingDirection(GridIndex index, Direction incomingDirection, GridIndex& source,
                                              Direction& sourceDirection) const;
    bool IsValidGridIndexInDirection(GridIndex index, Direction direction) const;
    // Whether the destination's own gravity points back.
    bool IsInvalidGravityDirection(GridIndex destination, Direction direction) const;

    const CellTable<GravityDefs::GravityData>& AllGravityData() const { return m_allGravityData; }
    const GravityDefs::MappedGravityTunnels& Tunnels() const { return m_tunnels; }
    const IGridLayout& Layout() const { return *m_layout; }

    // The moves that entities between cells close, appended to the list.
    void CalculateBlockedGridPathsFromEntitiesBetweenIndices(
        const GridEntityList& entities, std::vector<GravityDefs::InterGridIndexPathData>& paths) const;

private:
    GravityDefs::GravityData MakeGravityData(Direction direction) const;
    void AddClosedPaths(NumericID entityID, GridIndex from, GridIndex to,
                        std::vector<GravityDefs::InterGridIndexPathData>& paths) const;

    std::shared_ptr<const IGridLayout> m_layout;
    CellTable<GravityDefs::GravityData> m_allGravityData;
    GravityDefs::MappedGravityTunnels m_tunnels;
};

}  // namespace Velmora::Grid
