#pragma once

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// Movements and sounds beside what changes the board.
namespace Velmora::Grid::GridViewActions {

// A piece plays one of its clips because a rule, or a neighbour, asked for it.
class PlayAnimationClip final : public EntityViewAction<> {
public:
    PlayAnimationClip(PlaybackContext& board, GridEntityPtr entity, ClipRef clip, const AnimationTiming& timing);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override { m_playing.SetTime(elapsed); }
    void Finish() override;

private:
    ClipRef m_clip;
    AnimationTiming m_timing;
    engine::ClipHandle m_playing;
};

// A piece sparkles because a rule asked for it, even when it has gone by then.
class PlayFXByKeyAction final : public EntityViewAction<> {
public:
    PlayFXByKeyAction(PlaybackContext& board, GridEntityPtr entity, const std::string& key);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    }
    void Start() override {
        m_board.PlayEffect(m_effect, m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()));
    }

private:
    engine::TemplateLink m_effect;
};

class PlayCascadeAudioAction final : public IGridViewAction {
public:
    PlayCascadeAudioAction(PlaybackContext& board, GridIndex source, std::string key)
        : m_board(board), m_source(source), m_key(std::move(key)) {}
    void CalculateViewTimings(const MappedTimeModel& times) override { m_startTime = times.AtGridIndex(m_source); }
    void ApplyViewTimings(MappedTimeModel&) override { m_board.cascadeAudio.QueuePlay(m_key, m_startTime); }
    void Start() override { m_board.cascadeAudio.ExecutePlay(m_key); }

private:
    PlaybackContext& m_board;
    GridIndex m_source;
    std::string m_key;
};

// A piece is pushed by code: by an explosion, or by a match beside it.
class PushAction final : public EntityViewAction<> {
public:
    using EffectMaker = std::function<std::unique_ptr<ITransformEffect>()>;
    PushAction(PlaybackContext& board, GridEntityPtr entity, float startTime, EffectMaker makeEffect)
        : EntityViewAction(board, std::move(entity)), m_makeEffect(std::move(makeEffect)) {
        m_startTime = startTime;
    }
    void Start() override {
        if (GridEntityView* view = View()) view->PlayEffect(m_makeEffect());
    }

private:
    EffectMaker m_makeEffect;
};

}  // namespace Velmora::Grid::GridViewActions
