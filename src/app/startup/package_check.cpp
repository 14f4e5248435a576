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
constexpr std::array k_popupsNeed{"fonts/",           "pictures/ui",          "resources/Controls/",
                                  "resources/Scenes", "resources/Prefabs/UI", "resources/Settings/"};

bool DoPopupsNeed(const std::string& file) {
    return std::ranges::any_of(k_popupsNeed, [&file](const char* folder) { return file.starts_with(folder); });
}

// As many as somebody reads.
std::string NamesOf(const std::vector<std::string>& files) {
    constexpr std::size_t k_most = 3;
    const std::size_t count = std::min(files.size(), k_most);
    const std::string names = fmt::format("{}", fmt::join(files.begin(), files.begin() + std::ptrdiff_t(count), ", "));
    return files.size() > count ? names + " ..." : names;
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
    if (std::ranges::none_of(damaged, &DoPopupsNeed)) co_return;
    m_isTold = true;
    const auto& texts = m_localisation.TextLocalisationManager;
    engine::Window::ShowMessage(texts.LookupString("T[GAME_DAMAGED]"),
                                texts.LookupString("I[GAME_DAMAGED]", {{{"FILES", NamesOf(damaged)}}}));
}

engine::Task<> PackageCheck::Finish(bool canGoOn) {
    const std::vector<std::string> damaged = co_await m_damaged;
    if (canGoOn && (damaged.empty() || m_isTold)) co_return;
    const engine::Task<> telling = m_messages.TellThatTheGameIsDamaged(NamesOf(damaged), canGoOn);
    co_await telling;
}

}  // namespace Velmora
