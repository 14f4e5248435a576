/*
 * Builds the signal of a popup in two steps: what is known on showing is kept under the popup's
 * address, and closing adds the outcome and the offer and fires it. Events that are no popup
 * notices are dropped at the door.
 */
#include "analytics/reports/trackers/popup_listener.h"

namespace Velmora {

void KZRPopupListener::OnEvent(const EventNotifierArgs& args) {
    const auto notice = Core::Context::PopupNotice::From(args);
    if (!notice) return;
    if (notice->isShown) OnShown(notice->popup);
    else OnClosed(notice->popup);
}

void KZRPopupListener::OnShown(const AbstractPopupController& popup) {
    m_open.erase(&popup);  // one that went with its scene has lain in the same place
    // The old entry is gone before this test, so a popup without analytics cannot close with the
    // data of its predecessor.
    if (!popup.ShouldTriggerAnalytics()) return;
    const std::string* name = m_names.NameOf(popup);
    m_open.insert_or_assign(&popup, PopupShownSignal{.Context = m_context.GetCurrentSnapshot(),
                                                     .PopupName = name ? *name : m_names.ClassOf(popup),
                                                     .Type = popup.TryGetReasonForPopup(),
                                                     .AdvertAvailable = popup.IsAdOffered()});
}

void KZRPopupListener::OnClosed(const AbstractPopupController& popup) {
    const auto open = m_open.extract(&popup);
    // No entry means that the popup was left out on showing or has already been closed.
    if (!open) return;
    PopupShownSignal& signal = open.mapped();
    signal.Outcome = popup.TryGetConsumeContext();
    const auto properties = popup.GetAnalyticsProperties();
    if (const std::string* offer = properties.Find("offer_name")) signal.OfferName = *offer;
    m_signals.Fire(signal);
}

}  // namespace Velmora
