/*
 * Keeps the list of hidden-object levels, which is read from JSON the first time it is asked for.
 * Questions and changes reach it through Levels(), so nobody has to call Load beforehand. Load
 * reads the base file, then replays what the player's saved progress has unlocked: further
 * libraries and the levels in them that may be browsed. Reset drops the list, and the next
 * question builds it anew from the same sources.
 */
#include "hidden_object/levels/hog_level_library.h"

#include "core/utils/log_utils.h"
#include "hidden_object/hidden_object_progress_models.h"

namespace Velmora::HiddenObject {

namespace {

constexpr const char* k_file = "/HOGLevelLibrary.json";

}  // namespace

std::vector<HOGLevelDescription>& HOGLevelLibrary::Levels() {
    if (!m_isLoaded) Load();
    return m_levels;
}

void HOGLevelLibrary::Load() {
    // Set first, since what follows asks for the levels itself.
    m_isLoaded = true;
    m_levels = LoadLevelDescriptions(k_virtualBasePath);
    const auto* progress = m_dataModels.TryGetForCurrentPlayer<HiddenObjectLevelsProgressModel>();
    if (!progress) return;
    for (const auto& unlock : progress->Unlocks) {
        // An event's scenes may have left the game with it.
        if (!m_content.GetVirtualResourceInfo(unlock.VirtualPathToLibrary + k_file)) continue;
        // The library has to come before the visibility, since SetVisibilityInHOGBrowser finds
        // only levels that are already in the list.
        LoadAdditionalLibrary(unlock.VirtualPathToLibrary);
        for (const std::string& levelId : unlock.IDsToShowInBrowser) SetVisibilityInHOGBrowser(levelId, true);
    }
}

std::vector<HOGLevelDescription> HOGLevelLibrary::LoadLevelDescriptions(const std::string& basePath) const {
    const std::string path = basePath + k_file;
    std::vector<HOGLevelDescription> levels;
    const auto text = m_content.LoadAllText(path);
    if (!text) {
        LogUtils::ErrorLog(path + " is missing from the content");
        return levels;
    }
    // A file that can't be parsed is logged and the exception ends here, so the remaining
    // libraries still load.
    try {
        engine::JsonReader(path).RefuseUnknownMembers().Read(levels, engine::ParseJson(*text, path)).LogProblems();
    } catch (const std::exception& exception) { LogUtils::ExceptionLog(exception, path); }
    return levels;
}

std::vector<std::string> HOGLevelLibrary::GetLevels() {
    std::vector<std::string> ids;
    for (const auto& level : Levels()) ids.push_back(level.id);
    return ids;
}

std::vector<std::string> HOGLevelLibrary::GetBrowsableLevels() {
    std::vector<std::string> ids;
    for (const auto& level : Levels()) {
        if (level.showInBrowser) ids.push_back(level.id);
    }
    return ids;
}

// Returns the first match as a pointer into m_levels, so it is void once the list grows, is
// cleared or is loaded again.
HOGLevelDescription* HOGLevelLibrary::Find(const std::string& levelId) {
    auto& levels = Levels();
    const auto found =
        std::find_if(levels.begin(), levels.end(), [&](const auto& level) { return level.id == levelId; });
    return found == levels.end() ? nullptr : &*found;
}

const HOGLevelDescription* HOGLevelLibrary::GetLevelDescription(const std::string& levelId) { return Find(levelId); }

const HOGLevelDescription* HOGLevelLibrary::FindLevelDescriptionByFilename(const std::string& fileName) {
    for (const auto& level : Levels()) {
        if (std::find(level.filenames.begin(), level.filenames.end(), fileName) != level.filenames.end()) return &level;
    }
    return nullptr;
}

// The index must lie from 0 to LevelsCount() - 1. A negative one turns into a huge size_t, so at()
// throws for it just as it does past the end.
const HOGLevelDescription& HOGLevelLibrary::GetLevelDescriptionAtIndex(int index) {
    return Levels().at(static_cast<std::size_t>(index));
}

bool HOGLevelLibrary::IsBrowsable(const std::string& levelId) {
    const HOGLevelDescription* level = Find(levelId);
    return level && level->showInBrowser;
}

void HOGLevelLibrary::LoadAdditionalLibrary(const std::string& virtualBasePath) {
    auto& levels = Levels();
    auto added = LoadLevelDescriptions(virtualBasePath);
    for (const auto& level : added) {
        // A clash is only logged and both levels stay. With A and B loaded and another B added,
        // the list is B, A, B, and Find returns the added one because it stands in front.
        if (!Find(level.id)) continue;
        LogUtils::WarningLog(fmt::format(
            "[HOG] id clash when adding additional libraries. ID <{}> already in use when adding for path <{}>.",
            level.id, virtualBasePath));
    }
    levels.insert(levels.begin(), std::make_move_iterator(added.begin()), std::make_move_iterator(added.end()));
}

void HOGLevelLibrary::SetVisibilityInHOGBrowser(const std::string& levelId, bool show) {
    if (HOGLevelDescription* level = Find(levelId)) {
        level->showInBrowser = show;
        return;
    }
    LogUtils::WarningLog(fmt::format(
        "[HOG] Unable to set the visibility of HOG ID:<{}> as it's not in any of the loaded library files.", levelId));
}

void HOGLevelLibrary::Reset() {
    // Visibility that was set without being saved among the unlocks is lost here.
    m_levels.clear();
    m_isLoaded = false;
}

}  // namespace Velmora::HiddenObject
