/*
 * Derives from tutorial and task progress how much of the home scene is shown and in which theme.
 * The non-standard flow skips both checks and gets the full scene by day.
 */
#include "world/tutorials/ftue_utils.h"

namespace Velmora {

// The two answers can differ: sceneOnly asks for the home tutorial, otherwise the daytime task
// must be complete. A task with no saved state counts as not reached.
bool FTUEUtils::HasPlayerReachedDaytimeInWorldBuilder(bool sceneOnly, const TutorialProgressDataStore& tutorials,
                                                      const StoryProgressionDataStore& story) {
    if (sceneOnly) return IsComplete(tutorials, k_homeTutorial);
    const TaskStateModel* task = story.GetTaskProgressModel().Tasks.TryGet(k_daytimeTask);
    return task && task->State == TaskState::Complete;
}

WorldBuilderContentMode FTUEUtils::GetContentModeForProgress(const TutorialProgressDataStore& tutorials,
                                                             const StoryProgressionDataStore& story) {
    const bool hasHome = s_nonStandardFlow || HasPlayerReachedDaytimeInWorldBuilder(true, tutorials, story);
    return hasHome ? WorldBuilderContentMode::Full : WorldBuilderContentMode::Headless;
}

// Content can be Full while the theme is still Night, as this waits for the task. Before the first
// dialogue tutorial the result is an empty first value with Night, after it Night twice.
WorldBuilderTheme FTUEUtils::GetWorldBuilderThemeForProgress(const TutorialProgressDataStore& tutorials,
                                                             const StoryProgressionDataStore& story) {
    if (s_nonStandardFlow || HasPlayerReachedDaytimeInWorldBuilder(false, tutorials, story)) return {"", "Day"};
    return {HasPlayerCompletedFirstDialogueTutorial(tutorials) ? "Night" : "", "Night"};
}

}  // namespace Velmora
