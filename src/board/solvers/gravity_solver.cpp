/*
 * Decides one pass of gravity moves as a list, without moving anything itself. Each cell of a
 * mover first gets its open directions, which walls, other blockers, fall paths and feeding
 * neighbours then cut down. What is left goes into two queues keyed by target cell, one for falls
 * and one for slides, and Solve works until both are empty. A decided move edits the directions
 * and queues around it, so that others can follow. Mover positions are read as they were at the
 * start, and m_touched marks where that no longer holds.
 */
#include "board/solvers/gravity_solver.h"

#include <algorithm>

namespace Velmora::Grid {

using GravityDefs::GravityResultData;
using GravityDefs::Tunnel;

namespace {

template <class List, class Entry>
bool Contains(const List& list, const Entry& entry) {
    return std::find(list.begin(), list.end(), entry) != list.end();
}
// Does nothing when the entry is missing; the closing steps rely on this, as a direction may
// already be gone for another reason.
template <class List, class Entry>
void RemoveFirst(List& list, const Entry& entry) {
    const auto found = std::find(list.begin(), list.end(), entry);
    if (found != list.end()) list.erase(found);
}

}  // namespace

namespace GravityDefs {

void MoveCandidates::Clear(const IGridLayout& layout) {
    m_sources = CellTable<Sources>(layout.Width(), layout.Height());
    m_orderedCandidates.clear();
}

void MoveCandidates::AddGridIndexToList(GridIndex source, GridIndex target) {
    Sources& sources = m_sources[target];
    if (sources.empty()) m_orderedCandidates.push_back(target);
    if (!Contains(sources, source)) sources.push_back(source);
}

// The target leaves the queue whatever sources remain. With 2 and 3 listed for target 7, removing
// 2 leaves 3 in the table but takes 7 out of the order, and since the list isn't empty, a later
// add doesn't queue 7 again.
void MoveCandidates::RemoveGridIndexFromList(GridIndex source, GridIndex target) {
    Sources& sources = m_sources[target];
    if (!Contains(sources, source)) return;
    RemoveFirst(sources, source);
    RemoveFirst(m_orderedCandidates, target);
}

void MoveCandidates::Remove(GridIndex target) {
    m_sources[target].clear();
    RemoveFirst(m_orderedCandidates, target);
}

}  // namespace GravityDefs

void GravitySolver::Begin() {
    const IGridLayout& layout = Layout();
    m_openDirections = CellTable<OpenCell>(layout.Width(), layout.Height());
    m_fixedBlockers = CellTable<char>(layout.Width(), layout.Height());
    m_isInFallPath = CellTable<char>(layout.Width(), layout.Height());
    m_touched = CellTable<char>(layout.Width(), layout.Height());
    m_fallPaths.clear();
    m_interGridIndexBlockers.clear();
    m_fallingCandidates.Clear(layout);
    m_cascadingCandidates.Clear(layout);
    m_moves.clear();
}

// Starts with each outgoing direction that leads to a valid cell, whatever stands there. hasMover
// stays true when no direction is left, so AddConnections can still open a cell that is shut in
// now.
void GravitySolver::PopulateOpenDirections(const GridEntityList& movers) {
    m_mappedMovers.emplace(Layout(), movers);
    for (const GridEntity* mover : movers) {
        for (const GridIndex index : mover->GridIndices()) {
            OpenCell& cell = m_openDirections[index];
            cell.hasMover = true;
            cell.directions.clear();
            for (const Direction direction : m_gravityModel.AllGravityData()[index].OutgoingDirections()) {
                if (m_gravityModel.IsValidGridIndexInDirection(index, direction)) cell.directions.push_back(direction);
            }
        }
    }
}

// The order matters: the blocked paths must be known before FindFallPaths asks IsClosedBetween,
// the fall paths before slides into them are closed, and fed movers come last because they are
// judged by the directions left to their neighbours.
void GravitySolver::EvaluateMovementBlockers(const GridEntityList& blockers,
                                             const GridEntityList& interGridIndexBlockers,
                                             std::span<const GridIndex> additionalIndices) {
    m_gravityModel.CalculateBlockedGridPathsFromEntitiesBetweenIndices(interGridIndexBlockers,
                                                                       m_interGridIndexBlockers);
    CloseWaysIntoBlockers(blockers);
    FindFallPaths(blockers, additionalIndices);
    CloseWaysThroughWalls();
    CloseSlidesIntoFallPaths();
    KeepFedMoversFromSliding();
}

// A blocker can't enter a cell that another one holds.
void GravitySolver::CloseWaysIntoBlockers(const GridEntityList& blockers) {
    const MappedGridEntities mappedBlockers(Layout(), blockers);
    for (const GridEntity* blocker : blockers) {
        for (const GridIndex index : blocker->GridIndices()) {
            if (!HasOpenDirections(index)) continue;
            // Goes through the gravity data and not the open list, because RemoveFirst erases from
            // that list inside the loop.
            for (const Direction direction : m_gravityModel.AllGravityData()[index].OutgoingDirections()) {
                GridIndex target;
                if (!m_gravityModel.TryGetGridIndexInDirection(index, direction, target)) continue;
                const GridEntity* other = mappedBlockers.At(target);
                // Another cell of the same entity is no obstacle, since all its cells move
                // together.
                if (other && other != blocker) RemoveFirst(m_openDirections[index].directions, direction);
            }
        }
    }
}

// Every cell into which something will fall straight, sooner or later.
void GravitySolver::FindFallPaths(const GridEntityList& blockers, std::span<const GridIndex> additionalIndices) {
    GridEntityList movers = m_mappedMovers->GridEntities();
    std::sort(movers.begin(), movers.end());
    // Blockers that are movers too may make way, so they are not marked as fixed and a fall path
    // runs on through them.
    for (const GridEntity* blocker : blockers) {
        if (std::binary_search(movers.begin(), movers.end(), blocker)) continue;
        for (const GridIndex index : blocker->GridIndices()) m_fixedBlockers[index] = true;
    }
    for (const GridEntity* mover : m_mappedMovers->GridEntities()) {
        for (const GridIndex index : mover->GridIndices()) FollowFallPath(index);
    }
    for (const GridIndex index : additionalIndices) FollowFallPath(index);
}

// Walks along gravity and marks cells until a fixed blocker, a wall, the end of the board or a
// marked cell. With a fixed blocker in cell 1 of a column, a start at 4 marks 4, 3 and 2. Stopping
// at marked cells keeps duplicates out of m_fallPaths.
void GravitySolver::FollowFallPath(GridIndex index) {
    // Captures index by reference, so inside the loop it tests the way out of the cell reached
    // last.
    const auto isClosed = [&] {
        return IsClosedBetween(index, m_gravityModel.AllGravityData()[index].gravityDirection);
    };
    if (m_isInFallPath[index] || m_fixedBlockers[index] || isClosed()) return;
    while (true) {
        m_isInFallPath[index] = true;
        m_fallPaths.push_back(index);
        GridIndex next;
        if (!m_gravityModel.TryGetGridIndexInDirection(index, m_gravityModel.AllGravityData()[index].gravityDirection,
                                                       next))
            return;
        if (m_fixedBlockers[next] || m_isInFallPath[next] || isClosed()) return;
        index = next;
    }
}

bool GravitySolver::IsClosedBetween(GridIndex source, Direction direction) const {
    return std::any_of(m_interGridIndexBlockers.begin(), m_interGridIndexBlockers.end(),
                       [&](const auto& path) { return path.ContainsDirectionFromSource(source, direction); });
}

void GravitySolver::CloseWaysThroughWalls() {
    for (const GravityDefs::InterGridIndexPathData& path : m_interGridIndexBlockers) {
        Directions& open = m_openDirections[path.SrcIndex()].directions;
        for (const Direction direction : path.Directions()) RemoveFirst(open, direction);
    }
}

// Closes slides between two cells that both lie in fall paths. A mover whose fall is walled off,
// and into which no other path runs, is not in a path itself and keeps its slides.
void GravitySolver::CloseSlidesIntoFallPaths() {
    for (const GridIndex index : m_fallPaths) {
        for (const Direction direction : m_gravityModel.AllGravityData()[index].cascadeDirections) {
            GridIndex target;
            if (!m_gravityModel.TryGetGridIndexInDirection(index, direction, target) || !m_isInFallPath[target])
                continue;
            RemoveFirst(m_openDirections[index].directions, direction);
        }
    }
}

// Who has somebody moving in behind may only fall straight: otherwise columns would run into each other.
void GravitySolver::KeepFedMoversFromSliding() {
    // Collected first and closed afterwards: closing slides at once would change what IsFedByOther
    // finds for the cells still to come.
    std::vector<GridIndex> fed;
    for (const GridIndex index : Layout().GridIndices()) {
        if (HasOpenDirections(index) && IsFedByOther(index)) fed.push_back(index);
    }
    for (const GridIndex index : fed) {
        for (const Direction direction : m_gravityModel.AllGravityData()[index].cascadeDirections) {
            RemoveFirst(m_openDirections[index].directions, direction);
        }
    }
}

bool GravitySolver::IsFedByOther(GridIndex index) const {
    const auto& incoming = m_gravityModel.AllGravityData()[index].incomingDirections;
    return std::any_of(incoming.begin(), incoming.end(), [&](Direction direction) {
        GridIndex source;
        Direction sourceDirection{};
        if (!m_gravityModel.TryGetGridIndexFromIncomingDirection(index, direction, source, sourceDirection))
            return false;
        const GridEntity* mover = HasOpenDirections(source) ? MoverAt(source) : nullptr;
        return mover && !mover->Covers(index) && CanMoveInAnyDirection(*mover);
    });
}

// Whether its cells agree on a direction, two by two.
bool GravitySolver::CanMoveInAnyDirection(const GridEntity& entity) const {
    // A single cell has no pair to compare and passes, so the caller must check first that it has
    // a direction at all. Of two cells, down and left against down agree, left against down don't.
    const auto cells = entity.GridIndices();
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Directions& first = m_openDirections[cells[i]].directions;
        for (std::size_t j = i + 1; j < cells.size(); ++j) {
            const Directions& second = m_openDirections[cells[j]].directions;
            if (std::none_of(first.begin(), first.end(),
                             [&](Direction direction) { return Contains(second, direction); }))
                return false;
        }
    }
    return true;
}

