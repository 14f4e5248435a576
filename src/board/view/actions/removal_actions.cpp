/*
 * Takes pieces off the board, by a clip, by curves on a whole shape, or by an effect that runs its
 * own course. The constructors read the playback data or hand the effect its setup, and the time
 * model then decides when the removal begins and how long its cells are held. The view lives on
 * through Update and is destroyed in Finish by the entity's ID.
 */
#include "board/view/actions/removal_actions.h"

#include "board/rules/grid_utils.h"

namespace Velmora::Grid::GridViewActions {

RemoveEntity::RemoveEntity(PlaybackContext& board, std::shared_ptr<const EntityRemovedData> removal,
                           float lockTimeScale)
    : EntityViewAction(board, removal->entity), m_removal(std::move(removal)), m_lockTimeScale(lockTimeScale) {
    // Keeps m_playback from being null when there is no view. It is static because the pointer
    // outlives the constructor.
    static const TokenPlaybackInformation still;
    const GridEntityView* view = View();
    m_playback = view ? &view->Playback() : &still;
    m_duration = m_playback->RemoveActionDuration();
}

void RemoveEntity::CalculateViewTimings(const MappedTimeModel& times) {
    // The first rule that applies wins: the source cell's last start, the last start on a given
    // set of cells, the last start on its own cells, or else the time when its own cells are
    // ready.
    if (m_removal->syncWithRemovedEntity) m_startTime = times.LastStartTime(m_removal->sourceIndex);
    else if (m_removal->syncWithIndices && m_removal->synchronisedIndices)
        m_startTime = times.GetLastStartTime(*m_removal->synchronisedIndices);
    else if (m_playback->syncRemoveWithLastWindow) m_startTime = times.GetLastStartTime(m_entity->GridIndices());
    else m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
}

void RemoveEntity::ApplyViewTimings(MappedTimeModel& times) {
    // Such a removal plays without holding its cells, unless it is tied to another one.
    if (m_playback->passiveRemoveAnimationTiming && !IsSynchronized()) return;
    const float lockTime = m_playback->BoardLockTimeOverrideOnRemove() * m_lockTimeScale;
    // A tied removal may start while its cells are still taken, so the hold begins later but ends
    // at the same time. A start of 1.0, a lock of 0.5 and cells ready at 1.2 hold from 1.2 for
    // 0.3; cells ready at 1.7 would give -0.2, which becomes 0.
    const float from =
        IsSynchronized() ? std::max(m_startTime, times.GetSynchronizedTime(m_entity->GridIndices())) : m_startTime;
    times.SetTimeAtGridIndices(m_entity->GridIndices(), from, std::max(0.0f, m_startTime + lockTime - from), this);
}

void RemoveEntity::Start() {
    GridEntityView* view = View();
    // The look is refreshed, but m_duration stays as the constructor worked it out, since the
    // timings are built on it.
    if (!view) return;
    // It may have become something else since the playback was built.
    m_playback = &view->Playback();
    if (!m_removal->muteAudio) m_board.PlaySound(m_playback->removalAudioEvent);
    m_board.PlayEffect(view->RemoveEffect(), view->GetObject().WorldPosition().XY());
    // Must come before the removal clip is played, as that clip belongs to a graph of its own from
    // here on.
    view->DestroyClipGraph();
    m_playing = view->PlayPausedAnimationClip(m_playback->removeAnimation);
}

void RemoveEntity::Update(float elapsed) {
    const float playbackTime = m_playback->RemoveAnimationPlaybackTime();
    // Stretches or squeezes the clip into the playback time: a clip of 1.0 with a playback time of
    // 0.5 stands at 0.5 after 0.25. A playback time of 0 is kept from the division.
    if (m_playing && playbackTime > 0)
        m_playing.SetTime(elapsed / playbackTime * LengthOf(m_playback->removeAnimation));
}

RemoveSpreadableEntity::RemoveSpreadableEntity(PlaybackContext& board, GridEntityPtr entity)
    : EntityViewAction(board, std::move(entity)) {
    // A copy, so the curves don't depend on the view later. The alpha curve alone sets the
    // duration; scale and height are read within that time.
    if (const GridEntityView* view = View()) m_animation = view->Playback().removeLinkedView;
    m_duration = m_animation.alphaCurve.Duration();
}

void RemoveSpreadableEntity::Start() {
    GridEntityView* view = View();
    if (!view) return;
    constexpr int k_frontOrder = 7;
    const GridUtils::GridBounds bounds = GridUtils::GetBoundsOfGridIndices(m_entity->GridIndices());
    // The middle between the outer cells: left 2 and width 3 give 3, bottom 4 and height 2 give
    // 4.5.
    m_center = {static_cast<float>(bounds.left) + static_cast<float>(bounds.width - 1) / 2,
                static_cast<float>(bounds.bottom) + static_cast<float>(bounds.height - 1) / 2};
    m_pivot = &engine::Object::Create("Parent", &m_board.gridView.GetObject());
    // The pivot has to be in the middle before the view is hung on it, because Update scales the
    // pivot and the shape shrinks towards that point.
    m_pivot->SetLocalPosition(engine::Vec3(m_center));
    // Update fetches this group to fade the whole shape with one alpha value.
    m_pivot->Add<engine::CanvasGroup>();
    auto& sorting = m_pivot->Add<engine::SortingGroup>();
    sorting.SetLayer(GridView::k_layer);
    sorting.SetOrder(k_frontOrder);
    view->GetObject().SetParent(m_pivot.Get(), true);
    m_board.PlaySound(view->Playback().removalAudioEvent);
    for (const GridIndex index : m_entity->GridIndices())
        m_board.PlayEffect(view->RemoveEffect(), m_board.gridView.GetWorldPositionForIndex(index));
}

void RemoveSpreadableEntity::Update(float elapsed) {
    if (!m_pivot) return;
    m_pivot->Get<engine::CanvasGroup>()->SetAlpha(m_animation.alphaCurve.At(elapsed));
    m_pivot->SetScale(m_animation.scalingCurve.At(elapsed));
    // Added to the kept middle, not to the current position, so the rise doesn't pile up from
    // frame to frame.
    m_pivot->SetLocalPosition(engine::Vec3(m_center + engine::Vec2{0, m_animation.positionCurve.At(elapsed)}));
}

void RemoveSpreadableEntity::Finish() {
    // The view hangs under the pivot by now, so the grid view removes it by ID first. The pivot
    // was made in Start and has to be destroyed here.
    m_board.gridView.DestroyGridEntityView(m_entity->ID());
    if (m_pivot) m_pivot->Destroy();
}

PlayOnRemoveAction::PlayOnRemoveAction(PlaybackContext& board, IOnRemoveAction& effect,
                                       std::shared_ptr<const GridResolutionStage> stage, GridEntityPtr entity,
                                       const Explosion& explosion)
    : EntityViewAction(board, std::move(entity)), m_effect(&effect) {
    // Passes m_entity because the base has already taken over the entity pointer. The effect gets
    // this action too, while its constructor is still running.
    effect.Setup({this, std::move(stage), m_entity, board, explosion});
}

void PlayOnRemoveAction::CalculateViewTimings(const MappedTimeModel& times) {
    // The effect must work out its times first; the start and duration are then copied from it.
    m_effect->CalculateViewTimings(times);
    m_startTime = m_effect->StartTime();
    m_duration = m_effect->Duration();
}

void PlayOnRemoveAction::ApplyViewTimings(MappedTimeModel& times) { m_effect->ApplyViewTimings(times); }

void PlayOnRemoveAction::Start() {
    // The effect sits on the view, so from here on the reference is tested in case it has gone
    // during playback.
    if (m_effect) m_effect->StartAction();
}

void PlayOnRemoveAction::Update(float elapsed) {
    if (m_effect) m_effect->OnUpdate(elapsed);
}

void PlayOnRemoveAction::Finish() {
    // The effect finishes before the view that carries it is destroyed.
    if (m_effect) m_effect->Finish();
    m_board.gridView.DestroyGridEntityView(m_entity->ID());
}

}  // namespace Velmora::Grid::GridViewActions
