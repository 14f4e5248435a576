/*
 * Asks the backend how clans rank and enters clans on boards. Each method builds one route and
 * hands it to Fetch, which yields a model in a DataResponse, or to Call, which yields a response
 * type as it stands. Route gets backend paths, RouteTo the addresses that callers pass in.
 */
#include "backend/services/clans/gm_clans_leaderboards_service.h"

namespace Velmora {

using Service = GMClansLeaderboardsService;

Service::Answer<ClanLeaderboardsModel> Service::GetAllClanLeaderboards() {
    return Fetch<ClanLeaderboardsModel>(
        Route(RouteKeys::GetClanLeaderboards, MethodType::GET, "/player-scores/clan-ranks/leaderboards"));
}

Service::Answer<ClansFlushingLeaderboardModel> Service::PostLocalFlushing(const std::string& clanUuid) {
    return PostFlushing("/player-scores/clan-ranks/flushing", clanUuid);
}

Service::Answer<ClansFlushingLeaderboardModel> Service::PostGlobalFlushing(const std::string& clanUuid) {
    return PostFlushing("/player-scores/clan-ranks/flushing/global", clanUuid);
}

// Joins path and clan with a slash, so endpointUrl must not end in one:
// "/player-scores/clan-ranks/flushing" and "c7" give "/player-scores/clan-ranks/flushing/c7".
Service::Answer<ClansFlushingLeaderboardModel> Service::PostFlushing(const std::string& endpointUrl,
                                                                     const std::string& clanUuid) {
    return Fetch<ClansFlushingLeaderboardModel>(
        Route(RouteKeys::PostClansFlushingLeaderboard, MethodType::POST, endpointUrl + "/" + clanUuid));
}

Service::Answer<ClanRanksModel> Service::GetClanRanks(std::string url) {
    return Fetch<ClanRanksModel>(RouteTo(RouteKeys::GetClanRanks, MethodType::GET, url));
}

Service::Answer<ClanRanksAroundMeModel> Service::GetClanRanksAroundMe(std::string url) {
    return Fetch<ClanRanksAroundMeModel>(RouteTo(RouteKeys::GetClanRanksAroundMe, MethodType::GET, url));
}

engine::Task<ClanRanksResponse> Service::GetClansLeaderboardRanks(std::string url, int recordsSize) {
    // The count opens a query string, so url must not have one yet: 20 adds "?records_size=20",
    // while 0 or -1 adds nothing.
    if (recordsSize >= 1) url += "?records_size=" + std::to_string(recordsSize);
    return Call<ClanRanksResponse>(RouteTo(RouteKeys::GetClansLeaderboardRanks, MethodType::GET, url,
                                           {std::string(ClanRanksModel::k_contentType)}));
}

engine::Task<SimpleResponse> Service::PostRegisterClanToLeaderboard(std::string url) {
    return Call<SimpleResponse>(RouteTo(RouteKeys::PostRegisterClanToLeaderboard, MethodType::POST, url));
}

}  // namespace Velmora