void GravitySolver::PopulateMovementCandidates() {
    for (const GridIndex index : Layout().GridIndices()) {
        if (!HasOpenDirections(index)) continue;
        const GravityDefs::GravityData& gravity = m_gravityModel.AllGravityData()[index];
        for (const Direction direction : gravity.OutgoingDirections()) {
            GridIndex target;
            if (!Contains(m_openDirections[index].directions, direction) ||
                !m_gravityModel.TryGetGridIndexInDirection(index, direction, target)) {
                continue;
            }
            (direction == gravity.gravityDirection ? m_fallingCandidates : m_cascadingCandidates)
                .AddGridIndexToList(index, target);
        }
    }
}

// Falls go first, and the queue is chosen anew each round because a slide may open a fall. With a
// gap at 1 and movers at 2 and 3 of a column, the move from 2 to 1 queues cell 2 at the back with
// source 3, so 3 follows next.
void GravitySolver::Solve(RandomNumberProvider& randomNumberProvider) {
    PopulateMovementCandidates();
    while (m_fallingCandidates.Any() || m_cascadingCandidates.Any()) {
        const bool isFalling = m_fallingCandidates.Any();
        GravityDefs::MoveCandidates& candidates = isFalling ? m_fallingCandidates : m_cascadingCandidates;
        const GridIndex target = candidates.First();
        const auto& sources = candidates.SourcesOf(target);
        const int chosen =
            sources.size() > 1 ? randomNumberProvider.Next(static_cast<std::int32_t>(sources.size())) : 0;
        // Copied before Remove empties the list that sources refers to.
        const GridIndex source = sources[static_cast<std::size_t>(chosen)];
        // Taken out before the attempt, so that a refused move isn't tried over and over.
        candidates.Remove(target);
        TryMove(source, target, isFalling);
    }
}

