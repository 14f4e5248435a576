/*
 * Requests the content on offer and reports finished events, choosing the headers for each kind of
 * request. The calls end in Ask, which answers an offline client or an unusable address with an
 * error response, so callers check the response instead of catching exceptions. Only the catalogue
 * has a fixed route here; the other requests go to an address that the caller passes in.
 */
#include "backend/services/content/gm_content_engine_service.h"

#include "backend/client/game_manager_service.h"
#include "backend/transport/backend_log.h"

namespace Velmora {

engine::Task<ContentEngineResponse> GmContentEngineService::GetContent() {
    const std::string accepted(ContentEngineResponse::k_contentType);
    return Ask<ContentEngineResponse>(Route(RouteKeys::GetAllContent, MethodType::GET, "/contentengine", {accepted}),
                                      {{"Accept", accepted}});
}

engine::Task<EventContentResponse> GmContentEngineService::GetEventContent(std::string url,
                                                                           const std::string& eventsAcceptHeader) {
    const std::string own(EventContentResponse::k_contentType);
    const IGMConfigProvider& config = m_gameManagerService->GetConfigProvider();
    // Given a/x, the Accept header is a/x, a comma and the own type. An empty text is treated
    // apart, as it would leave a leading comma.
    return Get<EventContentResponse>(RouteKeys::GetEventContent, std::move(url),
                                     {{"Accept", eventsAcceptHeader.empty() ? own : eventsAcceptHeader + "," + own},
                                      {"X-scale", config.Scale()},
                                      {"Accept-Language", config.DefaultLanguage()}});
}

engine::Task<OTAContentResponse> GmContentEngineService::GetOTAContent(std::string url) {
    const auto asking = Get<OTAContentResponse>(RouteKeys::GetOTAContent, std::move(url));
    OTAContentResponse response = co_await asking;
    if (response.WasError) co_return response;
    try {
        response.TakeData();
    } catch (const engine::DataError& error) {
        BackendLog().Error(error.what());
        // Data that arrived but can't be read becomes an error response with status 0, so the
        // caller meets one kind of failure.
        response = BuildErrorResponse<OTAContentResponse>(0, error.what());
    }
    co_return response;
}

engine::Task<bool> GmContentEngineService::PutEventTerminated(DateTime when, bool hasCompletedEvent, std::string url) {
    const auto telling = Ask<BaseResponse>(RouteTo(RouteKeys::PutEventTerminated, MethodType::PUT, url),
                                             {{"Accept", std::string(PutEventTerminatedRequest::k_contentType)}},
                                             Json::Serialize(PutEventTerminatedRequest(when, hasCompletedEvent)));
    const BaseResponse answer = co_await telling;
    // False also covers an offline client and an address that isn't absolute.
    co_return !answer.WasError;
}

}  // namespace Velmora
