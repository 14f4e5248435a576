/*
 * Runs one WebSocket connection from connecting to its end. A successful connect starts two
 * workers: one sends the queued texts, the other queues what arrives and raises an event for each
 * text. Closing, failures and the workers' own ends all lead to SetState, which on the first
 * closed state cancels the workers, aborts the socket and tells listeners why. The handler may be
 * destroyed during a wait, so the coroutines ask their LifeWatch before they touch members again.
 */
#include "backend/transport/client_websocket_handler.h"

#include <algorithm>

#include "backend/transport/backend_log.h"
#include "core/log/debug_manager.h"
#include "engine/base/frame_time.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

namespace {

IDebug& Log() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug<ClientWebsocketHandler>();
    return *log;
}

}  // namespace

// The socket is built from the member ConnectionUri, since the parameter has been moved from by
// then; ConnectionUri must therefore stay declared before m_socket. Negative times count as zero.
ClientWebsocketHandler::ClientWebsocketHandler(std::string connectionUri, int connectTimeoutMilliseconds,
                                               int sendQueuePollPeriodMilliSeconds)
    : ConnectionUri(std::move(connectionUri)),
      m_socket(ConnectionUri),
      m_connectTimeout(std::max(0, connectTimeoutMilliseconds) / 1000.0),
      m_pollPeriod(std::max(0, sendQueuePollPeriodMilliSeconds) / 1000.0) {}

ClientWebsocketHandler::~ClientWebsocketHandler() { EndLife(); }

engine::Task<bool> ClientWebsocketHandler::ConnectAsync() {
    // A handler connects once; a second call returns false and leaves the state alone.
    if (m_state != SocketState::Created) co_return false;
    const engine::LifeWatch life(this);
    SetState(SocketState::Connecting);
    const auto connecting = m_socket.Connect();
    const auto waiting = WaitFor(connecting);
    co_await waiting;
    if (!life.IsAlive()) co_return false;
    // The state is asked as well as the socket, because Dispose may have ended the handler during
    // the wait.
    if (m_socket.IsOpen() && m_state == SocketState::Connecting) {
        // Open must be set before the workers start, since their loops run only while IsConnected
        // holds.
        SetState(SocketState::Open);
        ListenWorker().Forget();
        SendWorker().Forget();
        co_return true;
    }
    if (connecting.IsDone() && connecting.HasFailed()) {
        try {
            // Asking for the result throws the stored exception, so that HandleFailure can log it
            // and choose the closed state.
            connecting.Result();
        } catch (...) { HandleFailure("ConnectAsync", std::current_exception(), CloseStatusCode::ConnectException); }
        co_return false;
    }
    Log().Warn("[ClientWebsocketHandler - ConnectAsync] Connection failure on WebSocket - " + Description());
    // After a time-out this aborts the attempt and reports ConnectFailure. If the handler was
    // disposed during the wait, its closed state stays and nothing more is raised.
    SetState(SocketState::ClosedError, CloseStatusCode::ConnectFailure);
    co_return false;
}

engine::Task<bool> ClientWebsocketHandler::CloseAsync() {
    if (m_state != SocketState::Open) co_return false;
    const engine::LifeWatch life(this);
    if (m_socket.IsOpen()) {
        // Closing makes IsConnected false, which lets the workers leave their loops, and keeps
        // EndWorker from reporting a RemoteClose for an end that began here.
        SetState(SocketState::Closing);
        const auto closing = m_socket.Close();
        const auto waiting = WaitFor(closing);
        co_await waiting;
        if (!life.IsAlive()) co_return false;
        if (closing.IsDone() && closing.HasFailed()) {
            try {
                closing.Result();
            } catch (...) { HandleFailure("CloseAsync", std::current_exception(), CloseStatusCode::CloseException); }
            co_return false;
        }
    }
    // Also reached when the socket was no longer open or the farewell outlasted the time-out: both
    // count as a normal close, and SetState aborts what is left.
    SetState(SocketState::ClosedNormal, CloseStatusCode::LocalClose);
    co_return true;
}

bool ClientWebsocketHandler::TryDequeueString(std::string& text) {
    // The caller's text is emptied even when nothing is waiting.
    text.clear();
    if (m_messageStringQueue.empty()) return false;
    text = std::move(m_messageStringQueue.front());
    m_messageStringQueue.pop_front();
    return true;
}

// Listeners still hear of this end as a LocalClose, unless the handler had ended before.
void ClientWebsocketHandler::Dispose() { SetState(SocketState::ClosedNormal, CloseStatusCode::LocalClose); }

// The flag is noticed only when a worker's loop checks it again, so the socket is aborted too. The
// state is not changed here.
void ClientWebsocketHandler::CancelWorkers() {
    m_isCancelled = true;
    m_socket.Abort();
}

// --- the two workers

