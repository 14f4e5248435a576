/*
 * Counts a poster's time down on the unscaled clock, dismisses the popup at zero, and reports on
 * destruction whether the time had run out.
 */
#include "analytics/adverts/practice/poster_popup.h"

#include <algorithm>
#include <cmath>

#include "engine/base/frame_time.h"

namespace Velmora {

REGISTER_COMPONENT(PosterPopup);

void PosterPopup::Setup(const Poster& poster, float seconds, std::function<void(bool wasWatched)> onEnd) {
    m_picture->SetSprite(poster.picture);
    m_text->Populate(poster.text);
    m_seconds = m_secondsLeft = seconds;
    m_onEnd = std::move(onEnd);
    ShowTime();
}

void PosterPopup::Launch() {
    // On a sheet of its own it also covers the counters that popups leave free.
    GetObject().SetParent(nullptr);
    AbstractPopupController::Launch();
}

void PosterPopup::Update() {
    // The count stands still while the popup leaves, so one closed early can't reach zero on its
    // way out.
    if (IsDismissing()) return;
    m_secondsLeft = std::max(0.0f, m_secondsLeft - engine::Time::UnscaledDelta());
    ShowTime();
    if (m_secondsLeft <= 0) Dismiss();
}

void PosterPopup::ShowTime() {
    // With 2.5 of 10 seconds left the clock is filled to 0.75 and the label, rounded up, says 3.
    m_clock->SetAmount(m_seconds > 0 ? 1 - m_secondsLeft / m_seconds : 1);
    m_secondsText->SetText(std::to_string(static_cast<int>(std::ceil(m_secondsLeft))));
}

void PosterPopup::Tell() {
    // Emptying m_onEnd first makes a second call do nothing.
    if (const auto onEnd = std::exchange(m_onEnd, nullptr)) onEnd(m_secondsLeft <= 0);
}

}  // namespace Velmora
