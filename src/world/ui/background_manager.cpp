/*
 * Keeps the path of the current match background for each task source and writes the bare file
 * name into the player's save. Task starts arrive as game events: story tasks find their picture
 * in the chapter settings, season pass tasks in the table handed to SetEventBackgrounds. A task
 * without a picture leaves the present one in place. Init restores the paths from the save, so the
 * player's data must be available by then.
 */
#include "world/ui/background_manager.h"

#include "match3/levels/level_stats_models.h"
#include "world/story/chapter_settings.h"

namespace Velmora {

namespace {

// The enumerator's name is a key in saved data; renaming it would leave existing entries unfound.
const std::string k_seasonPassKey{engine::EnumName(TaskSourceType::SeasonPassEvent)};

}  // namespace

BackgroundManager::BackgroundManager(EventNotifier& eventNotifier, GlobalRemoteSettingsProvider& settings,
                                     GameDataModelProvider& gameData)
    : m_settings(settings), m_gameData(gameData) {
    eventNotifier.AddListener(this, &BackgroundManager::OnGameEventReceived);
}

// The main picture is restored first, because an empty season pass entry takes over its path. That
// path is copied, so later changes of the main picture don't reach it. Without a saved model
// nothing changes.
void BackgroundManager::Init() {
    const auto* saved = m_gameData.TryGetForCurrentPlayer<MatchBackgroundModel>();
    if (!saved) return;
    if (!saved->BackgroundFileName.empty())
        m_backgrounds[TaskSourceType::Main] = GetFilePath(saved->BackgroundFileName);
    m_episodePrefix = FindEpisodePrefixFromFileName(saved->BackgroundFileName);
    if (const std::string* fileName = saved->MapBackgroundsToEvent.Find(k_seasonPassKey)) {
        m_backgrounds[TaskSourceType::SeasonPassEvent] =
            fileName->empty() ? GetBackgroundForType(TaskSourceType::Main) : GetFilePath(*fileName);
    }
}

void BackgroundManager::OnGameEventReceived(const EventNotifierArgs& args) {
    if (args.EventID != "OnTaskStarted") return;
    // Yields an empty string if the parameter is missing or isn't exactly a std::string; a plain
    // const char* counts as missing too.
    const auto text = [&](const char* key) {
        const std::any* value = args.Parameters.Find(key);
        const auto* found = value ? std::any_cast<std::string>(value) : nullptr;
        return found ? *found : std::string();
    };
    // The source has to be sent as an int. Without it the event is ignored.
    const std::any* source = args.Parameters.Find("TaskSource");
    if (const int* number = source ? std::any_cast<int>(source) : nullptr)
        OnBackgroundSet(static_cast<TaskSourceType>(*number), text("TaskID"), text("ChapterID"));
}

void BackgroundManager::OnBackgroundSet(TaskSourceType source, const std::string& taskID,
                                        const std::string& chapterID) {
    if (source == TaskSourceType::SeasonPassEvent) return OnEventBackgroundSet(taskID);
    const std::string fileName = GetFileName(chapterID, taskID);
    if (fileName.empty()) return;
    m_backgrounds[source] = GetFilePath(fileName);
    m_episodePrefix = FindEpisodePrefixFromFileName(fileName);
    // It is written with the player's next save.
    m_gameData.GetOrRegisterForCurrentPlayer<MatchBackgroundModel>().BackgroundFileName = fileName;
}

void BackgroundManager::OnEventBackgroundSet(const std::string& taskID) {
    const std::string* fileName = m_eventBackgrounds.Find(taskID);
    if (!fileName) return;
    m_backgrounds[TaskSourceType::SeasonPassEvent] = GetFilePath(*fileName);
    m_gameData.GetOrRegisterForCurrentPlayer<MatchBackgroundModel>().MapBackgroundsToEvent[k_seasonPassKey] = *fileName;
}

// An empty fallback means that the event is over: its picture is removed from memory and from the
// save. With a fallback, the picture in use stays until a task brings another.
void BackgroundManager::SetEventBackgrounds(std::string fallback, engine::OrderedMap<std::string, std::string> byTask) {
    m_eventFallback = std::move(fallback);
    m_eventBackgrounds = std::move(byTask);
    if (!m_eventFallback.empty()) return;
    m_backgrounds.erase(TaskSourceType::SeasonPassEvent);
    // Looked up without registering, so that no model is created just to have an entry erased.
    if (auto* saved = m_gameData.TryGetForCurrentPlayer<MatchBackgroundModel>())
        saved->MapBackgroundsToEvent.erase(k_seasonPassKey);
}

std::string BackgroundManager::GetFallbackBackgroundForType(TaskSourceType source) {
    const bool isKnown = source == TaskSourceType::SeasonPassEvent && !m_eventFallback.empty();
    return isKnown ? GetFilePath(m_eventFallback) : std::string();
}

std::string BackgroundManager::GetBackgroundForType(TaskSourceType source) const {
    const auto found = m_backgrounds.find(source);
    return found == m_backgrounds.end() ? std::string() : found->second;
}

// The pointers lead into the local copy of the settings, which is why the name is returned by
// value. An unknown chapter or task gives an empty string.
std::string BackgroundManager::GetFileName(const std::string& chapterID, const std::string& taskID) const {
    const auto settings = m_settings.GetDataModelCopy<ChapterGroupGameSettingsModel>();
    const ChapterGameSettingsModel* chapter = settings ? settings->Chapters.Find(chapterID) : nullptr;
    const std::string* fileName = chapter ? chapter->TaskToBackgroundMap.Find(taskID) : nullptr;
    return fileName ? *fileName : std::string();
}

std::string BackgroundManager::GetFilePath(const std::string& fileName) {
    return std::string(k_matchBackgroundPathPrefix) + "/" + fileName;
}

// The search starts at index 2, past the leading digits. In "01E02_Harbour.png" the underscore is
// at 5, so 5 - 2 = 3 characters are taken. A name with no underscore from there on, or an empty
// one, gives an empty prefix.
std::string BackgroundManager::FindEpisodePrefixFromFileName(const std::string& fileName) {
    const auto end = fileName.find('_', 2);
    return end == std::string::npos ? std::string() : fileName.substr(2, end - 2);
}

}  // namespace Velmora
