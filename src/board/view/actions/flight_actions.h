#pragma once

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// What flies between the board and what stands around it, or over the board.
namespace Velmora::Grid::GridViewActions {

// After a win a move that was left flies from the counter to a token, which then turns into a special one.
class SpecialConversionEffectAction final : public EntityViewAction<> {
public:
    // The index is its place among those of the same step.
    SpecialConversionEffectAction(PlaybackContext& board, GridEntityPtr entity, int index);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    }
    void ApplyViewTimings(MappedTimeModel& times) override {
        times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_duration, this);
    }
    void Update(float elapsed) override;
    void Finish() override { m_board.PlaySound("heroMode/hero_mode_beam_land"); }

private:
    float m_delay;
    float m_travelTime;
    bool m_isFlying = false;
};

// After a win a special token that went off pays its coins: one swings over to the counter. Nobody waits for it.
class ClaimRewardFromEntityAction final : public EntityViewAction<> {
public:
    // The index is its place among those of the same step.
    ClaimRewardFromEntityAction(PlaybackContext& board, GridEntityPtr entity, int coins, int index, float firingTime);
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    int m_coins;
    engine::Ref<engine::Object> m_coin;
    engine::Vec2 m_start, m_target;
    float m_amplitude = 0;
};

// A charged creator sends a light to each piece that it is about to change, one after the other.
class PlayDischargeAction final : public EntityViewAction<> {
public:
    PlayDischargeAction(PlaybackContext& board, GridEntityPtr entity, std::vector<GridIndex> targets);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    }
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Update(float elapsed) override;

private:
    float TimeToFire(std::size_t light) const { return m_board.settings.lightInterval * static_cast<float>(light); }

    std::vector<GridIndex> m_targets;
    std::size_t m_lightsSent = 0;
};

}  // namespace Velmora::Grid::GridViewActions
