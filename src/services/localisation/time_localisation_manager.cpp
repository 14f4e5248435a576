/*
 * Turns a duration into words by choosing a text key and the numbers that go into it.
 * LocaliseTimeSpan picks the form, leaves the variable long one to LocaliseLongVariable and the
 * custom one to a callback, and the rest meets in FormatKey. LoadAssets has to run first, or the
 * keys themselves are shown.
 */
#include "services/localisation/time_localisation_manager.h"

#include <stdexcept>

#include "engine/base/log.h"

namespace Velmora::Core::Localisation {

namespace {

// How often the unit goes into the duration; towards zero.
template <class Unit>
std::int64_t Whole(TimeSpan duration) {
    return std::chrono::duration_cast<Unit>(duration).count();
}

std::int64_t Hours(TimeSpan duration) { return Whole<std::chrono::hours>(duration); }
std::int64_t Minutes(TimeSpan duration) { return Whole<std::chrono::minutes>(duration); }
std::int64_t Seconds(TimeSpan duration) { return Whole<std::chrono::seconds>(duration); }

}  // namespace

std::string TimeLocalisationManager::LocaliseTimeSpan(TimeSpan duration, TimeFormatType format) const {
    // Totals, not the parts of a clock: 3725 seconds give 1 hour, 62 minutes and 3725 seconds. The
    // remainders are taken where a larger unit stands beside them.
    const std::int64_t hours = Hours(duration), minutes = Minutes(duration), seconds = Seconds(duration);
    switch (format) {
        case TimeFormatType::CompactVariable:
            // Under an hour this form leaves the switch for the minutes and seconds at the end;
            // from one hour on it shares the next case.
            if (hours < 1) break;
            [[fallthrough]];
        case TimeFormatType::LongHourMinuteSecond:
            return FormatKey("home.timer.simple.h.m.s", {hours, minutes % 60, seconds % 60});
        case TimeFormatType::CompactMinuteSecond:
        case TimeFormatType::LongMinuteSecond: break;
        case TimeFormatType::Custom:
            if (!CustomTimeSpanDel) {
                throw std::invalid_argument("Custom template used but no custom localiser installed");
            }
            return CustomTimeSpanDel(duration);
        default: return LocaliseLongVariable(duration);
    }
    // Minutes are not wrapped, since no hours are shown: 3725 seconds become 62 and 5.
    return FormatKey("home.timer.simple.m.s", {minutes, seconds % 60});
}

std::string TimeLocalisationManager::LocaliseLongVariable(TimeSpan duration) const {
    const std::int64_t hours = Hours(duration), minutes = Minutes(duration) % 60, seconds = Seconds(duration) % 60;
    // From a day on the seconds are dropped: 93784 seconds are 26 hours, shown as 1, 2 and 3 for
    // days, hours and minutes.
    if (hours >= 24) return FormatKey("home.timer.d.h.m", {hours / 24, hours % 24, minutes});
    if (hours >= 1) {
        // A smaller unit of zero is left out, so exactly two hours use the text for hours alone.
        return minutes != 0 ? FormatKey("home.timer.h.m", {hours, minutes}) : FormatKey("home.timer.h", {hours});
    }
    // Zero minutes end here, so a duration of nothing still reads as 0 seconds.
    if (minutes < 1) return FormatKey("home.timer.s", {seconds});
    return seconds != 0 ? FormatKey("home.timer.m.s", {minutes, seconds}) : FormatKey("home.timer.m", {minutes});
}

std::string TimeLocalisationManager::FormatKey(const std::string& key,
                                               const std::vector<engine::JsonValue>& values) const {
    const auto text = m_localisationStrings.find(key);
    try {
        if (text != m_localisationStrings.end()) return FormatText(text->second, values);
        engine::Log::Error("The language has no text for durations under {}", key);
    } catch (const engine::DataError& error) {
        engine::Log::Error("The text for durations under {} does not fit: {}", key, error.what());
    }
    return key;
}

}  // namespace Velmora::Core::Localisation
