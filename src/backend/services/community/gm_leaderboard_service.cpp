/*
 * Reads and writes the player's scores, and finds, checks, joins and reads leaderboards. Lists
 * from the backend become maps through ToMap, which rejects duplicate names. Joining can first run
 * IsLeaderboardActive, which in turn rests on GetLeaderboardMetadata. Methods that work on an
 * answer are coroutines that await it; the others just return the task of Fetch.
 */
#include "backend/services/community/gm_leaderboard_service.h"

#include "backend/time/time_service.h"

namespace Velmora {

using Service = GMLeaderboardService;

namespace {

// A list of an answer as a map. Which of two entries with one name holds, nobody can say: then the answer is an error.
template <class Value, class Entry>
DataResponse<engine::OrderedMap<std::string, Value>> ToMap(const std::vector<Entry>& entries, std::string Entry::*name,
                                                           Value Entry::*value, const BaseResponse& response) {
    // With the entries "a"=1 and "a"=2, the second emplace inserts nothing and reports false,
    // which makes the whole answer an error with status 0. No entries give an empty map.
    engine::OrderedMap<std::string, Value> map;
    for (const Entry& entry : entries) {
        if (!map.emplace(entry.*name, entry.*value).second)
            return BuildErrorResponse<DataResponse<decltype(map)>>(0, "The answer names " + entry.*name + " twice");
    }
    // The response goes along with the map, so the caller still sees how the call itself went.
    return {std::move(map), response};
}

}  // namespace

Service::Answer<Service::Scores> Service::GetPlayerScores() {
    const auto fetching =
        Fetch<PlayerScoresModel>(Route(RouteKeys::GetPlayerScores, MethodType::GET, "/player-scores/" + PlayerId()));
    const auto response = co_await fetching;
    co_return ToMap(response.Data.scores, &ScoreModel::type, &ScoreModel::value, response);
}

// A coroutine doesn't copy what a reference parameter refers to: the caller's scores must live
// until the loop has read them.
engine::Task<BaseResponse> Service::PutPlayerScores(const Scores& scores, std::optional<std::string> clan) {
    PlayerScoresModel model;
    for (const auto& [type, value] : scores) model.scores.push_back({type, value});
    model.clan = std::move(clan);
    const auto sending =
        Fetch<PlayerScoresModel>(Route(RouteKeys::PutPlayerScores, MethodType::PUT, "/player-scores/" + PlayerId()),
                                 WithModel(PlayerScoresModel::k_contentType, model));
    // Awaiting here, instead of returning the task, turns the DataResponse into the plain
    // BaseResponse that callers get; the returned model is dropped.
    co_return co_await sending;
}

Service::Answer<engine::OrderedMap<std::string, std::string>> Service::GetLeaderboardsList() {
    const auto fetching =
        Fetch<LeaderboardsListModel>(Route(RouteKeys::GetLeaderboards, MethodType::GET, "/player-scores/leaderboards"));
    const auto response = co_await fetching;
    co_return ToMap(response.Data.leaderboards, &ListedLeaderboardModel::id, &ListedLeaderboardModel::game_code, response);
}

Service::Answer<LeaderboardMetadataModel> Service::GetLeaderboardMetadata(const std::string& url) {
    RouteRequest request;
    // A board that is unknown (404) or gone (410) is an ordinary outcome here.
    request.expectedErrors = {404, 410};
    return Fetch<LeaderboardMetadataModel>(RouteTo(RouteKeys::GetLeaderboardMetadata, MethodType::GET, url),
                                           std::move(request));
}

// False also covers "can't tell": a failed call or an unreadable time counts as not active.
engine::Task<bool> Service::IsLeaderboardActive(std::string url) {
    const auto fetching = GetLeaderboardMetadata(url);
    const auto response = co_await fetching;
    const LeaderboardMetadataModel& board = response.Data;
    const auto start = DateTime::FromText(board.start_at);
    const auto end = DateTime::FromText(board.end_at);
    // An empty end_at means a board without an end, but one that holds text which can't be read
    // gives false. A start is required.
    if (response.WasError || !start || (!end && !board.end_at.empty())) co_return false;
    const DateTime now = m_timeService->UtcNow();
    // Both limits are exclusive. For a board from 08:00 to 10:00 UTC, 08:00 is too early, 08:01 is
    // active and 10:00 is too late.
    co_return start->ToUtc() < now && (!end || now < end->ToUtc());
}

// The url is taken by value because it is needed again after the check has been awaited.
engine::Task<SimpleResponse> Service::PostPlayerToLeaderboard(std::string url, bool checkIfLeaderboardActive) {
    if (checkIfLeaderboardActive) {
        const auto checking = IsLeaderboardActive(url);
        // Stops before anything is posted. The status -1 is no HTTP code, so callers can tell this
        // case from a refusal by the backend.
        if (!co_await checking) co_return BuildErrorResponse<SimpleResponse>(-1, "The leaderboard is not active");
    }
    RouteRequest request;
    request.expectedErrors = {404, 422};
    const auto calling = Call<SimpleResponse>(
        RouteTo(RouteKeys::PostPlayerToLeaderboard, MethodType::POST, url + "/players", {"application/json"}),
        std::move(request));
    co_return co_await calling;
}

// Builds the address in a fixed order: path, count, bucket. A count of 10 and the bucket "c7" add
// "/ranks?records_size=10&bucket=c7"; without a count it is "/ranks?bucket=c7". The url must not
// have a query yet.
Service::Answer<LeaderboardRanksModel> Service::GetLeaderboardRanks(std::string url, const RanksQuery& query) {
    if (query.appendRanks) url += "/ranks";
    // Tests whether a count was given, not its value: 0 is sent too.
    if (query.recordsSize) url += "?records_size=" + std::to_string(*query.recordsSize);
    if (!query.bucketId.empty()) url += (query.recordsSize ? "&bucket=" : "?bucket=") + query.bucketId;
    RouteRequest request;
    request.expectedErrors = {404, 410};
    return Fetch<LeaderboardRanksModel>(RouteTo(RouteKeys::GetLeaderboardRanks, MethodType::GET, url),
                                        std::move(request));
}

Service::Answer<LeaderboardRanksModel> Service::GetLeaderboardRanksAroundMe(std::string url,
                                                                            std::optional<int> ranksCount) {
    url += "/ranks_around_me";
    if (ranksCount) url += "?records_size=" + std::to_string(*ranksCount);
    RouteRequest request;
    // Besides the codes of GetLeaderboardRanks, 422 is expected here.
    request.expectedErrors = {404, 410, 422};
    return Fetch<LeaderboardRanksModel>(RouteTo(RouteKeys::GetLeaderboardRanksAroundMe, MethodType::GET, url),
                                        std::move(request));
}

// "DE" ends the path with "/flushing/DE", an empty code with "/flushing/global".
Service::Answer<FlushingLeaderboardModel> Service::GetFlushingLeaderboard(const std::string& countryCode) {
    return Fetch<FlushingLeaderboardModel>(
        Route(RouteKeys::GetFlushingLeaderboard, MethodType::GET,
              "/player-scores/leaderboards/flushing/" + (countryCode.empty() ? "global" : countryCode)));
}

}  // namespace Velmora
