#include "backend/transport/route_dispatcher.h"

#include <algorithm>
#include <chrono>

#include <fmt/ranges.h>

#include "backend/transport/backend_log.h"
#include "backend/transport/gm_exceptions.h"
#include "backend/transport/http_request_service.h"
#include "engine/base/frame_time.h"

namespace Velmora {

namespace {

constexpr int k_maxRetriesException = 3;
constexpr int k_maxRetriesAuthentication = 1;
constexpr int k_maxRetriesAny = 3;
constexpr int k_backoffLimit = 3;
constexpr double k_baseDelay = 0.5;  // seconds
constexpr std::chrono::seconds k_renewsBeforeExpiry{30};

void SetMethod(HttpRequestBuilder& request, MethodType method, std::optional<std::string> body) {
    switch (method) {
        case MethodType::GET: request.Get(); break;
        case MethodType::DELETE: request.Delete(); break;
        case MethodType::HEAD: request.Head(); break;
        case MethodType::POST: request.Post(std::move(body)); break;
        case MethodType::PUT: request.Put(std::move(body)); break;
        case MethodType::PATCH: request.Patch(std::move(body)); break;
    }
}

bool MayHelpToRetry(int status) {
    return status == 0 || status == 404 || status == 408 || status == 429 || status >= 500;
}

}  // namespace

RouteDispatcher::RouteDispatcher(std::shared_ptr<GMCAuthenticator> gmAuth, IRouteObserver* connectivityService)
    : m_gmAuth(std::move(gmAuth)), m_connectivityService(connectivityService) {}

engine::Task<HttpResponse> RouteDispatcher::PerformRoute(RouteKeys routeKey, RouteRequest request) {
    const RouteDefinition* route = RouteList.Get(routeKey);
    if (!route) throw GMMissingURLException(fmt::format("No Route available for key {0}", engine::EnumName(routeKey)));
    const auto performing = PerformRoute(*route, std::move(request));
    co_return co_await performing;
}

engine::Task<HttpResponse> RouteDispatcher::PerformRoute(RouteDefinition route, RouteRequest request) {
    const std::string domain = route.DomainPart.value_or(Routes::HttpDomain());
    const auto auth = request.signedBy ? request.signedBy : m_gmAuth;
    std::optional<HttpRequestBuilder> builder;
    std::optional<HttpResponse> response;
    std::exception_ptr failure;
    try {
        builder.emplace(domain + route.Path + route.QueryPart.value_or(""), request.timeoutSeconds);
        if (request.addAcceptAndContentTypeHeaders) {
            if (!route.AcceptHeader.empty())
                builder->AddHeader("Accept", fmt::format("{}", fmt::join(route.AcceptHeader, ", ")));
            if (!request.outboundContentType.empty()) builder->AddHeader("Content-Type", request.outboundContentType);
        }
        for (const auto& [name, value] : request.headers) builder->AddHeader(name, value);
        if (route.Auth == AuthType::NewSession) builder->AttachMiddleware(auth->NewSessionAuth);
        if (route.Auth == AuthType::SessionAuth) builder->AttachMiddleware(auth->SessionAuth);
        SetMethod(*builder, route.Method, std::move(request.body));
        const bool isHurried = !request.isPatient && IsHurrying();
        const auto performing = PerformRequest(*builder, route.Auth, auth, std::move(request.expectedErrors),
                                               request.expectsServerErrors, isHurried);
        response = co_await performing;
    } catch (...) { failure = std::current_exception(); }
    if (m_connectivityService && builder)
        m_connectivityService->ProcessResponse(*builder, response ? &*response : nullptr, 0);
    if (failure) throw GMAPIException("Error performing network request", failure, domain, route.Path, 0);
    co_return std::move(*response);
}

void RouteDispatcher::Hurry(double seconds, double longestSilence) {
    m_isHurrying = true;
    m_givesUpAt = engine::Time::RealNow() + seconds;
    m_silentUntil = engine::Time::RealNow() + std::min(seconds, longestSilence);
}

bool RouteDispatcher::HasReachedAnybody() const {
    return m_isAnswered || (m_connectivityService && m_connectivityService->HasReachedAnybody());
}

bool RouteDispatcher::IsTooLate() const {
    return m_isHurrying && engine::Time::RealNow() >= (HasReachedAnybody() ? m_givesUpAt : m_silentUntil);
}

engine::Task<std::optional<HttpResponse>> RouteDispatcher::SendInTime(HttpRequestBuilder httpRequest, bool isHurried) {
    const auto sending = HttpRequestService::SendAsync(std::move(httpRequest));
    if (isHurried) {
        const auto waiting = engine::Until([this, sending] { return sending.IsDone() || IsTooLate(); });
        co_await waiting;
        if (!sending.IsDone()) co_return std::nullopt;
    }
    co_return co_await sending;
}

engine::Task<HttpResponse> RouteDispatcher::PerformRequest(HttpRequestBuilder httpRequest, AuthType authType,
                                                           std::shared_ptr<GMCAuthenticator> auth,
                                                           std::vector<int> expectedErrors, bool expectsServerErrors,
                                                           bool isHurried) {
    int exceptionsLeft = k_maxRetriesException, renewalsLeft = k_maxRetriesAuthentication, retries = 0, factor = 1;
    if (authType == AuthType::SessionAuth && auth->SessionExpiry < UtcNow() + k_renewsBeforeExpiry) {
        // Whatever comes of it, the request is sent: its answer tells more.
        const auto renewal = auth->TriggerReAuth();
        co_await renewal;
    }
    while (true) {
        HttpResponse response;
        std::exception_ptr failure;
        const std::string token = auth->SessionToken();
        try {
            const auto sending = SendInTime(httpRequest, isHurried);
            const std::optional<HttpResponse> answer = co_await sending;
            if (!answer) co_return HttpResponse();
            response = *answer;
        } catch (const MiddlewareException&) { throw; } catch (const std::exception& exception) {
            if (exceptionsLeft-- == 0) throw;
            failure = std::current_exception();
            BackendLog().Error(
                "Exception occured handling request, automatically retrying: \n" + httpRequest.ToDescriptiveString(),
                &exception);
        }
        if (!failure) {
            const int status = response.ResultCode;
            m_isAnswered |= response.NetworkSuccess;
            if (response.Success()) co_return response;
            if (isHurried && IsHurrying() && (status == 404 || !HasReachedAnybody())) co_return response;
            // Renewing once more would end the session that other requests have just begun to use.
            const bool wasRenewedMeanwhile = auth->SessionToken() != token;
            if (status == 401 && authType == AuthType::SessionAuth && wasRenewedMeanwhile) continue;
            if (status == 401 && authType == AuthType::SessionAuth && renewalsLeft-- > 0) {
                const auto renewal = auth->TriggerReAuth();
                if (co_await renewal != ResponseType::Success) co_return response;
                continue;
            }
            if (status >= 500)
                BackendLog().ErrorFormat("Received response {0}, will retry: \n{1}", status,
                                         httpRequest.ToDescriptiveString());
            if (!MayHelpToRetry(status) || retries >= k_maxRetriesAny) co_return response;
            const bool isExpected = std::ranges::find(expectedErrors, status) != expectedErrors.end();
            if (isExpected || (expectsServerErrors && status >= 500)) co_return response;
        }
        if (++retries < k_backoffLimit) factor *= 2;
        const double pause = factor * k_baseDelay;
        const auto pausing = engine::Until([this, isHurried, end = engine::Time::RealNow() + pause] {
            return engine::Time::RealNow() >= end || (isHurried && IsTooLate());
        });
        co_await pausing;
        if (isHurried && IsTooLate()) co_return response;
    }
}

}  // namespace Velmora
