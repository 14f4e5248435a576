/*
 * Keeps the providers by type and passes events, consent and user properties on to them. An event
 * must first pass ReadyToSendEvent, which compares the rate kept for that provider and event name
 * with a draw between 0 and 100. Consent and user properties skip this test and reach the
 * providers registered at that moment, so registration has to come first.
 */
#include "analytics/reports/analytics_manager.h"

#include <algorithm>

#include "core/log/debug_manager.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

namespace {

IDebug& Debug() {
    static const auto debug = DebugManager::GetDebug<AnalyticsManager>();
    return *debug;
}

}  // namespace

void AnalyticsManager::RegisterProvider(AnalyticsProviderType type, std::unique_ptr<AnalyticsProvider> provider) {
    Debug().InfoFormat("[AnalyticsManager] Registering analytics provider: {}", engine::EnumName(type));
    m_providers[type] = std::move(provider);
}

void AnalyticsManager::SetSamplingRate(AnalyticsProviderType type, const std::string& eventName, float rate) {
    Debug().VerboseFormat("[AnalyticsManager] Setting sampling rate for event: {}, samplingRate: {} on {}", eventName,
                          rate, engine::EnumName(type));
    m_samplingRates[{type, eventName}] = std::clamp(rate, 0.0f, 100.0f);
}

void AnalyticsManager::SendEvent(const AnalyticsEvent& event) {
    for (const auto& [type, provider] : m_providers) {
        if (ReadyToSendEvent(type, event.Name)) provider->SendEvent(event);
    }
    // Cleared after the loop and not inside it, so that a preset draw holds for all providers of
    // this one event.
    m_draw.reset();
}

bool AnalyticsManager::ReadyToSendEvent(AnalyticsProviderType type, const std::string& eventName) {
    const auto rate = m_samplingRates.find({type, eventName});
    const float draw = m_draw.value_or(std::uniform_real_distribution<float>(0, 100)(m_random));
    // A rate of 25 lets a draw of 10 through and stops one of 40. Without a preset draw each
    // provider gets its own, so one may take an event that another skips.
    if (rate != m_samplingRates.end() && rate->second >= draw) return true;
    Debug().VerboseFormat("[AnalyticsManager] Event {} skipped on {} because of the sampling.", eventName,
                          engine::EnumName(type));
    return false;
}

void AnalyticsManager::GdprOptOut(bool isOut) {
    for (const auto& [type, provider] : m_providers) provider->GdprOptOut(isOut);
}

void AnalyticsManager::SetUserProperties(const UserProperties& properties) {
    for (const auto& [type, provider] : m_providers) provider->SetUserProperties(properties);
}

}  // namespace Velmora