void GravitySolver::TryMove(GridIndex source, GridIndex target, bool isFalling) {
    const GridEntity& entity = *MoverAt(source);
    const CoordinateOffset offset = target - source;
    const auto cells = entity.GridIndices();
    // A large entity may be too large for the other end of a tunnel.
    if (!std::all_of(cells.begin(), cells.end(),
                     [&](GridIndex index) { return GridLayoutUtils::IsValidCoordinate(Layout(), index + offset); }))
        return;
    const Tunnel& tunnel = m_gravityModel.Tunnels().TryGetEntrance(source);
    const bool isThroughTunnel = isFalling && tunnel;
    // The offset through a tunnel spans entrance and exit, which need not be neighbours, so the
    // direction comes from the tunnel's beginning.
    const Direction direction =
        isThroughTunnel ? tunnel->DirectionBegin() : Layout().GetDirectionFromCoordinateOffset(offset);
    if (!CanMoveInDirection(entity, source, direction)) return;

    const EntityMovementCause cause = isThroughTunnel ? EntityMovementCause::Tunnel
                                      : isFalling     ? EntityMovementCause::GravityFall
                                                      : EntityMovementCause::GravityCascade;
    m_moves.push_back({&entity, {offset, cause, tunnel}});
    for (const GridIndex index : cells) {
        // Marks both ends, as the mapped movers are out of date there; ReopenCellBehind passes
        // over such cells, so what has moved isn't called again.
        m_touched[index] = m_touched[index + offset] = true;
        for (const Direction open : m_openDirections[index].directions) {
            GridIndex other;
            if (m_gravityModel.TryGetGridIndexInDirection(index, open, other))
                m_cascadingCandidates.RemoveGridIndexFromList(index, other);
        }
        // A cell that another part of the entity moves into isn't free. When a piece on 3 and 4
        // moves by -1, 3 is refilled from 4, but nothing of the piece comes from 5, so 4 alone is
        // reopened.
        if (!entity.MultiCell() || !entity.Covers(index - offset)) ReopenCellBehind(index);
        CloseCellAhead(index + offset);
    }
}

