#pragma once

#include <string>

#include "backend/models/moderation_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// Words that nobody should have to read, and reports of players who write them. Each report also holds what the game's
// filter made of the text.
class GMModerationService : public SessionService {
public:
    using SessionService::SessionService;

    engine::Task<BannedWordsResponse> GetBannedWordsAsync();

    engine::Task<ResourceReportResponse> PostReportPlayerAsync(std::string playerId, const std::string& name,
                                                               const std::string& filteredName);
    struct ClanTexts {
        std::string name, description;
        DESCRIBE(ClanTexts, (), name, description)
    };
    engine::Task<ResourceReportResponse> PostReportClanAsync(std::string clanId, const ClanTexts& texts,
                                                             const ClanTexts& filteredTexts);
    engine::Task<ResourceReportResponse> PostReportChatMessageAsync(std::string messageId, const std::string& message,
                                                                    const std::string& filteredMessage);
    engine::Task<ResourceReportResponse> PostReportResourceAsync(std::string resourceId, std::string resourceType,
                                                                 engine::JsonValue data,
                                                                 engine::JsonValue filteredData);
};

}  // namespace Velmora
