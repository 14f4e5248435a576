#include "engine/app/frame_diary.h"

#include <utility>

#include <fmt/format.h>

namespace engine {

namespace {

bool s_isOpen = false;
FrameDiary::Page s_page;

}  // namespace

void FrameDiary::Open() { s_isOpen = true; }

void FrameDiary::Note(std::string_view what, std::string_view name) {
    if (s_isOpen) s_page.notes.push_back(fmt::format("{} {}", what, name));
}

void FrameDiary::NoteScene(std::string_view path) {
    Note("scene", path);
    s_page.isLoading = true;
}

void FrameDiary::NoteWaiting(double seconds) { s_page.secondsWaited += seconds; }

FrameDiary::Page FrameDiary::TurnPage() { return std::exchange(s_page, {}); }

}  // namespace engine
