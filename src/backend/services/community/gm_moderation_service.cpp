/*
 * Fetches the banned words and sends reports about players, clans and chat messages. The three
 * specific report methods only choose a resource type and turn their texts into JSON;
 * PostReportResourceAsync then checks, fills and sends the report for all of them.
 */
#include "backend/services/community/gm_moderation_service.h"

namespace Velmora {

engine::Task<BannedWordsResponse> GMModerationService::GetBannedWordsAsync() {
    return Call<BannedWordsResponse>(Route(RouteKeys::GetBannedWords, MethodType::GET, "/moderation/banned-words"));
}

engine::Task<ResourceReportResponse> GMModerationService::PostReportPlayerAsync(std::string playerId,
                                                                                const std::string& name,
                                                                                const std::string& filteredName) {
    return PostReportResourceAsync(std::move(playerId), "player", name, filteredName);
}

// A clan has two texts, so each version is sent as one JSON value made from ClanTexts, where
// players and messages send a plain string.
engine::Task<ResourceReportResponse> GMModerationService::PostReportClanAsync(std::string clanId,
                                                                              const ClanTexts& texts,
                                                                              const ClanTexts& filteredTexts) {
    return PostReportResourceAsync(std::move(clanId), "clan", engine::ToJson(texts), engine::ToJson(filteredTexts));
}

engine::Task<ResourceReportResponse> GMModerationService::PostReportChatMessageAsync(
    std::string messageId, const std::string& message, const std::string& filteredMessage) {
    return PostReportResourceAsync(std::move(messageId), "message", message, filteredMessage);
}

// Takes its arguments by value, so the coroutine owns them however long the call lasts. Only null
// is refused: an empty string is a JSON value and passes. The refusal has status 0, since no
// request was made.
engine::Task<ResourceReportResponse> GMModerationService::PostReportResourceAsync(std::string resourceId,
                                                                                  std::string resourceType,
                                                                                  engine::JsonValue data,
                                                                                  engine::JsonValue filteredData) {
    // The backend refuses a report that lacks either.
    if (IsOnline() && (data.is_null() || filteredData.is_null()))
        co_return BuildErrorResponse<ResourceReportResponse>(0, "Error serialising data for transmission");
    // Offline, null data gets this far as well, because the check above applies only when online;
    // the outcome is then up to Call.
    ResourceReportRequest report;
    report.resource_id = std::move(resourceId);
    report.resource_type = std::move(resourceType);
    report.resource_data = std::move(data);
    report.resource_data_filtered = std::move(filteredData);
    const auto calling =
        Call<ResourceReportResponse>(Route(RouteKeys::PostReportResource, MethodType::POST, "/moderation/reports"),
                                     WithModel(ResourceReportRequest::k_contentType, report));
    // The early co_return above makes this a coroutine, so the task has to be awaited and can't
    // simply be returned.
    co_return co_await calling;
}

}  // namespace Velmora
