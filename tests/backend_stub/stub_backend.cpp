/*
 * Runs an HTTPS and chat server on this machine, inside the calling process. A background thread
 * accepts connections; for each request it notes the name, takes at most one matching fault, and
 * answers from the served files, the reports or the players. A chat upgrade leaves that path and
 * passes messages on by channel. StubBackend's methods reach the same state from other threads, so
 * both sides hold the server's mutex while they touch it, and the server lets go of it before it
 * waits for anything. The chat lists belong to the server's thread alone and need no lock.
 */
#include "stub_backend.h"

#include <algorithm>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

#include <fmt/format.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "core/utils/date_time.h"

namespace Velmora {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using Tcp = asio::ip::tcp;
using Stream = asio::ssl::stream<beast::tcp_stream>;
using ChatStream = beast::websocket::stream<Stream>;

namespace {

// A certificate for the stub's names, signed by itself.
void WriteCertificate(const engine::Path& certificateFile, const engine::Path& keyFile) {
    // The smart pointers free what OpenSSL made, also when an exception leaves the function early.
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    // Versions count from zero, so 2 means X.509 v3, the first that may carry extensions; the
    // names below are one.
    X509_set_version(certificate.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
    // Valid from a day ago, so a client whose clock is somewhat behind accepts it too, and for 30
    // days on. Each start of the server makes a new one.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -86400);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 86400 * 30);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Stub"), -1, -1, 0);
    // The issuer is the subject itself, so no authority stands behind it: a client has to be given
    // this very file to accept it.
    X509_set_issuer_name(certificate.get(), name);
    // A wildcard stands for exactly one label: *.stub.test fits api.stub.test but not stub.test,
    // which therefore has an entry of its own.
    const std::string names = fmt::format("DNS:*.{0},DNS:{0},DNS:localhost", StubBackend::k_domain);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names.c_str());
    // The certificate takes a copy of the extension, so ours must still be freed; -1 puts it at
    // the end.
    X509_add_ext(certificate.get(), extension, -1);
    X509_EXTENSION_free(extension);
    // The signature covers everything set above, so this has to come last: a later change would
    // make it invalid.
    X509_sign(certificate.get(), key.get(), EVP_sha256());

    // Both files are closed, and so written out, when the function returns; the server reads them
    // back right after.
    const std::unique_ptr<FILE, decltype(&std::fclose)> out(std::fopen(certificateFile.c_str(), "w"), std::fclose);
    const std::unique_ptr<FILE, decltype(&std::fclose)> keyOut(std::fopen(keyFile.c_str(), "w"), std::fclose);
    if (!out || !keyOut) throw std::runtime_error("can't write " + certificateFile.string());
    PEM_write_X509(out.get(), certificate.get());
    PEM_write_PrivateKey(keyOut.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
}

}  // namespace

// One thread serves all connections, each in a routine of its own.
class StubBackend::Server {
public:
    // The order matters: files, then TLS, then the socket, and the thread last, when all that it
    // uses is ready. A failure such as a port in use throws before there is a thread that would
    // have to be joined.
    Server(const engine::Path& folder, unsigned short port) : certificate(folder / "stub_backend.pem") {
        std::filesystem::create_directories(folder);
        const engine::Path key = folder / "stub_backend.key";
        WriteCertificate(certificate, key);
        m_tls.use_certificate_chain_file(certificate.string());
        m_tls.use_private_key_file(key.string(), asio::ssl::context::pem);
        // The loopback address: other machines can't reach the stub.
        const Tcp::endpoint place(asio::ip::make_address("127.0.0.1"), port);
        m_acceptor.open(place.protocol());
        // Lets a new stub take the same port although connections of the last one still linger in
        // the system.
        m_acceptor.set_option(asio::socket_base::reuse_address(true));
        m_acceptor.bind(place);
        // From here on the system queues connections, so a client may connect as soon as the
        // constructor returns.
        m_acceptor.listen();
        // Comes before the thread, as run() returns at once when the context has no work.
        asio::co_spawn(m_context, Accept(), asio::detached);
        m_thread = std::thread([this] { m_context.run(); });
    }
    ~Server() {
        // stop() makes run() return without finishing the open connections. Only after the join
        // may the members go that the thread uses.
        m_context.stop();
        m_thread.join();
    }
    // Asks the socket and not the argument, so that port 0 turns into the one the system chose.
    unsigned short Port() const { return m_acceptor.local_endpoint().port(); }

