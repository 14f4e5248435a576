/*
 * Turns the raw outcome of one sending into a response object, with the body in memory or in a
 * file. HandleResponse has the derived class build it through MakeResponse, shows it to the
 * request's middlewares, and stores it in Response, where the provider picks it up.
 */
#include "backend/transport/http_request_handler.h"

#include "backend/transport/http_middleware.h"
#include "core/log/debug_manager.h"

namespace Velmora {

void IHttpRequestHandler::HandleResponse(int responseCode, bool networkSuccess, bool httpSuccess,
                                         engine::Headers headers, std::optional<std::string> data,
                                         std::uint32_t roundTripTime) {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug<IHttpRequestHandler>();
    auto response =
        MakeResponse(responseCode, networkSuccess, httpSuccess, std::move(headers), std::move(data), roundTripTime);
    // Runs before Response is set, so when a middleware throws, no response is stored.
    for (const auto& middleware : RequestDetails.Middlewares) middleware->PrepareResponse(*response);
    // The code logged is 0 after a network failure, whatever responseCode was.
    log->VerboseFormat("Response code: {0} - {1}", response->ResultCode, response->Success() ? "SUCCESS" : "FAIL");
    Response = std::move(response);
}

std::shared_ptr<HttpResponseBase> HttpRequestHandler::MakeResponse(int responseCode, bool networkSuccess,
                                                                   bool httpSuccess, engine::Headers headers,
                                                                   std::optional<std::string> data,
                                                                   std::uint32_t roundTripTime) {
    return std::make_shared<HttpResponse>(responseCode, networkSuccess, httpSuccess, std::move(headers),
                                          std::move(data), roundTripTime);
}

std::shared_ptr<HttpResponseBase> HttpToDiskRequestHandler::MakeResponse(int responseCode, bool networkSuccess,
                                                                         bool httpSuccess, engine::Headers headers,
                                                                         std::optional<std::string>,
                                                                         std::uint32_t roundTripTime) {
    // The data is ignored, as TargetFile named the same file for the body. The name is filled in
    // after a failure too, so check Success() before reading the file.
    return std::make_shared<HttpToDiskResponse>(responseCode, networkSuccess, httpSuccess, std::move(headers),
                                                m_fileName, roundTripTime);
}

}  // namespace Velmora
