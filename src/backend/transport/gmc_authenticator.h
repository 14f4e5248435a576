#pragma once

#include <functional>
#include <memory>
#include <string>

#include "backend/transport/http_middleware.h"
#include "core/utils/date_time.h"
#include "engine/base/describe.h"
#include "engine/base/task.h"

namespace Velmora {

// What the backend client's operations end with.
enum class ResponseType { Success, Offline, NetworkError, SessionUnrecoverable, UnprocessableEntity, ClientError };
DESCRIBE_ENUM(ResponseType, Success, Offline, NetworkError, SessionUnrecoverable, UnprocessableEntity, ClientError)

// Signs the request that renews a session, with the session's id and secret.
class NewSessionMiddleware : public IHttpMiddleware {
public:
    explicit NewSessionMiddleware(std::string gameCode) : GameCode(std::move(gameCode)) {}
    void PrepareRequest(HttpRequestBuilder& request) override;
    void PrepareResponse(const HttpResponseBase&) override {}

    std::string GameCode, SessionId, SessionSecret;

private:
    std::string CreateBasicAuthToken() const;
};

// Signs every other request, with the session's token.
class SessionAuthMiddleware : public IHttpMiddleware {
public:
    explicit SessionAuthMiddleware(std::string gameCode) : GameCode(std::move(gameCode)) {}
    void PrepareRequest(HttpRequestBuilder& request) override;
    void PrepareResponse(const HttpResponseBase&) override {}

    std::string GameCode, SessionToken;
};

// The credentials of one player's session, and the way to renew them.
class GMCAuthenticator {
public:
    using ReauthFunction = std::function<engine::Task<ResponseType>()>;
    GMCAuthenticator(ReauthFunction reauthFunc, const std::string& gameCode);

    // NetworkError when there is no way to renew the session.
    engine::Task<ResponseType> TriggerReAuth();

    const std::string& SessionId() const { return NewSessionAuth->SessionId; }
    const std::string& SessionSecret() const { return NewSessionAuth->SessionSecret; }
    const std::string& SessionToken() const { return SessionAuth->SessionToken; }
    void SetSession(std::string id, std::string secret, std::string token, DateTime expiry);
    void SetSessionId(std::string id) { NewSessionAuth->SessionId = std::move(id); }
    void SetSessionSecret(std::string secret) { NewSessionAuth->SessionSecret = std::move(secret); }
    void SetSessionToken(std::string token) { SessionAuth->SessionToken = std::move(token); }

    ReauthFunction ReauthFunc;
    DateTime SessionExpiry;  // world time
    const std::shared_ptr<NewSessionMiddleware> NewSessionAuth;
    const std::shared_ptr<SessionAuthMiddleware> SessionAuth;
};

}  // namespace Velmora