    const engine::Path certificate;
    std::mutex mutex;  // guards the rest
    StubPlayers players{std::string("https://api.") + k_domain};
    StubReports reports;
    std::vector<Fault> faults;
    std::vector<std::string> requests;
    std::function<void(const std::string&)> onRequest;
    engine::Path files;
    std::size_t bytesPerSecond = 0;

private:
    using Text = http::request<http::string_body>;

    asio::awaitable<void> Accept() {
        while (true) {
            Tcp::socket socket = co_await m_acceptor.async_accept(asio::use_awaitable);
            // A routine for each connection: one that is kept waiting by a fault doesn't hold up
            // the others.
            asio::co_spawn(m_context, Serve(std::move(socket)), asio::detached);
        }
    }

    asio::awaitable<void> Serve(Tcp::socket socket) {
        Stream stream(beast::tcp_stream(std::move(socket)), m_tls);
        // Outlives the single request, since a read may already fetch the start of the next one.
        beast::flat_buffer buffer;
        try {
            co_await stream.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
            while (true) {
                Text request;
                co_await http::async_read(stream, buffer, request, asio::use_awaitable);
                if (beast::websocket::is_upgrade(request)) {
                    // Listeners in other routines need the stream too, hence the shared pointer.
                    // It has been moved away, so the close below is skipped.
                    co_await Chat(std::make_shared<ChatStream>(std::move(stream)), std::move(request));
                    co_return;
                }
                if (!co_await Respond(stream, request)) break;
            }
        } catch (const std::exception&) {}  // the game hung up
        // Closes the socket without a TLS farewell, so after a fault the client sees a connection
        // that broke off.
        beast::get_lowest_layer(stream).close();
    }

    // False when the connection is over.
    asio::awaitable<bool> Respond(Stream& stream, const Text& request) {
        const std::string target(request.target());
        const std::string name = std::string(request.method_string()) + " " + target;
        const Fault fault = TakeFault(name);
        if (fault.seconds > 0) {
            // A timer and not a sleep, which would stop the only thread and with it all
            // connections. 0.5 seconds become 500 milliseconds.
            asio::steady_timer timer(m_context, std::chrono::milliseconds(static_cast<int>(fault.seconds * 1000)));
            co_await timer.async_wait(asio::use_awaitable);
        }
        // Nothing has been changed yet, so for the players this request hasn't happened, though it
        // is noted and counted.
        if (fault.losesRequest) co_return false;
        constexpr std::string_view k_files = "/files/";
        if (target.starts_with(k_files) && !fault.status && !fault.sendsHtml)
            co_return co_await SendFile(stream, target.substr(k_files.size()), fault.sendsHalf);
        // With a status from a fault the players are never asked: nothing changes, and the answer
        // has no body.
        StubAnswer answer{fault.status, {}, {}, ""};
        if (!fault.status && !fault.sendsHtml) answer = AnswerOf(request, target);
        // Comes after AnswerOf, so what the request changed stays changed though the client
        // doesn't hear of it. Further up it would be the same as a lost request.
        if (fault.losesAnswer) co_return false;

        // The hotel's page has no status of its own and so comes as a 200, which a client can't
        // tell from success by the number. 11 means HTTP/1.1.
        http::response<http::string_body> response(static_cast<http::status>(answer.status ? answer.status : 200), 11);
        if (fault.sendsHtml) {
            response.set("Content-Type", "text/html");
            response.body() = "<html><body>Welcome to the Hotel Seagull. Please accept our terms.</body></html>";
        } else if (!answer.body.is_null()) {
            response.set("Content-Type", answer.contentType);
            // JSON allows blanks before a value, so the answer stays valid and only grows.
            response.body() = std::string(fault.blanks, ' ') + engine::FormatJson(answer.body, false);
        }
        for (const auto& [header, value] : answer.headers) response.set(header, value);
        response.prepare_payload();
        if (fault.sendsHalf) {
            // Promises more than it sends: a body of 100 bytes is announced as 210, so the client
            // still waits when the connection closes. The 10 makes that true for an empty body
            // too. It has to follow prepare_payload, which sets the true length.
            response.content_length(response.body().size() * 2 + 10);
            http::response_serializer<http::string_body> half(response);
            co_await http::async_write(stream, half, asio::use_awaitable);
            co_return false;
        }
        co_await http::async_write(stream, response, asio::use_awaitable);
        co_return response.keep_alive();
    }

