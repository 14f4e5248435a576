/*
 * Plays a clip on a piece's view for the clip's length, or looks up the effect that a key names
 * for a piece.
 */
#include "board/view/actions/effect_actions.h"

namespace Velmora::Grid::GridViewActions {

PlayAnimationClip::PlayAnimationClip(PlaybackContext& board, GridEntityPtr entity, ClipRef clip,
                                     const AnimationTiming& timing)
    : EntityViewAction(board, std::move(entity)), m_clip(std::move(clip)), m_timing(timing) {
    m_duration = LengthOf(m_clip);
}

void PlayAnimationClip::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = m_timing.SyncWithOtherIndex ? times.AtGridIndex(m_timing.timingSyncIndex)
                                              : times.GetSynchronizedTime(m_entity->GridIndices());
}

void PlayAnimationClip::Start() {
    GridEntityView* view = View();
    // A running clip is left alone unless interruption is allowed. The handle then stays empty, so
    // Finish doesn't remove a clip that another action started.
    if (!view || (view->IsAnimationClipPlaying(m_clip) && !m_timing.AllowAnimationInteruption)) return;
    m_playing = view->PlayPausedAnimationClip(m_clip);
}

void PlayAnimationClip::Finish() {
    GridEntityView* view = View();
    if (view && m_playing) view->RemoveAnimationClip(m_clip);
}

PlayFXByKeyAction::PlayFXByKeyAction(PlaybackContext& board, GridEntityPtr entity, const std::string& key)
    : EntityViewAction(board, std::move(entity)) {
    // Looked up now because the view may be gone by Start. An unknown key leaves the link empty.
    const GridEntityView* view = board.gridView.GetPlannedEntityView(m_entity->ID());
    const engine::TemplateLink* effect = view ? view->Playback().effectMapping.Find(key) : nullptr;
    if (effect) m_effect = *effect;
}

}  // namespace Velmora::Grid::GridViewActions
