#pragma once

#include <optional>
#include <string>

#include "engine/base/event.h"
#include "engine/base/signal_bus.h"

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

// Tells it to everybody outside the story's own scene, from the save alone, and anew with each chapter that begins.
class StoryProgressProvider : public engine::Tracked {
public:
    StoryProgressProvider(const StoryProgressionDataStore& dataStore, const EpisodeLibrary& episodeLibrary,
                          engine::SignalBus& signalBus);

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