    asio::awaitable<bool> SendFile(Stream& stream, const std::string& name, bool onlyHalf) {
        constexpr std::size_t k_partsPerSecond = 10;
        // Held until the file is read, so folder and speed belong together, and released before
        // the first co_await: another routine on this thread that wanted the mutex would otherwise
        // block it for good.
        std::unique_lock lock(mutex);
        // At 307200 bytes a second a part has 30720, sent every 100 milliseconds. At least 1, or a
        // speed below 10 would give empty parts and a loop without end.
        const std::size_t part = std::max<std::size_t>(bytesPerSecond / k_partsPerSecond, 1);
        const bool isHeldBack = bytesPerSecond > 0;
        // Only the last part of the name counts, so sub/a.bin finds a.bin in the folder itself and
        // nothing outside it is read.
        const auto bytes = engine::Files::Read(files / engine::Path(name).filename());
        lock.unlock();
        http::response<http::empty_body> response(bytes ? http::status::ok : http::status::not_found, 11);
        response.set("Content-Type", "application/octet-stream");
        // The whole size even if only half is sent: that is how the client notices the loss.
        response.content_length(bytes ? bytes->size() : 0);
        http::response_serializer<http::empty_body> header(response);
        co_await http::async_write_header(stream, header, asio::use_awaitable);
        const std::size_t end = bytes ? bytes->size() / (onlyHalf ? 2 : 1) : 0;
        for (std::size_t from = 0; from < end;) {
            const std::size_t size = isHeldBack ? std::min(part, end - from) : end;
            co_await asio::async_write(stream, asio::buffer(bytes->data() + from, size), asio::use_awaitable);
            from += size;
            if (!isHeldBack) continue;
            // The time for writing comes on top, so the speed is an upper limit. It holds for each
            // file by itself: two at once get twice as much.
            asio::steady_timer timer(m_context, std::chrono::milliseconds(1000 / k_partsPerSecond));
            co_await timer.async_wait(asio::use_awaitable);
        }
        co_return !onlyHalf;
    }

    // Notes the request first, so lost ones are counted and watched as well. Of several faults
    // that fit, the one added first is taken, and only that one; an empty request fits everything.
    Fault TakeFault(const std::string& name) {
        const std::lock_guard lock(mutex);
        requests.push_back(name);
        if (onRequest) onRequest(name);
        for (auto fault = faults.begin(); fault != faults.end(); ++fault) {
            if (!name.starts_with(fault->request)) continue;
            const Fault taken = *fault;
            // With times 2 the first request leaves 1 and the second removes the fault. That is
            // why it was copied before.
            if (--fault->times <= 0) faults.erase(fault);
            return taken;
        }
        return {};
    }

