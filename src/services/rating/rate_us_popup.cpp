/*
 * Handles the two answers, ignoring further presses once the popup is closing.
 */
#include "services/rating/rate_us_popup.h"

namespace Velmora {

REGISTER_COMPONENT(RateUsPopup);

void RateUsPopup::PositiveButtonCallback() {
    if (IsDismissing()) return;
    PlaySound("ui_select");
    // Runs before Dismiss, so the answer is known when the closing is reported.
    if (m_positiveAction) m_positiveAction();
    SetConsumeContext("positive_continue");
    Dismiss();
}

void RateUsPopup::NegativeButtonCallback() {
    if (IsDismissing()) return;
    PlaySound("ui_select");
    SetConsumeContext("negative_continue");
    Dismiss();
}

}  // namespace Velmora
