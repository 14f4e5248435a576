#pragma once

#include <memory>

#include "backend/transport/http_request_handler.h"
#include "engine/base/task.h"

namespace Velmora {

// Carries requests out. An answer that says no, or none at all, is no error here: the response tells.
class IHttpRequestProvider {
public:
    virtual ~IHttpRequestProvider() = default;
    // Calls the handler's HandleResponse exactly once, and ends with its response.
    virtual engine::Task<std::shared_ptr<HttpResponseBase>> SendRequestAsync(
        std::shared_ptr<IHttpRequestHandler> handler) = 0;
};

// Over the engine's web requests.
class EngineHttpRequestProvider : public IHttpRequestProvider {
public:
    engine::Task<std::shared_ptr<HttpResponseBase>> SendRequestAsync(
        std::shared_ptr<IHttpRequestHandler> handler) override;
};

}  // namespace Velmora
