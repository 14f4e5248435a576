#pragma once

#include "engine/ui/alignment.h"
#include "ui/layout/fitting_components.h"

namespace Velmora::UI {

// Base of layouts that give each child a place. Children that are switched off get none.
class PlacingLayout : public ManualLayout {
public:
    // The layout stays as it is until ForceUpdate.
    void AddChild(engine::Object& child) { child.SetParent(&GetObject()); }

protected:
    std::vector<engine::Object*> PlacedChildren() const;
    DESCRIBE(PlacingLayout, (ManualLayout))
};

// Where cells begin in the parent.
enum class CellAlignment { TOP, BOTTOM, CENTER };
DESCRIBE_ENUM(CellAlignment, TOP, BOTTOM, CENTER)

// Divides its width into one cell for each child, which fills it. Switched-off children keep a cell free at the end.
class HorizontalAnchoredLayoutMono : public PlacingLayout {
public:
    void ForceUpdate() override;

private:
    bool centerAlign = false;
    float stepMultiplier = 1;  // the room they take together: more than 1 parts the cells
    DESCRIBE(HorizontalAnchoredLayoutMono, (PlacingLayout), centerAlign, stepMultiplier)
};

// The same with its height.
class VerticalAnchoredLayoutMono : public PlacingLayout {
public:
    void ForceUpdate() override;

private:
    CellAlignment alignment = CellAlignment::TOP;
    float stepMultiplier = 1;
    DESCRIBE(VerticalAnchoredLayoutMono, (PlacingLayout), alignment, stepMultiplier)
};

// Divides its rectangle into columns and rows, which children fill line by line.
class GridAnchoredLayoutMono : public PlacingLayout {
public:
    void ForceUpdate() override;

private:
    CellAlignment alignment = CellAlignment::TOP;
    int m_numberOfCellsHoriz = 1, m_numberOfCellsVert = 1;
    float xStepMultiplier = 1;  // parts the columns by making them narrower
    float yStepMultiplier = 1;  // parts the rows, which reach beyond the rectangle then
    DESCRIBE(GridAnchoredLayoutMono, (PlacingLayout), alignment, m_numberOfCellsHoriz, m_numberOfCellsVert,
             xStepMultiplier, yStepMultiplier)
};

// Puts children side by side at even steps, from the left edge, around the middle, or from the right edge on.
// They keep their sizes, and must be anchored at the middle.
class HorizontalPositionLayoutMono : public PlacingLayout {
public:
    void ForceUpdate() override;

private:
    float stepMultiplier = 1;
    engine::Alignment alignment = engine::Alignment::TopLeft;
    DESCRIBE(HorizontalPositionLayoutMono, (PlacingLayout), stepMultiplier, alignment)
};

// The same from the top edge down, around the middle, or from the bottom edge up.
class VerticalPositionLayoutMono : public PlacingLayout {
public:
    void ForceUpdate() override;

private:
    float stepMultiplier = 1;
    engine::Alignment alignment = engine::Alignment::TopLeft;
    DESCRIBE(VerticalPositionLayoutMono, (PlacingLayout), stepMultiplier, alignment)
};

}  // namespace Velmora::UI
