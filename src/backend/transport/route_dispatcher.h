#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "backend/transport/gmc_authenticator.h"
#include "backend/transport/http_request_builder.h"
#include "backend/transport/http_response.h"
#include "backend/transport/routes.h"

namespace Velmora {

// Learns how each request ended; the connectivity service is the one that does.
class IRouteObserver {
public:
    virtual ~IRouteObserver() = default;
    virtual void ProcessResponse(const HttpRequestBuilder& request, const HttpResponse* response, int retryCount) = 0;
    // Since the game started.
    virtual bool HasReachedAnybody() const = 0;
};

// What a request carries besides its route.
struct RouteRequest {
    std::string outboundContentType;  // of the body
    std::optional<std::string> body;
    engine::Headers headers;  // they replace those that the route gives
    bool addAcceptAndContentTypeHeaders = true;
    std::vector<int> expectedErrors;                           // the caller deals with these: no retries
    bool expectsServerErrors = false;                          // and with all from 500 on
    std::function<void(const std::string& body)> bodyHandler;  // sees the text of a good answer
    std::uint32_t timeoutSeconds = 5;
    bool isPatient = false;                      // its answer is of use however late it comes: see Hurry
    std::shared_ptr<GMCAuthenticator> signedBy;  // somebody else's session; none means the player's
};

// Sends a request along its route until there is a final answer: waits and tries again when that may help, and renews
// the session when it ends.
class RouteDispatcher {
public:
    RouteDispatcher(std::shared_ptr<GMCAuthenticator> gmAuth, IRouteObserver* connectivityService);

    void Add(RouteKeys key, MethodType method, std::string path, AuthType auth, std::vector<std::string> accepted) {
        RouteList.Add(key, method, std::move(path), auth, std::move(accepted));
    }
    void ChangeGMAuth(std::shared_ptr<GMCAuthenticator> gmAuth) { m_gmAuth = std::move(gmAuth); }

    // Fails with GMMissingURLException when nobody registered the key, else with GMAPIException.
    engine::Task<HttpResponse> PerformRoute(RouteKeys routeKey, RouteRequest request);
    engine::Task<HttpResponse> PerformRoute(RouteDefinition route, RouteRequest request);

    // Somebody waits for all requests that begin in the next seconds: they are over by then, as if nobody had answered,
    // and sooner when a request is refused or the silence lasts, and nobody was ever there. What isn't found is not
    // looked for again. Patient requests go on.
    void Hurry(double seconds, double longestSilence);
    // Nobody waits any more. What is still under way has time, too.
    void TakeTime() { m_isHurrying = false; }
    bool IsHurrying() const { return m_isHurrying && !IsTooLate(); }
    bool IsTooLate() const;

    Routes RouteList;
    std::function<DateTime()> UtcNow = &DateTime::UtcNow;  // the trusted clock, as soon as there is one

private:
    bool HasReachedAnybody() const;
    // No response when it is too late first; the request goes on alone.
    engine::Task<std::optional<HttpResponse>> SendInTime(HttpRequestBuilder httpRequest, bool isHurried);
    engine::Task<HttpResponse> PerformRequest(HttpRequestBuilder httpRequest, AuthType authType,
                                              std::shared_ptr<GMCAuthenticator> auth, std::vector<int> expectedErrors,
                                              bool expectsServerErrors, bool isHurried);

    std::shared_ptr<GMCAuthenticator> m_gmAuth;
    IRouteObserver* m_connectivityService;
    bool m_isHurrying = false;
    bool m_isAnswered = false;                  // at least once
    double m_silentUntil = 0, m_givesUpAt = 0;  // real time
};

}  // namespace Velmora
