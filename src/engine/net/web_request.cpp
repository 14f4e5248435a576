#include "engine/net/web_request.h"

#include <algorithm>
#include <atomic>
#include <cctype>
#include <fstream>
#include <limits>
#include <list>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>

#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>

#include "engine/base/log.h"

namespace engine {

namespace {

Web::Detour s_detour;

bool IsSameIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    return text;
}

// A request on its way. Made on the main thread, carried out on the network's, and never touched by both at once.
class Transfer {
public:
    explicit Transfer(WebRequest request) : m_request(Checked(std::move(request))) {}
    ~Transfer() {
        curl_easy_cleanup(m_handle);
        curl_slist_free_all(m_headers);
        curl_slist_free_all(m_route);
    }
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    // On the network's thread.
    void Begin() {
        m_handle = curl_easy_init();
        AddHeaders();
        Option(CURLOPT_PRIVATE, this);
        Option(CURLOPT_URL, m_request.url.c_str());
        Option(CURLOPT_PROTOCOLS_STR, "http,https");
        Option(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        Option(CURLOPT_FOLLOWLOCATION, 1L);
        Option(CURLOPT_MAXREDIRS, 8L);
        Option(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_2TLS));
        Option(CURLOPT_PIPEWAIT, 1L);
        Option(CURLOPT_NOSIGNAL, 1L);
        // A name that nobody looks up in time is given up, instead of holding up all other requests and the game's end.
        Option(CURLOPT_QUICK_EXIT, 1L);
        Option(CURLOPT_SOCKOPTFUNCTION, &Transfer::SetSocketUp);
        Option(CURLOPT_PREREQFUNCTION, &Transfer::MaySend);
        Option(CURLOPT_PREREQDATA, this);
        Option(CURLOPT_ACCEPT_ENCODING, "");
        Option(CURLOPT_CONNECTTIMEOUT, k_longestConnecting);
        Option(CURLOPT_TIMEOUT, static_cast<long>(std::min<std::uint32_t>(m_request.timeoutSeconds, k_longestTimeout)));
        Option(CURLOPT_HEADERFUNCTION, &Transfer::TakeHeader);
        Option(CURLOPT_HEADERDATA, this);
        Option(CURLOPT_WRITEFUNCTION, &Transfer::TakeBody);
        Option(CURLOPT_WRITEDATA, this);
        SetMethod();
        // What isn't encrypted comes from somewhere else, such as a server of files.
        if (!m_detour.connectTo.empty() && m_request.url.starts_with("https")) {
            m_route = curl_slist_append(nullptr, ("::" + m_detour.connectTo).c_str());
            Option(CURLOPT_CONNECT_TO, m_route);
        }
        if (!m_detour.certificates.empty()) Option(CURLOPT_CAINFO, m_detour.certificates.c_str());
        if (m_request.progress) {
            Option(CURLOPT_NOPROGRESS, 0L);
            Option(CURLOPT_XFERINFOFUNCTION, &Transfer::TellProgress);
            Option(CURLOPT_XFERINFODATA, m_request.progress.get());
        }
    }

    CURL* Handle() const { return m_handle; }
    Task<WebAnswer> GetTask() const { return m_source.GetTask(); }

