#pragma once

#include <functional>
#include <memory>

#include "backend/transport/http_request_builder.h"
#include "backend/transport/http_request_provider.h"
#include "core/log/debug.h"

namespace Velmora {

// Every request of the game to its backend passes through here. Middlewares work on a copy, so that a repeated request
// is signed afresh. Only exceptions of middlewares, or of an impossible request, reach the caller. An answer too long
// to be read counts as none.
class HttpRequestService {
public:
    static engine::Task<HttpResponse> SendAsync(HttpRequestBuilder request);
    // Calls exactly one of the two, unless the sending fails with an exception.
    using Callback = std::function<void(const HttpResponse&)>;
    static engine::Task<> Send(HttpRequestBuilder request, Callback onSuccess, Callback onFailure);
    // As it is: without middlewares and log.
    static engine::Task<std::shared_ptr<HttpResponseBase>> Send(std::shared_ptr<IHttpRequestHandler> handler);

    // For tests; none brings the engine's back.
    static void SetProvider(std::shared_ptr<IHttpRequestProvider> provider);
    // The log of requests and responses, whole but for their secrets, at the level VERBOSE.
    static IDebug& Debug();
};

}  // namespace Velmora
