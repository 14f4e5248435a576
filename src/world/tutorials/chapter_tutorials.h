#pragma once

#include "core/utils/event_notifier.h"
#include "story/tutorials/tutorial_controller.h"
#include "world/story/story_progress_provider.h"

namespace Velmora {

class StoryProgressionDataStore;

// Brings in the tutorials of the chapter that the player is in, and keeps the opening from those who have it behind
// them, whatever way they came there. It also tells the home scene how much of it there is to see yet.
class ChapterTutorials : public engine::Tracked {
public:
    ChapterTutorials(engine::Container& container, Tutorial::TutorialController& controller,
                     const Tutorial::TutorialLibraryLoader& loader, StoryProgressProvider& storyProgress,
                     const StoryProgressionDataStore& story, const TutorialProgressDataStore& progress,
                     GameDataModelProvider& models, EventNotifier& eventNotifier);
    // When the player's save is there.
    void Begin();

private:
    static constexpr int k_levelsOfOpening = 2;

    void Load(const StoryProgress& progress);
    void CompleteOpeningForOldHands();
    void OnSceneLoadStarted(const std::string& scene);

    engine::Container& m_container;
    Tutorial::TutorialController& m_controller;
    const Tutorial::TutorialLibraryLoader& m_loader;
    StoryProgressProvider& m_storyProgress;
    const StoryProgressionDataStore& m_story;
    const TutorialProgressDataStore& m_progress;
    GameDataModelProvider& m_models;
};

}  // namespace Velmora
