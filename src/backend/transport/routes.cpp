#include "backend/transport/routes.h"

#include "engine/net/uri.h"

namespace Velmora {

RouteDefinition::RouteDefinition(RouteKeys key, MethodType method, const std::string& url,
                                 std::vector<std::string> acceptHeader)
    : key(key), AcceptHeader(std::move(acceptHeader)), Method(method) {
    const auto uri = engine::Uri::Parse(url);
    DomainPart = uri.scheme + "://" + uri.host;
    QueryPart = uri.query;
    Path = uri.path;
}

Routes::Routes() {
    Add(RouteKeys::Login, MethodType::POST, "/players/login", AuthType::NoAuth,
        {"application/vnd.velmora.players.login.v1+json"});
}

void Routes::Add(RouteDefinition definition) { routes.insert_or_assign(definition.key, std::move(definition)); }

void Routes::Add(RouteKeys key, MethodType method, std::string path, AuthType auth, std::vector<std::string> accepted) {
    RouteDefinition definition(key);
    definition.Method = method;
    definition.Path = std::move(path);
    definition.Auth = auth;
    definition.AcceptHeader = std::move(accepted);
    Add(std::move(definition));
}

void Routes::AddFromUrl(RouteKeys key, MethodType method, const std::string& url, AuthType auth,
                        std::vector<std::string> accepted) {
    RouteDefinition definition(key, method, url, std::move(accepted));
    definition.Auth = auth;
    Add(std::move(definition));
}

const RouteDefinition* Routes::Get(RouteKeys key) const {
    const auto found = routes.find(key);
    return found == routes.end() ? nullptr : &found->second;
}

}  // namespace Velmora
