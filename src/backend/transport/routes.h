#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "backend/transport/route_keys.h"

namespace Velmora {

enum class MethodType { GET, POST, PUT, DELETE, HEAD, PATCH };
// NewSession signs with what renews a session, SessionAuth with the session's token.
enum class AuthType { NoAuth, NewSession, SessionAuth };

// Where a kind of request goes, how it is signed, and what it accepts as an answer.
struct RouteDefinition {
    explicit RouteDefinition(RouteKeys key) : key(key) {}
    // From a link that the backend gave. Throws std::invalid_argument when it is no absolute address.
    RouteDefinition(RouteKeys key, MethodType method, const std::string& url, std::vector<std::string> acceptHeader);

    RouteKeys key;
    std::optional<std::string> DomainPart;  // scheme and host; none means the backend's own
    std::optional<std::string> QueryPart;   // with its "?"
    std::string Path;
    std::vector<std::string> AcceptHeader;
    AuthType Auth = AuthType::NoAuth;
    MethodType Method = MethodType::GET;
};

// The routes known so far. Services register theirs just before each use, since ids stand in the paths and many
// addresses come from links in earlier answers.
class Routes {
public:
    Routes();

    void Add(RouteDefinition definition);
    void Add(RouteKeys key, MethodType method, std::string path, AuthType auth, std::vector<std::string> accepted);
    void AddFromUrl(RouteKeys key, MethodType method, const std::string& url, AuthType auth,
                    std::vector<std::string> accepted);
    // None when the key was never registered.
    const RouteDefinition* Get(RouteKeys key) const;

    // The addresses below come from the backend's domain; all are empty while none is set.
    static void SetBaseEnvironment(std::string domain) { s_baseEnvironment = std::move(domain); }
    static const std::string& BaseEnvironment() { return s_baseEnvironment; }
    static bool HasBackend() { return !s_baseEnvironment.empty(); }
    static std::string HttpDomain() { return Address("https://api."); }
    static std::string WebSocketDomain() { return Address("wss://chat."); }
    static std::string TermsOfServiceDomain() { return Address("https://tos."); }

private:
    static std::string Address(const std::string& start) { return HasBackend() ? start + s_baseEnvironment : ""; }

    static inline std::string s_baseEnvironment;
    std::unordered_map<RouteKeys, RouteDefinition> routes;
};

}  // namespace Velmora
