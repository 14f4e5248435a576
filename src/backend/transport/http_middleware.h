#pragma once

namespace Velmora {

class HttpRequestBuilder;
struct HttpResponseBase;

// Has the last word on a request before each sending, for instance to sign it, and sees what came back.
class IHttpMiddleware {
public:
    virtual ~IHttpMiddleware() = default;
    // Gets the copy that is about to be sent. Whatever it throws stops the sending.
    virtual void PrepareRequest(HttpRequestBuilder& request) = 0;
    virtual void PrepareResponse(const HttpResponseBase& response) = 0;
};

}  // namespace Velmora
