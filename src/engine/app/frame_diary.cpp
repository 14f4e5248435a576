#include "engine/app/frame_diary.h"

#include <chrono>
#include <utility>

#include <fmt/format.h>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
const Clock::time_point k_programStart = Clock::now();

bool s_isOpen = false;
FrameDiary::Page s_page;
std::vector<FrameDiary::Moment> s_moments;

}  // namespace

void FrameDiary::Open() { s_isOpen = true; }

void FrameDiary::Note(std::string_view what, std::string_view name) {
    if (s_isOpen) s_page.notes.push_back(fmt::format("{} {}", what, name));
}

void FrameDiary::NoteScene(std::string_view path) {
    Note("scene", path);
    s_page.isLoading = true;
}

void FrameDiary::NoteMoment(std::string_view what) {
    if (s_isOpen)
        s_moments.push_back({std::chrono::duration<double>(Clock::now() - k_programStart).count(), std::string(what)});
}

void FrameDiary::NoteWaiting(double seconds) { s_page.secondsWaited += seconds; }

const std::vector<FrameDiary::Moment>& FrameDiary::Moments() { return s_moments; }
FrameDiary::Page FrameDiary::TurnPage() { return std::exchange(s_page, {}); }

}  // namespace engine
