#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/uri.h"
#include "engine/net/web_request.h"

namespace Velmora {

class IHttpMiddleware;

// Everything that makes up one request. A copy shares only the middlewares.
struct HttpRequestTemplate {
    engine::Headers Headers;
    std::optional<std::string> Body;
    std::string Method;
    std::vector<std::shared_ptr<IHttpMiddleware>> Middlewares;
    std::string Url;
    std::uint32_t TimeoutSeconds = 5;

    std::string ToString() const { return Method + " " + Url; }
};

}  // namespace Velmora
