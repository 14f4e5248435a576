/*
 * Swaps an ordinary token's view for that of a special one, after a delay that grows with the
 * boost's id. The constructor creates the new view early and hides it, because the length of its
 * spawn animation is needed for the duration. Appear then destroys the old view and shows the new
 * one with its clip paused, and Update sets the clip's time by hand.
 */
#include "board/view/actions/boost_view_actions.h"

namespace Velmora::Grid::GridViewActions {

BringPreGameBoost::BringPreGameBoost(PlaybackContext& board,
                                     std::shared_ptr<const PregameBoostsTransformActionData> boost,
                                     const GridEntityModel& nextModel)
    : EntityViewAction(board, boost->entity),
      m_boost(std::move(boost)),
      m_delay(board.settings.boostDelay + board.settings.boostInterval * static_cast<float>(m_boost->id)) {
    GridEntityView* view = board.gridView.CreateEntityView(*m_boost->newEntity, nextModel);
    if (!view) return;
    view->SetVisible(false);
    m_duration = m_delay + LengthOf(view->Playback().spawnAnimation);
}

void BringPreGameBoost::Update(float elapsed) {
    if (elapsed < m_delay) return;
    // The exchange hands back the old flag, so Appear runs once, whether it is reached from here
    // or from Finish when no update got past the delay.
    if (!std::exchange(m_hasAppeared, true)) Appear();
    m_playing.SetTime(elapsed - m_delay);
}

void BringPreGameBoost::Appear() {
    m_board.gridView.DestroyGridEntityView(m_entity->ID());
    GridEntityView* view = m_board.ViewOf(*m_boost->newEntity);
    if (!view) return;
    view->SetVisible(true);
    m_playing = view->PlayPausedAnimationClip(view->Playback().spawnAnimation);
    m_board.PlaySound("pregameBoost_spawn");
    m_board.PlayEffect(m_board.settings.merge.effect, view->GetObject().WorldPosition().XY());
}

void BringPreGameBoost::Finish() {
    if (!std::exchange(m_hasAppeared, true)) Appear();
    GridEntityView* view = m_board.ViewOf(*m_boost->newEntity);
    if (view && m_playing) view->RemoveAnimationClip(view->Playback().spawnAnimation);
}

}  // namespace Velmora::Grid::GridViewActions
