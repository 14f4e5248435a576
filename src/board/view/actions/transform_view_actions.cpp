/*
 * Shows a changed piece either by playing a clip on its present view or by bringing in a hidden
 * second view made from the next model. The constructor decides which, and thereby the clips and
 * the duration. The timing methods then place the change among the other actions, and Start or
 * Update calls Switch at the moment when the new look takes over. Several changes may overlap on
 * one piece, so each view remembers its current transform action, and older ones neither undo its
 * state nor drive its clip.
 */
#include "board/view/actions/transform_view_actions.h"

namespace Velmora::Grid::GridViewActions {

TransformEntity::TransformEntity(PlaybackContext& board, std::shared_ptr<const EntityTransformedData> transform,
                                 const GridEntityModel& nextModel)
    : EntityViewAction(board, transform->entity), m_transform(std::move(transform)), m_oldView(View()) {
    using enum EntityTransformedData::TransformType;
    // If the piece is gone from the next model or has no view, there is nothing to prepare, and
    // both clips stay empty.
    const GridEntity* next = nextModel.Get(m_entity->ID());
    if (!next || !m_oldView) return;
    const bool isReplaced =
        m_transform->transformType == SyncedReplaceEntity || m_transform->transformType == ReplaceEntity;
    // A piece whose template differs in the next model gets a new view even if the type of the
    // change is no replacement.
    if (!isReplaced && next->GridEntityTemplateID() == m_entity->GridEntityTemplateID()) {
        m_inClip = m_oldView->SpawnClipForState(m_transform->transformData.Properties());
    } else {
        m_newView = board.gridView.CreateTemporaryEntityView(*next, nextModel);
        if (!m_newView) return;
        // Hidden until Switch, so that the piece isn't seen twice while the old view leaves.
        m_newView->SetVisible(false);
        board.gridView.PlanEntityView(m_entity->ID(), m_newView);
        ChooseClips(m_oldView->Playback(), m_newView->Playback());
    }
    // Clones fade and appear together, the others one after the other: clips of 0.3 and 0.5 take
    // 0.5 for a clone and 0.8 otherwise. IsClone needs m_newView, so this comes after its
    // creation.
    m_duration =
        IsClone() ? std::max(LengthOf(m_outClip), LengthOf(m_inClip)) : LengthOf(m_outClip) + LengthOf(m_inClip);
}

// Clone and CreatorSpawn fall back to the spawn clip of the new kind when it has none for the
// case. Out clips come from the old kind and have no such fallback.
void TransformEntity::ChooseClips(const TokenPlaybackInformation& from, const TokenPlaybackInformation& to) {
    const auto orSpawn = [&to](const ClipRef& clip) { return clip ? clip : to.spawnAnimation; };
    switch (m_transform->replaceEntityAnimation) {
        case Animation::Clone:
            m_outClip = from.cloningOutAnimation;
            m_inClip = orSpawn(to.cloningInAnimation);
            return;
        case Animation::DestroyAndSpawn:
            m_outClip = from.transformOutAnimation;
            m_inClip = to.spawnAnimation;
            return;
        case Animation::CreatorSpawn: m_inClip = orSpawn(to.creatorInAnimation); return;
        case Animation::Shuffle:
            m_outClip = from.shuffleOutAnimation;
            m_inClip = to.shuffleInAnimation;
            return;
    }
}

bool TransformEntity::IsSynced() const {
    using enum EntityTransformedData::TransformType;
    return m_transform->transformType == SyncedReplaceEntity || m_transform->transformType == SyncedUpdateProperty;
}

void TransformEntity::CalculateViewTimings(const MappedTimeModel& times) {
    // A synced change goes along with what started last at the source cell instead of waiting for
    // its own cells to be ready.
    if (IsSynced()) m_startTime = times.LastStartTime(m_transform->sourceGridIndex);
    else if (m_newView || !m_oldView) m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    else m_startTime = TimeOfChange(times);
}

float TransformEntity::TimeOfChange(const MappedTimeModel& times) const {
    using enum MultiCellAnimationSynchronisationTiming;
    const auto cells = m_entity->GridIndices();
    switch (m_oldView->Playback().changeTiming) {
        case Earliest: {
            // The first cell seeds the minimum, so the piece must cover at least one.
            float earliest = times.AtGridIndex(cells.front());
            for (const GridIndex index : cells) earliest = std::min(earliest, times.AtGridIndex(index));
            return earliest;
        }
        case Average: {
            float sum = 0;
            int count = 0;
            for (const GridIndex index : cells) {
                if (!GridLayoutUtils::IsValidCoordinate(m_board.Layout(), index)) continue;
                sum += times.LastStartTime(index);
                ++count;
            }
            // Cells outside the layout don't count: starts of 1 and 2 beside one such cell give
            // 1.5. The divisor is at least 1, so with no valid cell the result is 0.
            return sum / static_cast<float>(std::max(1, count));
        }
        case Default:
        case Latest: break;
    }
    return times.GetSynchronizedTime(cells);
}

void TransformEntity::ApplyViewTimings(MappedTimeModel& times) {
    // A clone that fades holds nobody up, and what only changes does so when its kind wants it.
    if (!m_oldView || IsClone()) return;
    const float lockTime = m_newView ? m_duration : m_oldView->Playback().boardLockTimeOnChange;
    // A synced change may start while its cells are still taken. The lock then begins later but
    // ends at the same time: start 1.0, lock 0.5 and cells ready at 1.2 leave 0.3. If they are
    // ready at 2.0, nothing is left to lock.
    const float from =
        IsSynced() ? std::max(m_startTime, times.GetSynchronizedTime(m_entity->GridIndices())) : m_startTime;
    const float remaining = m_startTime + lockTime - from;
    if (remaining > 0) times.SetTimeAtGridIndices(m_entity->GridIndices(), from, remaining, this);
}

void TransformEntity::Start() {
    // With no old view, or with neither a new view nor a clip, there is nothing to wait for, and
    // the new state shows at once.
    if (!m_oldView || (!m_newView && !m_inClip)) return Switch();
    m_leaving = m_oldView->PlayPausedAnimationClip(m_outClip);
    if (IsClone()) Switch();
}

void TransformEntity::Update(float elapsed) {
    // A clone has switched in Start already, so its arriving clip runs from zero. For others it
    // starts after the out clip: with 0.3 for that, an elapsed 0.4 is 0.1 here.
    const float outLength = IsClone() ? 0 : LengthOf(m_outClip);
    m_leaving.SetTime(std::min(elapsed, LengthOf(m_outClip)));
    if (!m_isSwitched && elapsed >= outLength) Switch();
    // Two blows in a row play the same clip: the second one begins it anew.
    const GridEntityView* view = View();
    if (m_isSwitched && view && view->IsCurrentTransformAction(*this)) m_arriving.SetTime(elapsed - outLength);
}

void TransformEntity::Switch() {
    m_isSwitched = true;
    if (m_newView) return ShowNewView();
    // By now another change may have given the piece a newer view.
    if (GridEntityView* current = View()) ShowNewState(*current);
}

void TransformEntity::ShowNewView() {
    GridEntityView* current = View();
    // The piece may have moved since the new view was made, so the place is taken over before the
    // old view is destroyed.
    if (current) m_newView->SetPosition(current->Position());
    // A clone comes out of the old piece, which fades behind it.
    if (current && !IsClone()) current->GetObject().Destroy();
    m_board.gridView.RestoreEntityView(m_entity->ID(), m_newView);
    m_newView->SetVisible(true);
    m_newView->SetCurrentTransformAction(*this);
    m_arriving = m_newView->PlayPausedAnimationClip(m_inClip);
}

void TransformEntity::ShowNewState(GridEntityView& view) {
    // Of several blows in one step, the last one may be seen first. The others shake the piece, but don't mend it.
    static const std::string k_usualSound;
    const bool isOutdated = view.HasNewerTransformAction(*this);
    // RefreshState is left out for an outdated change, so that it can't set the view back. If it
    // returns null, the change brings no sound, effect or clip.
    const std::string* sound = isOutdated ? &k_usualSound : view.RefreshState(m_transform->transformData.Properties());
    if (!sound) return;
    if (!isOutdated) view.SetCurrentTransformAction(*this);
    m_board.PlaySound(sound->empty() ? view.Playback().changeAudioEvent : *sound);
    m_board.PlayEffect(view.Playback().changeEffect, view.GetObject().WorldPosition().XY());
    m_arriving = view.PlayPausedAnimationClip(m_inClip);
}

void TransformEntity::Finish() {
    // Makes sure that the new look is there even if no Update came as far as the end of the out
    // clip.
    if (!m_isSwitched) Switch();
    // The old view of a clone was spared in ShowNewView to fade, and goes here.
    if (IsClone() && m_oldView) m_oldView->GetObject().Destroy();
    GridEntityView* view = View();
    if (!view) return;
    if (m_arriving) view->RemoveAnimationClip(m_inClip);
    view->PlayIdleAnimationForState();
}

}  // namespace Velmora::Grid::GridViewActions
