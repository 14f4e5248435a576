#include "engine/net/web_transfer.h"

#include <cctype>
#include <stdexcept>
#include <utility>

#include <netinet/in.h>
#include <netinet/tcp.h>

#include "engine/base/log.h"
#include "engine/net/uri.h"

namespace engine {

namespace {

constexpr long k_longestConnecting = 10;  // seconds; a server that is there may take longer to answer
constexpr std::uint64_t k_mostInMemory = std::uint64_t{8} << 20;  // read as JSON, it takes forty times as much
constexpr std::uint64_t k_mostHeaders = 256 << 10;

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    return text;
}

}  // namespace

WebTransfer::~WebTransfer() {
    curl_easy_cleanup(m_handle);
    curl_slist_free_all(m_headers);
    curl_slist_free_all(m_route);
}

// Throws before there is anything that would have to be freed.
WebRequest WebTransfer::Checked(WebRequest request) {
    for (const auto& [name, value] : request.headers) {
        if ((name + value).find_first_of("\r\n") != std::string::npos || name.empty())
            throw std::invalid_argument("the header \"" + name + "\" can't be sent");
    }
    return request;
}

void WebTransfer::Begin() {
    // Waiting for another request's connection counts, too: else each would try a dead server in its turn.
    m_lastSign = Clock::now();
    m_handle = curl_easy_init();
    AddHeaders();
    Option(CURLOPT_PRIVATE, this);
    Option(CURLOPT_URL, m_request.url.c_str());
    // Whoever listens on the way could use what signs a request.
    const bool isSigned = FindHeader(m_request.headers, "Authorization");
    Option(CURLOPT_PROTOCOLS_STR, isSigned ? "https" : "http,https");
    Option(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    Option(CURLOPT_MAXREDIRS, 8L);
    Option(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_2TLS));
    // Encrypted connections may take several requests at once, so it pays to wait for one.
    Option(CURLOPT_PIPEWAIT, m_request.url.starts_with("https:") ? 1L : 0L);
    Option(CURLOPT_NOSIGNAL, 1L);
    // A name that nobody looks up in time is given up, instead of holding up all other requests and the game's end.
    Option(CURLOPT_QUICK_EXIT, 1L);
    Option(CURLOPT_SOCKOPTFUNCTION, &WebTransfer::SetSocketUp);
    Option(CURLOPT_PREREQFUNCTION, &WebTransfer::MaySend);
    Option(CURLOPT_PREREQDATA, this);
    Option(CURLOPT_CONNECTTIMEOUT, k_longestConnecting);
    Option(CURLOPT_NOPROGRESS, 0L);
    Option(CURLOPT_XFERINFOFUNCTION, &WebTransfer::Look);
    Option(CURLOPT_XFERINFODATA, this);
    Option(CURLOPT_HEADERFUNCTION, &WebTransfer::TakeHeader);
    Option(CURLOPT_HEADERDATA, this);
    Option(CURLOPT_WRITEFUNCTION, &WebTransfer::TakeBody);
    Option(CURLOPT_WRITEDATA, this);
    SetMethod();
    // A part of a packed file is no part of the file.
    if (m_request.continuesFile) AskForRest();
    else Option(CURLOPT_ACCEPT_ENCODING, "");
    // What isn't encrypted comes from somewhere else, such as a server of files.
    if (!m_detour.connectTo.empty() && m_request.url.starts_with("https")) {
        m_route = curl_slist_append(nullptr, ("::" + m_detour.connectTo).c_str());
        Option(CURLOPT_CONNECT_TO, m_route);
    }
    if (!m_detour.certificates.empty()) Option(CURLOPT_CAINFO, m_detour.certificates.c_str());
}

