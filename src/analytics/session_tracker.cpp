/*
 * Keeps the current visit inside the player's save and decides when a new one begins. Launching,
 * resuming and a moved clock all lead to CheckForSessionTransition, which asks GoesOn, may replace
 * the record through BeginSession, and then reports retention. MarkSeen moves EndTime forward, and
 * the next check measures the absence from there. The advert handlers count into the same record
 * and raise SessionDataChanged after each change.
 */
#include "analytics/session_tracker.h"

#include "analytics/performance_monitor.h"
#include "analytics/signals/session_signals.h"
#include "core/services/user_properties_signal.h"

namespace Velmora {

namespace {

// Seconds since 1970.
constexpr const char* k_firstLaunchTime = "first_launch_time";
const DateTime k_epoch(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
// So many adverts of one provider make somebody who watches them.
constexpr int k_fewAdverts = 2;

}  // namespace

void SessionTracker::OnAppLaunched() {
    NoteFirstLaunch();
    // GoesOn demands a break of at least 1 second to continue a visit, so with 0 each launch
    // begins a new one.
    CheckForSessionTransition(std::chrono::seconds(0));
}

void SessionTracker::OnAppLeft() {
    MarkSeen();
    // Taken before the save is requested, so that the load times are part of what is written.
    TakeLoadTimes(Session());
    m_gameData.RequestWriteProgressSaveDataToExternal("Session Tracker", true, false, true);
}

void SessionTracker::NoteFirstLaunch() {
    auto& statistics = m_gameData.GetOrRegisterForCurrentPlayer<AnalyticsDataModel>().Data;
    // Later launches leave the first time as it is. It is stored in whole seconds, without the
    // fraction.
    if (!statistics.contains(k_firstLaunchTime))
        statistics[k_firstLaunchTime] = static_cast<std::int64_t>(TotalSeconds(m_time.UtcNow() - k_epoch));
}

std::optional<DateTime> SessionTracker::FirstLaunchTime() const {
    const auto& statistics = m_gameData.GetOrRegisterForCurrentPlayer<AnalyticsDataModel>().Data;
    const engine::JsonValue* seconds = statistics.Find(k_firstLaunchTime);
    if (!seconds || !seconds->is_number()) return std::nullopt;
    return k_epoch + std::chrono::seconds(seconds->get<std::int64_t>());
}

void SessionTracker::MarkSeen() {
    Session().EndTime = m_time.UtcNow();
    SessionDataChanged.Raise(Session());
}

bool SessionTracker::GoesOn(SessionData& session, std::chrono::seconds longestBreak) const {
    using namespace std::chrono_literals;
    // Without an end nobody was seen in this save before, so there is no day to count either.
    if (session.EndTime == DateTime()) return false;
    const DateTime now = m_time.UtcNow();
    // Dates are compared, not hours: seen at 23:55 and back at 00:05 counts a new day, yet 10
    // minutes are within 900 seconds and the visit goes on. An absence of five days adds one
    // active day, not five.
    const auto days = std::chrono::floor<std::chrono::days>(now.Date() - session.EndTime.Date()).count();
    if (days > 0) {
        ++session.ActiveDays;
        TellSessionNumber(session);
    }
    if (days == 1) ++session.ContinuousDays;
    const TimeSpan away = now - session.EndTime;
    // A clock that went back tells nothing about the time between.
    return longestBreak >= 1s && away >= 0s && away <= longestBreak;
}

void SessionTracker::CheckForSessionTransition(std::chrono::seconds longestBreak) {
    SessionData& session = Session();
    if (!GoesOn(session, longestBreak)) {
        // A copy, as BeginSession overwrites the record in place. The reference then shows the new
        // visit, which the signals below report.
        const SessionData over = session;
        BeginSession();
        // What is told now belongs to the new one.
        if (over.EndTime != DateTime()) m_signals.Fire(SessionCompletedSignal{over});
    }
    m_signals.Fire(RetentionSignal{session.ActiveDays, session.ContinuousDays});
    SessionDataChanged.Raise(session);
}

void SessionTracker::BeginSession() {
    SessionData& session = Session();
    TellSessionNumber(session);  // of the one before: so many are over
    SessionData next;
    next.SessionNumber = session.SessionNumber + 1;
    next.StartTime = m_time.UtcNow();
    // Without an end, the next launch would take this visit for none and fire no
    // SessionCompletedSignal for it.
    next.EndTime = next.StartTime + std::chrono::seconds(1);
    next.EndOfPreviousSession = session.EndTime;
    next.ActiveDays = session.ActiveDays;
    next.ContinuousDays = session.ContinuousDays;
    m_begun = next.StartTime;
    session = std::move(next);
}

TimeSpan SessionTracker::TimeInSession() const {
    const DateTime& start = CurrentSession().StartTime;
    // A start that differs belongs to an earlier run or to another save, and gives zero.
    return m_begun == start ? m_time.UtcNow() - start : TimeSpan();
}

void SessionTracker::TellSessionNumber(const SessionData& session) const {
    m_signals.Fire(UserPropertiesSignal{{{"sessions_counter", session.SessionNumber}}});
}

void SessionTracker::TakeLoadTimes(SessionData& session) const {
    if (!m_performance) return;
    // A time that was not measured keeps the value the record already has.
    const auto take = [](float& time, std::optional<float> measured) { time = measured.value_or(time); };
    const auto takeLast = [&](float& time, const char* name) { take(time, m_performance->TryGetLastLoadTime(name)); };
    takeLast(session.LoadTime, PerformanceDefs::k_gameLoadTime);
    takeLast(session.LoadTimeLoginToGm, PerformanceDefs::k_loginToGM);
    takeLast(session.LoadTimeInitDLCService, PerformanceDefs::k_initDLCService);
    takeLast(session.LoadTimeEnterContentRoot, PerformanceDefs::k_enterContentRoot);
    takeLast(session.LoadTimeInitPlayerSave, PerformanceDefs::k_initPlayerSave);
    takeLast(session.LoadTimeLoadPlayerSave, PerformanceDefs::k_loadPlayerSave);
    takeLast(session.LoadTimeInitInventory, PerformanceDefs::k_initInventory);
    takeLast(session.LoadTimeConflictResolution, PerformanceDefs::k_conflictResolution);
    takeLast(session.LoadTimeGDPR, PerformanceDefs::k_gdprScene);
    take(session.WorldLoadFirst, m_performance->TryGetMeanLoadTime(PerformanceDefs::k_worldFirst));
    take(session.WorldLoadMean, m_performance->TryGetMeanLoadTime(PerformanceDefs::k_wbScene));
    take(session.WorldLoadMedian, m_performance->TryGetMedianLoadTime(PerformanceDefs::k_wbScene));
    take(session.DLCWaitTime, m_performance->TryGetCumulativeTime(PerformanceDefs::k_dlcWaitTime));
}

void SessionTracker::OnAdAvailable(const AdAvailableSignal& signal) {
    ++Session().AdsRequested[signal.Provider];
    SessionDataChanged.Raise(Session());
}
void SessionTracker::OnAdUnavailable(const AdUnavailableSignal&) {
    ++Session().AdsUnfilled;
    SessionDataChanged.Raise(Session());
}
void SessionTracker::OnAdShown(const AdShownSignal& signal) {
    // The third advert of a provider in this visit fires the signal, and each further one fires it
    // again.
    if (++Session().AdsShown[signal.Provider] > k_fewAdverts) m_signals.Fire(AdRetentionSignal{});
    SessionDataChanged.Raise(Session());
}
void SessionTracker::OnAdSeen(const AdSeenSignal& signal) {
    ++Session().AdsSeen[signal.Provider];
    ++Session().AdsSeenContext[signal.Context];
    SessionDataChanged.Raise(Session());
}

}  // namespace Velmora
