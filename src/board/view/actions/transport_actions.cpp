/*
 * Carries pieces through tunnels and along conveyors. Where a piece leaves one place and appears
 * in another, a Passage clones its view: the clone plays the enter clip and is destroyed at the
 * end, while the view itself plays the exit clip and stays. The moves create their passages in
 * Start, feed them distance and time in Update and close them in Finish. A conveyor step to a
 * connected cell needs no clone and slides the view itself.
 */
#include "board/view/actions/transport_actions.h"

namespace Velmora::Grid::GridViewActions {

using engine::Lerp;
using engine::Vec2;

namespace {

// How the tunnel or conveyor treats what it carries.
const TransportInformation& LookOf(const PlaybackContext& board, NumericID transport) {
    // Static, because a reference to it is returned when the transport has no view.
    static const TransportInformation plain;
    const GridEntityView* view = board.gridView.GetGridEntityView(transport);
    return view ? view->Playback().transport : plain;
}

}  // namespace

Passage::Passage(PlaybackContext& board, GridEntityView& view, const TransportInformation& look, const Way& way)
    : m_arriving(&view), m_way(way), m_enterClip(look.enterAnimation), m_exitClip(look.exitAnimation) {
    // Cloned before the exit clip is put on the view, so that the copy doesn't carry it.
    m_leaving = view.GetObject().Clone(view.GetObject().Parent()).Get<GridEntityView>();
    m_entering = m_leaving->PlayPausedAnimationClip(m_enterClip);
    m_exiting = view.PlayPausedAnimationClip(m_exitClip);
    const engine::Object& space = board.gridView.GetObject();
    // The way is given in the board's own space, but effects are placed in the world.
    board.PlayEffect(look.enterEffect, space.LocalToWorld(way.entrance));
    board.PlayEffect(look.exitEffect, space.LocalToWorld(way.exit));
}

// Both views cover their own stretch by the same share. The clips are fitted to the move instead
// of running at their own pace: at progress 0.5 a clip of 0.4 stands at 0.2.
void Passage::MoveTo(float distance, float progress) {
    if (m_leaving) m_leaving->SetPosition(Lerp(m_way.start, m_way.entrance, distance));
    if (m_arriving) m_arriving->SetPosition(Lerp(m_way.exit, m_way.end, distance));
    m_entering.SetTime(progress * LengthOf(m_enterClip));
    m_exiting.SetTime(progress * LengthOf(m_exitClip));
}

void Passage::Finish() {
    // The copy goes first, so that it doesn't stay behind when the view itself is already gone.
    if (m_leaving) m_leaving->GetObject().Destroy();
    if (!m_arriving) return;
    m_arriving->SetPosition(m_way.end);
    if (m_exiting) m_arriving->RemoveAnimationClip(m_exitClip);
}

// --- tunnels

void MoveByTunnel::Start() {
    FallWithGravity::Start();
    // This move needs tunnelData to be set, as it is read without a check.
    const GravityDefs::GravityTunnelData& tunnel = *m_movement->tunnelData;
    const auto toEdge = [this](Direction direction) {
        return m_board.Layout().GetCoordinateOffsetFromDirection(direction).ToVector2() / 2;
    };
    // The piece vanishes half a cell on from its start and appears half a cell short of its end.
    // From (2, 5) with a begin offset of (0, -1) the entrance is (2, 4.5); to (4, 1) with the same
    // end offset the exit is (4, 1.5).
    const Passage::Way way{m_startPosition, m_startPosition + toEdge(tunnel.DirectionBegin()),
                           m_endPosition - toEdge(tunnel.DirectionEnd()), m_endPosition};
    const TransportInformation& look = LookOf(m_board, tunnel.EntityID());
    for (GridEntityView* view : MovingViews(m_board, *m_movement)) m_passages.emplace_back(m_board, *view, look, way);
}

void MoveByTunnel::Update(float elapsed) {
    // The distance follows the acceleration of the fall, but the clips follow plain time. The base
    // Update isn't called, as the passages place the views themselves.
    const float distance = engine::Clamp01(m_acceleration.GetDistanceTravelledAtTime(elapsed));
    for (Passage& passage : m_passages) passage.MoveTo(distance, elapsed / m_duration);
}

void MoveByTunnel::Finish() {
    for (Passage& passage : m_passages) passage.Finish();
    FallWithGravity::Finish();
}

// --- conveyors

MoveByConveyor::MoveByConveyor(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement)
    : EntityViewAction(board, movement->entity), m_movement(std::move(movement)) {
    m_duration = board.settings.conveyorMovementTime;
}

void MoveByConveyor::CalculateViewTimings(const MappedTimeModel& times) {
    // The cell of the origin alone decides the start, even for a piece that covers more.
    m_startTime = times.AtGridIndex(m_entity->Origin());
}

void MoveByConveyor::Start() {
    m_board.PlaySound("conveyor_move");
    m_startPosition = m_board.gridView.CalculatePositionForEntity(*m_entity);
    m_endPosition = m_board.gridView.CalculatePositionForEntity(*m_entity, m_movement->offset);
    const auto& belt = m_movement->ConveyorMoveData;
    const TransportInformation& look = LookOf(m_board, belt ? belt->SourceEntityID() : NumericID());
    m_rideClip = look.rideAnimation;
    // Each stretch has length zero: the copy stays at the start and the view appears at the end,
    // so that just the clips show the jump.
    const Passage::Way jump{m_startPosition, m_startPosition, m_endPosition, m_endPosition};
    for (GridEntityView* view : MovingViews(m_board, *m_movement)) {
        // A belt whose destination isn't connected makes the piece jump; without belt data it
        // rides.
        if (belt && !belt->DestConnected()) m_passages.emplace_back(m_board, *view, look, jump);
        else m_riders.push_back({view, view->PlayPausedAnimationClip(m_rideClip)});
    }
}

void MoveByConveyor::Update(float elapsed) {
    const float progress = engine::Clamp01(elapsed / m_duration);
    for (Passage& passage : m_passages) passage.MoveTo(progress, progress);
    // The motion curve shapes the place of the riders, while their clip follows plain progress,
    // fitted to the step.
    const Vec2 position = Lerp(m_startPosition, m_endPosition, m_board.settings.conveyorMotion.At(progress));
    for (Rider& rider : m_riders) {
        if (rider.view) rider.view->SetPosition(position);
        rider.riding.SetTime(progress * LengthOf(m_rideClip));
    }
}

void MoveByConveyor::Finish() {
    for (Passage& passage : m_passages) passage.Finish();
    for (Rider& rider : m_riders) {
        if (!rider.view) continue;
        // Puts the rider exactly on its cell, whatever the curve gave last.
        rider.view->SetPosition(m_endPosition);
        if (rider.riding) rider.view->RemoveAnimationClip(m_rideClip);
    }
}

}  // namespace Velmora::Grid::GridViewActions
