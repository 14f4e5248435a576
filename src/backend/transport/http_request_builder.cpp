/*
 * Fills a request template through calls that can be chained, and renders it as text for the log.
 * The constructor checks the address, and a method is meant to be chosen once. Header values and
 * bodies pass through WithoutSecrets before they are logged or returned as text.
 */
#include "backend/transport/http_request_builder.h"

#include "backend/transport/backend_log.h"
#include "backend/transport/http_middleware.h"
#include "core/log/debug_manager.h"

namespace Velmora {

// The beginning tells what it was. A whole save in the log of each failed attempt would be felt in the game.
static constexpr std::size_t k_longestLoggedBody = 4000;

static IDebug& Log() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug<HttpRequestBuilder>();
    return *log;
}

HttpRequestBuilder::HttpRequestBuilder(std::string url, std::uint32_t timeoutSeconds) {
    // Parsed only for the exception it may throw. It has to come before the move, which takes the
    // text away.
    engine::Uri::Parse(url);
    Template.Url = std::move(url);
    Template.TimeoutSeconds = timeoutSeconds;
}

HttpRequestBuilder& HttpRequestBuilder::SetMethod(const std::string& method) {
    // An empty Method means that none was chosen yet, so Get() followed by Post() is reported
    // here.
    if (!Template.Method.empty())
        Log().Fatal("Duplicate Method call, tried to make request " + method + ", when it is already " +
                    Template.Method);
    Template.Method = method;
    return *this;
}

HttpRequestBuilder& HttpRequestBuilder::SetMethod(const std::string& method, std::optional<std::string> body) {
    Template.Body = std::move(body);
    return SetMethod(method);
}

HttpRequestBuilder& HttpRequestBuilder::AddHeader(const std::string& name, std::string value) {
    // Logged before the assignment: old points at the stored value, which is about to be replaced.
    if (const std::string* old = Template.Headers.Find(name)) {
        Log().Warn(WithoutSecrets(fmt::format("Header {0} has been overwritten\nOld Value: {1}\nNew Value: {2}", name,
                                              name == "Authorization" ? "(kept back)" : *old,
                                              name == "Authorization" ? "(kept back)" : value)));
    }
    Template.Headers[name] = std::move(value);
    return *this;
}

HttpRequestBuilder& HttpRequestBuilder::AttachMiddleware(std::shared_ptr<IHttpMiddleware> middleware) {
    // Middlewares run in the order of attaching. A null one isn't allowed, since it is
    // dereferenced when sending and describing.
    Template.Middlewares.push_back(std::move(middleware));
    return *this;
}

std::string HttpRequestBuilder::ToDescriptiveString() const {
    std::string text = Template.ToString() + "\n";
    for (const auto& [name, value] : Template.Headers) text += name + ": " + value + "\n";
    if (!Template.Middlewares.empty()) {
        text += "\nMiddleware:\n";
        for (const auto& middleware : Template.Middlewares) {
            // Through a reference to the object, typeid gives its actual class, such as
            // SessionAuthMiddleware, not the interface.
            const IHttpMiddleware& object = *middleware;
            text += engine::TypeNameOf(typeid(object)) + "\n";
        }
    }
    // Counts bytes, not letters: of a body of 10000 bytes the first 4000 appear, a shorter one
    // whole.
    if (Template.Body) text += "\n" + Template.Body->substr(0, k_longestLoggedBody);
    return WithoutSecrets(text);
}

}  // namespace Velmora
