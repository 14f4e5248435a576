#pragma once

#include <functional>
#include <vector>

namespace Velmora::UI {

// Something to do at a point of an animation whose time runs from 0 to 1.
struct TimeCallbackBinder {
    float Time = 0;
    std::function<void()> Callback;
};

// Does things when an animation passes their time, each once. Whoever plays the animation tells the time.
class TimeCallbacksManager {
public:
    void AddCallback(float normalisedTime, std::function<void()> callback) {
        m_callbacks.push_back({normalisedTime, std::move(callback)});
    }
    void ClearCallbacks() { m_callbacks.clear(); }
    void StartAnimation() { m_lastTime = 0; }
    void Update(float normalisedTime) {
        const float last = std::exchange(m_lastTime, normalisedTime);
        // A callback may add others or clear them.
        const std::vector<TimeCallbackBinder> callbacks = m_callbacks;
        for (const TimeCallbackBinder& binder : callbacks) {
            if (binder.Time >= last && binder.Time < normalisedTime && binder.Callback) binder.Callback();
        }
    }

private:
    std::vector<TimeCallbackBinder> m_callbacks;
    float m_lastTime = 0;
};

}  // namespace Velmora::UI
