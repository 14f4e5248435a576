#include "backend/transport/service_base.h"

#include <algorithm>

#include "backend/transport/backend_log.h"
#include "backend/transport/gm_exceptions.h"

namespace Velmora {

namespace {

// What to tell of an exception: its cause, when that has words.
std::string MessageOfCause(const std::exception_ptr& cause, const std::string& otherwise) {
    try {
        if (cause) std::rethrow_exception(cause);
    } catch (const std::exception& exception) {
        if (*exception.what()) return exception.what();
    } catch (...) {}
    return otherwise;
}

}  // namespace

std::string ServiceBase::MessageOf(const HttpResponse& response) {
    const std::string text = response.Body.value_or("");
    if (!text.empty()) return WithoutSecrets(text);
    return response.ResultCode == 0 ? "Nobody answered" : fmt::format("Refused with status {0}", response.ResultCode);
}

engine::Task<ResponseLinks> ServiceBase::PerformManagedRoute(RouteKeys routeKey, RouteRequest request) {
    const RouteDefinition* known = m_routeDispatcher->RouteList.Get(routeKey);
    if (!known) {
        const std::string error = fmt::format("No Route available for key {0}", engine::EnumName(routeKey));
        BackendLog().Error("Missing URL Exception follows: " + error);
        co_return BuildErrorResponse<ResponseLinks>(0, error);
    }
    const RouteDefinition route = *known;
    const auto bodyHandler = request.bodyHandler;
    const auto sending = Send(route, std::move(request));
    const Answer answer = co_await sending;
    if (answer.WasError) co_return BuildErrorResponse<ResponseLinks>(answer.StatusCode, answer.ErrorMessage);

    std::string contentType = answer.ResponseContentType;
    if (contentType.empty()) {
        BackendLog().WarnFormat("{0} had body but did not declare a content type, falling back to Accept type.",
                                engine::EnumName(routeKey));
        if (!route.AcceptHeader.empty()) contentType = route.AcceptHeader.front();
    }
    ResponseLinks response;
    try {
        if (bodyHandler) bodyHandler(answer.text);
        response = m_dataStore->HandleResponse(contentType, answer.text, answer.Headers);
    } catch (const engine::DataError& error) {
        // A page of some server in between must not end what the caller does.
        LogBadData(error, answer.text);
        co_return BuildErrorResponse<ResponseLinks>(0, k_parsingError);
    }
    static_cast<BaseResponse&>(response) = answer;
    co_return response;
}

engine::Task<ServiceBase::Answer> ServiceBase::Send(RouteDefinition route, RouteRequest request) {
    const std::string key(engine::EnumName(route.key));
    HttpResponse response;
    try {
        const auto performing = m_routeDispatcher->PerformRoute(route, std::move(request));
        response = co_await performing;
    } catch (const GMAPIException& exception) {
        const std::string cause = MessageOfCause(exception.Inner, exception.what());
        BackendLog().Error("Network Error Exception follows: " + cause);
        co_return BuildErrorResponse<Answer>(0, cause);
    } catch (const std::exception& exception) {
        BackendLog().Error("Failed to execute the request: other error", &exception);
        co_return BuildErrorResponse<Answer>(0, exception.what());
    }
    if (!response.Success()) co_return BuildErrorResponse<Answer>(response.ResultCode, MessageOf(response));

    Answer answer;
    answer.StatusCode = response.ResultCode;
    answer.text = response.Body.value_or("");
    if (const std::string* contentType = engine::FindHeader(response.Headers, "Content-Type")) {
        answer.ResponseContentType = *contentType;
        const auto& accepted = route.AcceptHeader;
        if (!accepted.empty() && std::find(accepted.begin(), accepted.end(), *contentType) == accepted.end())
            BackendLog().ErrorFormat(
                "Response for {0} included Content-Type '{1}' which was not included in the list of permissible "
                "content types",
                key, *contentType);
    }
    answer.Headers = std::move(response.Headers);
    co_return answer;
}

void ServiceBase::LogBadData(const engine::DataError& error, const std::string& text) {
    const std::string problem = error.what();
    if (engine::JsonValue::accept(text, /* ignore_comments */ true)) {
        BackendLog().ErrorFormat("Data validation failed!Malformed data! Error: '{0}' - Data: {1}",
                                 WithoutSecrets(problem), WithoutSecrets(text));
        return;
    }
    // What was read last, with which such messages end, may be half a token.
    BackendLog().ErrorFormat("Deserialisation failed! Malformed data! Error: '{0}' - Data: {1}",
                             problem.substr(0, problem.find("; last read")), WithoutSecrets(text));
}

}  // namespace Velmora
