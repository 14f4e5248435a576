#include "engine/net/web_socket.h"

#include <atomic>
#include <functional>
#include <optional>
#include <thread>

#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "engine/net/uri.h"
#include "engine/net/web_request.h"

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
using boost::system::error_code;
using Tcp = asio::ip::tcp;

// Keeps itself alive through its thread, since a name that is being looked up can't be given up at once.
class WebSocket::Connection : public std::enable_shared_from_this<Connection> {
public:
    explicit Connection(std::string url) : m_url(std::move(url)) {}

    void Begin() {
        wasUsed = true;
        std::thread([self = shared_from_this()] { self->m_context.run(); }).detach();
    }
    void Run(std::function<void(Connection&)> work) {
        asio::post(m_context, [self = shared_from_this(), work = std::move(work)] { work(*self); });
    }

    void Connect(TaskSource<> source) {
        const Uri uri = Uri::Parse(m_url);
        std::string host = uri.host, port = uri.port.empty() ? "443" : uri.port;
        m_target = uri.path + uri.query;
        m_host = uri.host;
        const Web::Detour& detour = Web::GetDetour();
        if (const auto colon = detour.connectTo.rfind(':'); colon != std::string::npos) {
            host = detour.connectTo.substr(0, colon);
            port = detour.connectTo.substr(colon + 1);
        }
        // Only here, since it takes a while.
        m_tls.emplace(asio::ssl::context::tls_client);
        m_tls->set_verify_mode(asio::ssl::verify_peer);
        if (detour.certificates.empty()) m_tls->set_default_verify_paths();
        else m_tls->load_verify_file(detour.certificates.string());
        m_stream = std::make_unique<Stream>(m_context, *m_tls);
        // A connection that is lost without a word, as on a train, would otherwise seem open for ever.
        m_stream->set_option(
            beast::websocket::stream_base::timeout{.handshake_timeout = beast::websocket::stream_base::none(),
                                                   .idle_timeout = k_longestSilence,
                                                   .keep_alive_pings = true});
        m_stream->next_layer().set_verify_callback(asio::ssl::host_name_verification(uri.host));
        SSL_set_tlsext_host_name(m_stream->next_layer().native_handle(), uri.host.c_str());

        m_resolver.async_resolve(host, port, [this, source](error_code error, Tcp::resolver::results_type found) {
            if (Fails(error, source)) return;
            beast::get_lowest_layer(*m_stream).async_connect(found, [this, source](error_code error, const auto&) {
                if (Fails(error, source)) return;
                ShakeHands(source);
            });
        });
    }
    void Send(std::string text, TaskSource<> source) {
        m_sent = std::move(text);
        m_stream->text(true);
        m_stream->async_write(asio::buffer(m_sent), [this, source](error_code error, std::size_t) {
            if (!Fails(error, source)) source.Complete();
        });
    }
    void Receive(TaskSource<Message> source) {
        m_stream->async_read(m_received, [this, source](error_code error, std::size_t) {
            if (error == beast::websocket::error::closed || (m_isClosing && !m_isAborted)) {
                isOpen = false;
                return source.Complete(Message{Message::Kind::Close, ""});
            }
            if (Fails(error, source)) return;
            Message message{m_stream->got_text() ? Message::Kind::Text : Message::Kind::Binary,
                            beast::buffers_to_string(m_received.data())};
            m_received.consume(m_received.size());
            source.Complete(std::move(message));
        });
    }
    void Close(TaskSource<> source) {
        m_isClosing = true;
        // However the other side hangs up, that is the end that was asked for.
        m_stream->async_close({beast::websocket::close_code::normal, "Normal Close"}, [this, source](error_code) {
            isOpen = false;
            source.Complete();
        });
    }
    void Abort() {
        m_isAborted = true;
        isOpen = false;
        m_resolver.cancel();
        if (m_stream) beast::get_lowest_layer(*m_stream).close();
        m_untilAborted.reset();
    }

    std::atomic<bool> isOpen = false, wasUsed = false, wasAborted = false;

private:
    // Nobody asks for compression, and its code takes long to compile.
    static constexpr bool k_mayCompress = false;
    using Stream = beast::websocket::stream<beast::ssl_stream<beast::tcp_stream>, k_mayCompress>;
    static constexpr std::chrono::seconds k_longestSilence{60};

    void ShakeHands(TaskSource<> source) {
        m_stream->next_layer().async_handshake(asio::ssl::stream_base::client, [this, source](error_code error) {
            if (Fails(error, source)) return;
            m_stream->async_handshake(m_host, m_target, [this, source](error_code error) {
                if (Fails(error, source)) return;
                isOpen = true;
                source.Complete();
            });
        });
    }
    template <class Source>
    bool Fails(error_code error, const Source& source) {
        if (!error && !m_isAborted) return false;
        isOpen = false;
        if (m_isAborted) source.Fail(std::make_exception_ptr(Cancelled()));
        else source.Fail(std::make_exception_ptr(std::runtime_error(error.message())));
        return true;
    }

    const std::string m_url;
    std::string m_host, m_target, m_sent;
    asio::io_context m_context{1};
    std::optional<asio::ssl::context> m_tls;
    Tcp::resolver m_resolver{m_context};
    std::unique_ptr<Stream> m_stream;
    beast::flat_buffer m_received;
    bool m_isClosing = false, m_isAborted = false;
    std::optional<asio::executor_work_guard<asio::io_context::executor_type>> m_untilAborted{
        asio::make_work_guard(m_context)};
};

WebSocket::WebSocket(std::string url) : m_connection(std::make_shared<Connection>(std::move(url))) {}
WebSocket::~WebSocket() { Abort(); }

bool WebSocket::IsOpen() const { return m_connection->isOpen; }

Task<> WebSocket::Connect() {
    const TaskSource<> source;
    m_connection->Begin();
    m_connection->Run([source](Connection& connection) {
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
    m_connection->isOpen = false;
    // Before the beginning and after the end nobody would carry that out, and the connection would keep itself alive
    // with it.
    if (!m_connection->wasUsed || m_connection->wasAborted.exchange(true)) return;
    m_connection->Run([](Connection& connection) { connection.Abort(); });
}

}  // namespace engine
