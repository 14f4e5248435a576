#pragma once

#include "backend/transport/http_request_template.h"

namespace Velmora {

// Describes a request step by step; it can be sent any number of times, and sending never changes it.
//
//     HttpRequestBuilder request("https://example.com/boats", 5);
//     request.Post(body).AddHeader("Accept", "application/json");
class HttpRequestBuilder {
public:
    // Throws std::invalid_argument when the text is no absolute address.
    HttpRequestBuilder(std::string url, std::uint32_t timeoutSeconds);
    explicit HttpRequestBuilder(HttpRequestTemplate request) : Template(std::move(request)) {}

    HttpRequestBuilder& Get() { return SetMethod("GET"); }
    HttpRequestBuilder& Delete() { return SetMethod("DELETE"); }
    HttpRequestBuilder& Head() { return SetMethod("HEAD"); }
    HttpRequestBuilder& Post(std::optional<std::string> body) { return SetMethod("POST", std::move(body)); }
    HttpRequestBuilder& Put(std::optional<std::string> body) { return SetMethod("PUT", std::move(body)); }
    HttpRequestBuilder& Patch(std::optional<std::string> body) { return SetMethod("PATCH", std::move(body)); }

    // A later value replaces the earlier one of the same name.
    HttpRequestBuilder& AddHeader(const std::string& name, std::string value);
    HttpRequestBuilder& AttachMiddleware(std::shared_ptr<IHttpMiddleware> middleware);

    std::uint32_t TemplateTimeoutSeconds() const { return Template.TimeoutSeconds; }
    // Several lines with headers, middlewares and the beginning of the body; secrets are left out.
    std::string ToDescriptiveString() const;

    HttpRequestTemplate Template;

private:
    HttpRequestBuilder& SetMethod(const std::string& method);
    HttpRequestBuilder& SetMethod(const std::string& method, std::optional<std::string> body);
};

}  // namespace Velmora
