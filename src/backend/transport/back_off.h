#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>

#include "core/utils/date_time.h"

namespace Velmora {

// When to try again after failures: later each time, never later than a limit, and never all players at once.
class BackOffFunctions {
public:
    static DateTime FullJitterBackOff(DateTime lastAttemptTime, std::uint32_t attemptNumber, std::int64_t baseDelay,
                                      std::int64_t maxTimeInSeconds);
    static double Clamp(double value, double minimum, double maximum);
    // Stays within 64 bits.
    static double ClampedMultiply(double value, double multiplier);
};

// Remembers for each of many things, such as files to load, how often it failed and when it may be tried again.
template <class Handle>
class BackOffTracker {
public:
    using BackOffFunction = std::function<DateTime(DateTime lastAttemptTime, std::uint32_t attemptNumber)>;
    explicit BackOffTracker(BackOffFunction backOffFunction) : m_backOffFunction(std::move(backOffFunction)) {}
    static BackOffTracker CreateBackOffTrackerFullJitter(std::int64_t minimumSeconds, std::int64_t maximumSeconds) {
        return BackOffTracker([=](DateTime last, std::uint32_t attempt) {
            return BackOffFunctions::FullJitterBackOff(last, attempt, minimumSeconds, maximumSeconds);
        });
    }

    void TrackAttemptFailed(const Handle& handle, DateTime timeOfFailure) {
        AttemptInfo& attempt = m_failedAttempts[handle];
        attempt.nextAttemptTime = m_backOffFunction(timeOfFailure, ++attempt.attemptNumber);
    }
    void TrackAttemptSuccessful(const Handle& handle) { RemoveTracker(handle); }
    void RemoveTracker(const Handle& handle) { m_failedAttempts.erase(handle); }

    bool HasAttempted(const Handle& handle) const { return m_failedAttempts.contains(handle); }
    bool CanMakeAttempt(const Handle& handle, DateTime now) const {
        const auto attempt = m_failedAttempts.find(handle);
        return attempt == m_failedAttempts.end() || attempt->second.nextAttemptTime < now;
    }
    std::uint32_t GetAttemptsCount(const Handle& handle) const {
        const auto attempt = m_failedAttempts.find(handle);
        return attempt == m_failedAttempts.end() ? 0 : attempt->second.attemptNumber;
    }

private:
    struct AttemptInfo {
        DateTime nextAttemptTime;
        std::uint32_t attemptNumber = 0;
    };
    std::unordered_map<Handle, AttemptInfo> m_failedAttempts;
    BackOffFunction m_backOffFunction;
};

}  // namespace Velmora
