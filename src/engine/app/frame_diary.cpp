#include "engine/app/frame_diary.h"

#include <chrono>
#include <ctime>
#include <utility>

#include <fmt/format.h>

#include "engine/base/main_thread.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
const Clock::time_point k_programStart = Clock::now();

bool s_isOpen = false;
FrameDiary::Page s_page;
std::vector<FrameDiary::Moment> s_moments;

}  // namespace

void FrameDiary::Open() { s_isOpen = true; }

double FrameDiary::SecondsWorked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

FrameDiary::Work::Work(std::string_view what, std::string_view name) {
    if (!s_isOpen || !MainThread::IsCurrent()) return;
    m_name = fmt::format("{} {}", what, name);
    m_start = SecondsWorked();
}

FrameDiary::Work::~Work() {
    constexpr double k_worthTelling = 0.1;
    const double milliseconds = m_name.empty() ? 0 : (SecondsWorked() - m_start) * 1e3;
    if (milliseconds >= k_worthTelling) s_page.notes.push_back(fmt::format("{}: {:.1f} ms", m_name, milliseconds));
}

void FrameDiary::NoteScene() { s_page.isLoading = true; }

void FrameDiary::NoteMoment(std::string_view what) {
    if (s_isOpen)
        s_moments.push_back({std::chrono::duration<double>(Clock::now() - k_programStart).count(), std::string(what)});
}

void FrameDiary::NoteWaiting(double seconds) { s_page.secondsWaited += seconds; }

const std::vector<FrameDiary::Moment>& FrameDiary::Moments() { return s_moments; }
FrameDiary::Page FrameDiary::TurnPage() { return std::exchange(s_page, {}); }

}  // namespace engine
