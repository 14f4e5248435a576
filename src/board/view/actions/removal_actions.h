#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How pieces go.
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

}  // namespace Velmora::Grid::GridViewActions