    void Finish(CURLcode result) {
        long status = 0;
        curl_off_t microseconds = 0;
        curl_easy_getinfo(m_handle, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(m_handle, CURLINFO_TOTAL_TIME_T, &microseconds);
        // An empty answer makes an empty file.
        if (result == CURLE_OK && !m_request.file.empty() && !m_file.is_open()) OpenFile();
        if (m_file.is_open()) m_file.close();
        m_answer.status = static_cast<int>(status);
        m_answer.hasNetworkError = result != CURLE_OK || m_file.fail();
        m_answer.hasHttpError = status >= 400;
        if (m_file.fail()) m_answer.error = m_request.file.string() + " could not be written";
        else if (result != CURLE_OK) m_answer.error = curl_easy_strerror(result);
        else if (m_answer.hasHttpError) m_answer.error = "Refused with status " + std::to_string(status);
        m_answer.duration = std::chrono::milliseconds(microseconds / 1000);
        m_source.Complete(std::move(m_answer));
    }

private:
    static constexpr long k_longestConnecting = 10;  // seconds; a server that is there may take longer to answer
    static constexpr std::uint32_t k_longestTimeout = std::numeric_limits<std::int32_t>::max();

    template <class Value>
    void Option(CURLoption option, Value value) {
        curl_easy_setopt(m_handle, option, value);
    }

    // Throws before there is anything that would have to be freed.
    static WebRequest Checked(WebRequest request) {
        for (const auto& [name, value] : request.headers) {
            if ((name + value).find_first_of("\r\n") != std::string::npos || name.empty())
                throw std::invalid_argument("the header \"" + name + "\" can't be sent");
        }
        return request;
    }

    void AddHeaders() {
        bool hasContentType = false;
        for (const auto& [name, value] : m_request.headers) {
            hasContentType |= IsSameIgnoringCase(name, "Content-Type");
            // An empty value would take the header away.
            m_headers = curl_slist_append(m_headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
        }
        // The library would add its own, and wait for a server's word before it sends a body.
        if (!hasContentType) m_headers = curl_slist_append(m_headers, "Content-Type:");
        m_headers = curl_slist_append(m_headers, "Expect:");
        Option(CURLOPT_HTTPHEADER, m_headers);
    }

    void SetMethod() {
        if (m_request.method == "HEAD") return Option(CURLOPT_NOBODY, 1L);
        if (!m_request.body.empty() || m_request.method == "POST") {
            Option(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_request.body.size()));
            Option(CURLOPT_POSTFIELDS, m_request.body.data());
        }
        Option(CURLOPT_CUSTOMREQUEST, m_request.method.c_str());
    }

    // When the device changes its network, nothing more arrives over the old connections, and nobody says so. Without
    // this limit all requests would go on trying the same one for a quarter of an hour.
    static int SetSocketUp(void*, curl_socket_t socket, curlsocktype) {
        constexpr unsigned k_longestSilence = 5000;  // milliseconds, while something is under way
        setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &k_longestSilence, sizeof k_longestSilence);
        return CURL_SOCKOPT_OK;
    }

    // When an old connection breaks before the answer, the library sends the request again without a word. A change may
    // have been made by then; whoever asked for it has to hear of that, or it would be made twice.
    static int MaySend(void* self, char*, char*, int, int) {
        Transfer& transfer = *static_cast<Transfer*>(self);
        const bool isRepeated = std::exchange(transfer.m_isUnanswered, true);
        return isRepeated && transfer.m_request.method == "PATCH" ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
    }

    static std::size_t TakeHeader(char* data, std::size_t, std::size_t size, void* self) {
        const std::string_view line(data, size);
        Headers& headers = static_cast<Transfer*>(self)->m_answer.headers;
        static_cast<Transfer*>(self)->m_isUnanswered = false;
        // Each answer of a row of redirections begins afresh.
        if (line.starts_with("HTTP/")) {
            headers.clear();
            return size;
        }
        const auto colon = line.find(':');
        if (colon == std::string_view::npos) return size;
        std::string& value = headers[std::string(line.substr(0, colon))];
        if (!value.empty()) value += ", ";
        value += Trimmed(line.substr(colon + 1));
        return size;
    }

    static int TellProgress(void* progress, curl_off_t expected, curl_off_t received, curl_off_t, curl_off_t) {
        auto& told = *static_cast<WebProgress*>(progress);
        told.Set(static_cast<std::uint64_t>(received), static_cast<std::uint64_t>(expected));
        return told.IsAborted();
    }

