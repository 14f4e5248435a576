/*
 * Gives the children of an object their places. The anchored layouts work in fractions of the
 * parent and stretch each child over a cell through Fill; the position layouts work in lengths and
 * move children without resizing them. Each computes a start and a step, then walks PlacedChildren
 * in order, so a switched-off child leaves no hole between the others.
 */
#include "ui/layout/placing_layouts.h"

#include <algorithm>

#include "ui/layout/ui_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(HorizontalAnchoredLayoutMono);
REGISTER_COMPONENT(VerticalAnchoredLayoutMono);
REGISTER_COMPONENT(GridAnchoredLayoutMono);
REGISTER_COMPONENT(HorizontalPositionLayoutMono);
REGISTER_COMPONENT(VerticalPositionLayoutMono);

namespace {

// Equal cells along one axis, as fractions of the parent.
struct Cells {
    float size;
    float gap;
    float Step() const { return size + gap; }
    // Of so many cells with the gaps between them.
    float Extent(float count) const { return size * count + gap * std::max(count - 1, 0.0f); }
};

// Cells that share the parent evenly, parted until they take `room` times its length.
Cells Divide(std::size_t count, float room) {
    // Four cells with a room of 1.3 are 0.25 each with gaps of 0.1, together 1.3. A single cell
    // has no gap, as n - 1 would be zero.
    const auto n = static_cast<float>(count);
    return {1 / n, count > 1 ? (room - 1) / (n - 1) : 0};
}

// With size and position at zero the child spans exactly the area between its anchors; old values
// left in them would shift or enlarge it.
void Fill(engine::Object& child, engine::Vec2 min, engine::Vec2 max) {
    engine::Placement place = child.Place();
    place.anchorMin = min;
    place.anchorMax = max;
    place.size = place.position = {};
    child.SetPlace(place);
}

}  // namespace

std::vector<engine::Object*> PlacingLayout::PlacedChildren() const {
    // A copy, so that erasing does not touch the object's own children.
    std::vector<engine::Object*> placed = GetObject().Children();
    std::erase_if(placed, [](const engine::Object* child) { return !child->IsActiveInTree(); });
    return placed;
}

void HorizontalAnchoredLayoutMono::ForceUpdate() {
    // Switched-off children count too, so the cells keep their size when one is hidden.
    const std::size_t count = GetObject().Children().size();
    const Cells cells = Divide(count, stepMultiplier);
    // Four cells with an extent of 1.3 begin at 0.5 - 0.65 = -0.15, and so stick out evenly on
    // both sides.
    float x = centerAlign ? 0.5f - cells.Extent(static_cast<float>(count)) / 2 : 0;
    for (engine::Object* child : PlacedChildren()) {
        const engine::Placement& place = child->Place();
        Fill(*child, {x, place.anchorMin.y}, {x + cells.size, place.anchorMax.y});
        x += cells.Step();
    }
}

void VerticalAnchoredLayoutMono::ForceUpdate() {
    const std::size_t count = GetObject().Children().size();
    const Cells cells = Divide(count, stepMultiplier);
    const bool goesDown = alignment == CellAlignment::TOP;
    // y is the lower edge of a cell, and 1 the top of the parent. BOTTOM and CENTER go upwards, so
    // their first child is the lowest.
    float y = goesDown ? 1 - cells.size : 0;
    if (alignment == CellAlignment::CENTER) y = 0.5f - cells.Extent(static_cast<float>(count)) / 2;
    for (engine::Object* child : PlacedChildren()) {
        const engine::Placement& place = child->Place();
        Fill(*child, {place.anchorMin.x, y}, {place.anchorMax.x, y + cells.size});
        y += goesDown ? -cells.Step() : cells.Step();
    }
}

void GridAnchoredLayoutMono::ForceUpdate() {
    const int columns = std::max(m_numberOfCellsHoriz, 1), rows = std::max(m_numberOfCellsVert, 1);
    // Columns and gaps together fill exactly the width: 4 columns at a multiplier of 1.25 are 0.2
    // wide with gaps of 0.2 / 3, which makes 0.8 + 0.2.
    const Cells across{1 / (xStepMultiplier * static_cast<float>(columns)),
                       columns > 1 ? (1 - 1 / xStepMultiplier) / static_cast<float>(columns - 1) : 0};
    const Cells down = Divide(static_cast<std::size_t>(rows), yStepMultiplier);
    const int count = static_cast<int>(GetObject().Children().size());
    // Rounds up: 7 children in 3 columns need 3 rows. Switched-off children count here as well.
    const auto usedRows = static_cast<float>((count + columns - 1) / columns);

    const bool goesUp = alignment == CellAlignment::BOTTOM;
    engine::Vec2 start{0, goesUp ? 0 : 1 - down.size};
    if (alignment == CellAlignment::CENTER) {
        // Only the used rows are centred: 2 of 4 rows without gaps cover 0.5, so the first row's
        // lower edge lies at 0.5 + 0.25 - 0.25 = 0.5.
        start = {0.5f - across.Extent(static_cast<float>(columns)) / 2, 0.5f + down.Extent(usedRows) / 2 - down.size};
    }
    int index = 0;
    for (engine::Object* child : PlacedChildren()) {
        // The integer division gives the row, the remainder below gives the column.
        const float way = down.Step() * static_cast<float>(index / columns);
        const engine::Vec2 min{start.x + across.Step() * static_cast<float>(index % columns),
                               start.y + (goesUp ? way : -way)};
        Fill(*child, min, min + engine::Vec2{across.size, down.size});
        ++index;
    }
}

void HorizontalPositionLayoutMono::ForceUpdate() {
    const auto count = static_cast<float>(TransformExtension::ChildCountActiveSelves(GetObject()));
    const float width = GetObject().Size().x, step = stepMultiplier * width / count;
    const float side = engine::AlignmentPoint(alignment).x;
    // Positions count from the parent's middle. With a width of 300, 3 children and a multiplier
    // of 1, centred ones stand at -100, 0 and 100, left-aligned ones at -150, -50 and 50.
    float x = side == 0.5f ? -step * (count - 1) / 2 : width * (side - 0.5f);
    for (engine::Object* child : PlacedChildren()) {
        child->SetAnchoredPosition({x, child->AnchoredPosition().y});
        x += step;
    }
}

void VerticalPositionLayoutMono::ForceUpdate() {
    const auto count = static_cast<float>(TransformExtension::ChildCountActiveSelves(GetObject()));
    const float height = GetObject().Size().y, side = engine::AlignmentPoint(alignment).y;
    // From the top the step is negative: 3 children in a height of 300 stand at 150, 50 and -50.
    // Centred ones go upwards, with the first at the bottom.
    const float step = stepMultiplier * height / count * (side == 1 ? -1 : 1);
    float y = side == 0.5f ? -step * (count - 1) / 2 : height * (side - 0.5f);
    for (engine::Object* child : PlacedChildren()) {
        child->SetAnchoredPosition({child->AnchoredPosition().x, y});
        y += step;
    }
}

}  // namespace Velmora::UI
