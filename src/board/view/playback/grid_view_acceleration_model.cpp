/*
 * Computes distance, time and speed of a uniformly accelerated motion with a speed limit. The
 * constructor works out when and where the limit is reached, and the distance and time methods
 * change from the accelerated to the steady formula there.
 */
#include "board/view/playback/grid_view_acceleration_model.h"

#include <algorithm>
#include <cmath>

namespace Velmora::Grid {

GridViewAccelerationModel::GridViewAccelerationModel(float startSpeed, float acceleration, float terminalSpeed)
    : m_startSpeed(startSpeed),
      m_acceleration(acceleration),
      m_terminalSpeed(terminalSpeed),
      m_canReachTerminalSpeed(acceleration != 0 && (acceleration > 0) == (terminalSpeed >= startSpeed)) {
    // The limit is reachable only if the acceleration leads towards it. From 0 with acceleration
    // 10 and limit 5, it is reached after 0.5 seconds and 1.25 cells.
    if (!m_canReachTerminalSpeed) return;
    m_terminalSpeedReachedAtTime = (terminalSpeed - startSpeed) / acceleration;
    m_terminalSpeedReachedAtDistance = (startSpeed + terminalSpeed) / 2 * m_terminalSpeedReachedAtTime;
}

float GridViewAccelerationModel::GetDistanceTravelledAtTime(float time) const {
    if (!m_canReachTerminalSpeed) return m_startSpeed * time + m_acceleration * time * time / 2;
    const float accelerating = std::min(time, m_terminalSpeedReachedAtTime);
    // In that example, one second gives 1.25 cells while accelerating and 5 * 0.5 = 2.5 after it,
    // 3.75 in all.
    return m_startSpeed * accelerating + m_acceleration * accelerating * accelerating / 2 +
           m_terminalSpeed * (time - accelerating);
}

float GridViewAccelerationModel::GetTimeElapsedAtDistance(float distance) const {
    // Without acceleration the formula below would divide by zero.
    if (m_acceleration == 0) return m_startSpeed > 0 ? distance / m_startSpeed : 0;
    if (m_canReachTerminalSpeed && distance > m_terminalSpeedReachedAtDistance) {
        const float rest = distance - m_terminalSpeedReachedAtDistance;
        return m_terminalSpeedReachedAtTime + (m_terminalSpeed > 0 ? rest / m_terminalSpeed : 0);
    }
    const float discriminant = m_startSpeed * m_startSpeed + 2 * m_acceleration * distance;
    if (discriminant < 0) return 0;
    const float root = std::sqrt(discriminant);
    // Of the two solutions, the greater is the one after the start when the acceleration is
    // positive: from rest with acceleration 10, a distance of 0.2 gives 0.2 and -0.2 seconds.
    return std::max((root - m_startSpeed) / m_acceleration, (-root - m_startSpeed) / m_acceleration);
}

float GridViewAccelerationModel::GetSpeedAtTime(float time) const {
    const float speed = m_startSpeed + m_acceleration * time;
    return m_acceleration >= 0 ? std::min(speed, m_terminalSpeed) : std::max(speed, m_terminalSpeed);
}

}  // namespace Velmora::Grid
