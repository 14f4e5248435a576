/*
 * Measures the time between two updates and logs a warning when it reaches an alert level. Every
 * update also collects what the registered sources say, and keeps the answers of the update
 * before, so that a report shows the activity on both sides of the gap. Sources are held as plain
 * pointers and must be removed before they end.
 */
#include "core/probes/anr_buoy.h"

#include <algorithm>
#include <cmath>

#include "core/utils/log_utils.h"

namespace Velmora {

REGISTER_COMPONENT(ANRBuoy);

namespace {

// The full circle of colours from 0 to 1, half pale.
engine::Color ColorOfHue(float hue) {
    // Hue 0 gives distances of 2, 0 and 0 for shifts 0, 4 and 2, hence the pale red (1, 0.5, 0.5).
    const auto channel = [hue](float shift) {
        const float distance = std::abs(std::fmod(hue * 6 + shift, 6.0f) - 3) - 1;
        return 0.5f + 0.5f * engine::Clamp01(distance);
    };
    return {channel(0), channel(4), channel(2), 1};
}

}  // namespace

void ANRBuoy::Update() {
    std::swap(m_previousActivity, m_currentActivity);
    m_currentActivity.clear();
    for (IANRSource* source : m_activitySources) m_currentActivity.push_back(source->GetActivityString());

    // The steady clock, so that a changed calendar is no stall.
    const double now = engine::Time::RealNow();
    // The first update has nothing to measure from.
    if (m_lastUpdate) {
        const int gap = static_cast<int>((now - *m_lastUpdate) * 1000);
        if (const auto level = GetAlertLevel(gap)) LogUtils::WarningLog(GetAlertLog(*level, gap));
    }
    m_lastUpdate = now;
}

std::optional<int> ANRBuoy::GetAlertLevel(int milliseconds) const {
    // Finds the first limit above the gap; the level is the one before it. With limits 100, 500,
    // 1000 and 5000, a gap of 700 stops at index 2 and gives level 1, while 5000 or more runs to
    // the end and gives 3. The limits must ascend.
    const auto reached =
        std::find_if(m_alertMS.begin(), m_alertMS.end(), [milliseconds](int limit) { return milliseconds < limit; });
    if (reached == m_alertMS.begin()) return std::nullopt;
    return static_cast<int>(reached - m_alertMS.begin()) - 1;
}

std::string ANRBuoy::GetAlertLevelName(int level) const {
    const auto index = static_cast<std::size_t>(level);
    return index < m_alertNames.size() ? m_alertNames[index] : fmt::format("Level {}", level);
}

engine::Color ANRBuoy::GetAlertLevelColor(int level) const {
    const auto index = static_cast<std::size_t>(level);
    if (index < m_alertColors.size()) return m_alertColors[index];
    // Levels without a colour of their own share out the circle: level 1 of 4 gets hue 0.25.
    return ColorOfHue(static_cast<float>(level) / static_cast<float>(m_alertMS.size()));
}

std::string ANRBuoy::GetAlertLog(int level, int milliseconds) const {
    const engine::Color color = GetAlertLevelColor(level);
    // Channels become two hex digits each: 0.5 turns into 128, written 80.
    const auto byte = [](float channel) { return static_cast<int>(std::lround(channel * 255)); };
    std::string text = fmt::format("<color=#{:02X}{:02X}{:02X}>ANR Buoy Alert - {} ({}ms) </color>\n", byte(color.r),
                                   byte(color.g), byte(color.b), GetAlertLevelName(level), milliseconds);
    return m_activitySources.empty() ? text : text + GetActivityString();
}

std::string ANRBuoy::GetActivityString() const {
    std::string text;
    const auto list = [&text](const char* title, const std::vector<std::string>& activity) {
        if (activity.empty()) return;
        text += fmt::format("{}\n", title);
        for (const std::string& entry : activity) text += fmt::format("- {}\n", entry);
    };
    list("Pre-Alert Activity:", m_previousActivity);
    list("Post-Alert Activity:", m_currentActivity);
    return text;
}

}  // namespace Velmora
