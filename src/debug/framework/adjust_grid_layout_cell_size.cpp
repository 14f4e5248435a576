/*
 * Works out the cell size at which the grid's columns fill the room left by padding and spacing,
 * at the start and after each resize.
 */
#include "debug/framework/adjust_grid_layout_cell_size.h"

#include "engine/ui/grid_layout.h"

namespace Velmora {

REGISTER_COMPONENT(AdjustGridLayoutCellSize);

void AdjustGridLayoutCellSize::Adjust() {
    auto* grid = Get<engine::GridLayout>();
    const engine::Object* parent = GetObject().Parent();
    if (!grid || grid->Columns() < 1 || (m_useParentDimensions && !parent)) return;
    const engine::Vec2 room = m_useParentDimensions ? parent->Size() : GetObject().Size();
    const auto count = static_cast<float>(grid->Columns());
    const bool isWidth = m_expand == Axis::X;
    const float whole = isWidth ? room.x - grid->GetPadding().Along(engine::Axis::X)
                                : room.y - grid->GetPadding().Along(engine::Axis::Y);
    // Four cells have three gaps: a room of 430 with a spacing of 10 gives (430 - 30) / 4 = 100.
    const float side = (whole - (isWidth ? grid->Spacing().x : grid->Spacing().y) * (count - 1)) / count;
    engine::Vec2 cell = grid->CellSize();
    // Scales both sides, and the next line puts the expanded one back: 100 along X at a ratio of
    // 0.5 gives 100 by 50.
    if (m_ratioMode == RatioMode::Fixed) cell = engine::Vec2{side, side} * m_cellRatio;
    (isWidth ? cell.x : cell.y) = side;
    if (cell != grid->CellSize()) grid->SetCellSize(cell);
}

}  // namespace Velmora
