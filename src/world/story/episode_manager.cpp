/*
 * Answers questions about episodes from two sources: the library gives their order and chapters,
 * the save their states. Progress inside an episode is counted through ChapterManager, but it
 * never moves the episode's own state: a caller that sees the last chapter completed has to call
 * SetEpisodeState. The searches for a next episode go in story order and give nothing when no
 * episode fits.
 */
#include "world/story/episode_manager.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "world/story/chapter_manager.h"
#include "world/story/story_progression_data_store.h"

namespace Velmora {

EpisodeState EpisodeManager::GetEpisodeState(const std::string& episode) const {
    // An episode without a record is one that nobody has set a state for, and reading it creates
    // none.
    const EpisodeStateModel* record = m_dataStore.GetEpisodeProgressModel().Episodes.TryGet(episode);
    return record ? record->State : EpisodeState::ToDo;
}

void EpisodeManager::SetEpisodeState(const std::string& episode, EpisodeState state) {
    auto& episodes = m_dataStore.GetEpisodeProgressModel().Episodes;
    EpisodeStateModel* record = episodes.TryGet(episode);
    // The record is made at the first change of state, for whatever id is given; the library isn't
    // asked whether it knows the episode.
    if (!record) record = &episodes.Add(EpisodeStateModel(episode));
    record->State = state;
    OnEpisodeStateChangedEvent(episode, state);
}

int EpisodeManager::GetNumCompletedEpisodes() const {
    // Goes through the library and not through the save, so a record of an episode that the
    // settings no longer list isn't counted.
    return static_cast<int>(std::ranges::count_if(m_episodeLibrary.Identifiers(), [this](const std::string& episode) {
        return GetEpisodeState(episode) == EpisodeState::Complete;
    }));
}

float EpisodeManager::GetChapterProgressWithinEpisode(const std::string& episode) const {
    const EpisodeDescription* description = m_episodeLibrary.TryGetEpisodeDescription(episode);
    if (!description) return 0;
    const EpisodeState state = GetEpisodeState(episode);
    // Only an episode in progress is counted chapter by chapter. A complete one stays at 1 even if
    // chapters are added to it later.
    if (state != EpisodeState::InProgress) return state == EpisodeState::Complete ? 1 : 0;
    const auto& chapters = description->chapterIDList;
    if (chapters.empty()) return 0;
    const auto complete = std::ranges::count_if(
        chapters, [this](const std::string& chapter) { return m_chapterManager.IsChapterComplete(chapter); });
    // Only whole chapters count: with one of four complete and the second half done, this is 0.25.
    return static_cast<float>(complete) / static_cast<float>(chapters.size());
}

bool EpisodeManager::IsChapterInEpisode(const std::string& chapter, const std::string& episode) const {
    return m_episodeLibrary.GetIndexOfChapterInEpisode(chapter, episode) >= 0;
}

const std::vector<std::string>* EpisodeManager::TryGetChapterListFromEpisode(const std::string& episode) const {
    // The list belongs to the library, so the pointer must not outlive it. An unknown episode
    // gives null and a warning.
    if (const auto* description = m_episodeLibrary.TryGetEpisodeDescription(episode))
        return &description->chapterIDList;
    LogUtils::WarningLog("Warning: " + episode + " does not exist in library");
    return nullptr;
}

std::optional<std::string> EpisodeManager::TryGetFirstChapterInEpisode(const std::string& episode) const {
    // Asks the library directly, so an unknown episode gives nothing without the warning that
    // TryGetChapterListFromEpisode would write.
    const auto* description = m_episodeLibrary.TryGetEpisodeDescription(episode);
    if (!description || description->chapterIDList.empty()) return std::nullopt;
    return description->chapterIDList.front();
}

std::optional<std::string> EpisodeManager::TryGetNextChapterInEpisode(const std::string& episode,
                                                                      const std::string& oldChapter) const {
    const auto* chapters = TryGetChapterListFromEpisode(episode);
    if (!chapters) return std::nullopt;
    const auto old = std::ranges::find(*chapters, oldChapter);
    if (old == chapters->end()) {
        LogUtils::WarningLog("Warning: " + oldChapter + " does not exist in episode " + episode);
        return std::nullopt;
    }
    // The end of the episode is an expected answer and isn't logged: among C01, C02 and C03, C02
    // leads to C03 and C03 to nothing. The check above has to come first, as stepping on from
    // end() is undefined.
    if (std::next(old) == chapters->end()) return std::nullopt;
    return *std::next(old);
}

std::optional<std::string> EpisodeManager::TryGetNextIncompleteEpisode() const {
    return m_episodeLibrary.TryGetFirstEpisodeIDWithCondition(
        [this](const std::string& episode) { return !IsEpisodeComplete(episode); });
}

std::optional<std::string> EpisodeManager::TryGetFirstInProgressEpisode() const {
    return m_episodeLibrary.TryGetFirstEpisodeIDWithCondition(
        [this](const std::string& episode) { return GetEpisodeState(episode) == EpisodeState::InProgress; });
}

std::optional<std::string> EpisodeManager::TryGetFirstUnusedEpisode() const {
    return m_episodeLibrary.TryGetFirstEpisodeIDWithCondition(
        [this](const std::string& episode) { return IsEpisodeStateToDoOrNew(episode); });
}

std::string EpisodeManager::GetEpisodeTitle(const std::string& episode) const {
    const auto* description = m_episodeLibrary.TryGetEpisodeDescription(episode);
    // An empty title means that the episode is unknown or has none.
    return description ? description->title : std::string();
}

void EpisodeManager::SetLastEpisodeIntroShown(const std::string& episode) {
    // One value for the whole story: each call replaces the one before, and no event is raised.
    m_dataStore.GetEpisodeProgressModel().LastEpisodeIntroShown = episode;
}

std::string EpisodeManager::GetLastEpisodeIntroShown() const {
    return m_dataStore.GetEpisodeProgressModel().LastEpisodeIntroShown;
}

}  // namespace Velmora
