#pragma once

namespace Velmora::Grid {

// How something moves that speeds up until it is as fast as it can get. In cells and seconds.
class GridViewAccelerationModel {
public:
    GridViewAccelerationModel(float startSpeed, float acceleration, float terminalSpeed);

    float GetDistanceTravelledAtTime(float time) const;
    // 0 for a distance that is never reached.
    float GetTimeElapsedAtDistance(float distance) const;
    float GetSpeedAtTime(float time) const;

private:
    float m_startSpeed;
    float m_acceleration;
    float m_terminalSpeed;
    bool m_canReachTerminalSpeed;
    float m_terminalSpeedReachedAtTime = 0;
    float m_terminalSpeedReachedAtDistance = 0;
};

}  // namespace Velmora::Grid
