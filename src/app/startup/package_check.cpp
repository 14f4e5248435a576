/*
 * Searches the game's content for missing or broken files on a worker and reports them in one of
 * two ways. The constructor starts the search and then TellIfNoPopupCan, which falls back on a
 * plain window message if files that popups need are hit. Finish later awaits the same result and
 * uses the game's own popup, unless the player can go on and has already been told. m_isTold links
 * the two.
 */
#include "app/startup/package_check.h"

#include <algorithm>
#include <array>

#include <fmt/ranges.h>

#include "content/packs/package_list.h"
#include "engine/base/log.h"
#include "engine/platform/window.h"

namespace Velmora {

namespace {

// Without these a popup can't be trusted to be read.
constexpr std::array k_popupsNeed{"fonts/",
                                  "pictures/ui",
                                  "resources/Controls/",
                                  "resources/Prefabs/UI/",
                                  "resources/Scenes/LauncherScene",
                                  "resources/Scenes/SplashScene",
                                  "resources/Settings/Palette",
                                  "resources/Settings/SceneSettings",
                                  "resources/Settings/TextStyles"};
// Damage here makes Finish treat the game as unplayable, whatever its caller passed in.
constexpr std::array k_storyNeeds{"packs/"};

template <std::size_t Count>
bool IsAnyOf(const std::vector<std::string>& files, const std::array<const char*, Count>& beginnings) {
    // The entries are compared as beginnings of paths, so "fonts/" covers a whole folder and
    // "pictures/ui" covers each path that starts that way.
    return std::ranges::any_of(files, [&beginnings](const std::string& file) {
        return std::ranges::any_of(beginnings, [&file](const char* beginning) { return file.starts_with(beginning); });
    });
}

// As many as somebody reads, and as much of each as fits into a line.
std::string NamesOf(const std::vector<std::string>& files) {
    constexpr std::size_t k_most = 3, k_longest = 40;
    std::vector<std::string> names;
    for (const std::string& file : files) {
        // Reached only with a fourth file: three files give three plain names, four give three
        // names and the dots.
        if (names.size() == k_most) return fmt::format("{} ...", fmt::join(names, ", "));
        // The end of a long path is kept because the file's own name stands there. With the dots
        // it comes to 43 characters.
        names.push_back(file.size() > k_longest ? "..." + file.substr(file.size() - k_longest) : file);
    }
    return fmt::format("{}", fmt::join(names, ", "));
}

}  // namespace

PackageCheck::PackageCheck(StorageMessages& messages, const Core::Localisation::LocalisationManager& localisation)
    : m_messages(messages),
      m_localisation(localisation),
      m_damaged(engine::OnWorker(
          [package = engine::Folders::Content()] { return Content::PackageList::FindDamaged(package); })) {
    TellIfNoPopupCan().Forget();
}

engine::Task<> PackageCheck::TellIfNoPopupCan() {
    const std::vector<std::string> damaged = co_await m_damaged;
    for (const std::string& file : damaged) engine::Log::Error("{} is missing or broken", file);
    if (!IsAnyOf(damaged, k_popupsNeed)) co_return;
    m_isTold = true;
    const auto& texts = m_localisation.TextLocalisationManager;
    engine::Window::ShowMessage(texts.LookupString("T[GAME_DAMAGED]"),
                                texts.LookupString("I[GAME_DAMAGED]", {{{"FILES", NamesOf(damaged)}}}));
}

engine::Task<> PackageCheck::Finish(bool canGoOn) {
    const std::vector<std::string> damaged = co_await m_damaged;
    canGoOn &= !IsAnyOf(damaged, k_storyNeeds);
    // Silence needs both: the player can go on, and there is nothing new to tell. If he can't go
    // on, the popup comes even after the window message or with an empty list.
    if (canGoOn && (damaged.empty() || m_isTold)) co_return;
    const engine::Task<> telling = m_messages.TellThatTheGameIsDamaged(NamesOf(damaged), canGoOn);
    co_await telling;
}

}  // namespace Velmora
