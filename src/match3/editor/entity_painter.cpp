/*
 * Decides for each painted or erased cell which rules apply, and changes the board through the
 * grid editor or the helpers for belts, covering blockers and tunnels. Adding sorts walls out
 * first, checks the other patterns for room and conflicts, then hands them to their helper or to
 * Place. Erasing goes by layer instead of by exact template. BeginStroke has to come before each
 * stroke, because walls and tunnels remember state from cell to cell.
 */
#include "match3/editor/entity_painter.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "match3/editor/level_files.h"

namespace Velmora::LevelEditor {

using Grid::CoordinateOffset;
using Grid::GridEntity;
using Grid::GridEntityPropertyType;
using Grid::GridEntityPtr;
using Grid::GridEntityRuleID;
using Grid::GridIndex;

namespace {

bool IsWall(SharedText templateID) { return templateID == "BreakableWall" || templateID == "PermanentWall"; }

// Order counts as well as content: the wall must list the same two cells in the same order, which
// is why EdgeAt puts the lower one first.
bool CoversExactly(const GridEntity& entity, const Grid::GridIndexList& cells) {
    return std::equal(cells.begin(), cells.end(), entity.GridIndices().begin(), entity.GridIndices().end());
}

}  // namespace

void EntityPainter::BeginStroke() {
    m_tunnels.BeginStroke();
    m_areWallsUpright.reset();
}

// Checks every cell that the moved pattern would cover and stops at the first obstacle, with one
// message to the designer. Nothing on the board changes here, so a refusal leaves no half-placed
// thing.
bool EntityPainter::IsAllowedToPlaceEntityAtIndex(const Pattern& pattern, GridIndex cell) {
    for (const GridIndex covered : GridEditor::MovedTo(pattern, cell).gridIndices) {
        if (!Grid::GridLayoutUtils::IsValidCoordinate(m_grid.Layout(), covered)) {
            OnPlacementRefusedEvent.Raise(fmt::format("{} would reach beyond the board", pattern.id));
            return false;
        }
        std::vector<SharedText> others;
        for (const GridEntity* entity : m_grid.Model().EntitiesAt(covered)) {
            // Things of the pattern's own template are left out, since FindConflict would
            // otherwise name the template as in conflict with itself.
            if (entity->GridEntityTemplateID() != pattern.id) others.push_back(entity->GridEntityTemplateID());
        }
        if (const auto conflict = m_grid.Layers().FindConflict(pattern.id, others)) {
            LogUtils::ErrorLog(
                fmt::format("Can't place {} here because of a conflicting combination: {}", pattern.id, *conflict));
            OnPlacementRefusedEvent.Raise(*conflict == "Gap"
                                              ? "Put floor there first."
                                              : fmt::format("{} and {} can't share a cell.", pattern.id, *conflict));
            return false;
        }
    }
    return true;
}

void EntityPainter::AddEntityAtIndex(GridIndex cell, CoordinateOffset gapOffset, const Pattern& pattern) {
    const SharedText id = pattern.id;
    // A wall lies on an edge between two cells, so it needs the offset and skips the check below,
    // which only knows covered cells.
    if (IsWall(id)) return AddWallAtIndex(pattern, cell, gapOffset);
    if (!IsAllowedToPlaceEntityAtIndex(pattern, cell)) return;
    // Both conditions are needed: a conveyor tile whose pattern yields no belt goes on to the
    // cases below.
    if (const auto belt = ConveyorEditor::BeltOf(pattern); belt && id == "ConveyorTile")
        return m_conveyors.AddTile(pattern, cell, *belt);
    if (m_grid.HasRule(id, GridEntityRuleID::ConveyorOpening)) return m_conveyors.AddOpening(pattern, cell);
    if (m_grid.HasRule(id, GridEntityRuleID::ConveyorEntrance) || m_grid.HasRule(id, GridEntityRuleID::ConveyorExit))
        return m_conveyors.AddMark(pattern, cell);
    if (id == "CoveringBlocker") return m_coveringBlockers.AddPiece(pattern, cell);
    if (id == "CoveringBlockerTile") return m_coveringBlockers.AddTile(pattern, cell);
    if (id == "Tunnel") return m_tunnels.DrawTunnel(pattern, cell);
    if (id == "Teleporter") return m_tunnels.AddTeleporter(pattern, cell);
    Place(pattern, cell);
}

// Compares the moved pattern with what stands on the cell: same template, same cells in the same
// order, and the same properties in any order. Values are compared as text.
bool EntityPainter::IsThereAlready(const Pattern& pattern, GridIndex cell) {
    const Pattern moved = GridEditor::MovedTo(pattern, cell);
    const auto& entities = m_grid.Model().EntitiesAt(cell);
    return std::any_of(entities.begin(), entities.end(), [&](const GridEntity* entity) {
        const Pattern other = DescribeEntity(*entity, m_grid.Model());
        return other.id == moved.id && other.gridIndices == moved.gridIndices &&
               std::is_permutation(other.properties.begin(), other.properties.end(), moved.properties.begin(),
                                   moved.properties.end(), [](const auto& a, const auto& b) {
                                       return a.name == b.name && a.value.ToString() == b.value.ToString();
                                   });
    });
}

void EntityPainter::Place(const Pattern& pattern, GridIndex cell) {
    // A floor that is painted again keeps what stands on it.
    if (IsThereAlready(pattern, cell)) return;
    // A spreadable template that is on the board already grows by this cell instead of getting a
    // second entity. If it covers the cell, there is nothing to do.
    const GridEntity* spreadable = GridEditor::IsSpreadable(pattern.id) ? m_grid.Find(pattern.id) : nullptr;
    if (spreadable && spreadable->Covers(cell)) return;
    // It may go when room is made.
    const auto direction = m_grid.GetDirectionForIndex(cell);
    const Pattern moved = GridEditor::MovedTo(pattern, cell);
    // A pattern of several cells needs room on all of them before it is added, not just on the one
    // under the pointer.
    for (const GridIndex covered : moved.gridIndices)
        m_grid.ClearOutExistingEntitiesAtThisLocation(covered, pattern.id);
    if (spreadable) return m_grid.Spread(spreadable->ID(), cell);
    const GridEntity& entity = m_grid.Add(moved);
    // The direction depends on the cell, not on the pattern, and can only be set once the new
    // entity has an ID.
    if (pattern.id == "TokenExit") m_grid.Set(entity.ID(), GridEntityPropertyType::Direction, direction);
}

// From cell (3,2) the offset (-1,0) gives {(2,2), (3,2)}, and from (2,2) the offset (1,0) gives
// the same list. So an edge is found again from either side.
std::optional<Grid::GridIndexList> EntityPainter::EdgeAt(GridIndex cell, CoordinateOffset gapOffset) {
    if (!gapOffset.IsCardinal() || !Grid::GridLayoutUtils::IsValidCoordinate(m_grid.Layout(), cell + gapOffset))
        return std::nullopt;
    const bool isUpright = gapOffset.x != 0;
    // The first valid edge settles whether the stroke's walls are upright; edges of the other kind
    // yield none until BeginStroke. Erasing walls follows the same rule.
    if (m_areWallsUpright.value_or(isUpright) != isUpright) return std::nullopt;
    m_areWallsUpright = isUpright;
    if (gapOffset.x < 0 || gapOffset.y < 0) return Grid::GridIndexList{cell + gapOffset, cell};
    return Grid::GridIndexList{cell, cell + gapOffset};
}

void EntityPainter::AddWallAtIndex(const Pattern& pattern, GridIndex cell, CoordinateOffset gapOffset) {
    const auto edge = EdgeAt(cell, gapOffset);
    if (!edge) return;
    // Walls of the same layer on this edge go first, so painting over one replaces it instead of
    // stacking a second.
    RemoveWallsAt(pattern.id, *edge);
    m_grid.Add({{edge->begin(), edge->end()}, pattern.id, pattern.properties});
}

void EntityPainter::RemoveWallsAt(SharedText templateID, const Grid::GridIndexList& edge) {
    // Looking at one cell is enough, because a wall on this edge covers both.
    for (const GridEntityPtr& entity : m_grid.EntitiesAt(edge.front())) {
        const SharedText id = entity->GridEntityTemplateID();
        if (m_grid.Layers().InSameLayer(id, templateID) && CoversExactly(*entity, edge))
            m_grid.RemoveEntity(entity->ID());
    }
}

void EntityPainter::RemoveEntityAtIndex(GridIndex cell, CoordinateOffset gapOffset, SharedText templateID) {
    if (IsWall(templateID)) {
        if (const auto edge = EdgeAt(cell, gapOffset)) RemoveWallsAt(templateID, *edge);
        return;
    }
    for (const GridEntityPtr& entity : m_grid.EntitiesAt(cell)) {
        const SharedText id = entity->GridEntityTemplateID();
        // The layer decides, so erasing with one template also takes away others that share its
        // layer.
        if (!m_grid.Layers().InSameLayer(id, templateID)) continue;
        // The rubber shortens tunnels.
        if (id == "Tunnel") m_tunnels.CutTunnel(*entity, cell);
        else m_grid.Erase(*entity, cell);
    }
}

void EntityPainter::RemoveEntity(NumericID id) {
    const GridEntityPtr entity = m_grid.Model().Get(id);
    if (!entity) return;
    // The cells are copied because erasing can change or remove the entity whose list this is.
    const std::vector<GridIndex> cells(entity->GridIndices().begin(), entity->GridIndices().end());
    for (const GridIndex cell : cells) {
        // Looked up anew for each cell: an earlier step may have removed the whole entity or taken
        // this cell from it already.
        if (const GridEntity* left = m_grid.Model().Get(id); left && left->Covers(cell)) m_grid.Erase(*left, cell);
    }
}

}  // namespace Velmora::LevelEditor
