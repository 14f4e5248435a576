/*
 * Plays what the player's hand or a shuffle does to pieces, by setting paused clips and view
 * positions from the elapsed time. The swaps gather their entries when constructed, wait for the
 * cells these need, block them for the duration, and then run Start, Update and Finish over the
 * same entries. FailedSwap and the boost reuse that path and bend its time or its way. A shuffled
 * piece doesn't glide but jumps between two clips, at moments set by its place in a wave. Views
 * are looked up again while playing, and pieces without one are skipped.
 */
#include "board/view/actions/swap_view_actions.h"

#include <cmath>

namespace Velmora::Grid::GridViewActions {

namespace {

constexpr int k_activeOrder = 8;
constexpr int k_passiveOrder = 7;

ClipRef SwapClip(const GridEntityView& view, bool isActiveMover, Direction direction) {
    const SwapAnimationInformation& clips = view.Playback().swap;
    return ClipFor(isActiveMover ? clips.active : clips.passive, direction);
}

}  // namespace

SwapAdjacent::SwapAdjacent(PlaybackContext& board, const Movements& movements)
    : m_board(board), m_moveTime(board.settings.inputMoveTime) {
    for (const auto& movement : movements) {
        AddEntry(movement->entity, *movement);
        for (const GridEntityPtr& follower : movement->followingEntities) AddEntry(follower, *movement);
    }
    // Set after the loop, because AddEntry raises m_moveTime to the longest clip: with an input
    // time of 0.2 and clips of 0.15 and 0.3, the swap takes 0.3.
    m_duration = m_moveTime;
}

void SwapAdjacent::AddEntry(const GridEntityPtr& entity, const EntityMovementData& movement) {
    // Both ends of the way are fixed here, before anything moves. The cells are the ones that the
    // offset leads to, since those must be ready for the piece.
    Entry entry{entity,
                m_board.gridView.CalculatePositionForEntity(*entity),
                m_board.gridView.CalculatePositionForEntity(*entity, movement.offset),
                CellsWithOffset(*entity, movement.offset),
                movement.cause == EntityMovementCause::PlayerInput,
                m_board.Layout().GetDirectionFromCoordinateOffset(movement.offset),
                nullptr,
                {}};
    if (const GridEntityView* view = m_board.ViewOf(*entity))
        entry.clip = SwapClip(*view, entry.isActiveMover, entry.direction);
    m_moveTime = std::max(m_moveTime, LengthOf(entry.clip));
    m_entries.push_back(std::move(entry));
}

// The swap starts when the last of its cells is ready, so that the pieces set out together: times
// of 1.0 and 1.4 give 1.4.
void SwapAdjacent::CalculateViewTimings(const MappedTimeModel& times) {
    for (const Entry& entry : m_entries)
        m_startTime = std::max(m_startTime, times.GetSynchronizedTime(SpanOf(entry.cells)));
}

void SwapAdjacent::ApplyViewTimings(MappedTimeModel& times) {
    for (const Entry& entry : m_entries) times.SetTimeAtGridIndices(SpanOf(entry.cells), m_startTime, m_duration, this);
}

void SwapAdjacent::Start() {
    m_board.PlaySound(SoundName());
    for (Entry& entry : m_entries) StartClip(entry);
}

void SwapAdjacent::StartClip(Entry& entry) {
    GridEntityView* view = m_board.ViewOf(*entry.entity);
    if (!view) return;
    entry.playing = view->PlayPausedAnimationClip(entry.clip);
    view->SetSortingOrder(entry.isActiveMover ? k_activeOrder : k_passiveOrder);
}

void SwapAdjacent::Update(float elapsed) {
    // The way is stretched over m_moveTime, but the clips get plain elapsed seconds and run at
    // their own pace.
    const float way = WayAt(engine::Clamp01(elapsed / m_moveTime));
    for (Entry& entry : m_entries) {
        entry.playing.SetTime(elapsed);
        if (GridEntityView* view = m_board.ViewOf(*entry.entity))
            view->SetPosition(engine::Lerp(entry.startPosition, entry.endPosition, way));
    }
}

void SwapAdjacent::Finish() {
    for (Entry& entry : m_entries) {
        GridEntityView* view = m_board.ViewOf(*entry.entity);
        if (!view) continue;
        // WayAt(1) tells where the swap ends. FailedSwap gives 0 there, which puts its pieces back
        // at the start.
        view->SetPosition(WayAt(1) > 0 ? entry.endPosition : entry.startPosition);
        if (entry.playing) view->RemoveAnimationClip(entry.clip);
        view->ResetSortingOrder();
    }
}

void InGameBoostFreeSwapAction::Start() {
    // The pieces get their clips and order now but stand still at first, as Update passes zero to
    // the base until freeSwap.startTime is over. With a start time of 0.4, an elapsed 0.5 is 0.1
    // for the swap.
    SwapAdjacent::Start();
    for (const Entry& entry : m_entries) {
        if (const GridEntityView* view = m_board.ViewOf(*entry.entity))
            m_board.PlayEffect(m_board.settings.freeSwap.effect, view->GetObject().WorldPosition().XY());
    }
}

FailedSwap::FailedSwap(PlaybackContext& board, const Movements& movements) : SwapAdjacent(board, movements) {
    // m_moveTime now spans both legs. The pieces end where they began, so they need their own
    // cells and not those of the offset.
    m_duration = m_moveTime = m_moveTime * 2;
    for (Entry& entry : m_entries) entry.cells = CellsWithOffset(*entry.entity, {});
}

void FailedSwap::Update(float elapsed) {
    const float there = m_moveTime / 2;
    // The base sets the clips to the full elapsed time; on the way back the last loop replaces
    // that with the time since the turn. With legs of 0.3, an elapsed 0.4 puts the clip at 0.1.
    SwapAdjacent::Update(elapsed);
    if (elapsed < there) return;
    // Done once, at the turn. The old clip has to go before entry.clip is overwritten, and the
    // roles must flip before SwapClip and StartClip read them.
    if (!std::exchange(m_isReturning, true)) {
        for (Entry& entry : m_entries) {
            GridEntityView* view = m_board.ViewOf(*entry.entity);
            if (!view) continue;
            if (entry.playing) view->RemoveAnimationClip(entry.clip);
            entry.isActiveMover = !entry.isActiveMover;
            entry.clip = SwapClip(*view, entry.isActiveMover,
                                  GridLayoutUtils::InverseDirection(m_board.Layout(), entry.direction));
            StartClip(entry);
        }
    }
    for (Entry& entry : m_entries) entry.playing.SetTime(elapsed - there);
}

// Folds progress into there and back: 0.25 gives 0.5, 0.5 gives 1, and 0.75 gives 0.5 again, each
// eased by the base. The end is an exact 0, which Finish relies on.
float FailedSwap::WayAt(float progress) const {
    if (progress >= 1) return 0;
    return SwapAdjacent::WayAt(1 - std::abs(1 - 2 * progress));
}

FailedMove::FailedMove(PlaybackContext& board, GridEntityPtr entity, Direction direction)
    : EntityViewAction(board, std::move(entity)) {
    // Chosen here and not in Start, because the duration comes from its length.
    if (const GridEntityView* view = View()) m_clip = ClipFor(view->Playback().failedMoveAnimations, direction);
    m_duration = LengthOf(m_clip);
}

void FailedMove::Start() {
    if (GridEntityView* view = View()) m_playing = view->PlayPausedAnimationClip(m_clip);
}

void FailedMove::Finish() {
    GridEntityView* view = View();
    if (view && m_playing) view->RemoveAnimationClip(m_clip);
}

MoveByShuffle::MoveByShuffle(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement)
    : EntityViewAction(board, movement->entity), m_movement(std::move(movement)) {
    if (const GridEntityView* view = View()) {
        m_outClip = view->Playback().shuffleOutAnimation;
        m_inClip = view->Playback().shuffleInAnimation;
    }
    m_outTime = WaveTime(m_entity->Origin());
    // The piece comes up when the wave reaches its new cell, but not before it has gone from the
    // old one. If it leaves at 0.5 with a clip of 0.3 and the wave is there at 0.6, it waits until
    // 0.8.
    m_inTime = std::max(WaveTime(m_entity->Origin() + m_movement->offset), m_outTime + LengthOf(m_outClip));
    m_duration = m_inTime + LengthOf(m_inClip);
}

// The wave runs from the upper left to the lower right.
float MoveByShuffle::WaveTime(GridIndex index) const {
    // Adding the height keeps the time from going negative for cells on the board. With a height
    // of 9, cell (0, 8) waits 1 stagger and cell (8, 0) waits 17.
    return m_board.settings.shuffleStagger * static_cast<float>(index.x - index.y + m_board.Layout().Height());
}

void MoveByShuffle::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
}

