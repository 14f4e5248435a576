#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How pieces change.
namespace Velmora::Grid::GridViewActions {

// A piece becomes another one, or takes new properties. When it becomes another one its old view goes and a new one
// comes: one after the other, or both at once for clones.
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
    using Animation = EntityTransformedData::ReplaceEntityAnimation;

    bool IsSynced() const;
    bool IsClone() const { return m_newView && m_transform->replaceEntityAnimation == Animation::Clone; }
    float TimeOfChange(const MappedTimeModel& times) const;
    void ChooseClips(const TokenPlaybackInformation& from, const TokenPlaybackInformation& to);
    void Switch();
    void ShowNewView();
    void ShowNewState(GridEntityView& view);

    std::shared_ptr<const EntityTransformedData> m_transform;
    engine::Ref<GridEntityView> m_oldView;
    engine::Ref<GridEntityView> m_newView;  // none when the old one only changes
    ClipRef m_outClip, m_inClip;
    engine::ClipHandle m_leaving;
    engine::ClipHandle m_arriving;
    bool m_isSwitched = false;
};

}  // namespace Velmora::Grid::GridViewActions
