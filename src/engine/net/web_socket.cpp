/*
 * Speaks the WebSocket protocol over an encrypted connection made by curl, with wslay cutting the
 * messages. The public methods pack their work into functions and queue them for the connection's
 * thread, which alone touches the easy handle and wslay and answers through task sources. The
 * thread dials, reads the answer to the greeting, then exchanges messages until End frees both.
 * Connecting has to come first, since it starts the thread. After an end the thread goes on, so
 * that later calls still get an answer, until it is told to abort.
 */
#include "engine/net/web_socket.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>

#include <curl/curl.h>
#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <wslay/wslay.h>

#include "engine/net/uri.h"
#include "engine/net/web_request.h"

namespace engine {

namespace {

template <std::size_t Size>
std::string ToBase64(const std::array<unsigned char, Size>& bytes) {
    // Four characters for each three bytes begun, and one for the zero that OpenSSL writes behind
    // them: 16 bytes need 4 * 6 + 1 = 25, and the resize leaves 24.
    std::string text(4 * ((Size + 2) / 3) + 1, '\0');
    text.resize(static_cast<std::size_t>(
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes.data(), static_cast<int>(Size))));
    return text;
}

// Only who speaks this protocol knows what to answer to a key.
std::string AnswerTo(const std::string& key) {
    // The key goes in as its Base64 text, not as the bytes behind it; the WebSocket standard fixes
    // the text that follows.
    const std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    std::array<unsigned char, SHA_DIGEST_LENGTH> sum;
    SHA1(reinterpret_cast<const unsigned char*>(text.data()), text.size(), sum.data());
    return ToBase64(sum);
}

// The lines of an answer's head, without the first.
Headers HeadersOf(std::string_view head) {
    Headers headers;
    // Stands on the line break before the next line. In "HTTP/1.1 101 X\r\nA: b" it is 14, so the
    // line is read from 16 to the end, as no other break follows.
    for (std::size_t at = head.find("\r\n"); at != std::string_view::npos;) {
        const std::size_t end = head.find("\r\n", at + 2);
        const std::string_view line = head.substr(at + 2, end == std::string_view::npos ? end : end - at - 2);
        const std::size_t colon = line.find(':');
        if (colon != std::string_view::npos) {
            // When nothing follows the colon the search gives npos; cut down to the line's size,
            // it yields an empty value instead of an exception from substr.
            const std::size_t value = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
            headers[std::string(line.substr(0, colon))] = std::string(line.substr(value));
        }
        at = end;
    }
    return headers;
}

}  // namespace

// One library makes the encrypted connection, as it does for requests; another cuts what goes over it into messages.
// Keeps itself alive through its thread, since a name that is being looked up can't be given up at once.
class WebSocket::Connection : public std::enable_shared_from_this<Connection> {
public:
    explicit Connection(std::string url) : m_url(std::move(url)) {}
    // May run on the connection's own thread, when that holds the last reference. curl doesn't
    // copy the route, so it is kept until End has freed the easy handle.
    ~Connection() {
        curl_slist_free_all(m_route);
        curl_multi_cleanup(m_multi);
    }

    // Goes on until it is told to abort.
    void Begin() {
        // To be called once: a second thread would work on the same unguarded state.
        std::thread([self = shared_from_this()] { self->Work(); }).detach();
    }
    void Run(std::function<void(Connection&)> work) {
        const std::lock_guard lock(m_mutex);
        m_wishes.push_back(std::move(work));
        // One of the few curl calls that other threads may make while the handle is in use. It
        // also ends a poll that has not begun yet.
        curl_multi_wakeup(m_multi);
    }

