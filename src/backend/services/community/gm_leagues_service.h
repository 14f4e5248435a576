/*
 * Fetches a league, fetches the player's team in it and registers him. Each method makes one Call
 * to the address it is given and returns the task at once, so failures show in the response.
 */
#pragma once

#include <string>

#include "backend/models/league_models.h"
#include "backend/models/moderation_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// Leagues of live events, in which players meet in teams. Events tell the addresses.
class GMLeaguesService : public SessionService {
public:
    using SessionService::SessionService;

    engine::Task<LeagueResponse> GetLeague(const std::string& url) {
        return Call<LeagueResponse>(RouteTo(RouteKeys::GetLeague, MethodType::GET, url));
    }
    engine::Task<MyTeamResponse> GetMyTeam(const std::string& url) {
        return Call<MyTeamResponse>(RouteTo(RouteKeys::GetLeagueMyTeam, MethodType::GET, url));
    }
    // By the rules of HTTP a PUT can be repeated: sending it twice is meant to leave the same
    // state as once.
    engine::Task<SimpleResponse> PutRegistration(const std::string& url) {
        return Call<SimpleResponse>(RouteTo(RouteKeys::PutLeagueRegistration, MethodType::PUT, url));
    }
};

}  // namespace Velmora