// The source was queued for this way, and a cell that moves into its own entity just follows; the
// others need the direction open themselves. Take a piece two cells wide above two movers that
// fall one after the other: the first vacated cell queues an attempt that fails here on the other
// half, the second queues one that succeeds, because the first half has kept its direction.
bool GravitySolver::CanMoveInDirection(const GridEntity& entity, GridIndex source, Direction direction) const {
    const auto cells = entity.GridIndices();
    return std::all_of(cells.begin(), cells.end(), [&](GridIndex index) {
        GridIndex next;
        if (!m_gravityModel.TryGetGridIndexInDirection(index, direction, next)) return false;
        return index == source || MoverAt(next) == &entity || Contains(m_openDirections[index].directions, direction);
    });
}

// The cell is free now: whoever feeds it may follow, unless it has moved already.
void GravitySolver::ReopenCellBehind(GridIndex index) {
    for (const Direction incoming : m_gravityModel.AllGravityData()[index].incomingDirections) {
        const Direction outgoing = GridLayoutUtils::InverseDirection(Layout(), incoming);
        // Where a tunnel ends, its entrance feeds the cell in place of the neighbour on that side,
        // even if the entrance was touched and nothing follows.
        if (const auto* tunnel = m_gravityModel.Tunnels().TryGetExitInDirection(index, outgoing)) {
            if (!m_touched[tunnel->SrcIndex()]) AddConnections(tunnel->SrcIndex(), index, tunnel->DirectionBegin());
            continue;
        }
        GridIndex above;
        // Walls are asked about again here, because adding a direction would otherwise undo what
        // CloseWaysThroughWalls removed.
        if (!m_gravityModel.TryGetGridIndexInDirection(index, incoming, above) || m_touched[above] ||
            IsClosedBetween(above, outgoing))
            continue;
        AddConnections(above, index, outgoing);
    }
}

// The cell is taken now.
void GravitySolver::CloseCellAhead(GridIndex index) {
    // Also reaches the mover that has just taken the cell, which withdraws the falls still queued
    // for its other cells.
    for (const Direction incoming : m_gravityModel.AllGravityData()[index].incomingDirections) {
        GridIndex source;
        Direction sourceDirection{};
        if (m_gravityModel.TryGetGridIndexFromIncomingDirection(index, incoming, source, sourceDirection)) {
            RemoveConnections(source, index, sourceDirection);
        }
    }
}

// A cell that becomes free is offered only to the one that falls into it, not to those that could slide.
void GravitySolver::AddConnections(GridIndex from, GridIndex to, Direction direction) {
    OpenCell& cell = m_openDirections[from];
    if (!cell.hasMover) return;
    // Recorded even if nothing is queued below, since CanMoveInDirection reads it for the cells
    // that have to go along.
    cell.directions.push_back(direction);
    if (AreOfSameMover(from, to) || direction != m_gravityModel.AllGravityData()[from].gravityDirection) return;
    m_fallingCandidates.AddGridIndexToList(from, to);
}

void GravitySolver::RemoveConnections(GridIndex from, GridIndex to, Direction direction) {
    OpenCell& cell = m_openDirections[from];
    if (!cell.hasMover) return;
    RemoveFirst(cell.directions, direction);
    if (AreOfSameMover(from, to)) return;
    const GravityDefs::GravityData& gravity = m_gravityModel.AllGravityData()[from];
    if (direction == gravity.gravityDirection) m_fallingCandidates.RemoveGridIndexFromList(from, to);
    if (Contains(gravity.cascadeDirections, direction)) m_cascadingCandidates.RemoveGridIndexFromList(from, to);
}

// Compares positions at the start of the pass. Both callers check hasMover for the first cell, so
// two empty cells aren't taken for one mover.
bool GravitySolver::AreOfSameMover(GridIndex a, GridIndex b) const { return MoverAt(a) == MoverAt(b); }

}  // namespace Velmora::Grid
