#pragma once

#include <string>

#include "backend/services/session_service.h"

namespace Velmora {

enum class PromoCodeStatus {
    Undefined,
    Claimed,
    UnclaimableAlreadyClaimed,
    ServerNotReachable,
    InvalidPromoCode,
    UnclaimableNoRemainingUses,
    UnclaimableExpired,
    Claimable
};

struct PromoCodeData {
    PromoCodeStatus Status = PromoCodeStatus::Undefined;
    engine::JsonValue Payload;  // what the code brings
};

// Codes that players type in for a present.
class GmPromoCodeService : public SessionService {
public:
    using SessionService::SessionService;

    engine::Task<PromoCodeData> GetDetails(std::string code);
    engine::Task<PromoCodeStatus> Claim(std::string code);
};

}  // namespace Velmora
