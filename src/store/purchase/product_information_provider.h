#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "store/purchase/game_iap_service.h"

namespace Velmora {

// Tells the purchase service what is sold and what is in it, as the settings say now.
class KZRIAPProductInformationProvider : public engine::Tracked {
public:
    KZRIAPProductInformationProvider(GlobalRemoteSettingsProvider& settings, GameIapService& purchases)
        : m_settings(settings), m_purchases(purchases) {}

    // From now on also whenever the settings change.
    void Initialize();

private:
    void OnRemoteSettingsUpdated();

    GlobalRemoteSettingsProvider& m_settings;
    GameIapService& m_purchases;
};

}  // namespace Velmora
