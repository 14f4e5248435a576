#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "engine/net/web_socket.h"

namespace Velmora {

enum class SocketState { Created, Connecting, Open, Closing, ClosedNormal, ClosedError };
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

// One connection for texts, such as a clan's chat: what is sent waits in a queue until it can go, what came waits until
// it is taken. Never throws; whatever ends the connection is told once. A new connection needs a new handler.
class ClientWebsocketHandler : public engine::Tracked {
public:
    static constexpr int k_connectTimeoutMilliseconds = 5000;
    static constexpr int k_sendQueuePollPeriodMilliseconds = 100;
    explicit ClientWebsocketHandler(std::string connectionUri,
                                    int connectTimeoutMilliseconds = k_connectTimeoutMilliseconds,
                                    int sendQueuePollPeriodMilliseconds = k_sendQueuePollPeriodMilliseconds);
    ~ClientWebsocketHandler() override;

    // True when the connection is open.
    engine::Task<bool> ConnectAsync();
    engine::Task<bool> CloseAsync();
    void Send(std::string text) { m_sendStringQueue.push_back(std::move(text)); }
    // The oldest text that came; false when there is none.
    bool TryDequeueString(std::string& text);
    // Ends without a farewell.
    void Dispose();
    void CancelWorkers();

    SocketState State() const { return m_state; }
    bool IsConnected() const { return m_state == SocketState::Open && m_socket.IsOpen(); }

    engine::Event<CloseStatusCode> OnDisconnect;
    engine::Event<> OnReceiveMessage;

private:
    engine::Task<> SendWorker();
    engine::Task<> ListenWorker();
    engine::Task<> WaitFor(engine::Task<> operation) const;
    void SetState(SocketState state, CloseStatusCode code = CloseStatusCode::None);
    void HandleFailure(const char* context, const std::exception_ptr& error, CloseStatusCode code);
    void EndWorker(const char* name);

    const std::string m_uriForLogs;
    engine::WebSocket m_socket;
    SocketState m_state = SocketState::Created;
    bool m_isCancelled = false;
    std::deque<std::string> m_messageStringQueue, m_sendStringQueue;
    const double m_connectTimeout, m_pollPeriod;  // seconds
};

}  // namespace Velmora
