/*
 * Writes the time left, never below zero, into the label on each update until the target time is
 * reached.
 */
#include "core/views/countdown_timer_view.h"

#include <algorithm>

namespace Velmora {

void CountdownTimerView::StartTimer(const DateTime& targetTimeUtc, Format format) {
    m_targetTime = targetTimeUtc;
    m_format = std::move(format);
    m_running = true;
}

void CountdownTimerView::Update() {
    if (!m_running) return;
    const TimeSpan remaining = std::max(m_targetTime - DateTime::UtcNow(), TimeSpan::zero());
    if (m_targetText) m_targetText->SetText(m_format(remaining));
    if (remaining > TimeSpan::zero()) return;
    // Cleared before the event, so that a handler may start the next countdown.
    m_running = false;
    OnTimerCompleteEvent.Raise();
}

}  // namespace Velmora
