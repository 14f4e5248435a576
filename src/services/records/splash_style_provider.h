#pragma once

#include <string>
#include <vector>

#include "core/persistence/clock/server_synced_time_service.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/date_time.h"

namespace Velmora {

// When the title shows another picture than the usual one.
struct SplashStyleSettingsModel : SettingsModel<SplashStyleSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.splash-style-settings-model.v1";

    struct DatedStyle {
        DateTime DateFrom, DateTo;  // both belong to it
        std::string Style;          // a folder below UI/SPLASH in the content
        DESCRIBE(DatedStyle, (), DateFrom, DateTo, Style)
    };
    std::vector<DatedStyle> DateRanges;  // the first that fits counts
    DESCRIBE(SplashStyleSettingsModel, (GameSettingsDataModel), DateRanges)
};

// Knows which picture the title shows today.
class SplashStyleProvider {
public:
    using BindsItself = void;
    static constexpr const char* k_defaultSplashStyle = "DEFAULT";

    SplashStyleProvider(GlobalRemoteSettingsProvider& settings, ServerSyncedTimeService& time)
        : m_settings(settings), m_time(time) {}

    std::string GetSplashStyle() const;

private:
    GlobalRemoteSettingsProvider& m_settings;
    ServerSyncedTimeService& m_time;
};

}  // namespace Velmora
