/*
 * Gives a test a player whose session is already set, a dispatcher built on the same
 * authenticator, an empty store, and a root whose online state and id the test can change.
 */
#pragma once

#include "backend/services/session_service.h"
#include "client_test.h"

namespace Velmora {

// A player who is logged in, with what the backend's services need.
class ServiceTest : public ClientTest {
protected:
    class Root : public GameManagerService {
    public:
        using GameManagerService::GameManagerService;
        bool AuthenticatedAndOnline() const override { return isOnline; }
        std::string Id() const override { return id; }
        bool isOnline = true;
        std::string id = "me";
    };

    ServiceTest() { auth->SetSession("session", "hush", "token", DateTime::UtcNow() + std::chrono::hours(24)); }

    Root root{config, connectivity, time, records};
    // Has to stay above the dispatcher, which is given this pointer when it is built.
    std::shared_ptr<GMCAuthenticator> auth = std::make_shared<GMCAuthenticator>(nullptr, "kz");
    RouteDispatcher dispatcher{auth, nullptr};
    DataStore store;
};

}  // namespace Velmora
