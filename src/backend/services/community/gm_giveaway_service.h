/*
 * Declares the giveaway calls with the request they send and the outcomes they report. Callers
 * fill in a RegisterGiveawayRequest and get a plain enum back.
 */
#pragma once

#include <string>

#include "backend/services/session_service.h"

namespace Velmora {

// None stands for an answer that fits no other value, not for success.
enum class GiveawayStatus {
    None,
    Success,
    AlreadyRegistered,
    InvalidEmail,
    ServerNotReachable,
    EmailAlreadyRegistered
};
// Repeats the enumerators by hand: a new one has to be added here too.
DESCRIBE_ENUM(GiveawayStatus, None, Success, AlreadyRegistered, InvalidEmail, ServerNotReachable,
              EmailAlreadyRegistered)
enum class GiveawayRegisteredStatus { None, NotRegistered, Registered, ServerNotReachable };
DESCRIBE_ENUM(GiveawayRegisteredStatus, None, NotRegistered, Registered, ServerNotReachable)

struct RegisterGiveawayRequest {
    static constexpr std::string_view k_contentType = "application/vnd.api+json";

    std::string name, email;
    // Stays false unless the caller sets it, so consent is never assumed.
    bool marketingUsageConsent = false;

    bool operator==(const RegisterGiveawayRequest&) const = default;
    DESCRIBE(RegisterGiveawayRequest, (), name, email, marketingUsageConsent)
};

// Lets the player take part in what live events give away. Events tell the addresses.
class GmGiveawayService : public SessionService {
public:
    using SessionService::SessionService;

    engine::Task<GiveawayStatus> Register(RegisterGiveawayRequest request, std::string url);
    engine::Task<GiveawayRegisteredStatus> IsRegistered(std::string url);
};

}  // namespace Velmora
