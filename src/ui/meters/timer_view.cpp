/*
 * Setup stores the end and starts the count, and each Update then asks the time service what is
 * left. The text is written only when the number of whole seconds changes. At zero the finished
 * text takes over and the event is raised; a forced text stops the updates.
 */
#include "ui/meters/timer_view.h"

#include "engine/base/log.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(TimerView);

void TimerView::Setup(const DateTime& endTime, const std::string& timerFinishedKey, const std::string& timerPrefixKey) {
    if (!timeLeftDisplay) return engine::Log::Error("{}: the timer has no text to write in", GetObject().Path());
    m_endTime = endTime;
    m_timerFinishedKey = timerFinishedKey;
    m_timerPrefixLocaKey = timerPrefixKey;
    m_hasTimerExpired = false;
    // Without this, a new timer with as many seconds left as the old one would count as already
    // shown.
    m_shownSeconds.reset();
    // Set before ForceUpdate, so a listener that forces a text when the timer expires at once
    // really stops it.
    m_isSetup = true;
    ForceUpdate();
}

void TimerView::Update() {
    if (m_isSetup) ForceUpdate();
}

void TimerView::ForceUpdate() {
    if (!timeLeftDisplay) return;
    const TimeSpan remaining = m_timeService->GetTimeUntil(m_endTime, UseLocalTime);
    const std::int64_t seconds =
        std::max<std::int64_t>(0, std::chrono::duration_cast<std::chrono::seconds>(remaining).count());
    if (m_shownSeconds == seconds) return;
    m_shownSeconds = seconds;
    if (seconds > 0) return ShowRemaining(remaining);
    if (!m_timerFinishedKey.empty()) timeLeftDisplay->SetKey(m_timerFinishedKey);
    // The flag is set before the listeners run. It stays set if UpdateEndTime moves the end later;
    // only Setup arms the event again.
    if (!std::exchange(m_hasTimerExpired, true)) TimerExpiredEvent.Raise();
}

void TimerView::ShowRemaining(TimeSpan remaining) {
    const std::string time = LocalisationUtils::GetLocalisedTimeFormat(
        remaining, LocalisationUtils::TimeFormatType::Custom, LocalisationUtils::CustomTimeSpanLocalisationDelegate);
    const std::string prefix = m_timerPrefixLocaKey.empty()
                                   ? std::string()
                                   : LocalisationUtils::GetLocalisedTextFromKey(m_timerPrefixLocaKey) + ' ';
    timeLeftDisplay->SetText(prefix + time);
}

void TimerView::ForceTimerText(const std::string& text) {
    m_isSetup = false;
    if (timeLeftDisplay) timeLeftDisplay->SetText(text);
}

void TimerView::ForceTimerLocalisedText(const std::string& key) {
    ForceTimerText(LocalisationUtils::GetLocalisedTextFromKey(key));
}

}  // namespace Velmora::UI
