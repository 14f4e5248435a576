/*
 * Asks the game manager service who is playing and whether requests can go out, and builds the
 * routes, which are all signed with the player's session.
 */
#include "backend/services/session_service.h"

#include "backend/client/game_manager_service.h"
#include "backend/transport/backend_log.h"

namespace Velmora {

bool SessionService::IsOnline() const { return m_gameManagerService->AuthenticatedAndOnline(); }

std::string SessionService::PlayerId() const { return m_gameManagerService->Id(); }

RouteDefinition SessionService::Route(RouteKeys key, MethodType method, std::string path,
                                      std::vector<std::string> accepted) {
    RouteDefinition route(key);
    route.Method = method;
    route.Path = std::move(path);
    route.Auth = AuthType::SessionAuth;
    route.AcceptHeader = std::move(accepted);
    return route;
}

std::optional<RouteDefinition> SessionService::RouteTo(RouteKeys key, MethodType method, const std::string& url,
                                                       std::vector<std::string> accepted) {
    try {
        // A std::invalid_argument from this constructor ends as an empty route. Call and Fetch
        // answer that with an error of status 0, so a bad address costs no request and throws
        // nothing at the caller.
        RouteDefinition route(key, method, url, std::move(accepted));
        route.Auth = AuthType::SessionAuth;
        return route;
    } catch (const std::invalid_argument& error) {
        BackendLog().ErrorFormat("{0}: {1}", engine::EnumName(key), error.what());
        return std::nullopt;
    }
}

}  // namespace Velmora
