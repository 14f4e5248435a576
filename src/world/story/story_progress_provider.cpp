/*
 * Derives the player's place in the story from saved completion states: the episode library gives
 * the order, the data store says what is complete. The result is cached and recomputed on each
 * chapter signal, on request or at first use. Listeners are told on the first result and whenever
 * an index differs from the cached one.
 */
#include "world/story/story_progress_provider.h"

#include <vector>

#include "world/story/episode_libraries.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/story_signals.h"

namespace Velmora {

namespace {

// The place, counted from 1, of the first that isn't complete; the last one when all are. 0 without any.
template <class IsComplete>
int FirstOpen(const std::vector<std::string>& ids, IsComplete isComplete) {
    // With three ids of which only the first is complete, the count stops at 2; with all three
    // complete it runs out at 3.
    int index = 0;
    for (const std::string& id : ids) {
        ++index;
        if (!isComplete(id)) break;
    }
    return index;
}

}  // namespace

StoryProgressProvider::StoryProgressProvider(const StoryProgressionDataStore& dataStore,
                                             const EpisodeLibrary& episodeLibrary, engine::SignalBus& signalBus)
    : m_dataStore(dataStore), m_episodeLibrary(episodeLibrary) {
    signalBus.Subscribe<CurrentChapterSignal>(this, [this](const CurrentChapterSignal&) { RefreshProgress(); });
}

const StoryProgress& StoryProgressProvider::GetProgress(bool update) {
    // An empty cache is filled here before it is dereferenced, so even a plain read can raise the
    // change event.
    if (update || !m_cachedProgress) RefreshProgress();
    return *m_cachedProgress;
}

void StoryProgressProvider::RefreshProgress() {
    StoryProgress progress = CreateStoryProgressFromCurrentState();
    const bool hasChanged = !m_cachedProgress || !(*m_cachedProgress == progress);
    // Stored before the event, so that a listener calling GetProgress already gets the new place.
    m_cachedProgress = std::move(progress);
    if (hasChanged) OnStoryProgressChanged(*m_cachedProgress);
}

StoryProgress StoryProgressProvider::CreateStoryProgressFromCurrentState() const {
    const auto& episodes = m_dataStore.GetEpisodeProgressModel().Episodes;
    const auto& chapters = m_dataStore.GetChapterProgressModel().Chapters;
    StoryProgress progress;
    progress.EpisodeIndex = FirstOpen(m_episodeLibrary.Identifiers(), [&episodes](const std::string& id) {
        // An episode without a saved entry counts as not complete.
        const auto* episode = episodes.TryGet(id);
        return episode && episode->State == EpisodeState::Complete;
    });
    if (progress.EpisodeIndex == 0) return progress;
    // The library counts from 0, so place 2 is its index 1.
    progress.EpisodeKey = *m_episodeLibrary.TryGetEpisodeByIndex(progress.EpisodeIndex - 1);

    const auto& chapterIDs = m_episodeLibrary.TryGetEpisodeDescription(progress.EpisodeKey)->chapterIDList;
    progress.ChapterIndex = FirstOpen(chapterIDs, [&](const std::string& id) {
        // Chapter states are saved under both ids: episode "A" and chapter "3" give "A-3".
        const auto* chapter = chapters.TryGet(progress.EpisodeKey + "-" + id);
        return chapter && chapter->State == ChapterState::Complete;
    });
    if (progress.ChapterIndex > 0) {
        progress.ChapterKey = chapterIDs[static_cast<std::size_t>(progress.ChapterIndex - 1)];
    }
    return progress;
}

}  // namespace Velmora
