/*
 * Runs web requests on one background thread over a single curl multi handle. A caller puts a
 * transfer into the waiting list under the lock and wakes the thread; each round of its loop moves
 * curl on, finishes what is done, drops what was cancelled, begins what waits and then sleeps. The
 * running list belongs to the thread alone until the destructor has joined it. A request after a
 * stop makes a new network.
 */
#include "engine/net/web_request.h"

#include <algorithm>
#include <cctype>
#include <list>
#include <mutex>
#include <thread>

#include <curl/curl.h>

#include "engine/net/web_transfer.h"

namespace engine {

namespace {

Web::Detour s_detour;

// Texts of different lengths are never equal here; tolower is undefined for negative values, hence
// the unsigned characters.
bool IsSameIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

class Network {
public:
    Network() : m_thread([this] { Work(); }) {}
    ~Network() {
        // The flag goes before the wake-up, so that the woken thread sees it. The join goes before
        // the clean-up, since the thread uses the multi handle until then.
        m_isEnding = true;
        Wake();
        m_thread.join();
        for (const auto& transfer : m_running) curl_multi_remove_handle(m_multi, transfer->Handle());
        curl_multi_cleanup(m_multi);
    }

    Task<WebAnswer> Send(WebRequest request) {
        auto transfer = std::make_unique<WebTransfer>(std::move(request));
        // Taken before the transfer is handed over, since the thread may finish and destroy it as
        // soon as the lock is free.
        const auto task = transfer->GetTask();
        {
            const std::lock_guard lock(m_mutex);
            m_waiting.push_back(std::move(transfer));
        }
        Wake();
        return task;
    }

private:
    using Transfers = std::list<std::unique_ptr<WebTransfer>>;

    void Work() {
        // Here, since it takes longer than a frame.
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_multi = curl_multi_init();
        while (!m_isEnding) {
            int running = 0;
            curl_multi_perform(m_multi, &running);
            FinishDone();
            DropCancelled();
            BeginWaiting();
            curl_multi_poll(m_multi, nullptr, 0, m_running.empty() ? k_longestSleep : k_nextLook, nullptr);
        }
    }
    void Wake() {
        // Without a handle nobody sleeps yet: the thread looks at m_isEnding and the waiting list
        // before its first poll. A wake-up between two polls ends the next one at once, so none is
        // lost.
        if (CURLM* multi = m_multi) curl_multi_wakeup(multi);
    }
    // Files come a few at a time: hundreds at once would each get a connection, and each be slow.
    void BeginWaiting() {
        const auto isDownload = [](const auto& transfer) { return transfer->IsDownload(); };
        auto downloads = std::count_if(m_running.begin(), m_running.end(), isDownload);
        Transfers beginning;
        {
            const std::lock_guard lock(m_mutex);
            for (auto next = m_waiting.begin(); next != m_waiting.end();) {
                // Steps on first, since splicing takes the node into the other list, and its
                // iterator would go on there.
                const auto transfer = next++;
                // With 8 downloads running and 3 waiting the count goes 9, 10, 11: two begin and
                // the third stays, while other requests behind it still pass.
                if (isDownload(*transfer) && ++downloads > k_mostDownloads) continue;
                beginning.splice(beginning.end(), m_waiting, transfer);
            }
        }
        for (const auto& transfer : beginning) {
            transfer->Begin();
            curl_multi_add_handle(m_multi, transfer->Handle());
        }
        m_running.splice(m_running.end(), beginning);
    }
    void DropCancelled() {
        const auto drop = [this](const auto& transfer) {
            if (!transfer->IsCancelled()) return false;
            // One that still waits has not begun and has no handle.
            if (transfer->Handle()) curl_multi_remove_handle(m_multi, transfer->Handle());
            transfer->Cancel();
            return true;
        };
        m_running.remove_if(drop);
        const std::lock_guard lock(m_mutex);
        m_waiting.remove_if(drop);
    }
    void FinishDone() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            // Copied first, as the message is gone once its handle is removed.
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
    static constexpr int k_nextLook = 100;       // while something is under way, since silence wakes nobody
    static constexpr int k_mostDownloads = 10;

    std::atomic<CURLM*> m_multi = nullptr;  // none before the thread is ready
    std::mutex m_mutex;
    Transfers m_waiting, m_running;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;  // last, since it uses the others
};

std::unique_ptr<Network>& TheNetwork() {
    static std::unique_ptr<Network> network;
    return network;
}

}  // namespace

// The result points into the map, so it is good only while that entry stays.
const std::string* FindHeader(const Headers& headers, std::string_view name) {
    const auto found = std::find_if(headers.begin(), headers.end(),
                                    [name](const auto& header) { return IsSameIgnoringCase(header.first, name); });
    return found == headers.end() ? nullptr : &found->second;
}

std::optional<std::chrono::system_clock::time_point> ParseHttpDate(const std::string& text) {
    const std::time_t time = curl_getdate(text.c_str(), nullptr);
    // curl says -1 for what it can't read, so the last second before 1970 counts as unreadable,
    // too.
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
