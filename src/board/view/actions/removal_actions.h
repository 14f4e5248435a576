#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How pieces go, change and are shown.
namespace Velmora::Grid::GridViewActions {

// A piece plays its end and is gone.
class RemoveEntity final : public EntityViewAction<> {
public:
    RemoveEntity(PlaybackContext& board, std::shared_ptr<const EntityRemovedData> removal);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override { m_board.gridView.DestroyGridEntityView(m_entity->ID()); }

private:
    bool IsSynchronized() const { return m_removal->syncWithRemovedEntity || m_removal->syncWithIndices; }

    std::shared_ptr<const EntityRemovedData> m_removal;
    const TokenPlaybackInformation* m_playback;
    engine::ClipHandle m_playing;
};

// A piece goes by the effect that sits on its view, as bombs do.
class PlayOnRemoveAction final : public EntityViewAction<> {
public:
    PlayOnRemoveAction(PlaybackContext& board, IOnRemoveAction& effect,
                       std::shared_ptr<const GridResolutionStage> stage, GridEntityPtr entity);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    engine::Ref<IOnRemoveAction> m_effect;
};

// A piece becomes another one, or takes new properties. Its old view goes as it wants to, and the new one comes.
class TransformEntity final : public EntityViewAction<> {
public:
    TransformEntity(PlaybackContext& board, std::shared_ptr<const EntityTransformedData> transform,
                    const GridEntityModel& nextModel);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    void Switch();

    std::shared_ptr<const EntityTransformedData> m_transform;
    engine::Ref<GridEntityView> m_oldView;
    engine::Ref<GridEntityView> m_newView;  // none when the old one only changes
    ClipRef m_outClip, m_inClip;
    engine::ClipHandle m_playing;
    bool m_isSwitched = false;
};

// A piece is hidden by a container, or comes to light again.
class ChangeEntityVisibility final : public EntityViewAction<> {
public:
    ChangeEntityVisibility(PlaybackContext& board, std::shared_ptr<const ChangeEntityVisibilityData> change)
        : EntityViewAction(board, change->entity), m_change(std::move(change)) {}
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void Start() override { SetVisible(m_change->isVisible); }

private:
    // Just behind what it is shown together with.
    static constexpr float k_copyTimeDelay = 0.01f;
    void SetVisible(bool isVisible) const;
    std::shared_ptr<const ChangeEntityVisibilityData> m_change;
};

// A container lets what it holds be seen.
class CopyEntityViewToContainer final : public EntityViewAction<> {
public:
    CopyEntityViewToContainer(PlaybackContext& board, std::shared_ptr<const CopyEntityViewToContainerData> copy)
        : EntityViewAction(board, copy->entity), m_copy(std::move(copy)) {}
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void Start() override;

private:
    std::shared_ptr<const CopyEntityViewToContainerData> m_copy;
};

// A shape over many cells gains or loses one.
class ChangeShape final : public EntityViewAction<> {
public:
    ChangeShape(PlaybackContext& board, GridEntityPtr entity, GridIndex index, bool isAdding)
        : EntityViewAction(board, std::move(entity)), m_index(index), m_isAdding(isAdding) {}
    void CalculateViewTimings(const MappedTimeModel& times) override { m_startTime = times.LastStartTime(m_index); }
    void Start() override;

private:
    GridIndex m_index;
    bool m_isAdding;
};

}  // namespace Velmora::Grid::GridViewActions
