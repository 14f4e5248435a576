#pragma once

#include <optional>

#include "board/play/board_view_interfaces.h"
#include "board/view/views/grid_view.h"
#include "core/input/drag_gesture.h"
#include "core/input/gesture_service.h"
#include "core/input/tap_gesture.h"

namespace Velmora::Grid {

// Turns touches on the board into moves. A gesture that became a move is over, so that one touch makes one move at
// most.
class GridInputListener {
public:
    // The threshold is how far, in inches, a finger must have moved to pull a piece along.
    GridInputListener(GridView& gridView, GestureService& gestureService, IBoardInput& input, float dragThreshold);
    ~GridInputListener();
    GridInputListener(const GridInputListener&) = delete;
    GridInputListener& operator=(const GridInputListener&) = delete;

    // The cell under a point of the screen; none beside the board.
    std::optional<GridIndex> TryGetGridIndexAtPoint(engine::Vec2 screenPoint) const;
    engine::Vec2 GetPointAtGridIndex(GridIndex index) const;

private:
    using TapHandler = bool (IBoardInput::*)(const GridTapActionData&);
    void OnTapped(TapGesture& gesture, engine::Vec2 point, TapHandler handler);
    void OnDragged(DragGesture& gesture, const DragGesture::DragInfo& drag);

    engine::Ref<GridView> m_gridView;
    GestureService& m_gestureService;
    IBoardInput& m_input;
    float m_dragThreshold;
    TapGesture m_tap;
    TapGesture m_doubleTap;
    DragGesture m_drag;
};

}  // namespace Velmora::Grid
