#pragma once

#include "engine/ui/layout_group.h"

namespace engine {

// Base of rows and columns: children one behind the other.
// Children keep their sizes unless the layout controls them; then each gets what it prefers, less where room is short.
// Expanding shares out the room that is left over.
class LineLayout : public LayoutGroup {
public:
    float PreferredSize(Axis axis) const override;
    using LayoutGroup::PreferredSize;
    void ArrangeChildren(Axis axis) override;

    float Spacing() const { return m_spacing; }

protected:
    explicit LineLayout(Axis direction) : m_direction(direction) {}

private:
    bool Controls(Axis axis) const { return axis == Axis::X ? m_controlsWidth : m_controlsHeight; }
    bool Expands(Axis axis) const { return axis == Axis::X ? m_expandsWidth : m_expandsHeight; }
    void ArrangeInLine(const std::vector<Object*>& children);
    void ArrangeAcross(const std::vector<Object*>& children);

    const Axis m_direction;
    float m_spacing = 0;
    bool m_controlsWidth = false, m_controlsHeight = false;
    bool m_expandsWidth = false, m_expandsHeight = false;
    DESCRIBE(LineLayout, (LayoutGroup), m_spacing, m_controlsWidth, m_controlsHeight, m_expandsWidth, m_expandsHeight)
};

// Children beside each other, from the left.
class RowLayout : public LineLayout {
public:
    RowLayout() : LineLayout(Axis::X) {}
    DESCRIBE(RowLayout, (LineLayout))
};

// Children below each other, from the top.
class ColumnLayout : public LineLayout {
public:
    ColumnLayout() : LineLayout(Axis::Y) {}
    DESCRIBE(ColumnLayout, (LineLayout))
};

}  // namespace engine
