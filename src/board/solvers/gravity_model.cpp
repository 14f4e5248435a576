/*
 * Works out for each cell where its contents fall or slide, which neighbours feed it, and which
 * moves walls close. The order matters: first the directions are set, then
 * GenerateConnectedDirectionData derives the feeders from them, and then tunnels redirect single
 * links. Lookups ask the tunnels before the layout, so a tunnel takes precedence over the
 * neighbour in the same direction. Closed moves are not stored here but appended to the caller's
 * list.
 */
#include "board/solvers/gravity_model.h"

#include <algorithm>

#include "board/rules/rule_runner.h"

namespace Velmora::Grid {

using GravityDefs::DirectionList;
using GravityDefs::GravityData;
using GravityDefs::GravityTunnelData;
using GravityDefs::InterGridIndexPathData;

namespace GravityDefs {

MappedGravityTunnels::MappedGravityTunnels(const IGridLayout& layout)
    : m_entrances(layout.Width(), layout.Height()), m_exits(layout.Width(), layout.Height()) {}

void MappedGravityTunnels::AddTunnel(NumericID entityID, Direction directionBegin, Direction directionEnd,
                                     GridIndex entrance, GridIndex exit) {
    // Both ends share one record, so either cell leads to the whole tunnel.
    m_entrances[entrance] = m_exits[exit] =
        std::make_shared<const GravityTunnelData>(entityID, directionBegin, directionEnd, entrance, exit);
}

const GravityTunnelData* MappedGravityTunnels::TryGetEntranceInDirection(GridIndex index, Direction direction) const {
    const Tunnel& tunnel = m_entrances[index];
    return tunnel && tunnel->DirectionBegin() == direction ? tunnel.get() : nullptr;
}

const GravityTunnelData* MappedGravityTunnels::TryGetExitInDirection(GridIndex index, Direction direction) const {
    const Tunnel& tunnel = m_exits[index];
    return tunnel && tunnel->DirectionEnd() == direction ? tunnel.get() : nullptr;
}

bool InterGridIndexPathData::ContainsDirectionFromSource(GridIndex source, Direction direction) const {
    return source == m_srcIndex && std::find(m_directions.begin(), m_directions.end(), direction) != m_directions.end();
}

}  // namespace GravityDefs

// The tables read the layout through m_layout, since the parameter has been moved from by then;
// this relies on m_layout being declared before them.
GravityModel::GravityModel(std::shared_ptr<const IGridLayout> layout)
    : m_layout(std::move(layout)), m_allGravityData(m_layout->Width(), m_layout->Height()), m_tunnels(*m_layout) {}

// The list of feeders starts empty, so whoever replaces a cell's data has to carry it over or
// generate it again.
GravityData GravityModel::MakeGravityData(Direction direction) const {
    return {direction,
            {GridLayoutUtils::RotateDirection(*m_layout, direction, RotationDirection::Clockwise),
             GridLayoutUtils::RotateDirection(*m_layout, direction, RotationDirection::CounterClockwise)},
            {}};
}

void GravityModel::ApplyPrevailingGravityDirection(Direction direction) {
    for (const GridIndex index : m_layout->GridIndices()) SetGravityDirectionAtGridIndex(index, direction);
}

void GravityModel::SetGravityDirectionAtGridIndex(GridIndex index, Direction direction) {
    m_allGravityData[index] = MakeGravityData(direction);
}

void GravityModel::InvokeEntityRulesForGravity(GridResolver& resolver, const GridEntityModel& entityModel) {
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, entityModel, GridEntityRuleID::AppliesGravity);
    // Has to stand between the two rules: setting a direction wipes the cell's feeders, and a
    // tunnel edits feeders that must already be there.
    GenerateConnectedDirectionData();
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, entityModel, GridEntityRuleID::AppliesTunnel);
}

void GravityModel::GenerateConnectedDirectionData() {
    for (const GridIndex index : m_layout->GridIndices()) {
        for (const Direction direction : m_allGravityData[index].OutgoingDirections()) {
            GridIndex fed;
            if (!m_layout->TryGetAdjacentGridIndexInDirection(index, direction, fed)) continue;
            // Stored as seen from the fed cell: one that falls down adds "up" to the cell below
            // it. Nothing is cleared first, so a second run would enter each feeder twice.
            m_allGravityData[fed].incomingDirections.push_back(GridLayoutUtils::InverseDirection(*m_layout, direction));
        }
    }
}

void GravityModel::AddTunnel(const GridEntity& entity, Direction directionBegin, Direction directionEnd) {
    const GridIndex entrance = entity.GridIndices().front(), exit = entity.GridIndices().back();
    m_tunnels.AddTunnel(entity.ID(), directionBegin, directionEnd, entrance, exit);

    GravityData atEntrance = MakeGravityData(directionBegin);
    // Turning the entrance towards the tunnel doesn't change who feeds it.
    atEntrance.incomingDirections = m_allGravityData[entrance].incomingDirections;
    m_allGravityData[entrance] = std::move(atEntrance);

    // What falls into the entrance no longer reaches its neighbour, but the exit.
    GridIndex neighbour;
    if (m_layout->TryGetAdjacentGridIndexInDirection(entrance, directionBegin, neighbour)) {
        DirectionList& incoming = m_allGravityData[neighbour].incomingDirections;
        const auto found =
            std::find(incoming.begin(), incoming.end(), GridLayoutUtils::InverseDirection(*m_layout, directionBegin));
        // The entry is missing if the entrance did not fall or slide towards this neighbour when
        // the feeders were generated.
        if (found != incoming.end()) incoming.erase(found);
    }
    DirectionList& incoming = m_allGravityData[exit].incomingDirections;
    const Direction fromTunnel = GridLayoutUtils::InverseDirection(*m_layout, directionEnd);
    // The cell on that side may have entered the same direction already. For a tunnel that comes
    // out downwards, "up" is then listed once, and TryGetGridIndexFromIncomingDirection resolves
    // it to the entrance instead of the cell above.
    if (std::find(incoming.begin(), incoming.end(), fromTunnel) == incoming.end()) incoming.push_back(fromTunnel);
}