    void Connect(TaskSource<> source) {
        const Uri uri = Uri::Parse(m_url);
        const std::string address = uri.port.empty() ? uri.host : uri.host + ":" + uri.port;
        std::array<unsigned char, 16> key;
        RAND_bytes(key.data(), static_cast<int>(key.size()));
        m_key = ToBase64(key);
        m_greeting = fmt::format(
            "GET {}{} HTTP/1.1\r\nHost: {}\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Key: {}\r\n"
            "Sec-WebSocket-Version: 13\r\n\r\n",
            uri.path, uri.query, address, m_key);
        m_connecting = source;
        m_line = curl_easy_init();
        // Named as https, so that curl encrypts and takes port 443 when none is given. The path is
        // left out, since the greeting carries it.
        curl_easy_setopt(m_line, CURLOPT_URL, ("https://" + address).c_str());
        // curl stops after the handshake and leaves the bytes to curl_easy_send and
        // curl_easy_recv.
        curl_easy_setopt(m_line, CURLOPT_CONNECT_ONLY, 1L);
        curl_easy_setopt(m_line, CURLOPT_SSL_ENABLE_ALPN, 0L);  // newer protocols than this greeting's
        curl_easy_setopt(m_line, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(m_line, CURLOPT_QUICK_EXIT, 1L);
        const Web::Detour& detour = Web::GetDetour();
        if (!detour.connectTo.empty()) {
            // The two empty places before the colons match any host and port. The certificate is
            // still checked against the name in the address.
            m_route = curl_slist_append(nullptr, ("::" + detour.connectTo).c_str());
            curl_easy_setopt(m_line, CURLOPT_CONNECT_TO, m_route);
        }
        if (!detour.certificates.empty()) curl_easy_setopt(m_line, CURLOPT_CAINFO, detour.certificates.c_str());
        curl_multi_add_handle(m_multi, m_line);
    }
    void Send(const std::string& text, TaskSource<> source) {
        const wslay_event_msg message{WSLAY_TEXT_FRAME, reinterpret_cast<const std::uint8_t*>(text.data()),
                                      text.size()};
        // Kept before anything can fail, since End answers only what is kept. wslay copies the
        // text when it queues it.
        m_sending = source;
        if (!m_messages || wslay_event_queue_msg(m_messages, &message) != 0) End("the connection is closed");
    }
    void Receive(TaskSource<Message> source) {
        m_receiving = source;
        // What was heard before the connection ended is still handed out, one message for each
        // call.
        HandOver();
        // While the connection is still being made this gives it up, and the pending Connect
        // fails, too. m_problem is never empty, so End doesn't take it for a farewell.
        if (!m_messages) End(m_problem);
    }
    void Close(TaskSource<> source) {
        constexpr std::string_view k_reason = "Normal Close";
        m_closing = source;
        // With m_closing set, End counts this as parted, so closing what has already ended
        // succeeds.
        if (!m_messages) return End(m_problem);
        wslay_event_queue_close(m_messages, WSLAY_CODE_NORMAL_CLOSURE,
                                reinterpret_cast<const std::uint8_t*>(k_reason.data()), k_reason.size());
    }
    void Abort() { m_isAborted = true; }

    std::atomic<bool> isOpen = false;

private:
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::seconds k_longestSilence{60};
    static constexpr std::size_t k_longestMessage = 16 << 20, k_longestHead = 64 << 10;

    void Work() {
        while (!m_isAborted) {
            FulfilWishes();
            // Looked at again, since one of the wishes may have been to abort.
            if (m_isAborted) break;
            // The furthest stage is asked first: messages exist only on a made connection, and
            // that only with a line. After End none of the three holds, and the thread just waits
            // for wishes.
            if (m_messages) Exchange();
            else if (m_isConnected) ReadAnswer();
            else if (m_line) Dial();
            Sleep();
        }
        End("");
    }
    void FulfilWishes() {
        std::deque<std::function<void(Connection&)>> wishes;
        {
            const std::lock_guard lock(m_mutex);
            // Swapped out, so that the wishes run without the lock and callers can queue more
            // meanwhile.
            wishes.swap(m_wishes);
        }
        for (const auto& wish : wishes) wish(*this);
    }
    void Sleep() {
        curl_waitfd socket{CURL_SOCKET_BAD, CURL_WAIT_POLLIN, 0};
        // Once the connection is made, curl no longer watches its socket for us, so it is passed
        // along. Before that the count is 0, and curl waits for its own sockets.
        if (m_isConnected) curl_easy_getinfo(m_line, CURLINFO_ACTIVESOCKET, &socket.fd);
        // Asked for only when something is to be sent: a socket can nearly always be written to,
        // and the poll would return at once for ever.
        if (m_messages && wslay_event_want_write(m_messages)) socket.events |= CURL_WAIT_POLLOUT;
        curl_multi_poll(m_multi, &socket, socket.fd == CURL_SOCKET_BAD ? 0 : 1, k_nextLook, nullptr);
    }

    void Dial() {
        int running = 0, left = 0;
        curl_multi_perform(m_multi, &running);
        const CURLMsg* news = curl_multi_info_read(m_multi, &left);
        if (!news) return;
        if (news->data.result != CURLE_OK) return End(curl_easy_strerror(news->data.result));
        // The handle stays in m_multi even though curl calls it done, because sending and
        // receiving stop working once it is removed.
        m_isConnected = true;
        // Short enough to go at once over a new connection.
        std::size_t sent = 0;
        const CURLcode result = curl_easy_send(m_line, m_greeting.data(), m_greeting.size(), &sent);
        if (result != CURLE_OK || sent != m_greeting.size()) End("the greeting could not be sent");
    }
    void ReadAnswer() {
        std::array<char, 4096> piece;
        std::size_t size = 0;
        CURLcode result;
        // Reads until curl has nothing left, since bytes that were already decrypted don't show on
        // the socket and the poll would sleep over them.
        while ((result = curl_easy_recv(m_line, piece.data(), piece.size(), &size)) == CURLE_OK && size > 0)
            m_received.append(piece.data(), size);
        const std::size_t end = m_received.find("\r\n\r\n");
        if (end == std::string::npos) {
            // CURLE_AGAIN means that more may come. Success with no bytes means that the other
            // side hung up, and ends it like an error.
            if (result != CURLE_AGAIN || m_received.size() > k_longestHead) End("there was no answer to the greeting");
            return;
        }
        const Headers headers = HeadersOf(std::string_view(m_received).substr(0, end));
        const std::string* answer = FindHeader(headers, "Sec-WebSocket-Accept");
        if (!m_received.starts_with("HTTP/1.1 101") || !answer || *answer != AnswerTo(m_key))
            return End("refused: " + m_received.substr(0, m_received.find("\r\n")));
        // Frames may have come right behind the head. They stay here, and Read gives them to wslay
        // first.
        m_received.erase(0, end + 4);
        constexpr wslay_event_callbacks k_callbacks{
            &Connection::Read, &Connection::Write,      &Connection::MakeMask, nullptr, nullptr,
            nullptr,           &Connection::TakeMessage};
        wslay_event_context_client_init(&m_messages, &k_callbacks, this);
        wslay_event_config_set_max_recv_msg_length(m_messages, k_longestMessage);
        // Set before Exchange, which would otherwise measure the silence from the clock's
        // beginning and end the new connection at once.
        m_lastSign = Clock::now();
        isOpen = true;
        Answer(m_connecting);
        Exchange();
    }

    void Exchange() {
        const bool isLost = wslay_event_recv(m_messages) != 0 || wslay_event_send(m_messages) != 0;
        // Before the loss is dealt with, so that a message that came just ahead of it still
        // reaches who waits.
        HandOver();
        if (isLost) return End("the connection is lost");
        // Nothing left to write means that curl has taken it all, not that the other side has read
        // it.
        if (!wslay_event_want_write(m_messages)) Answer(m_sending);
        // Neither is wanted once the closing frames have gone out and come in.
        if (!wslay_event_want_read(m_messages) && !wslay_event_want_write(m_messages)) return End("");
        // A connection that is lost without a word, as on a train, would otherwise seem open for ever.
        const auto silence = Clock::now() - m_lastSign;
        if (silence > k_longestSilence) return End("the other side is silent");
        // Asks once in a silence: after 30 seconds a ping is queued, and the next round sends it.
        // Any byte, such as the pong, starts the count afresh in Read; without one the connection
        // ends after 60.
        if (silence < k_longestSilence / 2 || std::exchange(m_hasAsked, true)) return;
        const wslay_event_msg question{WSLAY_PING, nullptr, 0};
        wslay_event_queue_msg(m_messages, &question);
    }
    void HandOver() {
        if (!m_receiving || m_heard.empty()) return;
        m_receiving->Complete(std::move(m_heard.front()));
        m_receiving.reset();
        m_heard.pop_front();
    }
    static void Answer(std::optional<TaskSource<>>& source) {
        if (source) source->Complete();
        source.reset();
    }

    // Whoever waits for something hears of it; afterwards nothing works any more. Without a problem both sides have
    // said good-bye.
    void End(const std::string& problem) {
        isOpen = false;
        // No callback of wslay calls End, so the context is not in use when it is freed. Each
        // pointer is emptied as well, which lets End run again for later calls.
        if (m_messages) wslay_event_context_free(std::exchange(m_messages, nullptr));
        m_isConnected = false;
        if (m_line) curl_multi_remove_handle(m_multi, m_line);
        curl_easy_cleanup(std::exchange(m_line, nullptr));
        if (!problem.empty()) m_problem = problem;
        const std::exception_ptr error =
            m_isAborted ? std::make_exception_ptr(Cancelled()) : std::make_exception_ptr(std::runtime_error(m_problem));
        const auto fail = [&error](auto& source) {
            if (source) source->Fail(error);
            source.reset();
        };
        // However the other side hangs up, that is the end that was asked for.
        m_hasParted = m_hasParted || m_closing || problem.empty();
        // m_hasParted stays set, so a Receive after the farewell gets a Close message, too, and no
        // error. Only an abort outweighs it: then whoever waits gets Cancelled. A Send that is
        // still waiting fails in either case.
        if (m_hasParted && !m_isAborted) {
            if (m_receiving) m_receiving->Complete(Message{Message::Kind::Close, ""});
            m_receiving.reset();
            Answer(m_closing);
        }
        fail(m_connecting);
        fail(m_sending);
        fail(m_receiving);
        fail(m_closing);
    }

    // What the library of messages calls.
    static ssize_t Read(wslay_event_context_ptr context, std::uint8_t* data, std::size_t size, int, void* self) {
        Connection& connection = *static_cast<Connection*>(self);
        // Leftovers go first and alone: with 10 bytes kept and room for 4096 this call gives 10,
        // and the next one asks curl.
        std::size_t read = std::min(size, connection.m_received.size());
        std::copy_n(connection.m_received.data(), read, data);
        connection.m_received.erase(0, read);
        const CURLcode result = read > 0 ? CURLE_OK : curl_easy_recv(connection.m_line, data, size, &read);
        if (result == CURLE_OK && read > 0) {
            connection.m_lastSign = Clock::now();
            connection.m_hasAsked = false;
            return static_cast<ssize_t>(read);
        }
        // Success without bytes comes here as well, and counts as a failure, since the other side
        // has hung up.
        return Refuse(context, result);
    }
    static ssize_t Write(wslay_event_context_ptr context, const std::uint8_t* data, std::size_t size, int, void* self) {
        std::size_t written = 0;
        const CURLcode result = curl_easy_send(static_cast<Connection*>(self)->m_line, data, size, &written);
        return result == CURLE_OK ? static_cast<ssize_t>(written) : Refuse(context, result);
    }
    static ssize_t Refuse(wslay_event_context_ptr context, CURLcode result) {
        // The first lets wslay stop for now and try again in a later round; the second makes its
        // call fail, which Exchange takes for a lost connection.
        wslay_event_set_error(context, result == CURLE_AGAIN ? WSLAY_ERR_WOULDBLOCK : WSLAY_ERR_CALLBACK_FAILURE);
        return -1;
    }
    static int MakeMask(wslay_event_context_ptr, std::uint8_t* mask, std::size_t size, void*) {
        // The standard wants a client's frames masked with bytes that can't be foreseen. OpenSSL
        // reports success as 1, wslay expects 0.
        return RAND_bytes(mask, static_cast<int>(size)) == 1 ? 0 : -1;
    }
    static void TakeMessage(wslay_event_context_ptr, const wslay_event_on_msg_recv_arg* message, void* self) {
        // wslay answers pings and farewells itself, and Read has already counted them as signs of
        // life.
        if (wslay_is_ctrl_frame(message->opcode)) return;
        const auto kind = message->opcode == WSLAY_TEXT_FRAME ? Message::Kind::Text : Message::Kind::Binary;
        static_cast<Connection*>(self)->m_heard.push_back(
            {kind, std::string(reinterpret_cast<const char*>(message->msg), message->msg_length)});
    }

    static constexpr int k_nextLook = 1000;  // milliseconds

    const std::string m_url;
    std::mutex m_mutex;  // guards the next
    std::deque<std::function<void(Connection&)>> m_wishes;
    // Made with the object and never replaced, so that Run can wake it without asking whether the
    // thread is ready.
    CURLM* const m_multi = curl_multi_init();
    // The rest belongs to the thread.
    CURL* m_line = nullptr;
    curl_slist* m_route = nullptr;
    wslay_event_context_ptr m_messages = nullptr;
    // m_received holds the answer's head at first, then whatever frames came along with it.
    std::string m_key, m_greeting, m_received, m_problem = "the connection is closed";
    std::deque<Message> m_heard;
    // One place for each kind of call, so a new one has to wait until the one before is answered.
    std::optional<TaskSource<>> m_connecting, m_sending, m_closing;
    std::optional<TaskSource<Message>> m_receiving;
    Clock::time_point m_lastSign;
    // m_hasAsked tells that a ping was queued since the last sign of life.
    bool m_isConnected = false, m_isAborted = false, m_hasAsked = false, m_hasParted = false;
};

WebSocket::WebSocket(std::string url) : m_connection(std::make_shared<Connection>(std::move(url))) {}
WebSocket::~WebSocket() { Abort(); }

bool WebSocket::IsOpen() const { return m_connection->isOpen; }

Task<> WebSocket::Connect() {
    const TaskSource<> source;
    m_connection->Begin();
    m_connection->Run([source](Connection& connection) {
        // An exception that left the thread would end the whole program, so it goes to whoever
        // waits for the connection.
        try {
            connection.Connect(source);
        } catch (...) { source.Fail(std::current_exception()); }
    });
    return source.GetTask();
}

Task<> WebSocket::Send(std::string text) {
    const TaskSource<> source;
    m_connection->Run([source, text](Connection& connection) { connection.Send(text, source); });
    return source.GetTask();
}

Task<WebSocket::Message> WebSocket::Receive() {
    const TaskSource<Message> source;
    m_connection->Run([source](Connection& connection) { connection.Receive(source); });
    return source.GetTask();
}

Task<> WebSocket::Close() {
    const TaskSource<> source;
    m_connection->Run([source](Connection& connection) { connection.Close(source); });
    return source.GetTask();
}

void WebSocket::Abort() {
    // Set here, too, so that IsOpen needn't wait until the thread comes to the wish.
    m_connection->isOpen = false;
    m_connection->Run([](Connection& connection) { connection.Abort(); });
}

}  // namespace engine
