/*
 * Performs the backend's calls for clans, their members, join requests and gifts. The public
 * methods build a path, a route key and, where needed, a body, then hand them to one of four
 * helpers. Perform unwraps the data member of an answer, PerformWhole returns the record itself,
 * PerformSimple reduces it to a bool and PerformList flattens a list of clans. Offline, the
 * helpers end in a default response and send no request.
 */
#include "backend/services/clans/gm_clan_service.h"

#include "backend/models/moderation_models.h"
#include "backend/transport/url_utils.h"

namespace Velmora {

namespace {

// Ends in a slash so that an id can follow directly. It is a plain pointer, so the operand joined
// to it must be a std::string, as clanUuid is.
constexpr const char* k_clans = "/clans/";

// Makes a request without a body that lists the HTTP statuses its caller counts as a normal
// outcome.
RouteRequest Expecting(std::vector<int> errors) {
    RouteRequest request;
    request.expectedErrors = std::move(errors);
    return request;
}

}  // namespace

// Model must have a member named data, whose type becomes the answer's type: Perform<ClanModel>
// yields an Answer<ClanDataModel>.
template <class Model>
auto GMClanService::Perform(RouteKeys key, MethodType method, std::string path, RouteRequest request)
    -> Answer<decltype(Model::data)> {
    using Data = decltype(Model::data);
    if (!IsOnline()) co_return BuildDefaultOfflineResponse<Data>();
    const auto fetching = Fetch<Model>(Route(key, method, std::move(path)), std::move(request));
    const DataResponse<Model> response = co_await fetching;
    // Passes the payload on without its wrapper and hands over the response beside it, so the
    // caller doesn't lose what came with it.
    co_return DataResponse<Data>(response.Data.data, response);
}

// For records that are wanted as they are or, like SimpleResponse, have no data member for Perform
// to unwrap.
template <class Model>
GMClanService::Answer<Model> GMClanService::PerformWhole(RouteDefinition route, RouteRequest request) {
    if (!IsOnline()) co_return BuildDefaultOfflineResponse<Model>();
    const auto calling = Call<Model>(std::move(route), std::move(request));
    const Model model = co_await calling;
    // The record is passed twice because it is both the payload and the response that describes
    // the call.
    co_return DataResponse<Model>(model, model);
}

GMClanService::Answer<bool> GMClanService::PerformSimple(RouteKeys key, MethodType method, std::string path) {
    const auto performing = PerformWhole<SimpleResponse>(Route(key, method, std::move(path)));
    const auto response = co_await performing;
    // The true is no verdict: it is set for whatever response came back, the offline one included.
    // Callers must read success from the response part.
    co_return DataResponse<bool>(true, response);
}

GMClanService::Answer<std::vector<ClanDataModel>> GMClanService::PerformList(RouteKeys key, std::string path) {
    const auto performing = Perform<ClanListModel>(key, MethodType::GET, std::move(path));
    const auto response = co_await performing;
    std::vector<ClanDataModel> clans;
    // The list holds clans that are each wrapped in a data member of their own, so a second
    // unwrapping follows the one in Perform. The order of the answer is kept.
    for (const ClanModel& clan : response.Data) clans.push_back(clan.data);
    co_return DataResponse<std::vector<ClanDataModel>>(std::move(clans), response);
}

// --- clans

GMClanService::Answer<ClanDataModel> GMClanService::GetClan(std::string clanUuid) {
    return Perform<ClanModel>(RouteKeys::GetClan, MethodType::GET, k_clans + clanUuid);
}

GMClanService::Answer<ClanDataModel> GMClanService::CreateClan(ClanPostModel clan) {
    // Lists 409, HTTP's Conflict, as expected: a clash with an existing clan is something the
    // caller has to handle, not a surprise.
    return Perform<ClanModel>(RouteKeys::PostCreateClan, MethodType::POST, "/clans",
                              WithModel(ClanPostModel::k_contentType, clan, Expecting({409})));
}

GMClanService::Answer<ClanDataModel> GMClanService::UpdateClan(ClanPostModel clan, std::string clanUuid) {
    return Perform<ClanModel>(RouteKeys::PatchClan, MethodType::PATCH, k_clans + clanUuid,
                              WithModel(ClanPostModel::k_contentType, clan));
}

GMClanService::Answer<ClanDataModel> GMClanService::UpdateClan(const ClanDataModel& clan) {
    // The values are matched by position, so their order must follow the fields of ClanPostModel;
    // swapping two of the same type would still compile. The id goes into the path and not into
    // the body.
    return UpdateClan(ClanPostModel{clan.name, clan.description, clan.language, clan.locale, clan.image,
                                    clan.requireApproval, clan.minimumLevel},
                      clan.id);
}

GMClanService::Answer<std::vector<ClanDataModel>> GMClanService::SearchClans(const ClansSearchParameters& parameters) {
    // The query is built before the task is returned, so parameters need not outlive this call.
    // With nothing set, the default batch size still gives a size of 25.
    return PerformList(RouteKeys::GetClans, "/clans?" + parameters.BuildQueryString());
}

GMClanService::Answer<std::vector<ClanDataModel>> GMClanService::GetRecommendedClans(
    const RecommendedClansQueryBuilder::Parameters& parameters) {
    HttpQueryStringCollection query;
    // Adds the pairs as they are. RecommendedClansQueryBuilder::Build drops empty values
    // beforehand, but the overloads that take a language and a locale pass them on even when
    // empty.
    for (const auto& [name, value] : parameters) query.Add(name, value);
    return PerformList(RouteKeys::GetRecommendedClans, "/clans/recommend?" + query.ToString());
}

GMClanService::Answer<std::vector<ClanDataModel>> GMClanService::GetRecommendedClans(const std::string& language,
                                                                                     const std::string& locale) {
    // The braces form a single map argument, which selects the overload above and not this one
    // again.
    return GetRecommendedClans({{"language", language}, {"locale", locale}});
}

GMClanService::Answer<std::vector<ClanDataModel>> GMClanService::GetRecommendedClans(const std::string& language,
                                                                                     const std::string& locale,
                                                                                     int playerLevel) {
    return GetRecommendedClans(
        {{"language", language}, {"locale", locale}, {"player_level", std::to_string(playerLevel)}});
}

// --- members

GMClanService::Answer<ClanAssignmentDataModel> GMClanService::GetClanAssignment(std::string clanUuid,
                                                                                std::string assignmentUuid) {
    // Expects 404, HTTP's Not Found, because a missing assignment is an ordinary answer to this
    // question.
    return Perform<ClanAssignmentModel>(RouteKeys::GetClanAssignment, MethodType::GET,
                                        k_clans + clanUuid + "/assignments/" + assignmentUuid, Expecting({404}));
}

GMClanService::Answer<ClanAssignmentDataModel> GMClanService::GetClanAssignmentForPlayer(std::string playerUuid) {
    // Needs no clan in the path: for player p1 it asks for /clans/assignments/p1, which is how a
    // player's clan can be found without knowing it.
    return Perform<ClanAssignmentModel>(RouteKeys::GetClanAssignmentByPlayer, MethodType::GET,
                                        "/clans/assignments/" + playerUuid, Expecting({404}));
}

GMClanService::Answer<ClanAssignmentDataModel> GMClanService::GetMyClanAssignment() {
    return GetClanAssignmentForPlayer(PlayerId());
}

GMClanService::Answer<std::vector<ClanAssignmentDataModel>> GMClanService::GetClanAssignmentsForClan(
    std::string clanUuid) {
    return Perform<ClanAssignmentListModel>(RouteKeys::GetClanAssignmentsByClan, MethodType::GET,
                                            k_clans + clanUuid + "/assignments", Expecting({404}));
}

GMClanService::Answer<ClanAssignmentDataModel> GMClanService::JoinClan(std::string clanUuid) {
    // Yields an assignment at once, whereas RequestToJoinClan yields a request that is later
    // settled by AcceptClanRequest or DeclineClanRequest.
    return Perform<ClanAssignmentModel>(RouteKeys::PostJoinClan, MethodType::POST, k_clans + clanUuid + "/join");
}

GMClanService::Answer<ClanRequestDataModel> GMClanService::RequestToJoinClan(std::string clanUuid) {
    return Perform<ClanRequestModel>(RouteKeys::PostRequestJoinClan, MethodType::POST,
                                     k_clans + clanUuid + "/request-to-join");
}

GMClanService::Answer<bool> GMClanService::LeaveClan(std::string clanUuid) {
    return PerformSimple(RouteKeys::DeleteLeaveClan, MethodType::DELETE, k_clans + clanUuid + "/leave");
}

// --- what owners decide

GMClanService::Answer<bool> GMClanService::PromotePlayerToOwner(std::string clanUuid, std::string assignmentUuid) {
    // Takes the id of the assignment, not of the player; GetClanAssignmentForPlayer leads from one
    // to the other.
    return PerformSimple(RouteKeys::PatchPromoteClanPlayer, MethodType::PATCH,
                         k_clans + clanUuid + "/assignments/" + assignmentUuid + "/promote");
}

GMClanService::Answer<bool> GMClanService::KickPlayer(std::string clanUuid, std::string assignmentUuid,
                                                      bool isPermanent) {
    // The parentheses around the choice are needed, since + binds tighter than ?:. A permanent
    // kick of a1 from c1 ends in /clans/c1/assignments/a1/kick?permanent=true.
    return PerformSimple(
        RouteKeys::DeletePlayerFromClan, MethodType::DELETE,
        k_clans + clanUuid + "/assignments/" + assignmentUuid + "/kick?permanent=" + (isPermanent ? "true" : "false"));
}

GMClanService::Answer<ClanRequestDataModel> GMClanService::GetClanRequest(std::string clanUuid,
                                                                          std::string requestUuid) {
    return Perform<ClanRequestModel>(RouteKeys::GetClanRequest, MethodType::GET,
                                     k_clans + clanUuid + "/requests/" + requestUuid);
}

GMClanService::Answer<std::vector<PlayerRequestDataModel>> GMClanService::GetRequestsByPlayer() {
    // Fetches the whole record and takes its data member afterwards, so this method awaits by
    // itself instead of passing on a helper's task.
    const auto performing = PerformWhole<ClanRequestsByPlayerModel>(
        Route(RouteKeys::GetClanRequestsByPlayer, MethodType::GET, "/clans/requests/" + PlayerId()));
    const auto response = co_await performing;
    co_return DataResponse<std::vector<PlayerRequestDataModel>>(response.Data.data, response);
}

GMClanService::Answer<std::vector<ClanRequestDataModel>> GMClanService::GetRequestsByClan(std::string clanUuid) {
    return Perform<ClanRequestListModel>(RouteKeys::GetRequestsByClan, MethodType::GET,
                                         k_clans + clanUuid + "/requests");
}

GMClanService::Answer<ClanAssignmentDataModel> GMClanService::AcceptClanRequest(std::string clanUuid,
                                                                                std::string requestUuid) {
    // Returns the new member's assignment, as JoinClan does, while declining leaves nothing to
    // return but a bool.
    return Perform<ClanAssignmentModel>(RouteKeys::PostAcceptClanRequest, MethodType::POST,
                                        k_clans + clanUuid + "/requests/" + requestUuid + "/accept");
}

GMClanService::Answer<bool> GMClanService::DeclineClanRequest(std::string clanUuid, std::string requestUuid) {
    return PerformSimple(RouteKeys::PostDeclineClanRequest, MethodType::POST,
                         k_clans + clanUuid + "/requests/" + requestUuid + "/decline");
}

// --- gifts

GMClanService::Answer<GetGiftRequestModel> GMClanService::PostGiftRequest(PostGiftRequestModel giftRequest,
                                                                          std::string clanUuid) {
    // Returns the whole record, so the caller reads the fields of GetGiftRequestModel and not an
    // unwrapped data member.
    return PerformWhole<GetGiftRequestModel>(
        Route(RouteKeys::PostGiftRequest, MethodType::POST, k_clans + clanUuid + "/gift-requests"),
        WithModel(PostGiftRequestModel::k_contentType, giftRequest));
}

GMClanService::Answer<GetListOfGiftRequestsModel> GMClanService::GetListOfGiftRequests(std::string clanUuid) {
    return PerformWhole<GetListOfGiftRequestsModel>(
        Route(RouteKeys::GetListOfGiftRequests, MethodType::GET, k_clans + clanUuid + "/gift-requests"));
}

GMClanService::Answer<bool> GMClanService::PutFulfilGiftRequest(std::string clanUuid, std::string giftRequestUuid) {
    // Sends no body: the clan and the gift request are named in the path alone.
    return PerformSimple(RouteKeys::PutFulfilGiftRequest, MethodType::PUT,
                         k_clans + clanUuid + "/gift-requests/" + giftRequestUuid + "/contributors");
}

}  // namespace Velmora
