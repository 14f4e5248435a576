#pragma once

#include "services/consent/consent_page.h"

namespace Velmora {

class ConnectivityService;
class GameManagerService;

// Asks the backend where the page is. Its address holds data that only the owner of the player's secret can read.
class BackendConsentPage : public IConsentPage {
public:
    BackendConsentPage(GameManagerService& gameManagerService, const ConnectivityService& connectivity)
        : m_gameManagerService(gameManagerService), m_connectivity(connectivity) {}

    bool CanBeReached() const override;
    engine::Task<std::string> FindAddress() override;

private:
    GameManagerService& m_gameManagerService;
    const ConnectivityService& m_connectivity;
};

}  // namespace Velmora
