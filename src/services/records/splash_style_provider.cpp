#include "services/records/splash_style_provider.h"

namespace Velmora {

// Compares the server-synced UTC time with the dated ranges from the remote settings, and falls
// back to the default style without settings or a fitting range.
std::string SplashStyleProvider::GetSplashStyle() const {
    const DateTime now = m_time.UtcNow();
    if (const auto settings = m_settings.TryGetDataModelCopy<SplashStyleSettingsModel>()) {
        for (const auto& dated : settings->DateRanges) {
            if (dated.DateFrom <= now && now <= dated.DateTo) return dated.Style;
        }
    }
    return k_defaultSplashStyle;
}

}  // namespace Velmora
