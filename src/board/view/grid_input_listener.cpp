#include "board/view/grid_input_listener.h"

#include <cmath>

#include "core/input/screen_utils.h"
#include "engine/scene/camera.h"

namespace Velmora::Grid {

GridInputListener::GridInputListener(GridView& gridView, GestureService& gestureService, IBoardInput& input,
                                     float dragThreshold)
    : m_gridView(&gridView), m_gestureService(gestureService), m_input(input), m_dragThreshold(dragThreshold) {
    m_doubleTap.RequiredTaps = 2;
    m_tap.OnTappedEvent.Add(
        this, [this](TapGesture& gesture, engine::Vec2 point) { OnTapped(gesture, point, &IBoardInput::OnTapped); });
    m_doubleTap.OnTappedEvent.Add(this, [this](TapGesture& gesture, engine::Vec2 point) {
        OnTapped(gesture, point, &IBoardInput::OnDoubleTapped);
    });
    m_drag.OnDragMovedEvent.Add(this, &GridInputListener::OnDragged);
    m_drag.OnDragEndedEvent.Add(this, &GridInputListener::OnDragged);
    // The second tap is a double tap before it is a tap.
    for (Gesture* gesture :
         {static_cast<Gesture*>(&m_doubleTap), static_cast<Gesture*>(&m_tap), static_cast<Gesture*>(&m_drag)}) {
        m_gestureService.AddGesture(*gesture);
    }
}

GridInputListener::~GridInputListener() {
    for (Gesture* gesture :
         {static_cast<Gesture*>(&m_doubleTap), static_cast<Gesture*>(&m_tap), static_cast<Gesture*>(&m_drag)}) {
        m_gestureService.RemoveGesture(*gesture);
    }
}

std::optional<GridIndex> GridInputListener::TryGetGridIndexAtPoint(engine::Vec2 screenPoint) const {
    const engine::Camera* camera = engine::Camera::Main();
    GridIndex index;
    if (!m_gridView || !camera) return std::nullopt;
    const engine::Vec2 place = m_gridView->GetObject().WorldToLocal(camera->ScreenToWorld(screenPoint));
    if (!m_gridView->Layout().TryGetGridIndexAtPosition(place + engine::Vec2{0.5f, 0.5f}, index)) return std::nullopt;
    return index;
}

engine::Vec2 GridInputListener::GetPointAtGridIndex(GridIndex index) const {
    const engine::Camera* camera = engine::Camera::Main();
    return m_gridView && camera ? camera->WorldToScreen(m_gridView->GetWorldPositionForIndex(index)) : engine::Vec2{};
}

void GridInputListener::OnTapped(TapGesture& gesture, engine::Vec2 point, TapHandler handler) {
    const auto index = TryGetGridIndexAtPoint(point);
    if (index && (m_input.*handler)({*index})) gesture.Cancel();
}

void GridInputListener::OnDragged(DragGesture& gesture, const DragGesture::DragInfo& drag) {
    const engine::Vec2 way = drag.displacementFromStart;
    if (way.Length() < m_dragThreshold * ScreenUtils::Dpi()) return;
    const auto start = TryGetGridIndexAtPoint(drag.startPosition);
    if (!start) return;
    const IGridLayout& layout = m_gridView->Layout();
    const Direction direction = layout.GetDirectionFromAngle(std::atan2(way.y, way.x) * 57.29578f);
    const GridIndex adjacent = *start + layout.GetCoordinateOffsetFromDirection(direction);
    const GridIndex target = TryGetGridIndexAtPoint(drag.startPosition + way).value_or(adjacent);
    if (m_input.OnDragged({*start, adjacent, target, direction})) gesture.Cancel();
}

}  // namespace Velmora::Grid
