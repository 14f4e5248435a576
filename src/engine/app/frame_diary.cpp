/*
 * Measures where the main thread's time goes and gathers it on one page per frame. Work reads the
 * times when it begins and again when it ends, and notes the difference if it is long enough;
 * TurnPage hands the page over and leaves an empty one. Page and moments have no lock, so they are
 * for one thread only.
 */
#include "engine/app/frame_diary.h"

#include <chrono>
#include <cstdio>
#include <ctime>
#include <utility>

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include "engine/base/main_thread.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
const Clock::time_point k_programStart = Clock::now();

bool s_isOpen = false;
FrameDiary::Page s_page;
std::vector<FrameDiary::Moment> s_moments;

// How long the main thread was ready to work, but others had the processors.
double SecondsInQueue() {
    // Opened once, by the thread that asks first; later reads keep telling about that thread.
    static const int s_file = open("/proc/thread-self/schedstat", O_RDONLY | O_CLOEXEC);
    char text[64] = "";
    long long worked = 0, queued = 0;  // nanoseconds
    // Offset 0 gets fresh numbers each time. If the file can't be opened, pread fails and the
    // queue counts as 0.
    if (pread(s_file, text, sizeof text - 1, 0) > 0) std::sscanf(text, "%lld %lld", &worked, &queued);
    return static_cast<double>(queued) * 1e-9;
}

double SecondsSinceStart() { return std::chrono::duration<double>(Clock::now() - k_programStart).count(); }

}  // namespace

void FrameDiary::Open() { s_isOpen = true; }

double FrameDiary::SecondsWorked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// With 10 s since the start, 6 worked and 1 in the queue, 3 are left.
double FrameDiary::SecondsHeldUp() { return SecondsSinceStart() - SecondsWorked() - SecondsInQueue(); }

FrameDiary::Work::Work(std::string_view what, std::string_view name) {
    if (!s_isOpen || !MainThread::IsCurrent()) return;
    m_name = fmt::format("{} {}", what, name);
    m_start = SecondsWorked();
    m_heldUpBefore = SecondsHeldUp();
}

FrameDiary::Work::~Work() {
    constexpr double k_worthTelling = 0.1, k_longWait = 1;
    if (m_name.empty()) return;
    const double worked = (SecondsWorked() - m_start) * 1e3, heldUp = (SecondsHeldUp() - m_heldUpBefore) * 1e3;
    // 3 ms held up are noted even with 0.05 ms of work, while 0.4 held up and 0.05 worked leave no
    // note.
    if (heldUp >= k_longWait)
        s_page.notes.push_back(fmt::format("{}: {:.1f} ms, and {:.1f} ms held up", m_name, worked, heldUp));
    else if (worked >= k_worthTelling) s_page.notes.push_back(fmt::format("{}: {:.1f} ms", m_name, worked));
}

void FrameDiary::NoteScene() { s_page.isLoading = true; }

void FrameDiary::NoteMoment(std::string_view what) {
    if (s_isOpen) s_moments.push_back({SecondsSinceStart(), std::string(what)});
}

void FrameDiary::NoteWaiting(double seconds) { s_page.secondsWaited += seconds; }

const std::vector<FrameDiary::Moment>& FrameDiary::Moments() { return s_moments; }
FrameDiary::Page FrameDiary::TurnPage() { return std::exchange(s_page, {}); }

}  // namespace engine
