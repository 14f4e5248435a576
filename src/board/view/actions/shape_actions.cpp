/*
 * Grows or shrinks a shape by one cell, with an animation on that cell and the real change to the
 * shape's segments partway through. Growing and shrinking share one action and differ in a flag
 * and in the look they take from the view. Update commits the change when its time comes, and
 * Finish does so if Update never got there. Growing also searches the stage's damage, for a
 * direction to come from and for the blow it has to wait for.
 */
#include "board/view/actions/shape_actions.h"

#include <algorithm>

#include "board/view/views/linked_segment_view.h"

namespace Velmora::Grid::GridViewActions {

namespace {

bool Contains(const std::vector<GridIndex>& cells, GridIndex index) {
    return std::find(cells.begin(), cells.end(), index) != cells.end();
}

// A shape that grows without a way of its own follows the ray that hit the cell, or else comes from where it is
// nearest.
Direction DirectionOf(const GridResolutionStage& stage, const EntitySpreadData& spread, const IGridLayout& layout) {
    if (spread.hasDirection) return spread.spreadDirection;
    // The first ray that holds the cell decides, even if others cross it too.
    for (const auto& damage : stage.FilteredGridDamage()) {
        for (const GridDamageData::OrderedIndicesPair& ray : damage->orderedIndices) {
            if (Contains(ray.indices, spread.destinationIndex)) return ray.direction;
        }
    }
    const auto cells = spread.entity->GridIndices();
    const auto nearest = std::min_element(cells.begin(), cells.end(), [&spread](GridIndex a, GridIndex b) {
        return GridIndex::ManhattanDistance(a, spread.destinationIndex) <
               GridIndex::ManhattanDistance(b, spread.destinationIndex);
    });
    // A shape without cells has no nearest one to start from.
    if (nearest == cells.end()) return Direction::Right;
    const CoordinateOffset way = spread.destinationIndex - *nearest;
    // Reduced to one axis, and sideways wins: from (2, 3) to (3, 4) the way is (1, 1), which is
    // read as (1, 0).
    return layout.GetDirectionOfGridIndex({}, way.x != 0 ? GridIndex{way.x, 0} : GridIndex{0, way.y});
}

}  // namespace

ChangeShape::ChangeShape(PlaybackContext& board, GridEntityPtr entity, GridIndex index, Direction direction,
                         bool isAdding)
    : EntityViewAction(board, std::move(entity)), m_index(index), m_direction(direction), m_isAdding(isAdding) {
    const GridEntityView* view = View();
    if (!view) return;
    m_look = isAdding ? &view->Playback().spread : &view->Playback().unspread;
    // The action must last until the commit: a duration of 0.3 with a commit time of 0.4 gives
    // 0.4. Without a view there is no look, and Start and Update do nothing.
    m_duration = std::max(m_look->duration, m_look->commitTime);
}

void ChangeShape::Start() {
    if (!m_look) return;
    m_board.PlaySound(m_look->audioEvent);
    if (!m_look->animation) return;
    // Hung on the grid and not on the shape's view, because Commit may destroy that view while the
    // animation is still running.
    m_animation = &m_look->animation.Instantiate(&m_board.gridView.GetObject());
    m_animation->SetLocalPosition(engine::Vec3(m_board.Layout().GetPositionOfGridIndex(m_index)));
    m_animation->SetRotation(m_board.Layout().GetAngleFromDirection(m_direction));
    m_animation->SetScale(1 / GridView::k_unitsPerCell);
}

void ChangeShape::Update(float elapsed) {
    if (m_look && elapsed >= m_look->commitTime) Commit();
}

void ChangeShape::Commit() {
    const GridEntityView* view = View();
    auto* segments = view ? view->Get<LinkedSegmentView>() : nullptr;
    // The flag is set even if there are no segments to change. Update calls this on each frame
    // past the commit time and Finish calls it once more, so without the flag the cell would be
    // changed repeatedly.
    if (std::exchange(m_isCommitted, true) || !segments) return;
    // The effect is read from the view, so it has to be played before the view may be destroyed
    // below.
    m_board.PlayEffect(view->Playback().changeEffect, m_board.gridView.GetWorldPositionForIndex(m_index));
    if (m_isAdding) segments->AddAndRecalculateIndex(m_index);
    else segments->RemoveAndRecalculateIndex(m_index);
    // Nothing is recorded when the last cell goes.
    if (segments->IsEmpty()) m_board.gridView.DestroyGridEntityView(m_entity->ID());
}

void ChangeShape::Finish() {
    // Makes the change if no update reached the commit time, so the segments don't miss it.
    Commit();
    if (m_animation) m_animation->Destroy();
}

SpreadEntity::SpreadEntity(PlaybackContext& board, const GridResolutionStage& stage, const EntitySpreadData& spread)
    : ChangeShape(board, spread.entity, spread.destinationIndex, DirectionOf(stage, spread, board.Layout()), true) {
    const auto& damages = stage.FilteredGridDamage();
    // The first damage that hit the new cell gives the source; m_index is already set by the base.
    // With no such damage, the source stays empty.
    const auto hit = std::find_if(damages.begin(), damages.end(),
                                  [this](const auto& damage) { return Contains(damage->damagedIndices, m_index); });
    if (hit != damages.end()) m_sourceOfDamage = (*hit)->sourceGridIndex;
}

void SpreadEntity::CalculateViewTimings(const MappedTimeModel& times) {
    const float blow = m_sourceOfDamage ? times.AtGridIndex(*m_sourceOfDamage) : 0;
    // The shape never grows before the blow that causes it. With a blow at 1.2 and a cell time of
    // 0.5 it starts at 1.2; with a cell time of 1.5 it joins whatever last started on that cell.
    // Without a source the blow counts as 0.
    m_startTime = times.AtGridIndex(m_index) < blow ? blow : times.LastStartTime(m_index);
}

UnspreadEntity::UnspreadEntity(PlaybackContext& board, const EntityUnspreadData& unspread)
    : ChangeShape(board, unspread.entity, unspread.destinationIndex,
                  unspread.hasDirection ? unspread.direction : Direction::Right, false) {}

}  // namespace Velmora::Grid::GridViewActions
