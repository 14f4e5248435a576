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
    GridInputListener(GridView& gridView, GestureService& gestureService, IBoardInput& input, float dragThreshold,
                      engine::Curve nudge);
    ~GridInputListener();
    GridInputListener(const GridInputListener&) = delete;
    GridInputListener& operator=(const GridInputListener&) = delete;

    // The cell under a point of the screen; none beside the board.
    std::optional<GridIndex> TryGetGridIndexAtPoint(engine::Vec2 screenPoint) const;
    engine::Vec2 GetPointAtGridIndex(GridIndex index) const;
    // Every frame. A swipe that came a moment too early is made as soon as the board takes moves again.
    void Update();

private:
    // How long a swipe stays valid, in seconds.
    static constexpr double k_patience = 0.5;
    static constexpr float k_glowTime = 0.25f;

    struct WaitingMove {
        GridDragActionData drag;
        engine::Ref<GridEntityView> piece;  // which must still be there
        double until;
    };

    using TapHandler = bool (IBoardInput::*)(const GridTapActionData&);
    void OnTapped(TapGesture& gesture, engine::Vec2 point, TapHandler handler);
    void OnDragged(DragGesture& gesture, const DragGesture::DragInfo& drag);
    void OnDragEnded(DragGesture& gesture, const DragGesture::DragInfo& drag);
    // What the player would take hold of there; none while something falls through the cell.
    GridEntityView* FindPiece(GridIndex index) const;
    std::optional<GridDragActionData> ReadMove(const DragGesture::DragInfo& drag) const;

    engine::Ref<GridView> m_gridView;
    GestureService& m_gestureService;
    IBoardInput& m_input;
    float m_dragThreshold;
    engine::Curve m_nudge;
    std::optional<WaitingMove> m_waitingMove;
    TapGesture m_tap;
    TapGesture m_doubleTap;
    DragGesture m_drag;
};

}  // namespace Velmora::Grid
