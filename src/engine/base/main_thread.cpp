/*
 * Holds posted work in one list behind a mutex until the main loop takes the whole list and runs
 * it. Taking it leaves an empty list, so work runs and is destroyed without the lock and may
 * itself post.
 */
#include "engine/base/main_thread.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/log.h"

namespace engine {

namespace {

std::mutex s_mutex;
std::vector<std::function<void()>> s_posted;
std::atomic<std::thread::id> s_mainThread = std::this_thread::get_id();

std::vector<std::function<void()>> TakePosted() {
    std::lock_guard lock(s_mutex);
    return std::exchange(s_posted, {});
}

}  // namespace

void MainThread::Post(std::function<void()> work) {
    std::lock_guard lock(s_mutex);
    s_posted.push_back(std::move(work));
}

bool MainThread::IsCurrent() { return std::this_thread::get_id() == s_mainThread.load(); }

void MainThread::Claim() { s_mainThread = std::this_thread::get_id(); }

void MainThread::RunPosted() {
    for (auto& work : TakePosted()) {
        try {
            // A failure is logged here so that the work behind it still runs.
            work();
        } catch (...) { Log::CurrentException("Work posted to the main thread failed"); }
    }
}

void MainThread::DropPosted() {
    // Destroying work may post more.
    while (!TakePosted().empty()) {}
}

}  // namespace engine