void WebTransfer::AddHeaders() {
    for (const auto& [name, value] : m_request.headers) {
        // An empty value would take the header away.
        m_headers = curl_slist_append(m_headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    }
    // The library would add its own, and wait for a server's word before it sends a body.
    if (!FindHeader(m_request.headers, "Content-Type")) m_headers = curl_slist_append(m_headers, "Content-Type:");
    m_headers = curl_slist_append(m_headers, "Expect:");
    Option(CURLOPT_HTTPHEADER, m_headers);
}

void WebTransfer::SetMethod() {
    // A change that is sent on to another address would arrive there without its body.
    const bool isRead = m_request.method == "GET" || m_request.method == "HEAD";
    Option(CURLOPT_FOLLOWLOCATION, isRead ? 1L : 0L);
    if (m_request.method == "HEAD") return Option(CURLOPT_NOBODY, 1L);
    if (!m_request.body.empty() || m_request.method == "POST") {
        Option(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_request.body.size()));
        Option(CURLOPT_POSTFIELDS, m_request.body.data());
    }
    Option(CURLOPT_CUSTOMREQUEST, m_request.method.c_str());
}

void WebTransfer::AskForRest() {
    std::error_code error;
    const auto size = std::filesystem::file_size(m_request.file, error);
    if (error || size == 0) return;
    m_fileStart = size;
    Option(CURLOPT_RANGE, (std::to_string(size) + "-").c_str());
}

int WebTransfer::Status() const {
    long status = 0;
    curl_easy_getinfo(m_handle, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
}

// The page that tells of an error is none of the file's content.
bool WebTransfer::FillsFile() const { return IsDownload() && Status() >= 200 && Status() <= 299; }

bool WebTransfer::OpenFile() {
    // Not everybody can send a part; then the whole file comes, and begins afresh.
    if (Status() != 206) m_fileStart = 0;
    if (m_fileStart > 0) {
        const std::string* range = FindHeader(m_answer.headers, "Content-Range");
        if (!range || !range->starts_with("bytes " + std::to_string(m_fileStart) + "-")) {
            Complain("another part than was asked for");
            return false;
        }
    }
    m_file.open(m_request.file, std::ios::binary | (m_fileStart > 0 ? std::ios::app : std::ios::trunc));
    return m_file.is_open();
}

// There is no rest to send when everything has arrived before.
void WebTransfer::NoteWholeFile() {
    const std::string* range = FindHeader(m_answer.headers, "Content-Range");
    if (m_fileStart == 0 || m_answer.status != 416 || !range) return;
    if (*range != "bytes */" + std::to_string(m_fileStart)) return;
    m_answer.status = 206;
    m_answer.body.clear();
}

void WebTransfer::Finish(CURLcode result) {
    // The library takes an answer that ends before its length was told for an empty one.
    if (result == CURLE_OK && !m_hasAllHeaders) result = CURLE_PARTIAL_FILE;
    curl_off_t microseconds = 0;
    curl_easy_getinfo(m_handle, CURLINFO_TOTAL_TIME_T, &microseconds);
    if (result == CURLE_UNSUPPORTED_PROTOCOL) Complain("it may not be sent there, since others could read it");
    bool isStored = true;
    if (FillsFile()) {
        // An empty file is a file, too.
        if (result == CURLE_OK && !m_file.is_open()) isStored = OpenFile();
        m_file.close();
        isStored = isStored && !m_file.fail();
    }
    m_answer.status = Status();
    NoteWholeFile();
    m_answer.hasNetworkError = result != CURLE_OK || !isStored;
    constexpr int k_notModified = 304;
    m_answer.hasHttpError = m_answer.status >= 300 && m_answer.status != k_notModified;
    if (!isStored) m_answer.error = m_request.file.string() + " could not be written";
    else if (result != CURLE_OK) m_answer.error = curl_easy_strerror(result);
    else if (m_answer.hasHttpError) m_answer.error = "Refused with status " + std::to_string(m_answer.status);
    m_answer.duration = std::chrono::milliseconds(microseconds / 1000);
    m_source.Complete(std::move(m_answer));
}

void WebTransfer::Cancel() {
    if (m_file.is_open()) m_file.close();
    m_answer = {.hasNetworkError = true, .wasCancelled = true, .error = "Cancelled"};
    m_source.Complete(std::move(m_answer));
}

// Without what stands behind the question mark, which may be a secret.
void WebTransfer::Complain(std::string_view what) const {
    const std::string address = m_request.url.substr(0, m_request.url.find('?'));
    Log::Error("{} {}: {}", m_request.method, address, what);
}

// When the device changes its network, nothing more arrives over the old connections, and nobody says so. Without
// this limit all requests would go on trying the same one for a quarter of an hour.
int WebTransfer::SetSocketUp(void*, curl_socket_t socket, curlsocktype) {
    constexpr unsigned k_longestSilence = 5000;  // milliseconds, while something is under way
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &k_longestSilence, sizeof k_longestSilence);
    return CURL_SOCKOPT_OK;
}

