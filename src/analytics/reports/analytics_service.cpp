/*
 * Builds an AnalyticsManager from the settings and feeds it events and user properties. Setup has
 * to run first: it makes the providers, gives them their sampling rates and tells them the
 * consent. LogEvent then adds the sampling rate and the token from the event's configuration
 * before passing it on, and the manager decides which providers take it.
 */
#include "analytics/reports/analytics_service.h"

#include <algorithm>
#include <random>

#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

// A key in the save; under another name the player would be drawn anew.
constexpr const char* k_samplingAssignment = "user_sampling_assignment";
constexpr const char* k_samplingRate = "sampling_rate";

// The receipt stays out of it.
std::string Printed(const AnalyticsEvent& event) {
    std::string text = "Analytics Event triggered <b>" + event.Name + "</b>\r\nwith data: ";
    for (const auto& [key, value] : event.Properties) text += fmt::format("\r\n\t{} → {}", key, ToText(value));
    // The fields are named one by one, so a field added to IAPDetails doesn't get into the log by
    // itself. The signature is left out along with the receipt.
    if (event.IapDetails) {
        const IAPDetails& details = *event.IapDetails;
        text += fmt::format(
            "\r\nwith revenue: \r\n\ttransactionId → {}\r\n\tproductId → {}\r\n\tquantity → {}\r\n\tprice → {}"
            "\r\n\tcurrency → {}\r\n\trevenueType → {}",
            details.transactionId, details.productId, details.quantity, details.price, details.currency,
            details.revenueType);
    }
    if (!event.AdjustToken.empty()) text += "\r\nwith token: \r\n\t" + event.AdjustToken;
    return text;
}

}  // namespace

void AnalyticsService::Setup(AnalyticsSettingsModel settings, bool hasConsent) {
    m_settings = std::move(settings);
    // A service that the new settings don't name any more would go on with the old consent.
    if (m_manager) m_manager->GdprOptOut(true);
    // Made even when analytics are turned off, so IsInitialised turns true and callers stop
    // holding reports back; LogEvent then refuses them by the setting.
    m_manager = std::make_unique<AnalyticsManager>();
    if (!m_settings.isAnalyticsEnabled) return;
    // Which share of the players he belongs to, for good.
    auto assignment = m_storage.TryRead<double>(k_samplingAssignment);
    if (!assignment) {
        std::random_device random;
        assignment = std::uniform_real_distribution<double>(0, 100)(random);
        m_storage.Write(k_samplingAssignment, *assignment);
    }
    m_manager->SetProfileSamplingRandomOverride(static_cast<float>(*assignment));
    for (const auto& provider : m_settings.providers) {
        // Caught for each provider, so that one that can't be made doesn't keep the others from
        // being added.
        try {
            AddProvider(provider);
        } catch (const std::exception& error) {
            LogUtils::ErrorLog(fmt::format("Failed to initialize {} provider. Internal error:\r\n{}",
                                           engine::EnumName(provider.providerType), error.what()));
        }
    }
    // Comes last because it reaches just the providers already registered. The sense is turned
    // round: consent given means opt-out false.
    m_manager->GdprOptOut(!hasConsent);
}

void AnalyticsService::AddProvider(const AnalyticsSettingsModel::ProviderConfiguration& configuration) {
    const AnalyticsProviderType type = configuration.providerType;
    m_manager->RegisterProvider(type, m_makeProvider(type));
    for (const auto& event : m_settings.events) {
        // A blacklisted event simply gets no rate here, and the manager sends nothing that has no
        // rate.
        if (std::ranges::find(configuration.eventsBlacklist, event.eventName) == configuration.eventsBlacklist.end())
            m_manager->SetSamplingRate(type, event.eventName, event.samplingRate);
    }
}

// The pointer leads into m_settings and holds until the next Setup replaces them. Null when the
// settings don't name the event; of two with the same name the first is found.
const AnalyticsSettingsModel::EventConfiguration* AnalyticsService::FindEvent(const std::string& name) const {
    const auto found =
        std::ranges::find(m_settings.events, name, &AnalyticsSettingsModel::EventConfiguration::eventName);
    return found == m_settings.events.end() ? nullptr : &*found;
}

bool AnalyticsService::LogEvent(const std::string& name, EventProperties properties,
                                std::optional<IAPDetails> details) {
    if (!m_settings.isAnalyticsEnabled) return false;
    if (!IsInitialised()) {
        LogUtils::ErrorLog("Attempting to Log an event before AnalyticsService has been initialised.");
        return false;
    }
    const auto* configuration = FindEvent(name);
    if (configuration) properties.Add(k_samplingRate, configuration->samplingRate);
    const AnalyticsEvent event{name, std::move(properties), std::move(details),
                               configuration ? configuration->androidToken : ""};
    // Printed before the sampling, so the log also shows events that no provider takes. The true
    // below likewise means handed to the manager, not taken by a provider.
    if (m_settings.debugPrint) LogUtils::DebugLog(Printed(event));
    m_manager->SendEvent(event);
    return true;
}

void AnalyticsService::SetUserProperties(const UserProperties& properties) {
    if (m_manager && m_settings.isAnalyticsEnabled) m_manager->SetUserProperties(properties);
}

}  // namespace Velmora
