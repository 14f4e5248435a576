#pragma once

#include <string>
#include <vector>

#include "backend/models/gift_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// Gifts between players: what waits for the player, and what he sends to others.
class GMGiftService : public SessionService {
public:
    using SessionService::SessionService;

    engine::Task<GiftAssignmentsListResponse> GetGiftAssignments();
    // Takes a gift: it is gone afterwards.
    engine::Task<GiftCollectedResponse> DeleteGiftAssignment(const std::string& assignmentId);
    engine::Task<GiftAssignmentsCreatedResponse> CreateGiftAssignments(std::string platform,
                                                                       std::vector<std::string> recipients,
                                                                       engine::JsonValue payload);
};

}  // namespace Velmora
