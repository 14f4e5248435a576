#pragma once

#include <chrono>
#include <fstream>

#include <curl/curl.h>

#include "engine/net/web_request.h"

namespace engine {

// A request on its way. Made on the main thread, carried out on the network's, and never touched by both at once.
class WebTransfer {
public:
    // Throws when the request itself is impossible.
    explicit WebTransfer(WebRequest request) : m_request(Checked(std::move(request))) {}
    ~WebTransfer();
    WebTransfer(const WebTransfer&) = delete;
    WebTransfer& operator=(const WebTransfer&) = delete;

    Task<WebAnswer> GetTask() const { return m_source.GetTask(); }
    bool IsDownload() const { return !m_request.file.empty(); }
    bool IsCancelled() const { return m_request.watch && m_request.watch->IsCancelled(); }

    // On the network's thread, as everything below.
    void Begin();
    CURL* Handle() const { return m_handle; }
    void Finish(CURLcode result);
    void Cancel();

private:
    using Clock = std::chrono::steady_clock;

    static WebRequest Checked(WebRequest request);
    template <class Value>
    void Option(CURLoption option, Value value) {
        curl_easy_setopt(m_handle, option, value);
    }
    void AddHeaders();
    void SetMethod();
    void AskForRest();
    int Status() const;
    bool FillsFile() const;
    bool OpenFile();
    void NoteWholeFile();
    void Complain(std::string_view what) const;

    // What the library calls.
    static int SetSocketUp(void*, curl_socket_t socket, curlsocktype);
    static int MaySend(void* self, char*, char*, int, int);
    static int Look(void* self, curl_off_t toReceive, curl_off_t received, curl_off_t, curl_off_t sent);
    static std::size_t TakeHeader(char* data, std::size_t, std::size_t size, void* self);
    static std::size_t TakeBody(char* data, std::size_t, std::size_t size, void* self);

    const WebRequest m_request;
    const Web::Detour m_detour = Web::GetDetour();
    CURL* m_handle = nullptr;
    curl_slist* m_headers = nullptr;
    curl_slist* m_route = nullptr;
    std::ofstream m_file;
    std::uint64_t m_fileStart = 0;  // what a continued file had before
    std::uint64_t m_bodySize = 0, m_headerSize = 0;
    curl_off_t m_moved = 0;  // bytes, both ways
    Clock::time_point m_lastSign;
    bool m_hasAllHeaders = false;
    bool m_isUnanswered = false;  // it was sent, and nothing has come back yet
    WebAnswer m_answer;
    TaskSource<WebAnswer> m_source;
};

}  // namespace engine
