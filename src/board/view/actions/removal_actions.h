#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How pieces go.
namespace Velmora::Grid::GridViewActions {

// A piece plays its end and is gone.
class RemoveEntity final : public EntityViewAction<> {
public:
    // The scale shortens the time for which its cells are kept.
    RemoveEntity(PlaybackContext& board, std::shared_ptr<const EntityRemovedData> removal, float lockTimeScale = 1);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override { m_board.gridView.DestroyGridEntityView(m_entity->ID()); }

private:
    bool IsSynchronized() const { return m_removal->syncWithRemovedEntity || m_removal->syncWithIndices; }

    std::shared_ptr<const EntityRemovedData> m_removal;
    const TokenPlaybackInformation* m_playback;
    float m_lockTimeScale;
    engine::ClipHandle m_playing;
};

// A shape over many cells goes as one: it rises, shrinks around its middle, and fades, while each cell plays the
// effect.
class RemoveSpreadableEntity final : public EntityViewAction<> {
public:
    RemoveSpreadableEntity(PlaybackContext& board, GridEntityPtr entity);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    }
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    RemoveLinkedViewAnimationInformation m_animation;
    engine::Ref<engine::Object> m_pivot;
    engine::Vec2 m_center;
};

// A piece goes by the effect that sits on its view, as bombs do.
class PlayOnRemoveAction final : public EntityViewAction<> {
public:
    PlayOnRemoveAction(PlaybackContext& board, IOnRemoveAction& effect,
                       std::shared_ptr<const GridResolutionStage> stage, GridEntityPtr entity,
                       const Explosion& explosion);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    engine::Ref<IOnRemoveAction> m_effect;
};

}  // namespace Velmora::Grid::GridViewActions
