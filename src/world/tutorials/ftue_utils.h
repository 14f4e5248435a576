#pragma once

#include "story/tutorials/tutorial_progress_data_store.h"
#include "world/scene/world_builder_launch_parameters.h"
#include "world/story/story_progression_data_store.h"

namespace Velmora {

// Where a player stands in the opening: the film, the jetty by night, two levels, and then a home in the dark until the
// first tasks bring the day.
class FTUEUtils {
public:
    static constexpr const char* k_introTutorial = "000_Intro";
    static constexpr const char* k_firstDialogueTutorial = "001_DialogueIntro";
    static constexpr const char* k_homeTutorial = "006_Level2LineBomb";
    static constexpr const char* k_daytimeTask = "T[E01C01T02_MEET_THE_STAFF]";

    static bool HasPlayerSeenIntroCinematic(const TutorialProgressDataStore& tutorials) {
        return IsComplete(tutorials, k_introTutorial);
    }
    static bool HasPlayerCompletedFirstDialogueTutorial(const TutorialProgressDataStore& tutorials) {
        return IsComplete(tutorials, k_firstDialogueTutorial);
    }
    // For the scene, the day comes with the home itself; for its looks, with the task.
    static bool HasPlayerReachedDaytimeInWorldBuilder(bool sceneOnly, const TutorialProgressDataStore& tutorials,
                                                      const StoryProgressionDataStore& story);

    static WorldBuilderContentMode GetContentModeForProgress(const TutorialProgressDataStore& tutorials,
                                                             const StoryProgressionDataStore& story);
    static WorldBuilderTheme GetWorldBuilderThemeForProgress(const TutorialProgressDataStore& tutorials,
                                                             const StoryProgressionDataStore& story);

    static void ResetSession() { s_nonStandardFlow = false; }
    // For those who look at something else: home is as it will be, whatever the progress.
    static void FlagNonStandardFlow() { s_nonStandardFlow = true; }

private:
    static bool IsComplete(const TutorialProgressDataStore& tutorials, const char* tutorialID) {
        return tutorials.GetTutorialProgressModel().IsTutorialComplete(tutorialID);
    }
    static inline bool s_nonStandardFlow = false;
};

}  // namespace Velmora