bool GravityModel::TryGetGridIndexInDirection(GridIndex index, Direction direction, GridIndex& target) const {
    if (const GravityTunnelData* tunnel = m_tunnels.TryGetEntranceInDirection(index, direction)) {
        target = tunnel->DstIndex();
        return true;
    }
    return m_layout->TryGetAdjacentGridIndexInDirection(index, direction, target);
}

bool GravityModel::TryGetGridIndexFromIncomingDirection(GridIndex index, Direction incomingDirection, GridIndex& source,
                                                        Direction& sourceDirection) const {
    // Set even when no source is found. If the cell is fed from above, the entity leaves its
    // source downwards, unless a tunnel comes out here: then it leaves in the direction in which
    // the tunnel is entered.
    sourceDirection = GridLayoutUtils::InverseDirection(*m_layout, incomingDirection);
    if (const GravityTunnelData* tunnel = m_tunnels.TryGetExitInDirection(index, sourceDirection)) {
        source = tunnel->SrcIndex();
        sourceDirection = tunnel->DirectionBegin();
        return true;
    }
    return m_layout->TryGetAdjacentGridIndexInDirection(index, incomingDirection, source);
}

bool GravityModel::IsValidGridIndexInDirection(GridIndex index, Direction direction) const {
    // A tunnel counts without a look at the gravity of its exit; a plain neighbour must not send
    // its own contents back.
    if (m_tunnels.TryGetEntranceInDirection(index, direction)) return true;
    GridIndex neighbour;
    return m_layout->TryGetAdjacentGridIndexInDirection(index, direction, neighbour) &&
           !IsInvalidGravityDirection(neighbour, direction);
}

bool GravityModel::IsInvalidGravityDirection(GridIndex destination, Direction direction) const {
    // The slides count as well as the fall, so two cells can't pass their contents back and forth.
    const auto outgoing = m_allGravityData[destination].OutgoingDirections();
    return std::find(outgoing.begin(), outgoing.end(), GridLayoutUtils::InverseDirection(*m_layout, direction)) !=
           outgoing.end();
}

void GravityModel::CalculateBlockedGridPathsFromEntitiesBetweenIndices(
    const GridEntityList& entities, std::vector<InterGridIndexPathData>& paths) const {
    for (const GridEntity* entity : entities) {
        for (const GridIndex from : entity->GridIndices()) {
            for (const GridIndex to : entity->GridIndices()) {
                // Every pair comes up in both orders, so AddClosedPaths sees each edge once from
                // either side. An entity with a single cell closes nothing.
                if (from != to && m_layout->IsAdjacentGridIndex(from, to))
                    AddClosedPaths(entity->ID(), from, to, paths);
            }
        }
    }
}

void GravityModel::AddClosedPaths(NumericID entityID, GridIndex from, GridIndex to,
                                  std::vector<InterGridIndexPathData>& paths) const {
    const auto isOnBoard = [this](GridIndex index) { return GridLayoutUtils::IsValidCoordinate(*m_layout, index); };
    // A wall on the board's edge has its second cell outside.
    if (!isOnBoard(from) || !isOnBoard(to)) return;
    const Direction direction = m_layout->GetDirectionOfGridIndex(from, to);
    // Read after the check above, because a cell outside the board has no entry in the table.
    const Direction gravity = m_allGravityData[from].gravityDirection;
    if (direction == gravity) {
        const auto outgoing = m_allGravityData[from].OutgoingDirections();
        // A wall below a cell closes its slides along with its fall. All three directions are
        // listed although the path names just the cell below, so a slide is found by its direction
        // from the source, not by its destination.
        paths.emplace_back(entityID, from, to, DirectionList(outgoing.begin(), outgoing.end()));
        return;
    }
    const Direction up = GridLayoutUtils::InverseDirection(*m_layout, gravity);
    // The contents of this cell don't move against their own gravity, so there is nothing to
    // close.
    if (direction == up) return;

    // Side by side: nothing slides across the edge from above, nor down past it.
    GridIndex above;
    if (m_layout->TryGetAdjacentGridIndexInDirection(from, up, above)) {
        // With gravity down and a wall between a left and a right cell, this closes the slide from
        // above the left one into the right one. The pair in reverse order closes the mirrored
        // slide if the gravity is the same there.
        paths.emplace_back(entityID, above, to, DirectionList{m_layout->GetDirectionOfGridIndex(above, to)});
    }
    GridIndex below;
    // Where both cells fall the same way, the slide from beside the wall to the cell below its
    // other side stays open; it is closed when their gravities differ.
    if (m_allGravityData[to].gravityDirection != gravity &&
        m_layout->TryGetAdjacentGridIndexInDirection(to, gravity, below)) {
        paths.emplace_back(entityID, from, below, DirectionList{m_layout->GetDirectionOfGridIndex(from, below)});
    }
}

}  // namespace Velmora::Grid
