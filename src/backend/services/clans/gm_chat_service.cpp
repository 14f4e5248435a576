/*
 * Runs a clan's chat over a websocket and turns the texts that arrive into events. ConnectAsync
 * drops the earlier handler, creates a new one and subscribes before it opens the connection. Each
 * received text is then taken from the handler's queue, parsed and raised as a history or as a
 * single message.
 */
#include "backend/services/clans/gm_chat_service.h"

#include "backend/transport/backend_log.h"
#include "backend/transport/gmc_authenticator.h"
#include "backend/transport/responses.h"
#include "backend/transport/routes.h"

namespace Velmora {

GMChatService::GMChatService(std::shared_ptr<GMCAuthenticator> auth) : m_auth(std::move(auth)) {}

GMChatService::~GMChatService() = default;

engine::Task<bool> GMChatService::ConnectAsync(std::string clanId, int connectTimeoutMilliseconds,
                                               int sendQueuePollPeriodMilliSeconds) {
    // Unsubscribes before disposing, so that replacing a connection can't reach the listeners of
    // OnDisconnect. This happens ahead of the backend check, so the old connection is gone even
    // when false is returned.
    if (m_webSocketHandler) {
        m_webSocketHandler->OnDisconnect.RemoveAll(this);
        m_webSocketHandler->OnReceiveMessage.RemoveAll(this);
        m_webSocketHandler->Dispose();
        m_webSocketHandler = nullptr;
    }
    if (!Routes::HasBackend()) co_return false;
    // The local pointer keeps this handler alive across the await, even if another ConnectAsync
    // replaces the member meanwhile.
    const auto handler = std::make_shared<ClientWebsocketHandler>(
        Routes::WebSocketDomain() + "?channel=" + clanId + "&token=" + m_auth->SessionToken(),
        connectTimeoutMilliseconds, sendQueuePollPeriodMilliSeconds);
    m_webSocketHandler = handler;
    handler->OnDisconnect.Add(this, [this](CloseStatusCode reason) { OnDisconnect.Raise(reason); });
    handler->OnReceiveMessage.Add(this, &GMChatService::ReceiveMessage);
    const auto connecting = handler->ConnectAsync();
    co_return co_await connecting;
}

engine::Task<bool> GMChatService::DisconnectAsync() {
    const auto handler = m_webSocketHandler;
    if (!handler) co_return false;
    const auto closing = handler->CloseAsync();
    co_return co_await closing;
}

bool GMChatService::SendMessage(const std::string& text) {
    SendMessageRequest request;
    request.data.message = text;
    return Send(request);
}

void GMChatService::ReceiveMessage() {
    std::string text;
    if (!m_webSocketHandler->TryDequeueString(text)) return;
    engine::JsonValue json;
    try {
        json = engine::ParseJson(text, "the chat's message");
    } catch (const engine::DataError&) {}  // none of either kind
    // Text that failed to parse leaves json at its default and ends up here too, as do bare
    // numbers and strings.
    if (!json.is_structured()) return BackendLog().Error("[GMChatService] Unknown Message: " + text);
    try {
        // An array is a history; an object is one new message, raised as a list of one so that
        // both events have the same signature.
        if (json.is_array()) return OnMessageHistoryReceived.Raise(Json::Deserialize<std::vector<GMChatMessage>>(json));
        OnMessageReceived.Raise({Json::Deserialize<GMChatMessage>(json)});
    } catch (const engine::DataError& error) {
        BackendLog().ErrorFormat("[GMChatService] Exception on deserialising: {0}; {1}", text, error.what());
    }
}

}  // namespace Velmora
