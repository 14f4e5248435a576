/*
 * Describes how a request ended. The base holds codes, headers, flags and duration; the derived
 * types add the body, either in memory or as the name of a file.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/net/web_request.h"

namespace Velmora {

// How a request ended: ResultCode is 0 when nobody answered.
struct HttpResponseBase {
    HttpResponseBase() = default;
    // With resultCode 200 and networkSuccess false, ResultCode becomes 0 and OriginalResultCode
    // stays 200.
    HttpResponseBase(int resultCode, bool networkSuccess, bool httpSuccess, engine::Headers headers,
                     std::uint32_t roundTripTimeMilliseconds)
        : ResultCode(networkSuccess ? resultCode : 0),
          OriginalResultCode(resultCode),
          Headers(std::move(headers)),
          NetworkSuccess(networkSuccess),
          HttpSuccess(httpSuccess),
          RoundTripTimeMilliseconds(roundTripTimeMilliseconds) {}
    // Being virtual, it also makes the type polymorphic, which the dynamic_cast in
    // HttpRequestService::SendAsync needs.
    virtual ~HttpResponseBase() = default;

    // The code and both flags must agree: 204 with both set is a success, 304 is not, nor is 200
    // with HttpSuccess false. A default response is a failure.
    bool Success() const { return ResultCode >= 200 && ResultCode <= 299 && NetworkSuccess && HttpSuccess; }

    int ResultCode = 0;
    int OriginalResultCode = 0;
    engine::Headers Headers;
    bool NetworkSuccess = false;
    bool HttpSuccess = false;
    std::uint32_t RoundTripTimeMilliseconds = 0;
};

struct HttpResponse : HttpResponseBase {
    HttpResponse() = default;
    HttpResponse(int resultCode, bool networkSuccess, bool httpSuccess, engine::Headers headers,
                 std::optional<std::string> body, std::uint32_t roundTripTimeMilliseconds)
        : HttpResponseBase(resultCode, networkSuccess, httpSuccess, std::move(headers), roundTripTimeMilliseconds),
          Body(std::move(body)) {}

    // Empty optional when no body was handed over, for instance after an answer that was too long.
    std::optional<std::string> Body;
};

// The body went into a file.
struct HttpToDiskResponse : HttpResponseBase {
    HttpToDiskResponse(int resultCode, bool networkSuccess, bool httpSuccess, engine::Headers headers,
                       engine::Path filename, std::uint32_t roundTripTimeMilliseconds)
        : HttpResponseBase(resultCode, networkSuccess, httpSuccess, std::move(headers), roundTripTimeMilliseconds),
          Filename(std::move(filename)) {}

    // Set whether or not the request succeeded.
    engine::Path Filename;
};

}  // namespace Velmora
