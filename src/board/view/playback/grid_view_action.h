#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "board/model/grid_entity.h"

namespace Velmora::Grid {

class GridEntityView;
class GridResolutionStage;
class MappedTimeModel;
struct PlaybackContext;

// One thing that the player sees happen on the board: a token that falls, a bomb that goes off, a counter that ticks.
// It is told its time once, when the playback is built, and then played by the director.
class IGridViewAction {
public:
    virtual ~IGridViewAction() = default;

    // In seconds from the beginning of the playback.
    float StartTime() const { return m_startTime; }
    float Duration() const { return m_duration; }
    // Tells it from all others, also from those that have gone.
    std::uint32_t Number() const { return m_number; }

    // Finds out when it may begin, and books nothing.
    virtual void CalculateViewTimings(const MappedTimeModel& /*times*/) {}
    // Books the time that others have to wait for.
    virtual void ApplyViewTimings(MappedTimeModel& /*times*/) {}

    virtual void Start() {}
    // With the seconds since the start; the last call before Finish brings exactly the duration.
    virtual void Update(float /*elapsed*/) {}
    virtual void Finish() {}

protected:
    float m_startTime = 0;
    float m_duration = 0;

private:
    static inline std::uint32_t s_lastNumber = 0;
    const std::uint32_t m_number = ++s_lastNumber;
};
using ViewActionList = std::vector<std::shared_ptr<IGridViewAction>>;

// A movement that hands its speed, in cells a second, on to the next movement of the same entity.
class IAcceleratingGridViewAction : public IGridViewAction {
public:
    float ExitSpeed() const { return m_exitSpeed; }

protected:
    float m_exitSpeed = 0;
};

// When a special token begins to go off.
struct Explosion {
    float startTime = 0;
    float windUp = 0;  // from then until it has
};

// What an effect on the view of an entity is told before the entity goes off.
struct OnRemoveActionSetupArgs {
    const IGridViewAction* caller;
    std::shared_ptr<const GridResolutionStage> stage;
    GridEntityPtr entity;
    PlaybackContext& board;
    Explosion explosion;
};

// An effect that shows how its entity goes, in place of the plain removal. A component of the entity's view.
class IOnRemoveAction {
public:
    virtual ~IOnRemoveAction() = default;
    virtual void Setup(const OnRemoveActionSetupArgs& args) = 0;
    virtual void CalculateViewTimings(const MappedTimeModel& times) = 0;
    virtual void ApplyViewTimings(MappedTimeModel& times) = 0;
    virtual void StartAction() = 0;
    virtual void OnUpdate(float elapsed) = 0;
    virtual void Finish() = 0;
    virtual float StartTime() const = 0;
    virtual float Duration() const = 0;
    // Seconds after its start, when what it held springs out.
    virtual float FiringTime() const = 0;
};

}  // namespace Velmora::Grid
