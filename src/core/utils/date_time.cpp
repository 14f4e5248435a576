/*
 * Keeps calendar times and durations as counts of 100-nanosecond ticks and turns them into fields,
 * text and JSON and back. The makers of a DateTime bound its count to the calendar, and the year,
 * hour and other fields are worked out from that count on demand. Both parsers feed their text
 * through a Scanner, which remembers the first misfit and goes on, so they look at IsFit once,
 * before building a result. The JSON converters at the end lean on the same text functions.
 */
#include "core/utils/date_time.h"

#include <algorithm>
#include <charconv>
#include <ctime>

#include "engine/base/frame_time.h"

namespace Velmora {

namespace {

using std::chrono::days;
using std::chrono::sys_days;

constexpr std::int64_t k_ticksPerSecond = 10'000'000;
constexpr std::int64_t k_ticksPerDay = 86400 * k_ticksPerSecond;
// The last tick of 31 December 9999: 3,652,059 days of 864,000,000,000 ticks each, less one.
// DateTime::k_max in the header repeats the number, so the two must stay equal.
constexpr std::int64_t k_lastTick = 3'155'378'975'999'999'999;
// From the start of year 1 to 1970.
constexpr std::int64_t k_unixEpochTicks = 621'355'968'000'000'000;

// Reads a text piece by piece; any piece that does not fit makes the whole text unfit.
class Scanner {
public:
    explicit Scanner(std::string_view text) : m_rest(text) {}

    // A miss consumes nothing and does not spoil the fit, which makes this the test for optional
    // parts; Expect is the one for parts that must be there.
    bool Take(char wanted) {
        if (m_rest.empty() || m_rest.front() != wanted) return false;
        m_rest.remove_prefix(1);
        return true;
    }
    void Expect(char wanted) { m_isFit = Take(wanted) && m_isFit; }
    // Stops after `most` digits and leaves the rest: with a limit of 4, "20315" gives 2031, and
    // the "5" trips the next step. With no digit at all the value is 0. Callers ask for eight
    // digits at most, so an int has room.
    int Digits(std::size_t least, std::size_t most) {
        std::size_t count = 0;
        while (count < most && count < m_rest.size() && m_rest[count] >= '0' && m_rest[count] <= '9') ++count;
        int value = 0;
        std::from_chars(m_rest.data(), m_rest.data() + count, value);
        m_rest.remove_prefix(count);
        m_isFit = m_isFit && count >= least;
        return value;
    }
    // Digits behind a point, as ticks; digits beyond the resolution are dropped.
    std::int64_t Fraction() {
        std::int64_t ticks = 0, worth = k_ticksPerSecond;
        bool any = false;
        // Each digit is worth a tenth of the one before: "25" gives 2,000,000 + 500,000 ticks.
        // After seven digits the worth is 1, and from the eighth on it is 0, so longer fractions
        // are read through without changing the sum.
        while (!m_rest.empty() && m_rest.front() >= '0' && m_rest.front() <= '9') {
            worth /= 10;
            ticks += (m_rest.front() - '0') * worth;
            m_rest.remove_prefix(1);
            any = true;
        }
        // A point with no digit behind it does not fit.
        m_isFit = m_isFit && any;
        return ticks;
    }
    void Require(bool condition) { m_isFit = m_isFit && condition; }
    bool IsAtEnd() const { return m_rest.empty(); }
    bool IsFit() const { return m_isFit; }

private:
    std::string_view m_rest;
    bool m_isFit = true;
};

// Expects less than a second of ticks: 2,500,000 becomes ".2500000" and then ".25". Zero has to
// leave early, or a bare point would remain.
std::string FractionText(std::int64_t ticks) {
    if (ticks == 0) return {};
    std::string text = fmt::format(".{:07}", ticks);
    text.erase(text.find_last_not_of('0') + 1);
    return text;
}

// How far the player's clock is ahead of world time at this moment.
std::int64_t LocalOffsetTicks(std::int64_t utcTicks) {
    const std::time_t seconds = (utcTicks - k_unixEpochTicks) / k_ticksPerSecond;
    std::tm local{};
    if (!localtime_r(&seconds, &local)) return 0;
    // tm_gmtoff counts seconds east of world time, so zones to the west give a negative result. A
    // time that cannot be converted has been given offset 0 above.
    return local.tm_gmtoff * k_ticksPerSecond;
}

}  // namespace

// Does not refuse a day beyond its month but runs over, so 31 April becomes 1 May; the month
// itself must be 1 to 12. FromText therefore checks the date before it comes here.
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) : m_kind(kind) {
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    const std::int64_t ticks = sys_days(date).time_since_epoch().count() * k_ticksPerDay + k_unixEpochTicks +
                               (std::int64_t{hour} * 3600 + minute * 60 + second) * k_ticksPerSecond;
    // Year 0 ends up at tick 0 and year 10000 at the last tick.
    m_ticks = std::clamp(ticks, std::int64_t{0}, k_lastTick);
}

