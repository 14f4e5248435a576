/*
 * Draws a set of cells as one joined shape, choosing the pictures of each cell by which of its
 * eight neighbours belong to the set. The set is kept in m_shape and the drawn cells in
 * m_segments. A full rebuild fills the set before it draws; a change of one cell redraws only that
 * cell and those around it.
 */
#include "board/view/views/linked_segment_view.h"

#include "board/view/views/grid_view.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(LinkedSegmentView);

// Counterclockwise from the top left, so each angle is the turn that brings a picture drawn for
// the top left to its corner.
const LinkedSegmentView::Corner LinkedSegmentView::k_corners[] = {{-1, 1, "tl", "left", "top", 0},
                                                                  {-1, -1, "bl", "left", "bottom", 90},
                                                                  {1, -1, "br", "right", "bottom", 180},
                                                                  {1, 1, "tr", "right", "top", 270}};

void LinkedSegmentView::CalculateViewSegments(std::span<const GridIndex> cells) {
    for (const auto& [index, segments] : m_segments) {
        if (segments) segments->Destroy();
    }
    m_segments.clear();
    m_shape = {cells.begin(), cells.end()};
    // A cell that is listed twice is simply drawn again in place of its first drawing.
    for (const GridIndex index : cells) Recalculate(index);
}

// Redraws only if the cell was not yet in the shape.
void LinkedSegmentView::AddAndRecalculateIndex(GridIndex index) {
    if (m_shape.insert(index).second) RecalculateAround(index);
}

void LinkedSegmentView::RemoveAndRecalculateIndex(GridIndex index) {
    if (m_shape.erase(index) > 0) RecalculateAround(index);
}

// Diagonal neighbours count as well, since inner corners depend on them.
void LinkedSegmentView::RecalculateAround(GridIndex index) {
    for (int x = -1; x <= 1; ++x) {
        for (int y = -1; y <= 1; ++y) Recalculate(index + CoordinateOffset{x, y});
    }
}

void LinkedSegmentView::Recalculate(GridIndex index) {
    // The old drawing goes before the test below, so a cell that has left the shape is cleared as
    // well.
    if (const auto old = m_segments.find(index); old != m_segments.end()) {
        if (old->second) old->second->Destroy();
        m_segments.erase(old);
    }
    if (!Has(index)) return;
    engine::Object& cell = engine::Object::Create(index.ToString(), &GetObject());
    cell.SetLocalPosition({static_cast<float>(index.x), static_cast<float>(index.y)});
    cell.SetScale(1 / GridView::k_unitsPerCell);
    m_segments[index] = &cell;
    for (const Corner& corner : k_corners) {
        if (m_viewType == ViewType::Area) AddQuarter(cell, index, corner);
        else AddFrame(cell, index, corner);
    }
}

// For the top left corner, a neighbour at the left but none above gives "edge_top"; with both
// there and only the diagonal one missing, it is "inner_tl".
void LinkedSegmentView::AddQuarter(engine::Object& cell, GridIndex index, const Corner& corner) {
    const bool hasX = Has(index + CoordinateOffset{corner.x, 0}), hasY = Has(index + CoordinateOffset{0, corner.y});
    std::string name = "fill";
    if (!hasX && !hasY) name = std::string("outer_") + corner.name;
    else if (!hasX) name = std::string("edge_") + corner.sideX;
    else if (!hasY) name = std::string("edge_") + corner.sideY;
    else if (!Has(index + CoordinateOffset{corner.x, corner.y})) name = std::string("inner_") + corner.name;
    // The middle of a quarter lies a quarter of a cell from the centre on both axes: 128 / 4 = 32,
    // so the top left one is at (-32, 32).
    const float quarter = GridView::k_unitsPerCell / 4;
    AddPicture(cell, name, {static_cast<float>(corner.x) * quarter, static_cast<float>(corner.y) * quarter}, 0);
}

void LinkedSegmentView::AddFrame(engine::Object& cell, GridIndex index, const Corner& corner) {
    const bool hasX = Has(index + CoordinateOffset{corner.x, 0}), hasY = Has(index + CoordinateOffset{0, corner.y});
    // Walking around the cell, each corner brings the side before it.
    const bool isSideUpright = corner.x == corner.y;
    // This gives each side to exactly one corner: top left draws the top, bottom left the left
    // side, bottom right the bottom, top right the right side. A lone cell thus gets four sides
    // and four outer corners.
    if (isSideUpright ? !hasX : !hasY) AddPicture(cell, "side", {}, corner.angle);
    if (!hasX && !hasY) AddPicture(cell, "corner_outer", {}, corner.angle);
    if (hasX && hasY && !Has(index + CoordinateOffset{corner.x, corner.y}))
        AddPicture(cell, "corner_inner", {}, corner.angle);
}

void LinkedSegmentView::AddPicture(engine::Object& cell, const std::string& name, engine::Vec2 position, float angle) {
    engine::Object& object = engine::Object::Create(name, &cell);
    object.SetLocalPosition(position);
    object.SetRotation(angle);
    auto& picture = object.Add<engine::SpriteRenderer>();
    // With "board/dirt" as the beginning, "edge_top" becomes "board/dirt_edge_top".
    picture.SetSprite(m_sprites + "_" + name);
    picture.SetColor(m_color);
    picture.SetLayer(GridView::k_layer);
    // Corners lie over the sides that meet in them.
    picture.SetOrder(m_order + (name.starts_with("corner") ? 1 : 0));
}

}  // namespace Velmora::Grid
