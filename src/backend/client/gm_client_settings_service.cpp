/*
 * Asks the backend for one block of settings and returns its data as JSON, which Get in the header
 * turns into the wanted type. Without a session or a connection it returns none and OnGet stays
 * silent. After a request OnGet is raised before the body is parsed, so listeners hear of failures
 * too.
 */
#include "backend/client/gm_client_settings_service.h"

#include "backend/client/game_manager_service.h"
#include "backend/models/session_models.h"
#include "backend/transport/backend_log.h"

namespace Velmora {

engine::Task<std::optional<engine::JsonValue>> GMClientSettingsService::Fetch(std::string settingsId) {
    if (!m_gameManagerService->AuthenticatedAndOnline()) co_return std::nullopt;
    const std::string contentType(ClientSettingsModel::k_contentType);
    // The id is part of the path, so the route is added with each call. Get with "shop" and
    // version 3 leads to /client-settings/shop?version=3.
    m_routeDispatcher->Add(RouteKeys::GetClientSettings, MethodType::GET, "/client-settings/" + settingsId,
                           AuthType::SessionAuth, {contentType});
    const auto body = std::make_shared<std::string>();
    RouteRequest request;
    request.outboundContentType = contentType;
    request.expectedErrors = {404, 422};
    request.bodyHandler = [body](const std::string& text) { *body = text; };
    const auto performing = PerformManagedRoute(RouteKeys::GetClientSettings, std::move(request));
    const ResponseLinks response = co_await performing;

    OnGet(response.WasError, response.StatusCode == 404 || response.StatusCode == 422);
    if (response.WasError) BackendLog().Error(response.ErrorMessage);
    if (response.WasError || body->empty()) co_return std::nullopt;
    co_return Json::Deserialize<ClientSettingsModel>(*body, "the client settings").data;
}

}  // namespace Velmora
