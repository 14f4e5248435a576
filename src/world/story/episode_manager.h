#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

class ChapterManager;
class StoryProgressionDataStore;

// Answers what is asked about episodes, and keeps their states. Unknown ids give what their answer says, never an
// error.
class EpisodeManager {
public:
    EpisodeManager(const ChapterManager& chapterManager, const EpisodeLibrary& episodeLibrary,
                   StoryProgressionDataStore& dataStore)
        : m_chapterManager(chapterManager), m_episodeLibrary(episodeLibrary), m_dataStore(dataStore) {}

    engine::Event<const std::string&, EpisodeState> OnEpisodeStateChangedEvent;

    const EpisodeLibrary& Library() const { return m_episodeLibrary; }
    bool DoesEpisodeExist(const std::string& episode) const { return m_episodeLibrary.DoesEpisodeExist(episode); }

    EpisodeState GetEpisodeState(const std::string& episode) const;
    void SetEpisodeState(const std::string& episode, EpisodeState state);
    bool IsEpisodeStateToDoOrNew(const std::string& episode) const {
        return GetEpisodeState(episode) == EpisodeState::ToDo;
    }
    int GetNumCompletedEpisodes() const;

    // The part of its chapters that is complete, from 0 to 1.
    float GetChapterProgressWithinEpisode(const std::string& episode) const;
    bool IsEpisodeComplete(const std::string& episode) const { return GetChapterProgressWithinEpisode(episode) >= 1; }

    bool IsChapterInEpisode(const std::string& chapter, const std::string& episode) const;
    // None, with a warning, for an unknown episode.
    const std::vector<std::string>* TryGetChapterListFromEpisode(const std::string& episode) const;
    std::optional<std::string> TryGetFirstChapterInEpisode(const std::string& episode) const;
    // None, with a warning, after the last one.
    std::optional<std::string> TryGetNextChapterInEpisode(const std::string& episode,
                                                          const std::string& oldChapter) const;
    // All three look from the story's beginning.
    std::optional<std::string> TryGetNextIncompleteEpisode() const;
    std::optional<std::string> TryGetFirstInProgressEpisode() const;
    std::optional<std::string> TryGetFirstUnusedEpisode() const;
    // Empty for an unknown episode.
    std::string GetEpisodeTitle(const std::string& episode) const;

    void SetLastEpisodeIntroShown(const std::string& episode);
    std::string GetLastEpisodeIntroShown() const;

private:
    const ChapterManager& m_chapterManager;
    const EpisodeLibrary& m_episodeLibrary;
    StoryProgressionDataStore& m_dataStore;
};

}  // namespace Velmora
