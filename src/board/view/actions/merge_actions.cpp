/*
 * Brings pieces together in one place: matched pieces slide into the cell of a special token, or
 * two swapped tokens move towards each other. Start times and held cells are settled against the
 * shared time model first; then Start takes hold of the views, and Update places them from the
 * elapsed time rather than from where the last frame left them. Flags guard the steps that must
 * happen once, such as the burst and the change of clip. In the merge, Finish also makes up for a
 * hand-over to the special that Update didn't reach.
 */
#include "board/view/actions/merge_actions.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Velmora::Grid::GridViewActions {

using engine::Vec2;

namespace {

// The base of a run: Start adds each piece's place in the sorted list, so three pieces take 6, 7
// and 8.
constexpr int k_mergingOrder = 6;
constexpr int k_activeOrder = 8;

}  // namespace

PlayOnSpawnByMergeAction::PlayOnSpawnByMergeAction(PlaybackContext& board, GridEntityPtr special,
                                                   std::vector<GridEntityPtr> merged)
    : EntityViewAction(board, std::move(special)), m_merged(std::move(merged)) {
    const GridEntityView* view = View();
    // The special's view must exist by now, or the time for its spawn clip is left out. A merge of
    // 0.3 and a clip of 0.5 give 0.8.
    m_duration = board.settings.merge.timeToComplete + (view ? LengthOf(view->Playback().spawnAnimation) : 0);
}

void PlayOnSpawnByMergeAction::CalculateViewTimings(const MappedTimeModel& times) {
    // The merge waits for the slowest of its pieces: cells ready at 0.2, 0.5 and 0.4 give 0.5,
    // unless the start was already later.
    for (const GridEntityPtr& merged : m_merged)
        m_startTime = std::max(m_startTime, times.GetSynchronizedTime(merged->GridIndices()));
}

void PlayOnSpawnByMergeAction::ApplyViewTimings(MappedTimeModel& times) {
    // The cells are held for the slide alone, not for m_duration, so the special's spawn clip
    // doesn't count towards their time.
    const float duration = m_board.settings.merge.timeToComplete;
    for (const GridEntityPtr& merged : m_merged)
        times.SetTimeAtGridIndices(merged->GridIndices(), m_startTime, duration, this);
}

void PlayOnSpawnByMergeAction::Start() {
    const engine::TemplateLink& trail = m_board.settings.merge.trail;
    for (const GridEntityPtr& merged : m_merged) {
        GridEntityView* view = m_board.ViewOf(*merged);
        if (!view) continue;
        // The position is kept once because Move works out each frame from it; reading it anew
        // would add the way to itself.
        m_views.push_back({view, view->Position(), (merged->Origin() - m_entity->Origin()).ManhattanDistance()});
        if (trail) trail.Instantiate(&view->GetObject());
    }
    // Distances of 2, 0 and 1 become 0, 1, 2 here. Pieces equally far away keep the order they
    // have in m_merged.
    std::stable_sort(m_views.begin(), m_views.end(),
                     [](const auto& a, const auto& b) { return a.distanceToSource < b.distanceToSource; });
    // Those from afar come in over the others.
    for (std::size_t i = 0; i < m_views.size(); ++i)
        m_views[i].view->SetSortingOrder(k_mergingOrder + static_cast<int>(i));
}

void PlayOnSpawnByMergeAction::Update(float elapsed) {
    const MergeSettings& merge = m_board.settings.merge;
    // Tested apart from the end of the slide, so one long frame that passes both times still sets
    // off the burst and then shows the special.
    if (elapsed >= merge.explosionStartTime) Explode();
    if (elapsed >= merge.timeToComplete) {
        if (!m_isSpecialShown) ShowSpecial();
        // The spawn clip has its own clock: 0.5 elapsed with a merge of 0.3 puts it at 0.2.
        return m_playing.SetTime(elapsed - merge.timeToComplete);
    }
    for (const MergeViewInformation& merged : m_views) {
        // The return above keeps this share below 1, and also keeps a merge time of 0 away from
        // the division.
        if (merged.view) Move(merged, elapsed / merge.timeToComplete);
    }
}

void PlayOnSpawnByMergeAction::Move(const MergeViewInformation& merged, float progress) const {
    const MergeSettings& merge = m_board.settings.merge;
    const Vec2 way = m_board.gridView.CalculatePositionForEntity(*m_entity) - merged.startPosition;
    const float stretch = merge.stretch.At(progress);
    merged.view->SetPosition(merged.startPosition + way * merge.movement.At(progress));
    merged.view->SetAlpha(1 - merge.fadeOut.At(progress));
    // A piece that starts where the special stands has no direction to stretch in, so its scale is
    // left alone.
    if (way == Vec2{}) return;
    // Longer along the way, and thinner across.
    const float along = 1 + stretch, across = 1 - stretch / 2;
    // With a stretch of 0.4, a way of 3 across and 1 up gives 1.4 wide and 0.8 high. Where both
    // parts are equal the piece stretches upright.
    merged.view->GetObject().SetScale(std::abs(way.x) > std::abs(way.y) ? Vec2{along, across} : Vec2{across, along});
}

