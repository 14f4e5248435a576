#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace Velmora {

// A length of time in steps of 100 nanoseconds, the resolution of everything that is stored.
// Takes std::chrono's durations: `TimeSpan pause = 90min;`
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;

inline double TotalSeconds(TimeSpan span) { return std::chrono::duration<double>(span).count(); }
inline double TotalHours(TimeSpan span) { return TotalSeconds(span) / 3600; }
inline double TotalDays(TimeSpan span) { return TotalSeconds(span) / 86400; }
inline TimeSpan FromSeconds(double seconds) {
    return std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(seconds));
}

// "[-][d.]hh:mm:ss[.fffffff]", as durations stand in data and saves.
std::string FormatTimeSpan(TimeSpan span);
std::optional<TimeSpan> ParseTimeSpan(std::string_view text);

// A calendar day and time, counted in steps of 100 nanoseconds since the start of year 1.
// It remembers whether it was meant as world time or as the player's local time, but compares by its count alone.
class DateTime {
public:
    enum class Kind { Unspecified, Utc, Local };

    // The start of year 1, which stands for "never".
    DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);
    static DateTime FromTicks(std::int64_t ticks, Kind kind = Kind::Unspecified);
    static DateTime From(std::chrono::system_clock::time_point utc);

    static DateTime UtcNow();
    static DateTime Now();
    static const DateTime k_min, k_max;

    std::int64_t Ticks() const { return m_ticks; }
    Kind GetKind() const { return m_kind; }
    DateTime WithKind(Kind kind) const { return FromTicks(m_ticks, kind); }
    // Times of unspecified kind count as local for ToUtc and as world time for ToLocal.
    DateTime ToUtc() const;
    DateTime ToLocal() const;

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const;
    int Minute() const;
    int Second() const;
    // 0 is Sunday.
    int DayOfWeek() const;
    // The same day at midnight.
    DateTime Date() const;
    TimeSpan TimeOfDay() const;

    // Times beyond the calendar's ends stay at its ends.
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    TimeSpan operator-(const DateTime& other) const { return TimeSpan(m_ticks - other.m_ticks); }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    bool operator==(const DateTime& other) const { return m_ticks == other.m_ticks; }
    std::strong_ordering operator<=>(const DateTime& other) const { return m_ticks <=> other.m_ticks; }

    // ISO 8601, such as "2031-05-17T08:30:00Z"; a fraction only when there is one.
    std::string ToText() const;
    static std::optional<DateTime> FromText(std::string_view text);

private:
    std::chrono::year_month_day Calendar() const;

    std::int64_t m_ticks = 0;
    Kind m_kind = Kind::Unspecified;
};
inline const DateTime DateTime::k_min{};
inline const DateTime DateTime::k_max = DateTime::FromTicks(3'155'378'975'999'999'999);

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::DateTime> {
    static void Read(Velmora::DateTime& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::DateTime& value, JsonValue& json, JsonWriter& writer);
};
template <>
struct engine::JsonConverter<Velmora::TimeSpan> {
    static void Read(Velmora::TimeSpan& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::TimeSpan& value, JsonValue& json, JsonWriter& writer);
};
template <>
struct std::hash<Velmora::DateTime> {
    std::size_t operator()(const Velmora::DateTime& time) const { return std::hash<std::int64_t>{}(time.Ticks()); }
};