// When an old connection breaks before the answer, the library sends the request again without a word. A change may
// have been made by then; whoever asked for it has to hear of that, or it would be made twice.
int WebTransfer::MaySend(void* self, char*, char*, int, int) {
    WebTransfer& transfer = *static_cast<WebTransfer*>(self);
    transfer.m_lastSign = Clock::now();
    const bool isRepeated = std::exchange(transfer.m_isUnanswered, true);
    return isRepeated && transfer.m_request.method == "PATCH" ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
}

// Again and again while it is under way. Whatever arrives gives the other side new time.
int WebTransfer::Look(void* self, curl_off_t toReceive, curl_off_t received, curl_off_t, curl_off_t sent) {
    WebTransfer& transfer = *static_cast<WebTransfer*>(self);
    const Clock::time_point now = Clock::now();
    if (received + sent != std::exchange(transfer.m_moved, received + sent)) transfer.m_lastSign = now;
    if (const auto& watch = transfer.m_request.watch; watch && transfer.FillsFile() == transfer.IsDownload()) {
        const auto start = static_cast<std::int64_t>(transfer.m_fileStart);
        watch->Note(start + received, toReceive > 0 ? start + toReceive : 0);
    }
    const std::chrono::seconds longest(transfer.m_request.timeoutSeconds);
    return longest.count() > 0 && now - transfer.m_lastSign >= longest ? 1 : 0;
}

std::size_t WebTransfer::TakeHeader(char* data, std::size_t, std::size_t size, void* self) {
    WebTransfer& transfer = *static_cast<WebTransfer*>(self);
    const std::string_view line(data, size);
    Headers& headers = transfer.m_answer.headers;
    transfer.m_isUnanswered = false;
    transfer.m_lastSign = Clock::now();
    if ((transfer.m_headerSize += size) > k_mostHeaders) return 0;
    // Each answer of a row of redirections begins afresh.
    if (line.starts_with("HTTP/")) {
        headers.clear();
        transfer.m_hasAllHeaders = false;
        return size;
    }
    transfer.m_hasAllHeaders |= Trimmed(line).empty();
    const auto colon = line.find(':');
    if (colon == std::string_view::npos) return size;
    std::string& value = headers[std::string(line.substr(0, colon))];
    if (!value.empty()) value += ", ";
    value += Trimmed(line.substr(colon + 1));
    return size;
}

std::size_t WebTransfer::TakeBody(char* data, std::size_t, std::size_t size, void* self) {
    WebTransfer& transfer = *static_cast<WebTransfer*>(self);
    const bool fillsFile = transfer.FillsFile();
    // Counted as it is unpacked: a small answer can unfold to gigabytes.
    const std::uint64_t most = transfer.m_request.mostBytes > 0 ? transfer.m_request.mostBytes : k_mostInMemory;
    transfer.m_bodySize += size;
    if (transfer.m_bodySize > most && (!fillsFile || transfer.m_request.mostBytes > 0)) {
        transfer.Complain("the answer is longer than " + std::to_string(most) + " bytes");
        return 0;
    }
    if (!fillsFile) {
        transfer.m_answer.body.append(data, size);
        return size;
    }
    if (!transfer.m_file.is_open() && !transfer.OpenFile()) return 0;
    transfer.m_file.write(data, static_cast<std::streamsize>(size));
    return transfer.m_file ? size : 0;
}

}  // namespace engine
