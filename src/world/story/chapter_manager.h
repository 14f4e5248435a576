#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/ordered_map.h"
#include "world/story/chapter_settings.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

class IWorldContent;
class LockingGateService;
class StoryProgressionDataStore;
class TaskManager;

// Answers what is asked about chapters, keeps their states, and brings in the tasks of the one that is played.
// Unknown ids give what their answer says, never an error.
class ChapterManager {
public:
    ChapterManager(TaskManager& taskManager, const EpisodeLibrary& episodeLibrary, const ChapterLibrary& chapterLibrary,
                   const ChapterTaskRewardsSettings& thumbnails, ChapterGroupGameSettingsModel settings,
                   StoryProgressionDataStore& dataStore, IWorldContent& content, const LockingGateService& lockingGates)
        : m_taskManager(taskManager),
          m_episodeLibrary(episodeLibrary),
          m_chapterLibrary(chapterLibrary),
          m_thumbnails(thumbnails),
          m_settings(std::move(settings)),
          m_dataStore(dataStore),
          m_content(content),
          m_lockingGates(lockingGates) {}

    engine::Event<const std::string&, ChapterState> OnChapterStateChangedEvent;
    // Its tasks were brought in; tutorials bring theirs now.
    engine::Event<const std::string&> OnChapterActivatedEvent;

    ChapterState GetChapterState(const std::string& chapter) const;
    void SetChapterState(const std::string& chapter, ChapterState state);
    // The key of a chapter's record in the save, with the episode that it belongs to: "E01-E01C02".
    std::string GetModelKey(const std::string& chapter) const;

    // The part of its tasks that is complete, from 0 to 1.
    float GetTaskProgressWithinChapter(const std::string& chapter) const;
    bool IsChapterComplete(const std::string& chapter) const { return GetTaskProgressWithinChapter(chapter) >= 1; }
    // How far one task takes the player. 0 unless the chapter is active.
    float GetTaskIncrementForActiveChapter(const std::string& chapter) const;
    // Released: no gate holds it back.
    bool IsChapterUnlocked(const std::string& chapter) const;

    // --- rewards on the way
    // Their ids are the same for ever, and no other chapter has them.
    std::vector<ProgressRewardModel> GetProgressRewardsForChapter(const std::string& chapter) const;
    // Those above min, up to max.
    std::vector<ProgressRewardModel> GetRewardsForCompletionInterval(const std::string& chapter, float min,
                                                                     float max) const;
    // Where each reward stands on the way, and the template that marks it; empty when there is none.
    std::vector<std::pair<float, std::string>> GetChapterRewardThumbnails(const std::string& chapter) const;

    // --- tasks
    std::vector<std::string> GetTaskListFromChapter(const std::string& chapter) const;
    void AddActiveChapter(const std::string& chapter);
    void RemoveActiveChapter(const std::string& chapter);
    // The old chapter ends, if all its tasks are complete, and the new one begins.
    void OnCurrentChapterChanged(const std::string& oldChapter, const std::string& newChapter);

private:
    const ChapterGameSettingsModel* SettingsOf(const std::string& chapter) const {
        return m_settings.Chapters.Find(chapter);
    }

    TaskManager& m_taskManager;
    const EpisodeLibrary& m_episodeLibrary;
    const ChapterLibrary& m_chapterLibrary;
    const ChapterTaskRewardsSettings& m_thumbnails;
    ChapterGroupGameSettingsModel m_settings;
    StoryProgressionDataStore& m_dataStore;
    IWorldContent& m_content;
    const LockingGateService& m_lockingGates;
    engine::OrderedMap<std::string, std::vector<std::string>> m_activeChapters;  // with their tasks
};

}  // namespace Velmora
