#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How pieces are hidden, and held by others.
namespace Velmora::Grid::GridViewActions {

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

}  // namespace Velmora::Grid::GridViewActions
