#include "board/view/actions/removal_actions.h"

namespace Velmora::Grid::GridViewActions {

RemoveEntity::RemoveEntity(PlaybackContext& board, std::shared_ptr<const EntityRemovedData> removal)
    : EntityViewAction(board, removal->entity), m_removal(std::move(removal)) {
    static const TokenPlaybackInformation still;
    const GridEntityView* view = View();
    m_playback = view ? &view->Playback() : &still;
    m_duration = m_playback->RemoveActionDuration();
}

void RemoveEntity::CalculateViewTimings(const MappedTimeModel& times) {
    if (m_removal->syncWithRemovedEntity) m_startTime = times.LastStartTime(m_removal->sourceIndex);
    else if (m_removal->syncWithIndices && m_removal->synchronisedIndices)
        m_startTime = times.GetLastStartTime(*m_removal->synchronisedIndices);
    else if (m_playback->syncRemoveWithLastWindow) m_startTime = times.GetLastStartTime(m_entity->GridIndices());
    else m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
}

void RemoveEntity::ApplyViewTimings(MappedTimeModel& times) {
    if (m_playback->passiveRemoveAnimationTiming && !IsSynchronized()) return;
    const float lockTime = m_playback->BoardLockTimeOverrideOnRemove();
    const float from =
        IsSynchronized() ? std::max(m_startTime, times.GetSynchronizedTime(m_entity->GridIndices())) : m_startTime;
    times.SetTimeAtGridIndices(m_entity->GridIndices(), from, std::max(0.0f, m_startTime + lockTime - from), this);
}

void RemoveEntity::Start() {
    GridEntityView* view = View();
    if (!view) return;
    // It may have become something else since the playback was built.
    m_playback = &view->Playback();
    if (!m_removal->muteAudio) m_board.PlaySound(m_playback->removalAudioEvent);
    m_board.PlayEffect(m_playback->removeEffect, view->GetObject().WorldPosition().XY());
    view->DestroyClipGraph();
    m_playing = view->PlayPausedAnimationClip(m_playback->removeAnimation);
}

void RemoveEntity::Update(float elapsed) {
    const float playbackTime = m_playback->RemoveAnimationPlaybackTime();
    if (m_playing && playbackTime > 0)
        m_playing.SetTime(elapsed / playbackTime * LengthOf(m_playback->removeAnimation));
}

PlayOnRemoveAction::PlayOnRemoveAction(PlaybackContext& board, IOnRemoveAction& effect,
                                       std::shared_ptr<const GridResolutionStage> stage, GridEntityPtr entity)
    : EntityViewAction(board, std::move(entity)), m_effect(&effect) {
    effect.Setup({this, std::move(stage), m_entity, board});
}

void PlayOnRemoveAction::CalculateViewTimings(const MappedTimeModel& times) {
    m_effect->CalculateViewTimings(times);
    m_startTime = m_effect->StartTime();
    m_duration = m_effect->Duration();
}

void PlayOnRemoveAction::ApplyViewTimings(MappedTimeModel& times) { m_effect->ApplyViewTimings(times); }

void PlayOnRemoveAction::Start() {
    if (m_effect) m_effect->StartAction();
}

void PlayOnRemoveAction::Update(float elapsed) {
    if (m_effect) m_effect->OnUpdate(elapsed);
}

void PlayOnRemoveAction::Finish() {
    if (m_effect) m_effect->Finish();
    m_board.gridView.DestroyGridEntityView(m_entity->ID());
}

}  // namespace Velmora::Grid::GridViewActions
