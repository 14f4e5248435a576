/*
 * Puts a player's credentials on outgoing requests: id and secret as Basic, or the token as
 * Bearer. Both middlewares first check that their credentials are set, then go through Sign, which
 * insists on https. GMCAuthenticator shares ownership of the two, so credentials set later also
 * count for requests that already carry them.
 */
#include "backend/transport/gmc_authenticator.h"

#include "backend/transport/base64.h"
#include "backend/transport/gm_exceptions.h"
#include "backend/transport/http_request_builder.h"

namespace Velmora {

namespace {

// Many addresses are links that the backend gave, and a link may lead anywhere.
void Sign(HttpRequestBuilder& request, const std::string& credentials, const std::string& gameCode) {
    const auto address = engine::Uri::Parse(request.Template.Url);
    // Comes before the headers are added: the exception leaves the request unsigned and, thrown
    // out of PrepareRequest, stops the sending.
    if (address.scheme != "https")
        throw MiddlewareException("Attempting to send a session in the clear, to " + address.host);
    request.AddHeader("Authorization", credentials);
    request.AddHeader("X-Game-Code", gameCode);
}

}  // namespace

void NewSessionMiddleware::PrepareRequest(HttpRequestBuilder& request) {
    if (SessionId.empty() || SessionSecret.empty())
        throw MiddlewareException("Attempting to perform new session auth with no sessionId or sessionSecret");
    Sign(request, "Basic " + CreateBasicAuthToken(), GameCode);
}

std::string NewSessionMiddleware::CreateBasicAuthToken() const {
    std::string credentials;
    // For example, "né" is the bytes 6E C3 A9: C3 gives the question mark, A9 gives nothing, and
    // "n?" remains.
    for (const char letter : SessionId + ":" + SessionSecret) {
        // Where char is signed, a byte from 0x80 up would be negative and pass for ASCII without
        // this cast.
        const auto byte = static_cast<unsigned char>(letter);
        // One question mark for each letter beyond ASCII, not for each of its bytes.
        if (byte < 0x80) credentials += letter;
        else if (byte >= 0xC0) credentials += '?';
    }
    return ToBase64(credentials);
}

void SessionAuthMiddleware::PrepareRequest(HttpRequestBuilder& request) {
    if (SessionToken.empty())
        throw MiddlewareException("Attempting to perform authenticated request with no SessionToken");
    Sign(request, "Bearer " + SessionToken, GameCode);
}

GMCAuthenticator::GMCAuthenticator(ReauthFunction reauthFunc, const std::string& gameCode)
    : ReauthFunc(std::move(reauthFunc)),
      NewSessionAuth(std::make_shared<NewSessionMiddleware>(gameCode)),
      SessionAuth(std::make_shared<SessionAuthMiddleware>(gameCode)) {}

engine::Task<ResponseType> GMCAuthenticator::TriggerReAuth() {
    if (!ReauthFunc) co_return ResponseType::NetworkError;
    const auto renewal = ReauthFunc();
    co_return co_await renewal;
}

// The expiry is only stored; nothing here compares it with the clock.
void GMCAuthenticator::SetSession(std::string id, std::string secret, std::string token, DateTime expiry) {
    SetSessionId(std::move(id));
    SetSessionSecret(std::move(secret));
    SetSessionToken(std::move(token));
    SessionExpiry = expiry;
}

}  // namespace Velmora
