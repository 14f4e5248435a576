#include "board/view/actions/removal_actions.h"

namespace Velmora::Grid::GridViewActions {

// --- going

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

// --- changing

TransformEntity::TransformEntity(PlaybackContext& board, std::shared_ptr<const EntityTransformedData> transform,
                                 const GridEntityModel& nextModel)
    : EntityViewAction(board, transform->entity), m_transform(std::move(transform)), m_oldView(View()) {
    using enum EntityTransformedData::TransformType;
    using Animation = EntityTransformedData::ReplaceEntityAnimation;
    const GridEntity* next = nextModel.Get(m_entity->ID());
    if (!next || !m_oldView) return;
    const TokenPlaybackInformation& old = m_oldView->Playback();
    const bool isReplaced =
        m_transform->transformType == SyncedReplaceEntity || m_transform->transformType == ReplaceEntity;
    if (!isReplaced && next->GridEntityTemplateID() == m_entity->GridEntityTemplateID()) {
        m_inClip = old.changeAnimation;
    } else {
        m_newView = board.gridView.CreateTemporaryEntityView(*next, nextModel);
        if (!m_newView) return;
        m_newView->SetVisible(false);
        const bool isShuffled = m_transform->replaceEntityAnimation == Animation::Shuffle;
        m_outClip = isShuffled ? old.shuffleOutAnimation : nullptr;
        m_inClip = isShuffled ? m_newView->Playback().shuffleInAnimation : m_newView->Playback().spawnAnimation;
    }
    m_duration = LengthOf(m_outClip) + LengthOf(m_inClip);
}

void TransformEntity::CalculateViewTimings(const MappedTimeModel& times) {
    using enum EntityTransformedData::TransformType;
    const bool isSynced =
        m_transform->transformType == SyncedReplaceEntity || m_transform->transformType == SyncedUpdateProperty;
    m_startTime = isSynced ? times.LastStartTime(m_transform->sourceGridIndex)
                           : times.GetSynchronizedTime(m_entity->GridIndices());
}

void TransformEntity::ApplyViewTimings(MappedTimeModel& times) {
    // Losing a layer holds nobody up.
    if (m_newView) times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_duration, this);
}

void TransformEntity::Start() {
    if (!m_oldView || (!m_newView && !m_inClip)) return Switch();
    m_playing = m_oldView->PlayPausedAnimationClip(m_outClip);
}

void TransformEntity::Update(float elapsed) {
    const float outLength = LengthOf(m_outClip);
    if (!m_isSwitched && elapsed >= outLength) Switch();
    m_playing.SetTime(m_isSwitched ? elapsed - outLength : elapsed);
}

void TransformEntity::Switch() {
    m_isSwitched = true;
    // By now another change may have given the piece a newer view.
    GridEntityView* current = View();
    if (m_newView) {
        if (current) {
            m_newView->SetPosition(current->Position());
            current->GetObject().Destroy();
        }
        m_board.gridView.RestoreEntityView(m_entity->ID(), m_newView);
        m_newView->SetVisible(true);
        current = m_newView;
    }
    if (!current) return;
    const TokenPlaybackInformation& playback = current->Playback();
    if (!m_newView && current->RefreshState(m_transform->transformData.Properties())) {
        m_board.PlaySound(playback.changeAudioEvent);
        m_board.PlayEffect(playback.changeEffect, current->GetObject().WorldPosition().XY());
    }
    m_playing = current->PlayPausedAnimationClip(m_inClip);
}

void TransformEntity::Finish() {
    if (!m_isSwitched) Switch();
    GridEntityView* view = View();
    if (view && m_playing) view->RemoveAnimationClip(m_inClip);
}

// --- being seen

void ChangeEntityVisibility::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = m_change->copyTime ? times.GetLastStartTime(m_entity->GridIndices()) + k_copyTimeDelay
                                     : times.GetSynchronizedTime(m_entity->GridIndices());
}

void ChangeEntityVisibility::SetVisible(bool isVisible) const {
    if (GridEntityView* view = View()) view->SetVisible(isVisible);
}

void CopyEntityViewToContainer::CalculateViewTimings(const MappedTimeModel& times) {
    const auto cells = m_entity->GridIndices();
    m_startTime = m_copy->copyTime ? times.GetLastStartTime(cells) : times.GetSynchronizedTime(cells);
}

void CopyEntityViewToContainer::Start() {
    GridEntityView* container = View();
    const GridEntityView* contained = m_copy->internalEntity ? m_board.ViewOf(*m_copy->internalEntity) : nullptr;
    if (container && contained) container->ShowContained(contained->RepresentativeView());
}

void ChangeShape::Start() {
    const GridEntityView* view = View();
    auto* segments = view ? view->Get<LinkedSegmentView>() : nullptr;
    if (!segments) return;
    m_board.PlayEffect(view->Playback().changeEffect, m_board.gridView.GetWorldPositionForIndex(m_index));
    if (m_isAdding) segments->AddAndRecalculateIndex(m_index);
    else segments->RemoveAndRecalculateIndex(m_index);
    // Nothing is recorded when the last cell goes.
    if (segments->IsEmpty()) m_board.gridView.DestroyGridEntityView(m_entity->ID());
}

}  // namespace Velmora::Grid::GridViewActions
