#pragma once

#include <string>

#include "backend/models/content_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// Asks what the operators offer the player at the moment, live events above all. The catalogue has a place of its own;
// everything else lies where an earlier answer said.
class GmContentEngineService : public SessionService {
public:
    using SessionService::SessionService;

    engine::Task<ContentEngineResponse> GetContent();
    // With the media types of the events that the game can show, as one text; may be empty.
    engine::Task<EventContentResponse> GetEventContent(std::string url, const std::string& eventsAcceptHeader);
    engine::Task<EventPlayerDataResponse> GetPlayerData(std::string url) {
        return Get<EventPlayerDataResponse>(RouteKeys::GetEventPlayerData, std::move(url));
    }
    engine::Task<OTAContentResponse> GetOTAContent(std::string url);
    // Tells that an event is over for the player. False when the backend didn't take it.
    engine::Task<bool> PutEventTerminated(DateTime when, bool hasCompletedEvent, std::string url);

    engine::Task<EventRewardsResponse> GetEventRewards(std::string url) {
        return Get<EventRewardsResponse>(RouteKeys::GetEventRewards, std::move(url));
    }
    engine::Task<EventRewardResponse> GetEventReward(std::string url) {
        return Get<EventRewardResponse>(RouteKeys::GetEventReward, std::move(url));
    }
    engine::Task<EventGoalsResponse> GetEventGoals(std::string url) {
        return Get<EventGoalsResponse>(RouteKeys::GetEventGoals, std::move(url));
    }
    engine::Task<EventGoalResponse> GetEventGoal(std::string url) {
        return Get<EventGoalResponse>(RouteKeys::GetEventGoal, std::move(url));
    }
    engine::Task<EventTiersResponse> GetEventTiers(std::string url) {
        return Get<EventTiersResponse>(RouteKeys::GetEventTiers, std::move(url));
    }
    engine::Task<EventTierResponse> GetEventTier(std::string url) {
        return Get<EventTierResponse>(RouteKeys::GetEventTier, std::move(url));
    }

private:
    // Any kind of answer is accepted: it is kept with the answer, and tells the kind of event.
    template <class T>
    engine::Task<T> Get(RouteKeys key, std::string url, engine::Headers headers = {}) {
        if (headers.empty()) headers["Accept"] = T::k_contentType;
        return Ask<T>(RouteTo(key, MethodType::GET, url), std::move(headers));
    }
    // Only the headers given here are sent.
    template <class T>
    engine::Task<T> Ask(std::optional<RouteDefinition> route, engine::Headers headers,
                        std::optional<std::string> body = {}) {
        if (!IsOnline()) co_return BuildErrorResponse<T>(0, k_clientIsOffline);
        if (!route) co_return BuildErrorResponse<T>(0, "Expected an absolute address");
        RouteRequest request;
        request.headers = std::move(headers);
        request.addAcceptAndContentTypeHeaders = false;
        request.body = std::move(body);
        const auto performing = PerformManagedRoute<T>(std::move(*route), std::move(request));
        co_return co_await performing;
    }
};

}  // namespace Velmora
