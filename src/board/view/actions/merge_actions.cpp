#include "board/view/actions/merge_actions.h"

namespace Velmora::Grid::GridViewActions {

using engine::Lerp;
using engine::Vec2;

PlayOnSpawnByMergeAction::PlayOnSpawnByMergeAction(PlaybackContext& board, GridEntityPtr special,
                                                   std::vector<GridEntityPtr> merged)
    : EntityViewAction(board, std::move(special)), m_merged(std::move(merged)) {
    const GridEntityView* view = View();
    m_duration = board.settings.merge.timeToComplete + (view ? LengthOf(view->Playback().spawnAnimation) : 0);
}

void PlayOnSpawnByMergeAction::CalculateViewTimings(const MappedTimeModel& times) {
    for (const GridEntityPtr& merged : m_merged)
        m_startTime = std::max(m_startTime, times.GetSynchronizedTime(merged->GridIndices()));
}

void PlayOnSpawnByMergeAction::ApplyViewTimings(MappedTimeModel& times) {
    const float duration = m_board.settings.merge.timeToComplete;
    for (const GridEntityPtr& merged : m_merged)
        times.SetTimeAtGridIndices(merged->GridIndices(), m_startTime, duration, this);
}

void PlayOnSpawnByMergeAction::Start() {
    for (const GridEntityPtr& merged : m_merged)
        m_startPositions.push_back(m_board.gridView.CalculatePositionForEntity(*merged));
}

void PlayOnSpawnByMergeAction::Update(float elapsed) {
    const MergeSettings& merge = m_board.settings.merge;
    if (elapsed >= merge.timeToComplete) {
        if (!m_isSpecialShown) ShowSpecial();
        return m_playing.SetTime(elapsed - merge.timeToComplete);
    }
    const float progress = elapsed / merge.timeToComplete;
    const Vec2 target = m_board.gridView.CalculatePositionForEntity(*m_entity);
    for (std::size_t i = 0; i < m_merged.size(); ++i) {
        GridEntityView* view = m_board.ViewOf(*m_merged[i]);
        if (!view) continue;
        const Vec2 way = target - m_startPositions[i];
        const float stretch = merge.stretch.At(progress);
        view->SetPosition(m_startPositions[i] + way * merge.movement.At(progress));
        view->GetObject().SetScale(
            Vec2{way.x != 0 ? 1 + stretch : 1 - stretch / 2, way.y != 0 ? 1 + stretch : 1 - stretch / 2});
        view->SetAlpha(1 - merge.fadeOut.At(progress));
    }
}

void PlayOnSpawnByMergeAction::ShowSpecial() {
    m_isSpecialShown = true;
    for (const GridEntityPtr& merged : m_merged) m_board.gridView.DestroyGridEntityView(merged->ID());
    GridEntityView* special = View();
    if (!special) return;
    special->SetVisible(true);
    m_playing = special->PlayPausedAnimationClip(special->Playback().spawnAnimation);
    m_board.PlayEffect(m_board.settings.merge.effect, special->GetObject().WorldPosition().XY());
    m_board.PlaySound("special_created");
}

void PlayOnSpawnByMergeAction::Finish() {
    if (!m_isSpecialShown) ShowSpecial();
    GridEntityView* special = View();
    if (special && m_playing) special->RemoveAnimationClip(special->Playback().spawnAnimation);
}

CombineTokens::CombineTokens(PlaybackContext& board, std::shared_ptr<const EntityCombineData> combine)
    : m_board(board), m_combine(std::move(combine)) {
    m_duration = board.settings.inputMoveTime;
}

void CombineTokens::ApplyViewTimings(MappedTimeModel& times) {
    for (const GridEntityPtr& entity : m_combine->entities)
        times.SetTimeAtGridIndices(entity->GridIndices(), m_startTime, m_duration, this);
}

void CombineTokens::Start() {
    m_board.PlaySound("sfx_token_swap");
    if (GridEntityView* view = m_board.ViewOf(Active())) view->SetSortingOrder(8);
}

void CombineTokens::Update(float elapsed) {
    GridEntityView* view = m_board.ViewOf(Active());
    if (!view) return;
    const float way = engine::Eased(m_board.settings.inputMoveEase, engine::Clamp01(elapsed / m_duration));
    view->SetPosition(Lerp(m_board.gridView.CalculatePositionForEntity(Active()),
                           m_board.gridView.CalculatePositionForEntity(Passive()), way));
}

void CombineTokens::Finish() {
    for (const GridEntityPtr& entity : m_combine->entities) m_board.gridView.DestroyGridEntityView(entity->ID());
}

}  // namespace Velmora::Grid::GridViewActions
