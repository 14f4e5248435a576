#pragma once

#include <functional>

#include "analytics/reports/analytics_manager.h"
#include "analytics/reports/analytics_settings_model.h"
#include "analytics/reports/analytics_storage.h"

namespace Velmora {

// The one door for events and for what is known of the player: applies the settings, and passes on what they let
// through.
class AnalyticsService : public engine::Tracked {
public:
    using MakeProvider = std::function<std::unique_ptr<AnalyticsProvider>(AnalyticsProviderType)>;

    AnalyticsService(AnalyticsStorage& storage, MakeProvider makeProvider)
        : m_storage(storage), m_makeProvider(std::move(makeProvider)) {}

    // Anew with other settings; nothing is sent without the consent, which is only known from then on.
    void Setup(AnalyticsSettingsModel settings, bool hasConsent);
    bool IsInitialised() const { return m_manager != nullptr; }

    // False when nobody may have it. Events before the set-up are refused, and the log tells.
    bool LogEvent(const std::string& name, EventProperties properties, std::optional<IAPDetails> details = {});
    void SetUserProperties(const UserProperties& properties);

private:
    void AddProvider(const AnalyticsSettingsModel::ProviderConfiguration& configuration);
    const AnalyticsSettingsModel::EventConfiguration* FindEvent(const std::string& name) const;

    AnalyticsStorage& m_storage;
    MakeProvider m_makeProvider;
    AnalyticsSettingsModel m_settings;
    std::unique_ptr<AnalyticsManager> m_manager;
};

}  // namespace Velmora