    StubAnswer AnswerOf(const Text& request, const std::string& target) {
        // /a?b=1 becomes the path /a and the query ?b=1, question mark included. Without one the
        // query is empty.
        const std::size_t end = std::min(target.find('?'), target.size());
        StubRequest asked{request.method_string(), target.substr(0, end), target.substr(end), {}, {}};
        for (const auto& header : request) {
            std::string name(header.name_string());
            // Header names don't depend on case, and the handlers look them up in lower case.
            std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
            asked.headers[name] = std::string(header.value());
        }
        // Stays a 400 if parsing or a handler throws, so a bad body gets an answer instead of
        // ending the connection.
        StubAnswer answer{400, {}, {}, ""};
        try {
            if (!request.body().empty()) asked.body = engine::ParseJson(request.body(), target);
            const std::lock_guard lock(mutex);
            const bool isReport = asked.path.starts_with(StubReports::k_path);
            answer = isReport ? reports.Take(asked, onRequest) : players.Answer(asked);
        } catch (const std::exception& error) { answer.body = {{"errors", {{{"detail", error.what()}}}}}; }
        const std::string& accepted = asked.headers["accept"];
        // A handler that names no type gets the first one the client accepts: from a/b, c/d it is
        // a/b.
        if (answer.contentType.empty()) answer.contentType = accepted.substr(0, accepted.find(','));
        if (answer.contentType.empty()) answer.contentType = "application/json";
        return answer;
    }

    // What one says, all in the same channel hear.
    asio::awaitable<void> Chat(std::shared_ptr<ChatStream> stream, Text request) {
        const std::string target(request.target());
        const std::size_t token = target.find("token=");
        std::string player;
        {
            // PlayerOf points into the sessions, which another thread may clear, so the name is
            // copied while the lock is held.
            const std::lock_guard lock(mutex);
            const std::string* known = token == std::string::npos
                                           ? nullptr
                                           : players.PlayerOf(target.substr(token + 6, target.find('&', token)));
            if (known) player = *known;
        }
        // The upgrade stays unanswered, and the connection ends with its stream.
        if (player.empty()) co_return;
        // All that stands before the token names the channel: /chat?room=5&token=x gives
        // /chat?room=5, so players with different tokens meet there.
        const std::string channel = target.substr(0, target.find("&token"));
        co_await stream->async_accept(request, asio::use_awaitable);
        m_chats[channel].insert(stream);
        // Leaves an existing history alone, so latecomers can ask for what was said. A new one
        // starts as a list, and an empty history is sent as [] and not as null.
        m_histories.try_emplace(channel, engine::JsonValue::array());
        try {
            while (true) {
                beast::flat_buffer buffer;
                co_await stream->async_read(buffer, asio::use_awaitable);
                const auto said = engine::ParseJson(beast::buffers_to_string(buffer.data()), "the chat");
                const std::string wish = said.value("message", "");
                // Only the asker hears the answer: the history if it was wanted, else the number
                // of connections as text.
                if (wish != "sendmessage") {
                    const engine::JsonValue count{{"message", std::to_string(m_chats[channel].size())},
                                                  {"message_type", "connections"}};
                    const std::string text =
                        engine::FormatJson(wish == "requesthistory" ? m_histories[channel] : count, false);
                    co_await stream->async_write(asio::buffer(text), asio::use_awaitable);
                    continue;
                }
                const engine::JsonValue heard{{"message", said["data"]["message"]},
                                              {"time_sent", std::time(nullptr)},
                                              {"player_id", player},
                                              {"message_type", "chat"},
                                              {"message_id", std::to_string(++m_lastMessage)},
                                              {"flagged", false},
                                              {"hidden", false}};
                m_histories[channel].push_back(heard);
                // A copy, since others may join or leave while a write below is waited for, which
                // would upset the loop. The speaker is among the listeners and hears himself.
                const auto listeners = m_chats[channel];
                for (const auto& listener : listeners) {
                    const std::string text = engine::FormatJson(heard, false);
                    co_await listener->async_write(asio::buffer(text), asio::use_awaitable);
                }
            }
        } catch (const std::exception&) {}  // somebody left
        // Reached however the loop ends; otherwise the stream would go on being counted and
        // written to.
        m_chats[channel].erase(stream);
    }

