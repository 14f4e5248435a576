/*
 * Hands text and addresses to the player's desktop: the clipboard goes through SDL, pages and
 * folders through xdg-open. HasScreen decides in each of these calls whether the desktop is asked
 * at all; without a screen, copied text stays in s_ownText and opening counts as done. Open lets
 * an address through after MayOpen has found its scheme in the list, and raises OpenedEvent last.
 */
#include "engine/platform/desktop.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <memory>
#include <stdexcept>
#include <string_view>

#include <SDL.h>

#include "engine/base/log.h"
#include "engine/net/uri.h"
#include "engine/platform/programs.h"

namespace engine {

namespace {

// For tests and tools that have no window.
std::string s_ownText;

// The scheme is lowered first, so "HTTPS" matches "https". An address that can't be parsed is
// refused like one with another scheme.
bool MayOpen(const std::string& address) {
    constexpr std::array<std::string_view, 3> k_schemes{"https", "http", "market"};
    try {
        std::string scheme = Uri::Parse(address).scheme;
        std::transform(scheme.begin(), scheme.end(), scheme.begin(), [](unsigned char c) { return std::tolower(c); });
        return std::find(k_schemes.begin(), k_schemes.end(), scheme) != k_schemes.end();
    } catch (const std::invalid_argument&) { return false; }
}

}  // namespace

bool Desktop::HasScreen() {
    // SDL names no driver while video isn't running, which counts as no screen.
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && driver != std::string_view("offscreen");
}

void Desktop::CopyText(const std::string& text) {
    s_ownText = text;
    if (HasScreen() && SDL_SetClipboardText(text.c_str()) != 0)
        Log::Warning("The text can't be copied: {}", SDL_GetError());
}

std::string Desktop::CopiedText() {
    if (!HasScreen()) return s_ownText;
    // SDL's text has to go back through SDL_free, which the pointer does after the result has its
    // copy.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

bool Desktop::Open(const std::string& address) {
    const std::string name = address.substr(0, address.find('?'));  // what follows may be a secret
    if (!MayOpen(address)) {
        Log::Error("\"{}\" is no page that can be opened", name);
        return false;
    }
    if (HasScreen() && !Programs::Start({"xdg-open", address})) {
        Log::Warning("{} can't be opened: the desktop has no xdg-open", name);
        return false;
    }
    OpenedEvent().Raise(address);
    return true;
}

bool Desktop::ShowFolder(const Path& folder) {
    std::error_code error;
    if (!std::filesystem::is_directory(folder, error)) return false;
    // An absolute path begins with a slash, so xdg-open can't take it for an option.
    return !HasScreen() || Programs::Start({"xdg-open", std::filesystem::absolute(folder).string()});
}

Event<const std::string&>& Desktop::OpenedEvent() {
    static Event<const std::string&> event;
    return event;
}

}  // namespace engine
