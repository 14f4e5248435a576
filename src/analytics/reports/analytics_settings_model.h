#pragma once

#include <string>
#include <vector>

#include "analytics/reports/analytics_manager.h"
#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

// Which events are sent, how many of them, and to which of the outside services.
struct AnalyticsSettingsModel : SettingsModel<AnalyticsSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.analytics-settings-model.v2";

    struct EventConfiguration {
        std::string eventName;
        std::string iosToken;      // by which the attribution service knows the event
        std::string androidToken;  // the same, for every other build
        float samplingRate = 0;    // percent
        DESCRIBE(EventConfiguration, (), eventName, iosToken, androidToken, samplingRate)
    };
    struct ProviderConfiguration {
        std::vector<std::string> eventsBlacklist;  // never sent there
        AnalyticsProviderType providerType = AnalyticsProviderType::Amplitude;
        DESCRIBE(ProviderConfiguration, (), eventsBlacklist, providerType)
    };

    bool debugPrint = false;  // the log tells of each event with all that it holds
    std::vector<EventConfiguration> events;
    std::vector<ProviderConfiguration> providers;
    bool isAnalyticsEnabled = true;

    DESCRIBE(AnalyticsSettingsModel, (GameSettingsDataModel), debugPrint, events, providers, isAnalyticsEnabled)
};

}  // namespace Velmora
