#pragma once

#include <memory>
#include <span>
#include <vector>

#include "board/resolution/resolution_records.h"
#include "board/solvers/gravity_model.h"
#include "core/utils/random_number_provider.h"

namespace Velmora::Grid {

namespace GravityDefs {

// Which cells could move into which, the target found last first.
class MoveCandidates {
public:
    using Sources = boost::container::small_vector<GridIndex, 4>;

    void Clear(const IGridLayout& layout);
    bool Any() const { return !m_orderedCandidates.empty(); }
    GridIndex First() const { return m_orderedCandidates.back(); }
    const Sources& SourcesOf(GridIndex target) const { return m_sources[target]; }

    void AddGridIndexToList(GridIndex source, GridIndex target);
    // A target that loses one of its sources is not looked at any more in this pass, even if it has others.
    void RemoveGridIndexFromList(GridIndex source, GridIndex target);
    void Remove(GridIndex target);

private:
    CellTable<Sources> m_sources;
    std::vector<GridIndex> m_orderedCandidates;  // backwards
};

struct GravityResultData {
    CoordinateOffset offset;
    EntityMovementCause cause{};
    // The tunnel that begins at the source; only a move with cause Tunnel goes through it.
    Tunnel tunnelData;
};

}  // namespace GravityDefs

// Lets everything that can fall do so by one cell, or slide sideways where it can't. What stands behind a vacated cell
// follows in the same pass, so a column closes a gap at once. Call Begin, PopulateOpenDirections,
// EvaluateMovementBlockers and Solve, in this order.
class GravitySolver {
public:
    struct Move {
        const GridEntity* entity;
        GravityDefs::GravityResultData result;
    };
    using Directions = GravityDefs::DirectionList;

    GravitySolver(const GravityModel& gravityModel, const GridLayoutProvider& layoutProvider)
        : m_gravityModel(gravityModel), m_gridLayoutProvider(layoutProvider) {}

    void Begin();
    void PopulateOpenDirections(const GridEntityList& movers);
    // Further cells to evaluate are those where something will appear: the spawners'.
    void EvaluateMovementBlockers(const GridEntityList& blockers, const GridEntityList& interGridIndexBlockers,
                                  std::span<const GridIndex> additionalIndices);
    void Solve(RandomNumberProvider& randomNumberProvider);

    // In the order in which they were decided; each entity moves once at most.
    const std::vector<Move>& Moves() const { return m_moves; }
    const std::vector<GravityDefs::InterGridIndexPathData>& MappedInterGridIndexBlockers() const {
        return m_interGridIndexBlockers;
    }
    // Where the mover at the cell may still go; none for a cell without a mover.
    const Directions* OpenDirections(GridIndex index) const {
        const OpenCell& cell = m_openDirections[index];
        return cell.hasMover ? &cell.directions : nullptr;
    }

private:
    struct OpenCell {
        bool hasMover = false;
        Directions directions;
    };

    const IGridLayout& Layout() const { return *m_gridLayoutProvider.Layout(); }
    const GridEntity* MoverAt(GridIndex index) const { return m_mappedMovers->At(index); }
    bool HasOpenDirections(GridIndex index) const { return !m_openDirections[index].directions.empty(); }
    bool IsClosedBetween(GridIndex source, Direction direction) const;

    void CloseWaysIntoBlockers(const GridEntityList& blockers);
    void FindFallPaths(const GridEntityList& blockers, std::span<const GridIndex> additionalIndices);
    void FollowFallPath(GridIndex index);
    void CloseWaysThroughWalls();
    void CloseSlidesIntoFallPaths();
    void KeepFedMoversFromSliding();
    bool IsFedByOther(GridIndex index) const;
    bool CanMoveInAnyDirection(const GridEntity& entity) const;

    void PopulateMovementCandidates();
    void TryMove(GridIndex source, GridIndex target, bool isFalling);
    bool CanMoveInDirection(const GridEntity& entity, GridIndex source, Direction direction) const;
    void ReopenCellBehind(GridIndex index);
    void CloseCellAhead(GridIndex index);
    void AddConnections(GridIndex from, GridIndex to, Direction direction);
    void RemoveConnections(GridIndex from, GridIndex to, Direction direction);
    bool AreOfSameMover(GridIndex a, GridIndex b) const;

    const GravityModel& m_gravityModel;
    const GridLayoutProvider& m_gridLayoutProvider;
    std::vector<Move> m_moves;
    std::vector<GravityDefs::InterGridIndexPathData> m_interGridIndexBlockers;
    CellTable<OpenCell> m_openDirections;
    GravityDefs::MoveCandidates m_fallingCandidates;
    GravityDefs::MoveCandidates m_cascadingCandidates;
    // As they stood when the pass began.
    std::optional<MappedGridEntities> m_mappedMovers;
    CellTable<char> m_fixedBlockers;
    CellTable<char> m_isInFallPath;
    std::vector<GridIndex> m_fallPaths;
    CellTable<char> m_touched;
};

}  // namespace Velmora::Grid
