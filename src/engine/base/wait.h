#pragma once

#include <coroutine>
#include <cstdint>
#include <functional>
#include <utility>

#include "engine/base/frame_time.h"

namespace engine {

// What a routine or a task waits for. Use the functions below: `co_await Seconds(0.3f);`
class Wait {
public:
    enum class Kind { NextFrame, EndOfFrame, Scaled, Unscaled, Real, Condition };

    Wait(Kind kind, double until) : m_kind(kind), m_until(until) {}
    explicit Wait(std::function<bool()> condition) : m_kind(Kind::Condition), m_condition(std::move(condition)) {}

    // Asked once a frame, from the frame after the wait began.
    bool IsOver() const {
        switch (m_kind) {
            case Kind::Scaled: return Time::Now() >= m_until;
            case Kind::Unscaled: return Time::UnscaledNow() >= m_until;
            case Kind::Real: return Time::RealNow() >= m_until;
            case Kind::Condition: return m_condition();
            default: return true;
        }
    }
    // A condition that holds already costs no frame.
    bool IsOverAtOnce() const { return m_kind == Kind::Condition && m_condition(); }
    bool IsForEndOfFrame() const { return m_kind == Kind::EndOfFrame; }

private:
    Kind m_kind;
    double m_until = 0;
    std::function<bool()> m_condition;
};

inline Wait NextFrame() { return {Wait::Kind::NextFrame, 0}; }
// After this frame was drawn.
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame, 0}; }
inline Wait Seconds(double seconds) { return {Wait::Kind::Scaled, Time::Now() + seconds}; }
inline Wait UnscaledSeconds(double seconds) { return {Wait::Kind::Unscaled, Time::UnscaledNow() + seconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::Kind::Real, Time::RealNow() + seconds}; }
inline Wait Until(std::function<bool()> condition) { return Wait(std::move(condition)); }

// Owns a coroutine that waits for something; one that is never resumed is destroyed, with all that waits for it.
class SuspendedCoroutine {
public:
    SuspendedCoroutine() = default;
    explicit SuspendedCoroutine(std::coroutine_handle<> handle) : m_handle(handle) {}
    SuspendedCoroutine(SuspendedCoroutine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    SuspendedCoroutine& operator=(SuspendedCoroutine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~SuspendedCoroutine() {
        if (m_handle) m_handle.destroy();
    }
    void Resume() { std::exchange(m_handle, nullptr).resume(); }

private:
    std::coroutine_handle<> m_handle;
};

}  // namespace engine
