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
    m_isSetup = true;
    ForceUpdate();
}

void TimerView::Update() {
    if (m_isSetup) ForceUpdate();
}

void TimerView::ForceUpdate() {
    if (!timeLeftDisplay) return;
    const TimeSpan remaining = m_timeService->GetTimeUntil(m_endTime, UseLocalTime);
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(remaining).count();
    if (seconds < 1) {
        if (!m_timerFinishedKey.empty()) timeLeftDisplay->SetText(LocalisationUtils::GetLocalisedTextFromKey(m_timerFinishedKey));
        if (!std::exchange(m_hasTimerExpired, true)) TimerExpiredEvent.Raise();
    } else if (seconds != std::exchange(m_previousSeconds, seconds)) {
        ShowRemaining(remaining);
    }
}

void TimerView::ShowRemaining(TimeSpan remaining) {
    const std::string time = LocalisationUtils::GetLocalisedTimeFormat(remaining, LocalisationUtils::TimeFormatType::Custom,
                                                                       LocalisationUtils::CustomTimeSpanLocalisationDelegate);
    const std::string prefix =
        m_timerPrefixLocaKey.empty() ? std::string() : LocalisationUtils::GetLocalisedTextFromKey(m_timerPrefixLocaKey) + ' ';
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