    void OpenFile() { m_file.open(m_request.file, std::ios::binary); }
    static std::size_t TakeBody(char* data, std::size_t, std::size_t size, void* self) {
        Transfer& transfer = *static_cast<Transfer*>(self);
        if (transfer.m_request.file.empty()) {
            transfer.m_answer.body.append(data, size);
            return size;
        }
        if (!transfer.m_file.is_open()) transfer.OpenFile();
        transfer.m_file.write(data, static_cast<std::streamsize>(size));
        return transfer.m_file ? size : 0;
    }

    const WebRequest m_request;
    const Web::Detour m_detour = s_detour;
    CURL* m_handle = nullptr;
    curl_slist* m_headers = nullptr;
    curl_slist* m_route = nullptr;
    std::ofstream m_file;
    bool m_isUnanswered = false;  // it was sent, and nothing has come back yet
    WebAnswer m_answer;
    TaskSource<WebAnswer> m_source;
};

class Network {
public:
    Network() : m_thread([this] { Work(); }) {}
    ~Network() {
        m_isEnding = true;
        Wake();
        m_thread.join();
        for (const auto& transfer : m_running) curl_multi_remove_handle(m_multi, transfer->Handle());
        curl_multi_cleanup(m_multi);
    }

    Task<WebAnswer> Send(WebRequest request) {
        auto transfer = std::make_unique<Transfer>(std::move(request));
        const auto task = transfer->GetTask();
        {
            const std::lock_guard lock(m_mutex);
            m_waiting.push_back(std::move(transfer));
        }
        Wake();
        return task;
    }

private:
    void Work() {
        // Here, since it takes longer than a frame.
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_multi = curl_multi_init();
        while (!m_isEnding) {
            BeginWaiting();
            int running = 0;
            curl_multi_perform(m_multi, &running);
            FinishDone();
            curl_multi_poll(m_multi, nullptr, 0, k_longestSleep, nullptr);
        }
    }
    void Wake() {
        if (CURLM* multi = m_multi) curl_multi_wakeup(multi);
    }
    void BeginWaiting() {
        std::list<std::unique_ptr<Transfer>> beginning;
        {
            const std::lock_guard lock(m_mutex);
            beginning.swap(m_waiting);
        }
        for (const auto& transfer : beginning) {
            transfer->Begin();
            curl_multi_add_handle(m_multi, transfer->Handle());
        }
        m_running.splice(m_running.end(), beginning);
    }
    void FinishDone() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            const CURLcode result = message->data.result;
            CURL* handle = message->easy_handle;
            curl_multi_remove_handle(m_multi, handle);
            const auto done = std::find_if(m_running.begin(), m_running.end(),
                                           [handle](const auto& transfer) { return transfer->Handle() == handle; });
            (*done)->Finish(result);
            m_running.erase(done);
        }
    }

    static constexpr int k_longestSleep = 1000;  // milliseconds; new requests wake the thread

    std::atomic<CURLM*> m_multi = nullptr;  // none before the thread is ready
    std::mutex m_mutex;
    std::list<std::unique_ptr<Transfer>> m_waiting, m_running;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;  // last, since it uses the others
};

std::unique_ptr<Network>& TheNetwork() {
    static std::unique_ptr<Network> network;
    return network;
}

}  // namespace

const std::string* FindHeader(const Headers& headers, std::string_view name) {
    const auto found = std::find_if(headers.begin(), headers.end(),
                                    [name](const auto& header) { return IsSameIgnoringCase(header.first, name); });
    return found == headers.end() ? nullptr : &found->second;
}

std::optional<std::chrono::system_clock::time_point> ParseHttpDate(const std::string& text) {
    const std::time_t time = curl_getdate(text.c_str(), nullptr);
    if (time == -1) return std::nullopt;
    return std::chrono::system_clock::from_time_t(time);
}

Task<WebAnswer> Web::Send(WebRequest request) {
    if (!TheNetwork()) TheNetwork() = std::make_unique<Network>();
    return TheNetwork()->Send(std::move(request));
}

void Web::TakeDetour(Detour detour) { s_detour = std::move(detour); }
const Web::Detour& Web::GetDetour() { return s_detour; }
void Web::Stop() { TheNetwork().reset(); }

}  // namespace engine
