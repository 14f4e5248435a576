#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "backend/transport/responses.h"

namespace Velmora {

struct ClanAssignmentListModel;
struct ClanAssignmentModel;
struct ClanLeaderboardsModel;
struct ClanListModel;
struct ClanModel;
struct ClanRanksAroundMeModel;
struct ClanRanksModel;
struct ClanRequestListModel;
struct ClanRequestModel;
struct ClansFlushingLeaderboardModel;
struct ConsentModel;
struct ConsentsListModel;
struct FlushingLeaderboardModel;
struct GetPlayerSecretModel;
struct InventoryDefinitionModel;
struct InventoryModel;
struct InventoryVersionModel;
struct LeaderboardMetadataModel;
struct LeaderboardRanksModel;
struct LeaderboardsListModel;
struct LoginModel;
struct PlayerModel;
struct PlayerScoresModel;
struct PlayerStateGetModel;
struct SessionModel;

// The last answer of each kind, and what all services share: who the player is, and whether the client works offline.
// No cache: nothing expires, and a later answer of the same kind takes the place.
class DataStore {
public:
    // Files a good answer by its media type, and gives its links and the model back; no model for a type that isn't
    // kept. Throws engine::DataError when the text doesn't fit.
    ResponseLinks HandleResponse(std::string_view contentType, const std::string& contentJson,
                                 const engine::Headers& headers);
    // The same for an answer without a body.
    void HandleResponse(std::string_view contentType, const engine::Headers& headers);

    bool OfflineMode = false;  // while it is set, services answer at once
    std::string PlayerID;

    std::shared_ptr<SessionModel> Session;
    std::shared_ptr<LoginModel> Login;
    std::shared_ptr<PlayerModel> Player;
    std::shared_ptr<InventoryModel> Inventory;
    std::shared_ptr<InventoryVersionModel> InventoryVersion;
    std::shared_ptr<InventoryDefinitionModel> InventoryDefinition;
    std::shared_ptr<ConsentModel> Consent;
    std::shared_ptr<ConsentsListModel> ConsentList;
    std::shared_ptr<GetPlayerSecretModel> PlayerSecret;
    std::shared_ptr<PlayerStateGetModel> PlayerState;
    std::string PlayerStateEtag;
    std::uint64_t PlayerStateUpdatedAt = 0;  // seconds since 1970
    std::shared_ptr<PlayerScoresModel> PlayerScores;
    std::shared_ptr<LeaderboardsListModel> LeaderboardsList;
    std::shared_ptr<LeaderboardMetadataModel> LeaderboardMetadata;
    std::shared_ptr<LeaderboardRanksModel> LeaderboardRanks;
    std::shared_ptr<FlushingLeaderboardModel> FlushingLeaderboard;
    std::shared_ptr<ClanModel> Clan;
    std::shared_ptr<ClanListModel> ClanList;
    std::shared_ptr<ClanAssignmentModel> ClanAssignment;
    std::shared_ptr<ClanAssignmentListModel> ClanAssignmentList;
    std::shared_ptr<ClanRequestModel> ClanRequest;
    std::shared_ptr<ClanRequestListModel> ClanRequestList;
    std::shared_ptr<ClansFlushingLeaderboardModel> ClansFlushingLeaderboard;
    std::shared_ptr<ClanLeaderboardsModel> ClanLeaderboards;
    std::shared_ptr<ClanRanksModel> ClanRanks;
    std::shared_ptr<ClanRanksAroundMeModel> ClanRanksAroundMe;

private:
    void TakeUpdateTime(const std::string& text);
};

}  // namespace Velmora
