#pragma once

#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>

#include "analytics/reports/events/event_properties.h"
#include "engine/base/describe.h"

namespace Velmora {

// The outside services that take events.
enum class AnalyticsProviderType { Amplitude, Adjust, GoogleAnalytics };
DESCRIBE_ENUM(AnalyticsProviderType, Amplitude, Adjust, GoogleAnalytics)

// What was bought, for services that check purchases. The receipt must not get into any log.
struct IAPDetails {
    std::string productId;
    int quantity = 1;
    double price = 0;
    std::string receipt;
    std::string receiptSignature;
    std::string revenueType;
    std::string currency;
    std::string transactionId;
};

struct AnalyticsEvent {
    std::string Name;
    EventProperties Properties;
    std::optional<IAPDetails> IapDetails;
    std::string AdjustToken;  // by which the attribution service knows the event; empty when it doesn't
};

using UserProperties = engine::OrderedMap<std::string, engine::JsonValue>;

class AnalyticsProvider {
public:
    virtual ~AnalyticsProvider() = default;
    virtual void SendEvent(const AnalyticsEvent& event) = 0;
    // True when the player has not agreed.
    virtual void GdprOptOut(bool isOut) = 0;
    virtual void SetUserProperties(const UserProperties& properties) = 0;
};

// Hands every event to the outside services. Each takes only a share of each kind, drawn by lot; kinds without a share
// go nowhere.
class AnalyticsManager {
public:
    // Takes the place of an earlier one of the same type.
    void RegisterProvider(AnalyticsProviderType type, std::unique_ptr<AnalyticsProvider> provider);
    // In percent.
    void SetSamplingRate(AnalyticsProviderType type, const std::string& eventName, float rate);
    // Decides the next event instead of the lot; for all services the same.
    void SetProfileSamplingRandomOverride(float draw) { m_draw = draw; }

    void SendEvent(const AnalyticsEvent& event);
    void GdprOptOut(bool isOut);
    void SetUserProperties(const UserProperties& properties);

private:
    bool ReadyToSendEvent(AnalyticsProviderType type, const std::string& eventName);

    std::mt19937 m_random{std::random_device{}()};
    engine::OrderedMap<AnalyticsProviderType, std::unique_ptr<AnalyticsProvider>> m_providers;
    std::map<std::pair<AnalyticsProviderType, std::string>, float> m_samplingRates;
    std::optional<float> m_draw;
};

}  // namespace Velmora