void MoveByShuffle::ApplyViewTimings(MappedTimeModel& times) {
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_duration, this);
    // Whoever comes to stand there next waits for it, too.
    times.SetTimeAtGridIndices(SpanOf(CellsWithOffset(*m_entity, m_movement->offset)), m_startTime, m_duration, this);
}

void MoveByShuffle::Start() {
    if (GridEntityView* view = View()) m_playing = view->PlayPausedAnimationClip(m_outClip);
}

// What hangs on the piece shrinks and grows with it.
void MoveByShuffle::ScaleFollowers(float scale) const {
    for (const GridEntityPtr& follower : m_movement->followingEntities) {
        if (const GridEntityView* following = m_board.ViewOf(*follower)) following->GetObject().SetScale(scale);
    }
}

void MoveByShuffle::Update(float elapsed) {
    GridEntityView* view = View();
    if (!view) return;
    if (elapsed < m_inTime) {
        // Until m_outTime the clip is held at its first moment and the followers keep scale 1.
        // Once it is over they stay at 0 until m_inTime.
        m_playing.SetTime(std::max(0.0f, elapsed - m_outTime));
        if (m_outClip) ScaleFollowers(1 - engine::Clamp01((elapsed - m_outTime) / m_outClip->Length()));
        return;
    }
    // The jump happens once, while the followers are at nothing if there is an out clip. That clip
    // is removed before m_playing is reused for the in clip.
    if (!m_hasMoved) {
        m_hasMoved = true;
        const engine::Vec2 position = m_board.gridView.CalculatePositionForEntity(*m_entity, m_movement->offset);
        view->SetPosition(position);
        for (const GridEntityPtr& follower : m_movement->followingEntities) {
            if (GridEntityView* following = m_board.ViewOf(*follower)) following->SetPosition(position);
        }
        if (m_playing) view->RemoveAnimationClip(m_outClip);
        m_playing = view->PlayPausedAnimationClip(m_inClip);
    }
    m_playing.SetTime(elapsed - m_inTime);
    if (m_inClip) ScaleFollowers(engine::Clamp01((elapsed - m_inTime) / m_inClip->Length()));
}

void MoveByShuffle::Finish() {
    // Followers get their full size back even if there was no in clip to grow them.
    ScaleFollowers(1);
    GridEntityView* view = View();
    if (view && m_playing) view->RemoveAnimationClip(m_inClip);
}

void BannerCeremony::ApplyViewTimings(MappedTimeModel& times) {
    // The banner's time is entered at one cell first; synchronizing afterwards makes the rest of
    // the board wait for it.
    times.SetTimeAtGridIndex(GridIndex::Zero, m_startTime, m_duration, this);
    times.SynchronizeAllGridTimes(this);
}

void BannerCeremony::Start() {
    m_board.surroundings.ShowBanner(m_banner);
    if (m_banner == IBoardSurroundings::Banner::Shuffle) m_board.PlaySound("shuffle");
}

}  // namespace Velmora::Grid::GridViewActions
