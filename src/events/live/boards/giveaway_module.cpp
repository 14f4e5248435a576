/*
 * Passes a registration for an event's prize draw, and the question whether there is one, on to
 * the backend; each goes through AskOnce with its own task slot, and the answer is left to the
 * caller.
 */
#include "events/live/boards/giveaway_module.h"

#include "backend/client/game_manager_service.h"
#include "events/live/kzr_event.h"

namespace Velmora {

engine::Task<GiveawayStatus> GiveawayModule::Register(std::string fullName, std::string email,
                                                      bool marketingUsageConsent) {
    // The strings are moved only if the lambda runs.
    return AskOnce(m_registering, [&] {
        return m_backend.GiveawayService->Register({std::move(fullName), std::move(email), marketingUsageConsent},
                                                   m_parentEvent.PlayerData().GiveawayUrl);
    });
}

engine::Task<GiveawayRegisteredStatus> GiveawayModule::IsRegistered() {
    return AskOnce(m_asking,
                   [this] { return m_backend.GiveawayService->IsRegistered(m_parentEvent.PlayerData().GiveawayUrl); });
}

}  // namespace Velmora
