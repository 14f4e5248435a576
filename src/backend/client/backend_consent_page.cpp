/*
 * Says whether the consent page can be reached, which takes a connection, and builds its address
 * from the game code and the player's secret. Without a secret the address is an empty string.
 */
#include "backend/client/backend_consent_page.h"

#include "backend/client/game_manager_service.h"
#include "backend/models/consent_models.h"
#include "backend/services/consent/gm_consent_service.h"
#include "backend/transport/connectivity_service.h"
#include "core/utils/log_utils.h"

namespace Velmora {

bool BackendConsentPage::CanBeReached() const { return m_connectivity.ConnectionStatus(); }

engine::Task<std::string> BackendConsentPage::FindAddress() {
    // This copy of the pointer keeps the service alive while the coroutine waits.
    const std::shared_ptr<GMConsentService> consents = m_gameManagerService.ConsentService;
    const auto asking = consents->GetPlayerSecret();
    const auto answer = co_await asking;
    const std::string& secret = answer.Data.secret;
    if (secret.empty()) LogUtils::WarningLog("Player Secret not found!");
    co_return secret.empty() ? "" : consents->GetCachedUrl(m_gameManagerService.GetConfigProvider().GameCode(), secret);
}

}  // namespace Velmora
