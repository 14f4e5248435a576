/*
 * Builds a path anew from an ordered list of cells: the old pieces are destroyed, then each cell
 * gets a straight piece or a bend, an arrow, and covers where an open path ends. AddPiece makes
 * one object for each picture and remembers it for the next rebuild.
 */
#include "board/view/views/linked_direction_tile_view.h"

#include "board/view/views/grid_view.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(LinkedDirectionTileView);

void LinkedDirectionTileView::CalculateViewSegments(std::span<const GridIndex> cells, Direction directionBegin,
                                                    Direction directionEnd, const IGridLayout& layout) {
    for (const auto& piece : m_segmentViews) {
        if (piece) piece->Destroy();
    }
    m_segmentViews.clear();
    // Compares cell i with the one before it, so i must be at least 1. Past the last cell it is
    // false, which makes that cell use directionEnd.
    const auto isNeighbour = [&](std::size_t i) {
        return i < cells.size() && layout.IsAdjacentGridIndex(cells[i - 1], cells[i]);
    };
    // The minimum length matters: two cells in a row have adjoining ends too, but are no ring. In
    // a ring the step from last to first replaces both given directions.
    const bool isClosed = cells.size() > 3 && layout.IsAdjacentGridIndex(cells.back(), cells.front());
    if (isClosed) directionBegin = directionEnd = layout.GetDirectionOfGridIndex(cells.back(), cells.front());
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Direction from =
            i > 0 && isNeighbour(i) ? layout.GetDirectionOfGridIndex(cells[i - 1], cells[i]) : directionBegin;
        const Direction to = isNeighbour(i + 1) ? layout.GetDirectionOfGridIndex(cells[i], cells[i + 1]) : directionEnd;
        const float angle = layout.GetAngleFromDirection(from);
        // Adding 360 keeps the remainder from being negative: from 270 to 0 degrees gives 450, so
        // 90, and the bend is mirrored. From 0 to 270 gives 270, the bend as drawn.
        const float turn = std::fmod(layout.GetAngleFromDirection(to) - angle + 360, 360.0f);
        if (turn == 0) AddPiece(m_straight, cells[i], angle, false, m_order);
        else AddPiece(m_bend, cells[i], angle, turn == 90, m_order);
        AddPiece(m_arrow, cells[i], layout.GetAngleFromDirection(to), false, m_order + 1);
        // A path of a single cell gets both covers.
        if (!isClosed && i == 0) AddPiece(m_begin, cells[i], angle + m_endAngle, false, m_order + 2, "Begin");
        if (!isClosed && i + 1 == cells.size())
            AddPiece(m_end, cells[i], layout.GetAngleFromDirection(to) + m_endAngle, false, m_order + 2, "End");
    }
}

void LinkedDirectionTileView::AddPiece(const engine::SpriteRef& sprite, GridIndex index, float angle, bool isMirrored,
                                       int order, const char* name) {
    if (!sprite) return;
    engine::Object& piece = engine::Object::Create(name, &GetObject());
    piece.SetLocalPosition({static_cast<float>(index.x), static_cast<float>(index.y)});
    piece.SetRotation(angle);
    piece.SetScale(1 / GridView::k_unitsPerCell);
    auto& picture = piece.Add<engine::SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.SetFlip(false, isMirrored);
    picture.SetLayer(GridView::k_layer);
    picture.SetOrder(order);
    m_segmentViews.emplace_back(&piece);
}

}  // namespace Velmora::Grid
