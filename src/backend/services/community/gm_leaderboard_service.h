#pragma once

#include <string>

#include "backend/models/leaderboard_models.h"
#include "backend/models/moderation_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// Players' scores and how they rank. But for the list and the boards that are emptied at set times, boards are named by
// addresses that the backend gave earlier.
class GMLeaderboardService : public SessionService {
public:
    using SessionService::SessionService;

    template <class T>
    using Answer = engine::Task<DataResponse<T>>;
    using Scores = engine::OrderedMap<std::string, int>;  // by the kind of score

    Answer<Scores> GetPlayerScores();
    engine::Task<BaseResponse> PutPlayerScores(const Scores& scores, std::optional<std::string> clan = {});

    // Ids of boards, with the game that each belongs to.
    Answer<engine::OrderedMap<std::string, std::string>> GetLeaderboardsList();
    Answer<LeaderboardMetadataModel> GetLeaderboardMetadata(const std::string& url);
    engine::Task<bool> IsLeaderboardActive(std::string url);
    // Fails with status -1 when the board is to be active and isn't.
    engine::Task<SimpleResponse> PostPlayerToLeaderboard(std::string url, bool checkIfLeaderboardActive);

    struct RanksQuery {
        bool appendRanks = true;  // the address is the board's, not that of its ranks
        std::optional<int> recordsSize;
        std::string bucketId;  // such as a clan; empty means the player's own
    };
    Answer<LeaderboardRanksModel> GetLeaderboardRanks(std::string url, const RanksQuery& query);
    Answer<LeaderboardRanksModel> GetLeaderboardRanksAroundMe(std::string url, std::optional<int> ranksCount = {});
    // An empty country means the world.
    Answer<FlushingLeaderboardModel> GetFlushingLeaderboard(const std::string& countryCode);
};

}  // namespace Velmora
