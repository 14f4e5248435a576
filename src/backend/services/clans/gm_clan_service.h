#pragma once

#include <string>
#include <vector>

#include "backend/models/clan_models.h"
#include "backend/services/clans/clan_search.h"
#include "backend/services/session_service.h"

namespace Velmora {

// Players' clans: to found and find them, to join and leave, and what their owners decide. A player's membership is an
// assignment.
class GMClanService : public SessionService {
public:
    using SessionService::SessionService;

    template <class T>
    using Answer = engine::Task<DataResponse<T>>;

    bool IsOffline() const { return m_dataStore->OfflineMode; }

    Answer<ClanDataModel> GetClan(std::string clanUuid);
    // Fails with 409 when there is such a clan.
    Answer<ClanDataModel> CreateClan(ClanPostModel clan);
    Answer<ClanDataModel> UpdateClan(ClanPostModel clan, std::string clanUuid);
    Answer<ClanDataModel> UpdateClan(const ClanDataModel& clan);
    Answer<std::vector<ClanDataModel>> SearchClans(const ClansSearchParameters& parameters);
    Answer<std::vector<ClanDataModel>> GetRecommendedClans(const RecommendedClansQueryBuilder::Parameters& parameters);
    Answer<std::vector<ClanDataModel>> GetRecommendedClans(const std::string& language, const std::string& locale);
    Answer<std::vector<ClanDataModel>> GetRecommendedClans(const std::string& language, const std::string& locale,
                                                           int playerLevel);

    Answer<ClanAssignmentDataModel> GetClanAssignment(std::string clanUuid, std::string assignmentUuid);
    // Fails with 404 for a player without a clan.
    Answer<ClanAssignmentDataModel> GetClanAssignmentForPlayer(std::string playerUuid);
    Answer<ClanAssignmentDataModel> GetMyClanAssignment();
    Answer<std::vector<ClanAssignmentDataModel>> GetClanAssignmentsForClan(std::string clanUuid);
    Answer<ClanAssignmentDataModel> JoinClan(std::string clanUuid);
    Answer<ClanRequestDataModel> RequestToJoinClan(std::string clanUuid);
    Answer<bool> LeaveClan(std::string clanUuid);

    Answer<bool> PromotePlayerToOwner(std::string clanUuid, std::string assignmentUuid);
    Answer<bool> KickPlayer(std::string clanUuid, std::string assignmentUuid, bool isPermanent);
    Answer<ClanRequestDataModel> GetClanRequest(std::string clanUuid, std::string requestUuid);
    Answer<std::vector<PlayerRequestDataModel>> GetRequestsByPlayer();
    Answer<std::vector<ClanRequestDataModel>> GetRequestsByClan(std::string clanUuid);
    Answer<ClanAssignmentDataModel> AcceptClanRequest(std::string clanUuid, std::string requestUuid);
    Answer<bool> DeclineClanRequest(std::string clanUuid, std::string requestUuid);

    Answer<GetGiftRequestModel> PostGiftRequest(PostGiftRequestModel giftRequest, std::string clanUuid);
    Answer<GetListOfGiftRequestsModel> GetListOfGiftRequests(std::string clanUuid);
    Answer<bool> PutFulfilGiftRequest(std::string clanUuid, std::string giftRequestUuid);

protected:
    // A connection that was lost a moment ago may be back: members ask, and wait for the answer.
    bool IsOnline() const override { return !IsOffline(); }

private:
    // For answers that hold their content in "data".
    template <class Model>
    auto Perform(RouteKeys key, MethodType method, std::string path, RouteRequest request = {})
        -> Answer<decltype(Model::data)>;
    template <class Model>
    Answer<Model> PerformWhole(RouteDefinition route, RouteRequest request = {});
    Answer<bool> PerformSimple(RouteKeys key, MethodType method, std::string path);
    Answer<std::vector<ClanDataModel>> PerformList(RouteKeys key, std::string path);
};

}  // namespace Velmora
