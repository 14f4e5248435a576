/*
 * Draws a status and a readable report from four moments, each of which counts as missing while it
 * equals a default DateTime. GetStatus alone ranks them against each other; the report takes its
 * first line from there and the others from the bare moments. Both only read, and the caller hands
 * in the present time.
 */
#include "content/gates/kzr_content_tracker.h"

namespace Velmora::Content {

namespace {

std::string Say(DateTime time) {
    constexpr std::int64_t k_second = TimeSpan(std::chrono::seconds(1)).count();
    return DateTime::FromTicks(time.Ticks() - time.Ticks() % k_second, time.GetKind()).ToText();
}

}  // namespace

KZRContentTracker::Status KZRContentTracker::GetStatus(DateTime now) const {
    using enum Status;
    if (IsComplete()) {
        // The alarm is asked before the due time, so content that missed both is CompletedLate.
        // Equal times don't count as missed.
        if (IsSet(m_alarm) && m_complete > m_alarm) return CompletedLate;
        return IsSet(m_due) && m_complete > m_due ? CompletedPastDue : CompletedOnTime;
    }
    // Stands before the test of m_start, so an alarm makes it Late even if tracking never began.
    if (IsSet(m_alarm)) return Late;
    if (!IsSet(m_start)) return NotStarted;
    return IsSet(m_due) && now > m_due ? Due : Started;
}

std::string KZRContentTracker::CreateReportString(DateTime now) const {
    std::string report = fmt::format("{}: {}\n", m_name, engine::EnumName(GetStatus(now)));
    // Nothing lies between two times of which one isn't set.
    const auto between = [](DateTime from, DateTime to) {
        return fmt::format("{:.1f}s", IsSet(from) && IsSet(to) ? TotalSeconds(to - from) : 0.0);
    };
    const auto add = [&report](bool isKnown, const std::string& line) {
        if (isKnown) report += line + "\n";
    };
    const bool isDue = IsSet(m_due), isAlarmed = IsSet(m_alarm);
    // The text is put together before add decides, so also for times that aren't set.
    add(IsSet(m_start), fmt::format("Started {} ({} ago)", Say(m_start), between(m_start, now)));
    add(isDue, fmt::format("Due {} ({} away)", Say(m_due), between(now, m_due)));
    add(isAlarmed, fmt::format("Alarm Triggered {} ({} from tracking start)", Say(m_alarm), between(m_start, m_alarm)));
    add(IsComplete(),
        fmt::format("Completed {} ({} from tracking start)", Say(m_complete), between(m_start, m_complete)));
    // Due at 10 s and an alarm at 12 s give 2.0s; an alarm at 8 s gives -2.0s.
    add(isDue && isAlarmed, "Alarm vs Due: " + between(m_due, m_alarm));
    add(isDue && IsComplete(), "Complete vs Due: " + between(m_due, m_complete));
    add(isAlarmed && IsComplete(), "Complete vs Alarm: " + between(m_alarm, m_complete));
    return report;
}

}  // namespace Velmora::Content