// Sums, conversions and changes of kind come through here, so the count stays between 0 and
// k_lastTick. The calendar methods rely on that and check nothing themselves.
DateTime DateTime::FromTicks(std::int64_t ticks, Kind kind) {
    DateTime time;
    time.m_ticks = std::clamp(ticks, std::int64_t{0}, k_lastTick);
    time.m_kind = kind;
    return time;
}

DateTime DateTime::From(std::chrono::system_clock::time_point utc) {
    // The system clock counts from 1970 and DateTime from year 1, hence the shift. Whatever the
    // clock measures below 100 nanoseconds is cut off.
    return FromTicks(std::chrono::duration_cast<TimeSpan>(utc.time_since_epoch()).count() + k_unixEpochTicks,
                     Kind::Utc);
}

DateTime DateTime::UtcNow() { return From(engine::Time::UtcNow()); }
DateTime DateTime::Now() { return UtcNow().ToLocal(); }

DateTime DateTime::ToUtc() const {
    if (m_kind == Kind::Utc) return *this;
    // The offset depends on world time, which is what is looked for: the second guess is right but for the hour in
    // which the clocks change.
    const std::int64_t guess = m_ticks - LocalOffsetTicks(m_ticks);
    // Say clocks drop from two hours ahead to one at 01:00 world time. Local 01:30 is first read
    // with one hour, which guesses 00:30; the offset there is two hours, and that gives the right
    // 23:30 of the day before.
    return FromTicks(m_ticks - LocalOffsetTicks(guess), Kind::Utc);
}

DateTime DateTime::ToLocal() const {
    if (m_kind == Kind::Local) return *this;
    return FromTicks(m_ticks + LocalOffsetTicks(m_ticks), Kind::Local);
}

std::chrono::year_month_day DateTime::Calendar() const {
    // Taking off the time of day first makes the division exact. Without it, noon on 31 December
    // 1969, half a day before the epoch, would be cut towards zero and come out as 1 January 1970.
    return sys_days(days(static_cast<int>((m_ticks - k_unixEpochTicks - TimeOfDay().count()) / k_ticksPerDay)));
}
int DateTime::Year() const { return static_cast<int>(Calendar().year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(Calendar().month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Calendar().day())); }
int DateTime::Hour() const { return static_cast<int>(TimeOfDay() / std::chrono::hours(1)); }
// Dividing two durations gives a plain number: 08:30 holds 510 minutes, and 510 % 60 leaves 30.
int DateTime::Minute() const { return static_cast<int>(TimeOfDay() / std::chrono::minutes(1) % 60); }
int DateTime::Second() const { return static_cast<int>(TimeOfDay() / std::chrono::seconds(1) % 60); }
// Day 0, 1 January of year 1, is a Monday in this calendar, so one is added to make Sunday 0.
int DateTime::DayOfWeek() const { return static_cast<int>((m_ticks / k_ticksPerDay + 1) % 7); }
DateTime DateTime::Date() const { return FromTicks(m_ticks - m_ticks % k_ticksPerDay, m_kind); }
TimeSpan DateTime::TimeOfDay() const { return TimeSpan(m_ticks % k_ticksPerDay); }

