#pragma once

#include "engine/ui/layout_group.h"

namespace engine {

// Children in cells of one size, row by row from the top left.
class GridLayout : public LayoutGroup {
public:
    float PreferredSize(Axis axis) const override;
    using LayoutGroup::PreferredSize;
    void ArrangeChildren(Axis axis) override;

    Vec2 CellSize() const { return m_cellSize; }
    void SetCellSize(Vec2 size);
    Vec2 Spacing() const { return m_spacing; }
    int Columns() const { return m_columns; }
    // As many columns as asked for; as many as fit the width when that is 0.
    void SetColumns(int columns);

private:
    int ColumnsFor(int count) const;

    Vec2 m_cellSize{100, 100};
    Vec2 m_spacing;
    int m_columns = 0;
    int m_rows = 0;  // counts when there is no number of columns
    bool m_centersLastRow = false;
    DESCRIBE(GridLayout, (LayoutGroup), m_cellSize, m_spacing, m_columns, m_rows, m_centersLastRow)
};

}  // namespace engine