engine::Task<> ClientWebsocketHandler::SendWorker() {
    const engine::LifeWatch life(this);
    Log().Verbose("[ClientWebsocketHandler - SendWorker] Worker started");
    while (IsConnected() && !m_isCancelled) {
        // Sends all that waits, one text after the other in queue order, before pausing. With the
        // default period a text queued during the pause waits about 0.1 seconds at most.
        while (IsConnected() && !m_isCancelled && !m_sendStringQueue.empty()) {
            std::string text = std::move(m_sendStringQueue.front());
            m_sendStringQueue.pop_front();
            // The exception is kept for later because the handler may be gone by now, and
            // HandleFailure uses its members.
            std::exception_ptr failure;
            try {
                const auto sending = m_socket.Send(std::move(text));
                co_await sending;
            } catch (...) { failure = std::current_exception(); }
            if (!life.IsAlive()) co_return;
            if (failure) co_return HandleFailure("SendWorker", failure, CloseStatusCode::SendTextException);
        }
        co_await engine::RealSeconds(m_pollPeriod);
        if (!life.IsAlive()) co_return;
    }
    EndWorker("SendWorker");
}

engine::Task<> ClientWebsocketHandler::ListenWorker() {
    const engine::LifeWatch life(this);
    Log().Verbose("[ClientWebsocketHandler - ListenWorker] Worker started");
    while (IsConnected() && !m_isCancelled) {
        std::exception_ptr failure;
        try {
            const auto receiving = m_socket.Receive();
            engine::WebSocket::Message message = co_await receiving;
            if (!life.IsAlive()) co_return;
            Log().Verbose("[ClientWebsocketHandler - ListenWorker] Worker received");
            // Leaving the loop leads to EndWorker, which reports the other side's close.
            if (message.kind == engine::WebSocket::Message::Kind::Close) break;
            if (message.kind != engine::WebSocket::Message::Kind::Text) continue;
            // Queued before the event is raised, so that a listener can take the text at once.
            m_messageStringQueue.push_back(std::move(message.text));
            OnReceiveMessage.Raise();
        } catch (...) { failure = std::current_exception(); }
        // A listener may have destroyed the handler, so this comes before the loop condition reads
        // members.
        if (!life.IsAlive()) co_return;
        if (failure) co_return HandleFailure("ListenWorker", failure, CloseStatusCode::ListenException);
    }
    EndWorker("ListenWorker");
}

void ClientWebsocketHandler::EndWorker(const char* name) {
    Log().VerboseFormat(
        "[ClientWebsocketHandler - {0}] Terminating worker - Handler State: {1} - Socket State: {2} - Cancellation "
        "requested: {3}",
        name, engine::EnumName(m_state), m_socket.IsOpen() ? "Open" : "Closed", m_isCancelled);
    // Neither closed nor cancelled from this side, so the connection was ended by the other. When
    // both workers get here, the second call changes nothing.
    if (m_state != SocketState::Closing && !m_isCancelled)
        SetState(SocketState::ClosedNormal, CloseStatusCode::RemoteClose);
    Log().VerboseFormat("[ClientWebsocketHandler - {0}] Worker terminated", name);
}

std::string ClientWebsocketHandler::Description() const {
    return fmt::format("Uri: {0} - Handler State: {1} - WebSocket State {2}", WithoutSecrets(ConnectionUri),
                       engine::EnumName(m_state), m_socket.IsOpen() ? "Open" : "Closed");
}

// Done with the operation or after the time-out, whichever comes first; its end tells the caller the rest.
engine::Task<> ClientWebsocketHandler::WaitFor(engine::Task<> operation) const {
    const double end = engine::Time::RealNow() + m_connectTimeout;
    // The condition holds copies of the task and the end time instead of the handler, so it can be
    // checked even after the handler is gone.
    const auto untilEither =
        engine::Until([operation, end] { return operation.IsDone() || engine::Time::RealNow() >= end; });
    co_await untilEither;
}

// The first closed state stands.
void ClientWebsocketHandler::SetState(SocketState state, CloseStatusCode code) {
    // Dropping whatever follows a closed state is what keeps OnDisconnect to one call, though both
    // workers and a close may report the same end.
    if (m_state == state || HasEnded()) return;
    const SocketState before = std::exchange(m_state, state);
    if (!HasEnded()) {
        Log().VerboseFormat("[ClientWebsocketHandler - SetState] {0} > {1}", engine::EnumName(before),
                            engine::EnumName(state));
        return;
    }
    Log().VerboseFormat("[ClientWebsocketHandler - SetState] {0} > {1} - CloseStatusCode: {2}",
                        engine::EnumName(before), engine::EnumName(state), engine::EnumName(code));
    CancelWorkers();
    // Told last, so that listeners find the handler ended and its workers cancelled.
    if (code != CloseStatusCode::None) OnDisconnect.Raise(code);
}

void ClientWebsocketHandler::HandleFailure(const char* context, const std::exception_ptr& error, CloseStatusCode code) {
    try {
        // Thrown again only to tell a cancellation from a real failure by its type.
        std::rethrow_exception(error);
    } catch (const engine::WebSocket::Cancelled& cancelled) {
        Log().VerboseFormat(
            "[ClientWebsocketHandler - {0}] Async Operation cancelled by cancellation token - Cancellation Info: {1}",
            context, cancelled.what());
        // A cancellation is a normal end, so the caller's code is not used.
        SetState(SocketState::ClosedNormal, CloseStatusCode::LocalClose);
    } catch (const std::exception& exception) {
        Log().WarnFormat("[ClientWebsocketHandler - {0}] Exception on WebSocket - {1} - Exception: {2}", context,
                         Description(), exception.what());
        SetState(SocketState::ClosedError, code);
    }
}

}  // namespace Velmora
