/*
 * Turns events into JSON in the shape that each service gets and adds it to that service's sender.
 * While the sender isn't open, no report is built. Amplitude and Google Analytics share Report and
 * differ in how values are converted; Adjust gets the token and the purchase, but no properties.
 * Consent is passed on to the sender, so the adapters hold no state of their own about it.
 */
#include "analytics/reports/sending/provider_adapters.h"

#include "core/log/debug_manager.h"

namespace Velmora {

namespace {

// The static sits inside the template, so each adapter type has its own debug object, fetched at
// first use and kept.
template <class Adapter>
IDebug& Debug() {
    static const auto debug = DebugManager::GetDebug<Adapter>();
    return *debug;
}

// Without properties the key is left out altogether, not sent as an empty object.
template <class Convert>
engine::JsonValue Report(const AnalyticsEvent& event, Convert convert) {
    engine::JsonValue report{{"event", event.Name}};
    if (event.Properties.empty()) return report;
    engine::JsonValue& properties = report["properties"] = engine::JsonValue::object();
    for (const auto& [key, value] : event.Properties) properties[key] = convert(value);
    return report;
}

// Only 64-bit integers and doubles stay numbers: a 64-bit 5 goes out as 5, a 32-bit 5 as "5", and
// a float becomes text too.
engine::JsonValue AsParameter(const EventValue& value) {
    if (std::holds_alternative<std::int64_t>(value) || std::holds_alternative<double>(value)) return ToJson(value);
    return ToText(value);
}

}  // namespace

void AmplitudeAdapter::SendEvent(const AnalyticsEvent& event) {
    if (!m_sender.IsOpen()) return;
    Debug<AmplitudeAdapter>().InfoFormat("[Amplitude] Sending event {}.", event.Name);
    engine::JsonValue report = Report(event, ToJson);
    if (event.IapDetails) {
        const IAPDetails& details = *event.IapDetails;
        Debug<AmplitudeAdapter>().InfoFormat("[Amplitude] Tracking revenue for event {}, productid {}, quantity {}.",
                                             event.Name, details.productId, details.quantity);
        report["revenue"] = {{"productId", details.productId},
                             {"quantity", details.quantity},
                             {"price", details.price},
                             {"receipt", details.receipt},
                             {"receiptSignature", details.receiptSignature},
                             {"revenueType", details.revenueType}};
    }
    m_sender.Add(std::move(report));
}

void AmplitudeAdapter::GdprOptOut(bool isOut) {
    Debug<AmplitudeAdapter>().InfoFormat("[Amplitude] GDPR opt out: {}.", isOut);
    // The meaning turns round here: opting out is true, so being allowed is false.
    m_sender.SetIsAllowed(!isOut);
}

void AmplitudeAdapter::SetUserProperties(const UserProperties& properties) {
    if (!m_sender.IsOpen()) return;
    Debug<AmplitudeAdapter>().Info("[Amplitude] settings user properties.");
    engine::JsonValue report = engine::JsonValue::object();
    for (const auto& [key, value] : properties) report[key] = value;
    m_sender.Add({{"user", std::move(report)}});
}

void AdjustAdapter::SendEvent(const AnalyticsEvent& event) {
    // An empty token is how an event is kept from Adjust, even one that carries a purchase.
    if (event.AdjustToken.empty() || !m_sender.IsOpen()) return;
    Debug<AdjustAdapter>().InfoFormat("[Adjust] Sending event {}.", event.Name);
    engine::JsonValue report{{"token", event.AdjustToken}};
    if (event.IapDetails) {
        report["transactionId"] = event.IapDetails->transactionId;
        report["revenue"] = event.IapDetails->price;
        report["currency"] = event.IapDetails->currency;
    }
    m_sender.Add(std::move(report));
}

void AdjustAdapter::GdprOptOut(bool isOut) {
    Debug<AdjustAdapter>().InfoFormat("[Adjust] GDPR opt out: {}.", isOut);
    m_sender.SetIsAllowed(!isOut);
}

void GoogleAnalyticsAdapter::SendEvent(const AnalyticsEvent& event) {
    if (!m_sender.IsOpen()) return;
    // The event is dropped here, not held back until Firebase is ready.
    if (!m_firebase.Initialised()) {
        return Debug<AnalyticsManager>().Warn(
            "[GoogleAnalytics] Impossible to send the event, Firebase Service is not initialised!");
    }
    m_sender.Add(Report(event, AsParameter));
    Debug<AnalyticsManager>().InfoFormat("[GoogleAnalytics] Queuing event {}.", event.Name);
}

}  // namespace Velmora