void PlayOnSpawnByMergeAction::Explode() {
    // Update calls this on each frame past the explosion time; the exchange lets the first one
    // through. The views are just hidden here and destroyed in ShowSpecial.
    if (std::exchange(m_hasExploded, true)) return;
    for (const MergeViewInformation& merged : m_views) {
        if (merged.view) merged.view->SetVisible(false);
    }
    m_board.PlayEffect(m_board.settings.merge.effect, m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()));
}

void PlayOnSpawnByMergeAction::ShowSpecial() {
    // Set before the early return, so a special without a view doesn't make Update destroy the
    // merged views again on each frame.
    m_isSpecialShown = true;
    for (const GridEntityPtr& merged : m_merged) m_board.gridView.DestroyGridEntityView(merged->ID());
    GridEntityView* special = View();
    if (!special) return;
    special->SetVisible(true);
    m_playing = special->PlayPausedAnimationClip(special->Playback().spawnAnimation);
    m_board.PlaySound("special_created");
}

void PlayOnSpawnByMergeAction::Finish() {
    // Playback may end before an Update has reached the merge time; the merged views must go and
    // the special must appear even then.
    if (!m_isSpecialShown) ShowSpecial();
    GridEntityView* special = View();
    if (special && m_playing) special->RemoveAnimationClip(special->Playback().spawnAnimation);
}

CombineTokens::CombineTokens(PlaybackContext& board, std::shared_ptr<const EntityCombineData> combine)
    : m_board(board),
      m_combine(std::move(combine)),
      m_activationTime(LengthOf(board.settings.combine.activationAnimation)) {
    // Needs at least one entity: the first is the active token, the last the passive one. Each
    // gets the other's position as its end, and its own curve decides how far it goes.
    const CombineSettings& settings = board.settings.combine;
    const GridEntity &active = *m_combine->entities.front(), &passive = *m_combine->entities.back();
    AddToken(active, passive, settings.activeMovement);
    AddToken(passive, active, settings.passiveMovement);
    m_duration = m_activationTime + LengthOf(settings.moveAnimation);
}

void CombineTokens::AddToken(const GridEntity& entity, const GridEntity& other, const engine::Curve& movement) {
    const GridView& board = m_board.gridView;
    // The curve is kept by address, so the board's settings must outlive this action. The view may
    // be null, and Start and Update skip such a token.
    m_tokens.push_back({m_board.ViewOf(entity),
                        &movement,
                        board.CalculatePositionForEntity(entity),
                        board.CalculatePositionForEntity(other),
                        {}});
}

void CombineTokens::ApplyViewTimings(MappedTimeModel& times) {
    for (const GridEntityPtr& entity : m_combine->entities)
        times.SetTimeAtGridIndices(entity->GridIndices(), m_startTime, m_duration, this);
}

void CombineTokens::Start() {
    m_board.PlaySound("sfx_token_swap");
    const CombineSettings& settings = m_board.settings.combine;
    for (Token& token : m_tokens) {
        if (!token.view) continue;
        token.playing = token.view->PlayPausedAnimationClip(settings.activationAnimation);
        if (!settings.effect) continue;
        // The effect is turned to face the other token: a way of (0, 1) gives 90 degrees.
        const Vec2 way = token.endPosition - token.startPosition;
        settings.effect.Instantiate(&token.view->GetObject())
            .SetRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    }
    // The constructor adds the active token first, so front() is the one that gets drawn higher.
    if (m_tokens.front().view) m_tokens.front().view->SetSortingOrder(k_activeOrder);
}

void CombineTokens::Update(float elapsed) {
    const CombineSettings& settings = m_board.settings.combine;
    // True for a single update. With an activation time of 0.5, an update at 0.4 leaves the flag
    // alone, one at 0.55 sets it and gets true, and one at 0.6 finds it set and gets false.
    const bool startsMoving =
        elapsed >= m_activationTime && !std::exchange(m_startedMoving, elapsed >= m_activationTime);
    const float sinceMoving = elapsed - m_activationTime;
    for (Token& token : m_tokens) {
        if (!token.view) continue;
        if (startsMoving) {
            // The handle is replaced along with the clip, so the SetTime below drives the move
            // clip from its own zero.
            token.view->RemoveAnimationClip(settings.activationAnimation);
            token.playing = token.view->PlayPausedAnimationClip(settings.moveAnimation);
        }
        token.playing.SetTime(m_startedMoving ? sinceMoving : elapsed);
        if (!m_startedMoving) continue;
        // A move clip without length counts as fully moved instead of dividing by zero. Otherwise
        // 1.0 elapsed, with an activation of 0.5 and a duration of 1.5, gives 0.5.
        const float progress = m_duration > m_activationTime ? sinceMoving / (m_duration - m_activationTime) : 1;
        token.view->SetPosition(token.startPosition +
                                (token.endPosition - token.startPosition) * token.movement->At(progress));
    }
}

void CombineTokens::Finish() {
    for (const GridEntityPtr& entity : m_combine->entities) m_board.gridView.DestroyGridEntityView(entity->ID());
}

}  // namespace Velmora::Grid::GridViewActions
