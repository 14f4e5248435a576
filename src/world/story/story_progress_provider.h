#pragma once

#include <optional>
#include <string>

#include "engine/base/event.h"

namespace Velmora {

class EpisodeLibrary;
class StoryProgressionDataStore;

// Where the player stands in the story, in numbers that count from 1; 0 when there is no story.
struct StoryProgress {
    int EpisodeIndex = 0;
    std::string EpisodeKey;
    int ChapterIndex = 0;
    std::string ChapterKey;

    bool operator==(const StoryProgress& other) const {
        return EpisodeIndex == other.EpisodeIndex && ChapterIndex == other.ChapterIndex;
    }
};

// Tells it to everybody outside the story's own scene, from the save alone.
class StoryProgressProvider {
public:
    StoryProgressProvider(const StoryProgressionDataStore& dataStore, const EpisodeLibrary& episodeLibrary)
        : m_dataStore(dataStore), m_episodeLibrary(episodeLibrary) {}

    engine::Event<const StoryProgress&> OnStoryProgressChanged;

    const StoryProgress& GetProgress(bool update = false);
    void RefreshProgress();

private:
    StoryProgress CreateStoryProgressFromCurrentState() const;

    const StoryProgressionDataStore& m_dataStore;
    const EpisodeLibrary& m_episodeLibrary;
    std::optional<StoryProgress> m_cachedProgress;
};

}  // namespace Velmora
