/*
 * Works out a column count, then places the children one axis at a time. PreferredSize and
 * ArrangeChildren both ask ColumnsFor, so the size reckoned with matches the cells that are
 * filled.
 */
#include "engine/ui/grid_layout.h"

#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(GridLayout);

void GridLayout::SetCellSize(Vec2 size) {
    m_cellSize = size;
    GetObject().MarkLayoutDirty();
}

void GridLayout::SetColumns(int columns) {
    m_columns = columns;
    GetObject().MarkLayoutDirty();
}

int GridLayout::ColumnsFor(int count) const {
    if (m_columns > 0) return m_columns;
    // Rounded up: 7 children in 3 rows need 3 columns.
    if (m_rows > 0) return (count + m_rows - 1) / m_rows;
    // Cells have one gap fewer than their number, so one spacing is added: 320 wide with cells of
    // 100 and spacing 10 gives 330 / 110 = 3. The 0.01 guards against rounding to just below a
    // whole number.
    const float room = GetObject().Size().x - GetPadding().Along(Axis::X) + m_spacing.x;
    return std::max(1, static_cast<int>((room + 0.01f) / (m_cellSize.x + m_spacing.x)));
}

float GridLayout::PreferredSize(Axis axis) const {
    const int count = static_cast<int>(ArrangedChildren().size());
    const float padding = GetPadding().Along(axis);
    if (count == 0) return padding;
    const int columns = std::max(1, ColumnsFor(count));
    const int cells = axis == Axis::X ? std::min(columns, count) : (count + columns - 1) / columns;
    const float cell = axis == Axis::X ? m_cellSize.x : m_cellSize.y;
    const float spacing = axis == Axis::X ? m_spacing.x : m_spacing.y;
    return padding + static_cast<float>(cells) * (cell + spacing) - spacing;
}

void GridLayout::ArrangeChildren(Axis axis) {
    const std::vector<Object*> children = ArrangedChildren();
    if (children.empty()) return;
    const int columns = std::max(1, ColumnsFor(static_cast<int>(children.size())));
    const float cell = axis == Axis::X ? m_cellSize.x : m_cellSize.y;
    const float spacing = axis == Axis::X ? m_spacing.x : m_spacing.y;
    const float spare = SizeAlong(GetObject(), axis) - PreferredSize(axis);
    const float first = GetPadding().Before(axis) + spare * AlignmentAlong(axis);
    // lastRow is the index of the first child in that row: 6 for 7 children in 3 columns.
    const int count = static_cast<int>(children.size()), lastRow = (count - 1) / columns * columns;
    // With cells of 100 and spacing 10, that single child moves by 2 * 110 / 2 = 110. A lone row
    // needs no indent, since its preferred width counts just the cells in use.
    const float indent = axis == Axis::X && m_centersLastRow && lastRow > 0
                             ? static_cast<float>(columns - (count - lastRow)) * (cell + spacing) / 2
                             : 0;
    for (int i = 0; i < count; ++i) {
        const int place = axis == Axis::X ? i % columns : i / columns;
        PlaceChild(*children[static_cast<std::size_t>(i)], axis,
                   first + static_cast<float>(place) * (cell + spacing) + (i >= lastRow ? indent : 0), cell);
    }
}

}  // namespace engine
