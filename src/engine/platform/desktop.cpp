#include "engine/platform/desktop.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <thread>

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/log.h"
#include "engine/net/uri.h"

namespace engine {

namespace {

// For tests and tools that have no window.
std::string s_ownText;

bool HasScreen() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && driver != std::string_view("offscreen");
}

bool MayOpen(const std::string& address) {
    constexpr std::array<std::string_view, 3> k_schemes{"https", "http", "market"};
    try {
        std::string scheme = Uri::Parse(address).scheme;
        std::transform(scheme.begin(), scheme.end(), scheme.begin(), [](unsigned char c) { return std::tolower(c); });
        return std::find(k_schemes.begin(), k_schemes.end(), scheme) != k_schemes.end();
    } catch (const std::invalid_argument&) { return false; }
}

// The desktop's own opener takes the address as it is; no shell reads it. It goes on without the game, and has nothing
// of the game's files: a browser that stays open would keep the player's folder locked.
bool StartOpener(std::string address) {
    constexpr int k_firstOwnFile = 3;  // after input, output and errors
    std::string program = "xdg-open";
    char* const arguments[] = {program.data(), address.data(), nullptr};
    posix_spawn_file_actions_t files;
    posix_spawnattr_t attributes;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, k_firstOwnFile);
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    pid_t child = 0;
    const int error = posix_spawnp(&child, program.c_str(), &files, &attributes, arguments, environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error != 0) return false;
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace

void Desktop::CopyText(const std::string& text) {
    s_ownText = text;
    if (HasScreen() && SDL_SetClipboardText(text.c_str()) != 0)
        Log::Warning("The text can't be copied: {}", SDL_GetError());
}

std::string Desktop::CopiedText() {
    if (!HasScreen()) return s_ownText;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

bool Desktop::Open(const std::string& address) {
    const std::string name = address.substr(0, address.find('?'));  // what follows may be a secret
    if (!MayOpen(address)) {
        Log::Error("\"{}\" is no page that can be opened", name);
        return false;
    }
    if (HasScreen() && !StartOpener(address)) {
        Log::Warning("{} can't be opened: the desktop has no xdg-open", name);
        return false;
    }
    OpenedEvent().Raise(address);
    return true;
}

Event<const std::string&>& Desktop::OpenedEvent() {
    static Event<const std::string&> event;
    return event;
}

}  // namespace engine