DateTime DateTime::operator+(TimeSpan span) const {
    std::int64_t sum;
    // A sum too large for 64 bits would wrap round, so the sign of the span chooses the end.
    // Smaller overshoots are left to FromTicks.
    if (__builtin_add_overflow(m_ticks, span.count(), &sum)) sum = span.count() > 0 ? k_lastTick : 0;
    return FromTicks(sum, m_kind);
}

std::string DateTime::ToText() const {
    std::string text = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}{}", Year(), Month(), Day(), Hour(), Minute(),
                                   Second(), FractionText(m_ticks % k_ticksPerSecond));
    if (m_kind == Kind::Utc) return text + "Z";
    if (m_kind == Kind::Unspecified) return text;
    // The offset is not stored; it is the distance between this local count and the same moment in
    // world time, in whole minutes.
    const std::int64_t minutes = (m_ticks - ToUtc().m_ticks) / (60 * k_ticksPerSecond);
    // The sign is written apart from the digits, since both parts of a negative number would carry
    // one: -210 minutes gives "-03:30".
    return text + fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', std::abs(minutes) / 60, std::abs(minutes) % 60);
}

std::optional<DateTime> DateTime::FromText(std::string_view text) {
    Scanner scanner(text);
    const int year = scanner.Digits(4, 4);
    scanner.Expect('-');
    const int month = scanner.Digits(2, 2);
    scanner.Expect('-');
    const int day = scanner.Digits(2, 2);
    int hour = 0, minute = 0, second = 0;
    std::int64_t fraction = 0;
    // A date alone is enough and means midnight. Once a time begins, hour and minute must follow,
    // while seconds and fraction may be left out.
    if (scanner.Take('T') || scanner.Take(' ')) {
        hour = scanner.Digits(2, 2);
        scanner.Expect(':');
        minute = scanner.Digits(2, 2);
        if (scanner.Take(':')) second = scanner.Digits(2, 2);
        if (scanner.Take('.')) fraction = scanner.Fraction();
    }
    Kind kind = Kind::Unspecified;
    TimeSpan ahead{};
    if (scanner.Take('Z')) {
        kind = Kind::Utc;
    } else if (!scanner.IsAtEnd()) {
        // Whatever is left now has to be an offset, so a sign is required; stray text fails here
        // or at the final check.
        const bool isBehind = scanner.Take('-');
        if (!isBehind) scanner.Expect('+');
        ahead = std::chrono::hours(scanner.Digits(2, 2));
        // The result is ignored on purpose: "+02:00" and "+0200" both fit.
        scanner.Take(':');
        ahead += std::chrono::minutes(scanner.Digits(2, 2));
        if (isBehind) ahead = -ahead;
        kind = Kind::Local;
    }
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    // Must come before the constructor, which would turn "2031-02-30" into 2 March instead of
    // refusing it. Year 0 is a valid year to std::chrono and needs its own test.
    scanner.Require(scanner.IsAtEnd() && date.ok() && year >= 1 && hour < 24 && minute < 60 && second < 60);
    if (!scanner.IsFit()) return std::nullopt;

    const DateTime time = DateTime(year, month, day, hour, minute, second, kind) + TimeSpan(fraction);
    if (kind != Kind::Local) return time;
    // "10:30+02:00" becomes 08:30 world time and then the player's local time; the offset in the
    // text is not kept. WithKind is needed because ToLocal returns a time already marked local
    // unchanged.
    return (time - ahead).WithKind(Kind::Utc).ToLocal();
}

