#pragma once

#include <memory>

#include "backend/transport/http_request_template.h"
#include "backend/transport/http_response.h"

namespace Velmora {

// One sending of a request: what goes out, where the body comes in, and the response that is made of it.
class IHttpRequestHandler {
public:
    explicit IHttpRequestHandler(HttpRequestTemplate details) : RequestDetails(std::move(details)) {}
    virtual ~IHttpRequestHandler() = default;

    // Called once by whoever carried the request out.
    void HandleResponse(int responseCode, bool networkSuccess, bool httpSuccess, engine::Headers headers,
                        std::optional<std::string> data, std::uint32_t roundTripTime);
    // Where the body is written to; it comes in memory when this is empty.
    virtual engine::Path TargetFile() const { return {}; }

    const HttpRequestTemplate RequestDetails;
    std::shared_ptr<HttpResponseBase> Response;

protected:
    virtual std::shared_ptr<HttpResponseBase> MakeResponse(int responseCode, bool networkSuccess, bool httpSuccess,
                                                           engine::Headers headers, std::optional<std::string> data,
                                                           std::uint32_t roundTripTime) = 0;
};

class HttpRequestHandler : public IHttpRequestHandler {
public:
    using IHttpRequestHandler::IHttpRequestHandler;

protected:
    std::shared_ptr<HttpResponseBase> MakeResponse(int responseCode, bool networkSuccess, bool httpSuccess,
                                                   engine::Headers headers, std::optional<std::string> data,
                                                   std::uint32_t roundTripTime) override;
};

class HttpToDiskRequestHandler : public IHttpRequestHandler {
public:
    HttpToDiskRequestHandler(HttpRequestTemplate details, engine::Path file)
        : IHttpRequestHandler(std::move(details)), m_fileName(std::move(file)) {}
    engine::Path TargetFile() const override { return m_fileName; }

protected:
    std::shared_ptr<HttpResponseBase> MakeResponse(int responseCode, bool networkSuccess, bool httpSuccess,
                                                   engine::Headers headers, std::optional<std::string> data,
                                                   std::uint32_t roundTripTime) override;

private:
    engine::Path m_fileName;
};

}  // namespace Velmora
