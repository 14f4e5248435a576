#include "analytics/session_tracker.h"

namespace Velmora {

namespace {

// Seconds since 1970.
constexpr const char* k_firstLaunchTime = "first_launch_time";
const DateTime k_epoch(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);

}  // namespace

void SessionTracker::OnAppLaunched() {
    LogFirstLaunch();
    CheckForSessionTransition(std::chrono::seconds(0));
}

void SessionTracker::OnAppLeft() {
    MarkSeen();
    m_gameData.RequestWriteProgressSaveDataToExternal("Session Tracker", true, false, true);
}

void SessionTracker::LogFirstLaunch() {
    auto& statistics = m_gameData.GetOrRegisterForCurrentPlayer<AnalyticsDataModel>().Data;
    if (statistics.contains(k_firstLaunchTime)) return;
    statistics["first_launch"] = true;
    statistics[k_firstLaunchTime] = static_cast<std::int64_t>(TotalSeconds(m_time.UtcNow() - k_epoch));
}

std::optional<DateTime> SessionTracker::FirstLaunchTime() const {
    const auto& statistics = m_gameData.GetOrRegisterForCurrentPlayer<AnalyticsDataModel>().Data;
    const engine::JsonValue* seconds = statistics.Find(k_firstLaunchTime);
    if (!seconds || !seconds->is_number()) return std::nullopt;
    return k_epoch + std::chrono::seconds(seconds->get<std::int64_t>());
}

void SessionTracker::MarkSeen() { Session().EndTime = m_time.UtcNow(); }

void SessionTracker::CheckForSessionTransition(std::chrono::seconds longestBreak) {
    using namespace std::chrono_literals;
    SessionData& session = Session();
    const DateTime now = m_time.UtcNow(), lastSeen = session.EndTime;
    if (lastSeen != DateTime()) {
        const auto days = std::chrono::floor<std::chrono::days>(now.Date() - lastSeen.Date()).count();
        if (days > 0) ++session.ActiveDays;
        if (days == 1) ++session.ContinuousDays;
        const TimeSpan away = now - lastSeen;
        // A clock that went back tells nothing about the time between.
        if (longestBreak >= 1s && away >= 0s && away <= longestBreak) return;
    }
    SessionData next;
    next.SessionNumber = session.SessionNumber + 1;
    next.StartTime = now;
    next.EndTime = now + 1s;
    next.EndOfPreviousSession = lastSeen;
    next.ActiveDays = session.ActiveDays;
    next.ContinuousDays = session.ContinuousDays;
    session = std::move(next);
}

}  // namespace Velmora
