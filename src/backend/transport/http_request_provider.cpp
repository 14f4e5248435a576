/*
 * Carries out a handler's request over the engine's web requests. It copies the details into a
 * WebRequest, waits for the answer, and feeds it to the handler, whose response is the result.
 */
#include "backend/transport/http_request_provider.h"

#include "backend/transport/backend_log.h"
#include "core/log/debug_manager.h"

namespace Velmora {

engine::Task<std::shared_ptr<HttpResponseBase>> EngineHttpRequestProvider::SendRequestAsync(
    std::shared_ptr<IHttpRequestHandler> handler) {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug<EngineHttpRequestProvider>();
    // Stays valid across the wait because the coroutine holds its own shared pointer to the
    // handler.
    const HttpRequestTemplate& details = handler->RequestDetails;
    // Addresses that the backend gave may be signed.
    const std::string name = WithoutSecrets(details.ToString());
    log->VerboseFormat("Dispatching {0} through the engine's web requests", name);
    log->VerboseFormat("Download handler set to {0}", handler->TargetFile().empty() ? "memory" : "a file");

    // The values go by position, so their order must match the fields of engine::WebRequest. A
    // missing body is sent as empty text.
    engine::WebRequest request{details.Method,         details.Url,          details.Headers, details.Body.value_or(""),
                               details.TimeoutSeconds, handler->TargetFile()};
    const engine::Task<engine::WebAnswer> sending = engine::Web::Send(std::move(request));
    engine::WebAnswer answer = co_await sending;
    log->VerboseFormat("Response received for request {0}", name);
    // The engine reports errors and the handler expects successes, so both flags are turned round.
    handler->HandleResponse(answer.status, !answer.hasNetworkError, !answer.hasHttpError, std::move(answer.headers),
                            std::move(answer.body), static_cast<std::uint32_t>(answer.duration.count()));
    co_return handler->Response;
}

}  // namespace Velmora
