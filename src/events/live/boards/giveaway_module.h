#pragma once

#include <string>

#include "backend/services/community/gm_giveaway_service.h"
#include "events/live/event_module.h"

namespace Velmora {

class KZREvent;

// Lets the player take part in a prize draw of an event. One registration is under way at a time.
class GiveawayModule : public EventModule {
public:
    GiveawayModule(const KZREvent& parentEvent, GameManagerService& backend)
        : m_parentEvent(parentEvent), m_backend(backend) {}

    engine::Task<GiveawayStatus> Register(std::string fullName, std::string email, bool marketingUsageConsent);
    engine::Task<GiveawayRegisteredStatus> IsRegistered();

private:
    const KZREvent& m_parentEvent;
    GameManagerService& m_backend;
    engine::Task<GiveawayStatus> m_registering;
    engine::Task<GiveawayRegisteredStatus> m_asking;
};

}  // namespace Velmora
