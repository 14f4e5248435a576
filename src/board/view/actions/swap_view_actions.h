#pragma once

#include <vector>

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// What the player's hand does to pieces, and what happens to the whole board at once.
namespace Velmora::Grid::GridViewActions {

using Movements = std::vector<std::shared_ptr<const EntityMovementData>>;

// Two pieces change places, with all that hangs on them; the one that the player took lies on top.
class SwapAdjacent : public IGridViewAction {
public:
    SwapAdjacent(PlaybackContext& board, const Movements& movements);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

protected:
    // Where the picture of a piece is, for the part of the time that has passed.
    virtual float WayAt(float progress) const { return engine::Eased(m_board.settings.inputMoveEase, progress); }
    virtual const char* SoundName() const { return "sfx_token_swap"; }

    struct Entry {
        GridEntityPtr entity;
        engine::Vec2 startPosition;
        engine::Vec2 endPosition;
        GridIndexList cells;  // those that it needs
        bool isActiveMover;
        Direction direction;
        ClipRef clip;
        engine::ClipHandle playing;
    };
    // The clip that it has, with the one that the player took in front.
    void StartClip(Entry& entry);
    PlaybackContext& m_board;
    std::vector<Entry> m_entries;
    float m_moveTime = 0;  // for which the pieces are on their way

private:
    void AddEntry(const GridEntityPtr& entity, const EntityMovementData& movement);
};

// Two pieces change places by a boost, which swirls around them first.
class InGameBoostFreeSwapAction final : public SwapAdjacent {
public:
    InGameBoostFreeSwapAction(PlaybackContext& board, const Movements& movements) : SwapAdjacent(board, movements) {
        m_duration += board.settings.freeSwap.startTime;
    }
    void Start() override;
    void Update(float elapsed) override {
        SwapAdjacent::Update(std::max(0.0f, elapsed - m_board.settings.freeSwap.startTime));
    }

protected:
    const char* SoundName() const override { return "boost/freeSwap"; }
};

// A swap that the board refuses: there and back again. On the way back the other piece is the one that moves.
class FailedSwap final : public SwapAdjacent {
public:
    FailedSwap(PlaybackContext& board, const Movements& movements);
    void Update(float elapsed) override;

protected:
    float WayAt(float progress) const override;
    const char* SoundName() const override { return "sfx_token_badSwap"; }

private:
    bool m_isReturning = false;
};

// A piece that can't go where it was pulled bumps in that direction.
class FailedMove final : public EntityViewAction<> {
public:
    FailedMove(PlaybackContext& board, GridEntityPtr entity, Direction direction);
    void Start() override;
    void Update(float elapsed) override { m_playing.SetTime(elapsed); }
    void Finish() override;

private:
    ClipRef m_clip;
    engine::ClipHandle m_playing;
};

// A piece whirls away from its old cell and comes up in its new one. All of them together make a wave across the board.
class MoveByShuffle final : public EntityViewAction<> {
public:
    MoveByShuffle(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    float WaveTime(GridIndex index) const;
    void ScaleFollowers(float scale) const;

    std::shared_ptr<const EntityMovementData> m_movement;
    ClipRef m_outClip, m_inClip;
    float m_outTime = 0, m_inTime = 0;
    engine::ClipHandle m_playing;
    bool m_hasMoved = false;
};

// An announcement that the whole board waits for.
class BannerCeremony final : public IGridViewAction {
public:
    BannerCeremony(PlaybackContext& board, IBoardSurroundings::Banner banner, float duration)
        : m_board(board), m_banner(banner) {
        m_duration = duration;
    }
    void CalculateViewTimings(const MappedTimeModel& times) override { m_startTime = times.MaxTime(); }
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;

private:
    PlaybackContext& m_board;
    IBoardSurroundings::Banner m_banner;
};

}  // namespace Velmora::Grid::GridViewActions
