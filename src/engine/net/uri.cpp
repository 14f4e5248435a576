/*
 * Splits an absolute address with curl's own parser and copies each part into a string.
 */
#include "engine/net/uri.h"

#include <memory>
#include <stdexcept>

#include <curl/curl.h>

namespace engine {

Uri Uri::Parse(std::string_view text) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parser(curl_url(), curl_url_cleanup);
    // Curl wants a terminating zero, which a string_view needn't have.
    const std::string address(text);
    if (const CURLUcode error = curl_url_set(parser.get(), CURLUPART_URL, address.c_str(), CURLU_NON_SUPPORT_SCHEME))
        throw std::invalid_argument("expected an absolute address: " + std::string(curl_url_strerror(error)));
    const auto part = [&parser](CURLUPart name) {
        char* found = nullptr;
        // A part that the address lacks, such as the port, comes out empty instead of failing.
        if (curl_url_get(parser.get(), name, &found, 0) != CURLUE_OK) return std::string();
        std::string copy = found;
        curl_free(found);
        return copy;
    };
    Uri uri{part(CURLUPART_SCHEME), part(CURLUPART_HOST), part(CURLUPART_PORT), part(CURLUPART_PATH),
            part(CURLUPART_QUERY)};
    // Curl leaves the mark out: "a=1" becomes "?a=1".
    if (!uri.query.empty()) uri.query.insert(0, "?");
    return uri;
}

}  // namespace engine
