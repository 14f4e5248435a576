#pragma once

#include <string>

#include "backend/models/leaderboard_models.h"
#include "backend/models/moderation_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// How clans rank among each other. But for the list, boards are named by addresses that the backend gave earlier.
class GMClansLeaderboardsService : public SessionService {
public:
    using SessionService::SessionService;

    template <class T>
    using Answer = engine::Task<DataResponse<T>>;

    Answer<ClanLeaderboardsModel> GetAllClanLeaderboards();
    // A clan's place on the boards that are emptied at set times: in its own region, in the world, or elsewhere.
    Answer<ClansFlushingLeaderboardModel> PostLocalFlushing(const std::string& clanUuid);
    Answer<ClansFlushingLeaderboardModel> PostGlobalFlushing(const std::string& clanUuid);
    Answer<ClansFlushingLeaderboardModel> PostFlushing(const std::string& endpointUrl, const std::string& clanUuid);
    Answer<ClanRanksModel> GetClanRanks(std::string url);
    Answer<ClanRanksAroundMeModel> GetClanRanksAroundMe(std::string url);

    // recordsSize below 1 leaves the number to the backend.
    engine::Task<ClanRanksResponse> GetClansLeaderboardRanks(std::string url, int recordsSize);
    engine::Task<SimpleResponse> PostRegisterClanToLeaderboard(std::string url);
};

}  // namespace Velmora
