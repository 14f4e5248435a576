#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/event.h"
#include "world/story/chapter_manager.h"
#include "world/story/episode_manager.h"

namespace engine {
class SignalBus;
}

namespace Velmora {

class ISceneRemoteSettingsDataProvider;

// Where the player stands, to be shown. All numbers count from 1; 0 when there is no such place.
struct EpisodeInformation {
    int totalChapters = 0;
    int currentChapter = 0;
    int currentEpisode = 0;
    std::string episodeTitleKey = "Special";
};

// Knows where the player stands in the story, and moves on: a task completes its chapter, a chapter its episode; then
// the next one waits until the player has seen the ceremony. When nothing more is released, the story is out of
// content.
class StoryProgressionManager : public engine::Tracked {
public:
    StoryProgressionManager(ISceneRemoteSettingsDataProvider& settings, StoryProgressionDataStore& dataStore,
                            Velmora::TaskManager& taskManager, const EpisodeLibrary& episodeLibrary,
                            const ChapterLibrary& chapterLibrary, const ChapterTaskRewardsSettings& thumbnails,
                            engine::SignalBus& signalBus, IWorldContent& content,
                            const LockingGateService& lockingGates);

    engine::Event<const std::string&> OnCurrentEpisodeChangedEvent;
    engine::Event<const std::string&, const std::string&> OnCurrentChapterChangedEvent;  // old, new
    engine::Event<const std::string&> OnEndOfChapterReachedEvent;
    engine::Event<> OnOutOfContentReachedEvent;

    const std::string& CurrentEpisode() const { return m_currentEpisode; }
    const std::string& CurrentChapter() const { return m_currentChapter; }
    bool OutOfContent() const { return m_outOfContent; }
    // Everybody is told, also of an old value that is set again.
    void SetCurrentEpisode(const std::string& episode);
    void SetCurrentChapter(const std::string& chapter);
    void SetOutOfContent(bool outOfContent);

    Velmora::EpisodeManager& EpisodeManager() { return m_episodeManager; }
    Velmora::ChapterManager& ChapterManager() { return m_chapterManager; }
    Velmora::TaskManager& TaskManager() { return m_taskManager; }

    // --- progress, from 0 to 1
    float GetCurrentChapterProgress() const;
    float GetCurrentEpisodeProgress() const;
    bool IsCurrentChapterComplete() const { return GetCurrentChapterProgress() >= 1; }
    bool IsCurrentEpisodeComplete() const { return GetCurrentEpisodeProgress() >= 1; }
    EpisodeInformation GetCurrentEpisodeInformation() const;

    // --- what the player has been shown of it
    float ChapterProgressionSeenByUser = 0;
    bool ChapterCompleteSeenByUser = false;
    bool EpisodeCompleteSeenByUser = false;

    bool HasUserSeenProgression() const;
    // The chapter is complete, and its ceremony is still to come.
    bool HasChapterToEnd() const { return IsCurrentChapterComplete() && !ChapterCompleteSeenByUser && !m_outOfContent; }
    bool HasUnseenTaskProgress() const;
    bool ShouldShowEndOfChapterPopup() const { return ChapterProgressionSeenByUser >= 1; }
    bool ShouldShowEndOfEpisodePopup() const { return IsCurrentEpisodeComplete(); }
    bool IntroShownForCurrentEpisode() const;
    void SetIntroShownForCurrentEpisode();
    // He has had what was pending, and counts on from here.
    void UpdateProgressionSeenByUserToChapterProgression();
    void WriteOutSeenProgressionToDataStore();

    // --- rewards on the way through the chapter
    std::vector<ProgressRewardModel> GetRewardsForCompletionInterval(float min, float max) const;
    std::vector<std::pair<float, std::string>> GetCurrentChapterRewards() const;
    // Not had yet, on the whole way: content that changes gives none of them twice.
    std::vector<ProgressRewardModel> GetRewardsToCome() const;
    // Those of them that the progress has earned.
    std::vector<ProgressRewardModel> GetPendingRewards() const;
    bool AreRewardsPending() const { return !GetPendingRewards().empty(); }
    // Asks for an advert when the next task brings a reward that one could enlarge.
    void TryPrepareRewardAdPlacement();

    // --- what is released
    bool IsChapterReleased(const std::string& chapter) const;
    bool IsEpisodeReleased(const std::string& episode) const;
    bool IsNextChapterReleased() const;
    bool IsNextEpisodeReleased() const;
    bool MoreContentReleased() const;

    // --- moving on
    // The ceremony was shown: the first when a chapter ended, the second when its episode ended with it.
    void OnChapterCompleteSeenByUser();
    void OnEpisodeCompleteSeenByUser();
    // True when the story went on, because something new was released.
    bool CheckForNewContentAndProgressToNextChapterOrEpisode();
    bool TryProgressToNextChapter();
    bool TryProgressToNextEpisode();

    void RequestWriteProgressSaveDataToExternal(bool immediate);
    void ResetState();

private:
    void ApplyStartingProgressLevels();
    bool TryResumeUnseenEndOfChapter();
    void ChooseChapterOf(const std::string& episode);
    void TakeSeenProgressOfCurrentChapter();
    void TakeOverGivenRewards();
    void OnChapterStateChanged(const std::string& chapter, ChapterState state);
    void OnEpisodeStateChanged(const std::string& episode, EpisodeState state);
    void OnTaskStateChanged(const std::string& taskID, TaskState state);
    void LogTaskCompleted(const std::string& taskID);

    StoryProgressionDataStore& m_storyProgressionDataStore;
    Velmora::TaskManager& m_taskManager;
    const EpisodeLibrary& m_episodeLibrary;
    engine::SignalBus& m_signalBus;
    Velmora::ChapterManager m_chapterManager;
    Velmora::EpisodeManager m_episodeManager;
    std::string m_currentEpisode;
    std::string m_currentChapter;
    bool m_outOfContent = false;
};

}  // namespace Velmora
