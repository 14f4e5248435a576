#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

// Whoever binds such a service must know what the container hands it.
#include "backend/client/game_manager_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/service_base.h"

namespace Velmora {

// Somebody else than this device's player: the owner of a social account that turned out to be taken. Requests for him
// are signed with his own session, and their answers leave nothing behind.
struct OtherPlayer {
    std::string PlayerID;
    std::shared_ptr<GMCAuthenticator> signedBy;
};

// Base of the services that need a logged-in player. Without one they answer at once, and nothing is sent.
//
//     return Fetch<ClanModel>(Route(RouteKeys::GetClan, MethodType::GET, "/clans/" + id));
class SessionService : public ServiceBase {
public:
    using ServiceBase::ServiceBase;

protected:
    static constexpr const char* k_clientIsOffline = "Client is offline, impossible to perform the request!";

    virtual bool IsOnline() const;
    std::string PlayerId() const;

    static RouteDefinition Route(RouteKeys key, MethodType method, std::string path,
                                 std::vector<std::string> accepted = {});
    // For a request that only one part makes: it needs no key.
    static RouteDefinition Route(MethodType method, std::string path, std::vector<std::string> accepted = {}) {
        return Route(RouteKeys::Unused, method, std::move(path), std::move(accepted));
    }
    // Along an address that the backend gave earlier; none when it is no address.
    static std::optional<RouteDefinition> RouteTo(RouteKeys key, MethodType method, const std::string& url,
                                                  std::vector<std::string> accepted = {});

    // Sends a request whose answer is read into a response record.
    template <class T>
    engine::Task<T> Call(std::optional<RouteDefinition> route, RouteRequest request = {}) {
        if (!IsOnline()) co_return BuildErrorResponse<T>(0, k_clientIsOffline);
        if (!route) co_return BuildErrorResponse<T>(0, k_noAddress);
        if constexpr (requires { T::k_contentType; }) {
            if (route->AcceptHeader.empty()) route->AcceptHeader.emplace_back(T::k_contentType);
        }
        const auto performing = PerformManagedRoute<T>(std::move(*route), std::move(request));
        co_return co_await performing;
    }
    // The same for models that are no response records.
    template <class Model>
    engine::Task<DataResponse<Model>> Fetch(std::optional<RouteDefinition> route, RouteRequest request = {}) {
        using Response = DataResponse<Model>;
        if (!IsOnline()) co_return BuildErrorResponse<Response>(0, k_clientIsOffline);
        if (!route) co_return BuildErrorResponse<Response>(0, k_noAddress);
        route->AcceptHeader = {std::string(Model::k_contentType)};
        const RouteKeys key = route->key;
        m_routeDispatcher->RouteList.Add(std::move(*route));
        const auto performing = PerformManagedRoute(key, std::move(request));
        const ResponseLinks links = co_await performing;
        const auto model = links.Model<Model>();
        co_return Response(model ? *model : Model(), links);
    }

private:
    static constexpr const char* k_noAddress = "Expected an absolute address";
};

}  // namespace Velmora
