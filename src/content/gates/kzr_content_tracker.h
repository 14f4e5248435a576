#pragma once

#include <string>

#include "core/utils/date_time.h"

namespace Velmora::Content {

// Notes when the content of one place was there, and tells whether that was in time: before somebody expected it, and
// before the player came for it.
class KZRContentTracker {
public:
    enum class Status { NotStarted, Started, Due, Late, CompletedOnTime, CompletedPastDue, CompletedLate };
    DESCRIBE_NESTED_ENUM(Status, NotStarted, Started, Due, Late, CompletedOnTime, CompletedPastDue, CompletedLate)

    // By the name under which features ask for the content: "HiddenObject_ATTIC".
    explicit KZRContentTracker(std::string name) : m_name(std::move(name)) {}

    const std::string& Name() const { return m_name; }
    // Without a due time nobody expects it at any.
    void StartTracking(DateTime now, DateTime due = {}) {
        m_start = now;
        m_due = due;
    }
    // The player comes for it, or it is there. Only the first time counts.
    void TriggerAlarm(DateTime now) { SetOnce(m_alarm, now); }
    void Complete(DateTime now) { SetOnce(m_complete, now); }
    bool IsComplete() const { return IsSet(m_complete); }

    Status GetStatus(DateTime now) const;
    // A line for each thing that has happened.
    std::string CreateReportString(DateTime now) const;

private:
    static bool IsSet(DateTime time) { return time != DateTime(); }
    static void SetOnce(DateTime& time, DateTime now) {
        if (!IsSet(time)) time = now;
    }

    const std::string m_name;
    DateTime m_start, m_due, m_complete, m_alarm;  // "never" until it happens
};

}  // namespace Velmora::Content
