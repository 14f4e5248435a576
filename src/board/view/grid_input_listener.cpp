/*
 * Translates taps, double taps and drags on the screen into calls on IBoardInput, given in cells
 * of the board. The constructor subscribes to three gestures and hands them to the gesture
 * service. A drag is offered to the board while it moves and once more when it ends. If that last
 * offer is turned down, the piece gets a nudge and the move is kept in m_waitingMove. Update then
 * offers it again until the board takes it, its time runs out or another piece stands in its cell.
 */
#include "board/view/grid_input_listener.h"

#include <cmath>

#include "board/view/views/token_glow.h"
#include "core/input/screen_utils.h"
#include "engine/base/frame_time.h"
#include "engine/scene/camera.h"

namespace Velmora::Grid {

GridInputListener::GridInputListener(GridView& gridView, GestureService& gestureService, IBoardInput& input,
                                     float dragThreshold, engine::Curve nudge)
    : m_gridView(&gridView),
      m_gestureService(gestureService),
      m_input(input),
      m_dragThreshold(dragThreshold),
      m_nudge(std::move(nudge)) {
    m_doubleTap.RequiredTaps = 2;
    m_tap.OnTappedEvent.Add(
        this, [this](TapGesture& gesture, engine::Vec2 point) { OnTapped(gesture, point, &IBoardInput::OnTapped); });
    m_doubleTap.OnTappedEvent.Add(this, [this](TapGesture& gesture, engine::Vec2 point) {
        OnTapped(gesture, point, &IBoardInput::OnDoubleTapped);
    });
    m_drag.OnDragMovedEvent.Add(this, &GridInputListener::OnDragged);
    m_drag.OnDragEndedEvent.Add(this, &GridInputListener::OnDragEnded);
    // The second tap is a double tap before it is a tap.
    for (Gesture* gesture :
         {static_cast<Gesture*>(&m_doubleTap), static_cast<Gesture*>(&m_tap), static_cast<Gesture*>(&m_drag)}) {
        m_gestureService.AddGesture(*gesture);
    }
}

// The gestures are members of this object, so the service has to let go of them before they are
// destroyed.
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
    // Pieces sit in the middle of their cells. A cell centred at 2 reaches from 1.5 to 2.5, and
    // the added half turns that into 2 to 3.
    if (!m_gridView->Layout().TryGetGridIndexAtPosition(place + engine::Vec2{0.5f, 0.5f}, index)) return std::nullopt;
    return index;
}

engine::Vec2 GridInputListener::GetPointAtGridIndex(GridIndex index) const {
    const engine::Camera* camera = engine::Camera::Main();
    return m_gridView && camera ? camera->WorldToScreen(m_gridView->GetWorldPositionForIndex(index)) : engine::Vec2{};
}

void GridInputListener::OnTapped(TapGesture& gesture, engine::Vec2 point, TapHandler handler) {
    const auto index = TryGetGridIndexAtPoint(point);
    // The gesture is used up only if a cell was hit and the board accepted the tap.
    if (index && (m_input.*handler)({*index})) gesture.Cancel();
}

std::optional<GridDragActionData> GridInputListener::ReadMove(const DragGesture::DragInfo& drag) const {
    const engine::Vec2 way = drag.displacementFromStart;
    // The threshold is in inches and the drag in pixels: 0.25 inches at 160 dpi make 40 pixels,
    // and a shorter drag is no move yet.
    if (way.Length() < m_dragThreshold * ScreenUtils::Dpi()) return std::nullopt;
    const auto start = TryGetGridIndexAtPoint(drag.startPosition);
    if (!start) return std::nullopt;
    // The view can be used without a check here, since a missing one gives no start cell and has
    // already ended the method.
    const IGridLayout& layout = m_gridView->Layout();
    // The layout is asked in degrees, while atan2 gives radians: a way of (0, 5) becomes 90.
    const Direction direction = layout.GetDirectionFromAngle(std::atan2(way.y, way.x) * 57.29578f);
    const GridIndex adjacent = *start + layout.GetCoordinateOffsetFromDirection(direction);
    // The target is the cell under the finger, which may be farther off than the neighbour. Where
    // the finger has left the board, the neighbour stands in for it.
    const GridIndex target = TryGetGridIndexAtPoint(drag.startPosition + way).value_or(adjacent);
    return GridDragActionData{*start, adjacent, target, direction};
}

void GridInputListener::OnDragged(DragGesture& gesture, const DragGesture::DragInfo& drag) {
    m_waitingMove.reset();
    const auto move = ReadMove(drag);
    if (move && m_input.OnDragged(*move)) gesture.Cancel();
}

void GridInputListener::OnDragEnded(DragGesture& gesture, const DragGesture::DragInfo& drag) {
    m_waitingMove.reset();
    const auto move = ReadMove(drag);
    if (!move) return;
    if (m_input.OnDragged(*move)) return gesture.Cancel();
    // The board did not take the move, so from here on the piece only shows that the swipe was
    // noticed.
    GridEntityView* piece = FindPiece(move->StartIndex);
    if (!piece) return;
    const CoordinateOffset way = m_gridView->Layout().GetCoordinateOffsetFromDirection(move->Direction);
    piece->PlayEffect(std::make_unique<OutwardMovementTransformEffect>(
        engine::Vec2{static_cast<float>(way.x), static_cast<float>(way.y)}, m_nudge));
    if (auto* glow = piece->Get<TokenGlow>()) glow->ShowGlow(k_glowTime);
    m_waitingMove = WaitingMove{*move, piece, engine::Time::Now() + k_patience};
}

void GridInputListener::Update() {
    if (!m_waitingMove) return;
    const GridDragActionData move = m_waitingMove->drag;
    // The same piece must still rest in the start cell. Otherwise the late move would pull along
    // whatever has arrived there since.
    if (engine::Time::Now() > m_waitingMove->until || !m_waitingMove->piece ||
        FindPiece(move.StartIndex) != m_waitingMove->piece.Get())
        return m_waitingMove.reset();
    if (m_input.OnDragged(move)) m_waitingMove.reset();
}

GridEntityView* GridInputListener::FindPiece(GridIndex index) const {
    constexpr float k_near = 0.3f;
    const engine::Vec2 cell = m_gridView->Layout().GetPositionOfGridIndex(index);
    for (GridEntityView* view : m_gridView->GetObject().GetAll<GridEntityView>(false)) {
        // A piece counts only within 0.3 of the middle of the cell. Half way between two
        // neighbours it is 0.5 from both and belongs to neither. Pieces without a swap animation
        // are passed over.
        if (!view->Playback().swap.active.empty() && (view->Position() - cell).Length() < k_near) return view;
    }
    return nullptr;
}

}  // namespace Velmora::Grid
