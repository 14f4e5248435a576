/*
 * Puts markers on the board for one resolution stage and takes them away again. Draw clears first,
 * remembers the stage and then adds what the settings ask for, going through AddMarker, which
 * collects the made objects for Clear. Changing a setting clears the board too, and the new choice
 * shows at the next Draw.
 */
#include "board/view/views/grid_debug_view.h"

#include <algorithm>

#include "board/resolution/grid_resolution_stage.h"

namespace Velmora::Grid {

void GridDebugView::SetShowsConnections(bool isShown) {
    m_settings.showingGridConnections = isShown;
    Clear();
}

void GridDebugView::SetShowsMovements(bool isShown) {
    m_settings.showingGravityMovement = isShown;
    Clear();
}

void GridDebugView::Clear() {
    m_drawnStage = nullptr;
    // The list is emptied before its objects are destroyed, and markers that have already gone are
    // skipped.
    for (const auto& marker : std::exchange(m_markers, {})) {
        if (marker) marker->Destroy();
    }
}

void GridDebugView::Draw(const GridResolutionStage& stage, const GridView& board) {
    Clear();
    // Set after Clear, which resets it. Finishing an older step compares against this pointer and
    // so leaves the markers of a newer one alone.
    m_drawnStage = &stage;
    if (m_settings.showingGridConnections) DrawConnections(stage, board);
    if (m_settings.showingGravityMovement) DrawMovements(stage, board);
}

void GridDebugView::DrawConnections(const GridResolutionStage& stage, const GridView& board) {
    // All pieces of a match name it.
    std::vector<const MatchData*> drawn;
    for (const auto& match : stage.MatchedEntities()) {
        if (!match->patterns) continue;
        for (const MatchData& pattern : *match->patterns) {
            // A pattern counts as drawn when both its id and its origin agree; the same id at
            // another origin is a match of its own.
            const bool isDrawn = std::any_of(drawn.begin(), drawn.end(), [&pattern](const MatchData* other) {
                return other->patternID == pattern.patternID && other->origin == pattern.origin;
            });
            if (isDrawn) continue;
            drawn.push_back(&pattern);
            DrawPattern(pattern, board);
        }
    }
}

void GridDebugView::DrawPattern(const MatchData& pattern, const GridView& board) {
    const IGridLayout& layout = board.Layout();
    const std::vector<GridIndex>& cells = pattern.matchedIndices;
    // A marker goes from a cell towards a neighbour that belongs to the same pattern, so
    // neighbours outside it get no line.
    for (const GridIndex cell : cells) {
        for (const Direction direction : layout.AdjacencyDirections()) {
            const GridIndex next = cell + layout.GetCoordinateOffsetFromDirection(direction);
            if (std::find(cells.begin(), cells.end(), next) != cells.end())
                AddMarker(m_settings.templateDebugConnection, board, cell, direction, 1);
        }
    }
}

void GridDebugView::DrawMovements(const GridResolutionStage& stage, const GridView& board) {
    for (const auto& movement : stage.MovedEntities()) {
        const Direction direction = board.Layout().GetDirectionFromCoordinateOffset(movement->offset);
        // What slides in from the side is drawn smaller than what falls.
        AddMarker(m_settings.templateDebugDirection, board, movement->entity->Origin(), direction,
                  movement->cause == EntityMovementCause::GravityCascade ? 0.65f : 1);
    }
}

// Without a template nothing is drawn. The marker becomes a child of the board, so position, angle
// and scale are set within the board and not in the world.
void GridDebugView::AddMarker(const engine::TemplateLink& marker, const GridView& board, GridIndex index,
                              Direction direction, float scale) {
    if (!marker) return;
    engine::Object& made = marker.Instantiate(&board.GetObject());
    made.SetAnchoredPosition(board.Layout().GetPositionOfGridIndex(index));
    made.SetRotation(board.Layout().GetAngleFromDirection(direction));
    made.SetScale(scale / GridView::k_unitsPerCell);
    m_markers.emplace_back(&made);
}

}  // namespace Velmora::Grid
