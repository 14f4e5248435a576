/*
 * Decides once, on construction, whether the service counts as ready, and logs the outcome.
 */
#include "analytics/plugins/firebase_service.h"

#include "core/log/debug_manager.h"
#include "engine/base/resources.h"

namespace Velmora {

FirebaseService::FirebaseService(StoreVendor vendor) {
    const auto debug = DebugManager::GetDebug<FirebaseService>();
    const bool needsSettings = vendor == StoreVendor::Apple || vendor == StoreVendor::GooglePlay;
    // For other vendors the left side is true already, so the settings aren't looked up. Here only
    // their presence counts.
    m_isInitialised = !needsSettings || engine::Resources::Text(k_config);
    if (m_isInitialised) debug->Verbose("[FirebaseService] Firebase initialisation completed");
    else
        debug->ErrorFormat("[FirebaseService] Initialisation failed: could not resolve all Firebase dependencies: {}.",
                           k_config);
}

}  // namespace Velmora