std::string FormatTimeSpan(TimeSpan span) {
    const bool isNegative = span.count() < 0;
    // Unsigned, since the lowest value has no positive counterpart.
    const std::uint64_t ticks =
        isNegative ? 0 - static_cast<std::uint64_t>(span.count()) : static_cast<std::uint64_t>(span.count());
    const std::uint64_t seconds = ticks / k_ticksPerSecond, fraction = ticks % k_ticksPerSecond;
    std::string text = isNegative ? "-" : "";
    // The day part appears from a full day on: 131,400 seconds give "1." and then "12:30:00".
    if (seconds >= 86400) text += fmt::format("{}.", seconds / 86400);
    text += fmt::format("{:02}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
    // Keeps all seven places, unlike FractionText: half a second is ".5000000".
    return fraction == 0 ? text : text + fmt::format(".{:07}", fraction);
}

std::optional<TimeSpan> ParseTimeSpan(std::string_view text) {
    Scanner scanner(text);
    const bool isNegative = scanner.Take('-');
    // Whether the first number means hours or days shows only in what follows: "12:30" starts with
    // hours, "1.12:30" with days, and "7" alone is seven days.
    int dayCount = 0, hour = scanner.Digits(1, 8), minute = 0, second = 0;
    std::int64_t fraction = 0;
    if (scanner.IsAtEnd()) {
        // A lone number counts days.
        std::swap(dayCount, hour);
    } else {
        if (scanner.Take('.')) {
            dayCount = hour;
            hour = scanner.Digits(1, 2);
        }
        scanner.Expect(':');
        minute = scanner.Digits(1, 2);
        if (scanner.Take(':')) second = scanner.Digits(1, 2);
        if (scanner.Take('.')) fraction = scanner.Fraction();
    }
    // The limit is 10,675,199 days. It has to be tested before the days are turned into ticks,
    // which would overflow beyond it.
    scanner.Require(scanner.IsAtEnd() && dayCount <= TimeSpan::max() / days(1) && hour < 24 && minute < 60 &&
                    second < 60);
    if (!scanner.IsFit()) return std::nullopt;
    const TimeSpan wholeDays = days(dayCount);
    const TimeSpan rest =
        TimeSpan(fraction) + std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second);
    // The last representable day is not a whole one.
    const TimeSpan span = wholeDays + std::min(rest, TimeSpan::max() - wholeDays);
    // The lowest TimeSpan comes back from its text one tick higher, because its size is capped at
    // the maximum before the sign is applied.
    return isNegative ? -span : span;
}

}  // namespace Velmora

namespace engine {

void JsonConverter<Velmora::DateTime>::Read(Velmora::DateTime& value, const JsonValue& json, JsonReader& reader) {
    // Null leaves the value as it was, so a default set beforehand survives.
    if (json.is_null()) return;
    const auto time = json.is_string() ? Velmora::DateTime::FromText(json.get_ref<const std::string&>()) : std::nullopt;
    if (time) value = *time;
    else reader.Expected("a date such as \"2031-05-17T08:30:00Z\"", json);
}
void JsonConverter<Velmora::DateTime>::Write(const Velmora::DateTime& value, JsonValue& json, JsonWriter&) {
    json = value.ToText();
}

void JsonConverter<Velmora::TimeSpan>::Read(Velmora::TimeSpan& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_null()) return;
    // Only strings are read: the text "7" means seven days, but the bare number 7 is reported.
    const auto span = json.is_string() ? Velmora::ParseTimeSpan(json.get_ref<const std::string&>()) : std::nullopt;
    if (span) value = *span;
    else reader.Expected("a duration such as \"1.12:30:00\" for a day and a half and half an hour", json);
}
void JsonConverter<Velmora::TimeSpan>::Write(const Velmora::TimeSpan& value, JsonValue& json, JsonWriter&) {
    json = Velmora::FormatTimeSpan(value);
}

}  // namespace engine
