#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/base/describe.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "engine/net/web_socket.h"

namespace Velmora {

enum class SocketState { Created, Connecting, Open, Closing, ClosedNormal, ClosedError };
DESCRIBE_ENUM(SocketState, Created, Connecting, Open, Closing, ClosedNormal, ClosedError)
enum class CloseStatusCode {
    None,
    RemoteClose,
    LocalClose,
    ConnectFailure,
    SendTextException,
    ListenException,
    ConnectException,
    CloseException
};
DESCRIBE_ENUM(CloseStatusCode, None, RemoteClose, LocalClose, ConnectFailure, SendTextException, ListenException,
              ConnectException, CloseException)

// One connection for texts, such as a clan's chat: what is sent waits in a queue until it can go, what came waits until
// it is taken. Never throws; whatever ends the connection is told once. A new connection needs a new handler.
class ClientWebsocketHandler : public engine::Tracked {
public:
    static constexpr int k_defaultConnectTimeoutMilliSeconds = 5000;
    static constexpr int k_defaultSendQueuePollPeriodMilliSeconds = 100;
    explicit ClientWebsocketHandler(std::string connectionUri,
                                    int connectTimeoutMilliseconds = k_defaultConnectTimeoutMilliSeconds,
                                    int sendQueuePollPeriodMilliSeconds = k_defaultSendQueuePollPeriodMilliSeconds);
    ~ClientWebsocketHandler() override;

    // True when the connection is open.
    engine::Task<bool> ConnectAsync();
    engine::Task<bool> CloseAsync();
    // Texts wait until the connection is open.
    void Send(std::string text) { m_sendStringQueue.push_back(std::move(text)); }
    // The oldest text that came; false when there is none.
    bool TryDequeueString(std::string& text);
    // Ends without a farewell.
    void Dispose();
    void CancelWorkers();

    SocketState State() const { return m_state; }
    bool HasEnded() const { return m_state == SocketState::ClosedNormal || m_state == SocketState::ClosedError; }
    bool IsConnected() const { return m_state == SocketState::Open && m_socket.IsOpen(); }

    // Not for logs: it may hold the session's token.
    const std::string ConnectionUri;

    engine::Event<CloseStatusCode> OnDisconnect;
    engine::Event<> OnReceiveMessage;

private:
    engine::Task<> SendWorker();
    engine::Task<> ListenWorker();
    engine::Task<> WaitFor(engine::Task<> operation) const;
    void SetState(SocketState state, CloseStatusCode code = CloseStatusCode::None);
    void HandleFailure(const char* context, const std::exception_ptr& error, CloseStatusCode code);
    void EndWorker(const char* name);
    // What messages say of the connection.
    std::string Description() const;

    engine::WebSocket m_socket;
    SocketState m_state = SocketState::Created;
    bool m_isCancelled = false;
    std::deque<std::string> m_messageStringQueue, m_sendStringQueue;
    const double m_connectTimeout, m_pollPeriod;  // seconds
};

}  // namespace Velmora