    // Declared before the acceptor, which is built on it and must go first. The 1 says that a
    // single thread runs it.
    asio::io_context m_context{1};
    asio::ssl::context m_tls{asio::ssl::context::tls_server};
    Tcp::acceptor m_acceptor{m_context};
    std::map<std::string, std::set<std::shared_ptr<ChatStream>>> m_chats;
    std::map<std::string, engine::JsonValue> m_histories;
    int m_lastMessage = 0;
    std::thread m_thread;
};

StubBackend::StubBackend(const engine::Path& folder, unsigned short port)
    : m_server(std::make_unique<Server>(folder, port)) {}
// Defined here because the header knows Server by name only, and the pointer needs the whole class
// to delete it.
StubBackend::~StubBackend() = default;

std::string StubBackend::Address() const { return fmt::format("127.0.0.1:{}", m_server->Port()); }
engine::Path StubBackend::Certificate() const { return m_server->certificate; }

void StubBackend::Add(Fault fault) {
    const std::lock_guard lock(m_server->mutex);
    m_server->faults.push_back(std::move(fault));
}
void StubBackend::ForgetFaults() {
    const std::lock_guard lock(m_server->mutex);
    m_server->faults.clear();
}
void StubBackend::Lie(StubLies lies) {
    const std::lock_guard lock(m_server->mutex);
    m_server->players.lies = std::move(lies);
}
// Compares with method and target, as in GET /inventory, over all requests since the start. Chat
// upgrades aren't among them.
int StubBackend::Count(const std::string& request) const {
    const std::lock_guard lock(m_server->mutex);
    const auto& requests = m_server->requests;
    return static_cast<int>(std::count_if(requests.begin(), requests.end(),
                                          [&request](const std::string& each) { return each.starts_with(request); }));
}
void StubBackend::Watch(std::function<void(const std::string&)> onRequest) {
    const std::lock_guard lock(m_server->mutex);
    m_server->onRequest = std::move(onRequest);
}
void StubBackend::ExpireSessions() {
    const std::lock_guard lock(m_server->mutex);
    m_server->players.ExpireSessions();
}
// Copied under the lock, so the caller can read it while the server goes on.
engine::JsonValue StubBackend::Players() const {
    const std::lock_guard lock(m_server->mutex);
    return m_server->players.players;
}
std::vector<engine::JsonValue> StubBackend::Reports() const {
    const std::lock_guard lock(m_server->mutex);
    return m_server->reports.All();
}
void StubBackend::SetDefinitions(engine::JsonValue items) {
    const std::lock_guard lock(m_server->mutex);
    m_server->players.definitions = std::move(items);
}
// Replaces both parts: content without files empties the list of files. The new time shows up as
// updated-at in the manifests.
void StubBackend::SetContent(const engine::JsonValue& content) {
    const std::lock_guard lock(m_server->mutex);
    StubPlayers& players = m_server->players;
    players.offers = content.value("offers", engine::JsonValue::object());
    players.files = content.value("files", engine::JsonValue::array());
    players.filesUpdatedAt = DateTime::UtcNow().ToText();
}
// Counts from the next request; a file under way keeps its bytes and its speed.
void StubBackend::ServeFiles(const engine::Path& folder, std::size_t bytesPerSecond) {
    const std::lock_guard lock(m_server->mutex);
    m_server->files = folder;
    m_server->bytesPerSecond = bytesPerSecond;
}
void StubBackend::SetClockAhead(double seconds) {
    const std::lock_guard lock(m_server->mutex);
    m_server->players.secondsAhead = seconds;
}

}  // namespace Velmora
