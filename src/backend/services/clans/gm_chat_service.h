#pragma once

#include <memory>
#include <string>
#include <vector>

#include "backend/models/chat_models.h"
#include "backend/transport/client_websocket_handler.h"
#include "core/persistence/json/json.h"

namespace Velmora {

class GMCAuthenticator;

// The chat of a clan, over one connection at a time. It never connects again by itself: who listens to OnDisconnect
// decides.
class GMChatService : public engine::Tracked {
public:
    explicit GMChatService(std::shared_ptr<GMCAuthenticator> auth);
    ~GMChatService() override;

    engine::Event<const std::vector<GMChatMessage>&> OnMessageReceived, OnMessageHistoryReceived;
    engine::Event<CloseStatusCode> OnDisconnect;

    // Replaces an earlier connection. True when it is open.
    engine::Task<bool> ConnectAsync(
        std::string clanId,
        int connectTimeoutMilliseconds = ClientWebsocketHandler::k_defaultConnectTimeoutMilliSeconds,
        int sendQueuePollPeriodMilliSeconds = ClientWebsocketHandler::k_defaultSendQueuePollPeriodMilliSeconds);
    // True when an open connection was closed.
    engine::Task<bool> DisconnectAsync();
    bool IsConnected() const { return m_webSocketHandler && m_webSocketHandler->IsConnected(); }
    // Of the last connection, with the session's token; empty before the first.
    std::string ConnectionUrl() const { return m_webSocketHandler ? m_webSocketHandler->ConnectionUri : ""; }

    // What is sent while the connection opens goes out then. Without one it is lost, and false.
    bool SendMessage(const std::string& text);
    bool GetHistory() { return Send(GetHistoryRequest()); }
    bool GetConnectionCount() { return Send(GetConnectionCountRequest()); }
    // For who doesn't listen to the events: the oldest text that came, as it is.
    bool TryDequeueString(std::string& text) {
        return m_webSocketHandler && m_webSocketHandler->TryDequeueString(text);
    }

private:
    template <class Request>
    bool Send(const Request& request) {
        if (!m_webSocketHandler || m_webSocketHandler->HasEnded()) return false;
        m_webSocketHandler->Send(Json::Serialize(request));
        return true;
    }
    void ReceiveMessage();

    std::shared_ptr<GMCAuthenticator> m_auth;
    std::shared_ptr<ClientWebsocketHandler> m_webSocketHandler;
};

}  // namespace Velmora
