#include "analytics/reports/trackers/popup_listener.h"

namespace Velmora {

void KZRPopupListener::OnEvent(const EventNotifierArgs& args) {
    const bool isShown = args.EventID == "onPopupShown";
    if (!isShown && args.EventID != "onPopupClosed") return;
    const std::any* value = args.Parameters.Find("Popup");
    const auto* popup = value ? std::any_cast<AbstractPopupController*>(value) : nullptr;
    if (!popup || !*popup) return;
    if (isShown) OnShown(**popup);
    else OnClosed(**popup);
}

void KZRPopupListener::OnShown(const AbstractPopupController& popup) {
    const std::string* name = m_names.NameOf(popup);
    if (!name || !popup.ShouldTriggerAnalytics()) return;
    m_open.insert_or_assign(&popup, PopupShownSignal{.Context = m_context.GetCurrentSnapshot(),
                                                     .PopupName = *name,
                                                     .Type = popup.TryGetReasonForPopup(),
                                                     .AdvertAvailable = popup.IsAdOffered()});
}

void KZRPopupListener::OnClosed(const AbstractPopupController& popup) {
    const auto open = m_open.extract(&popup);
    if (!open) return;
    PopupShownSignal& signal = open.mapped();
    signal.Outcome = popup.TryGetConsumeContext();
    const auto properties = popup.GetAnalyticsProperties();
    if (const std::string* offer = properties.Find("offer_name")) signal.OfferName = *offer;
    m_signals.Fire(signal);
}

}  // namespace Velmora
