/*
 * Sends requests through one shared provider, which SetProvider can exchange. SendAsync lets the
 * middlewares work on its own copy of the request, hands the result to the provider, and checks
 * the length of what comes back. The Send with callbacks builds on it, while the Send with a
 * handler goes straight to the provider.
 */
#include "backend/transport/http_request_service.h"

#include "backend/transport/backend_log.h"
#include "backend/transport/http_middleware.h"
#include "core/log/debug_manager.h"

namespace Velmora {

namespace {

// What comes is read as JSON, mostly between two frames, and takes forty times its length in memory. Even a long
// player's save stays far below this.
constexpr std::size_t k_longestAnswer = 4 << 20;

// Returned by reference, so that SetProvider can replace what is stored.
std::shared_ptr<IHttpRequestProvider>& Provider() {
    static std::shared_ptr<IHttpRequestProvider> provider = std::make_shared<EngineHttpRequestProvider>();
    return provider;
}

void DebugResponse(const HttpRequestBuilder& sent, const HttpResponse& response) {
    IDebug& log = HttpRequestService::Debug();
    // The text below copies headers and body, which is wasted work when nobody logs it.
    if (!log.IsVerboseEnabled()) return;
    std::string text = "----- Request: " + sent.ToDescriptiveString() + "\n";
    text += fmt::format("----- Response ({0} seconds) -----\n",
                        static_cast<float>(response.RoundTripTimeMilliseconds) / 1000.0f);
    text += fmt::format("{0}\n", response.ResultCode) + response.Body.value_or("") + "\n----- Response Headers -----\n";
    for (const auto& [name, value] : response.Headers) text += name + " : " + value + "\n";
    log.Verbose(WithoutSecrets(text));
}

}  // namespace

// The loop holds its own pointer to each middleware, since attaching another may move the vector's
// storage during the call.
engine::Task<HttpResponse> HttpRequestService::SendAsync(HttpRequestBuilder request) {
    // By index: a middleware may attach another one.
    for (std::size_t i = 0; i < request.Template.Middlewares.size(); ++i)
        std::shared_ptr(request.Template.Middlewares[i])->PrepareRequest(request);
    // Copied only after the middlewares have run, so that the handler gets the headers they added.
    const auto handler = std::make_shared<HttpRequestHandler>(request.Template);
    const auto sending = Provider()->SendRequestAsync(handler);
    const std::shared_ptr<HttpResponseBase> response = co_await sending;
    // Works as long as the provider returns what this handler made; another type of response would
    // throw std::bad_cast.
    const auto& whole = dynamic_cast<const HttpResponse&>(*response);
    // The limit is 4 << 20 = 4194304 bytes; an answer of exactly that length still passes.
    if (whole.Body && whole.Body->size() > k_longestAnswer) {
        BackendLog().ErrorFormat("An answer of {0} bytes is left unread; expected {1} at most: {2}", whole.Body->size(),
                                 k_longestAnswer, WithoutSecrets(request.Template.ToString()));
        // The false stands for network success: a 200 becomes ResultCode 0, with 200 kept in
        // OriginalResultCode, and Success() is false.
        co_return HttpResponse(whole.OriginalResultCode, false, whole.HttpSuccess, whole.Headers, std::nullopt,
                               whole.RoundTripTimeMilliseconds);
    }
    DebugResponse(request, whole);
    co_return whole;
}

engine::Task<> HttpRequestService::Send(HttpRequestBuilder request, Callback onSuccess, Callback onFailure) {
    const auto sending = SendAsync(std::move(request));
    const HttpResponse response = co_await sending;
    // Either callback may be empty; the outcome is then dropped.
    const Callback& callback = response.Success() ? onSuccess : onFailure;
    if (callback) callback(response);
}

engine::Task<std::shared_ptr<HttpResponseBase>> HttpRequestService::Send(std::shared_ptr<IHttpRequestHandler> handler) {
    return Provider()->SendRequestAsync(std::move(handler));
}

void HttpRequestService::SetProvider(std::shared_ptr<IHttpRequestProvider> provider) {
    // The provider is looked up at each sending, so an exchange counts from the next one.
    Provider() = provider ? std::move(provider) : std::make_shared<EngineHttpRequestProvider>();
}

IDebug& HttpRequestService::Debug() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug("Velmora.Http.HttpRequestDebug");
    return *log;
}

}  // namespace Velmora
