/*
 * Keeps the tutorial controller's library in step with the story's chapter, marks the opening
 * tutorials complete for players who are past them, and sets the home scene's launch parameters
 * when its loading starts. The constructor subscribes to the events that drive this later on;
 * Begin does the first round by hand. What is marked complete here also decides how the home scene
 * is launched.
 */
#include "world/tutorials/chapter_tutorials.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/scene_loading_service.h"
#include "core/scenes/scene_settings.h"
#include "core/utils/log_utils.h"
#include "world/tutorials/ftue_utils.h"

namespace Velmora {

ChapterTutorials::ChapterTutorials(engine::Container& container, Tutorial::TutorialController& controller,
                                   const Tutorial::TutorialLibraryLoader& loader, StoryProgressProvider& storyProgress,
                                   const StoryProgressionDataStore& story, const TutorialProgressDataStore& progress,
                                   GameDataModelProvider& models, EventNotifier& eventNotifier)
    : m_container(container),
      m_controller(controller),
      m_loader(loader),
      m_storyProgress(storyProgress),
      m_story(story),
      m_progress(progress),
      m_models(models) {
    storyProgress.OnStoryProgressChanged.Add(this, &ChapterTutorials::Load);
    SceneLoadingService::OnSceneLoadStarted().Add(this, &ChapterTutorials::OnSceneLoadStarted);
    eventNotifier.AddListener(this, [this](const EventNotifierArgs& args) {
        if (args.EventID == "OnMatchGameLevelProgressUpdated") CompleteOpeningForOldHands();
    });
}

// The opening is settled before the library is loaded, so the chapter's tutorials come in with
// those marks already set.
void ChapterTutorials::Begin() {
    FTUEUtils::ResetSession();
    CompleteOpeningForOldHands();
    Load(m_storyProgress.GetProgress(true));
}

void ChapterTutorials::Load(const StoryProgress& progress) {
    const Tutorial::TutorialLibrary* library = m_controller.Library();
    // Progress can change many times within a chapter; the library is replaced only when the
    // episode or chapter differs.
    if (library && library->IsLibraryFor(progress.EpisodeKey, progress.ChapterKey)) return;
    // If loading throws, SetTutorialLibrary isn't reached and the controller keeps what it had.
    // The check above then still fails for this chapter, so the next change of progress tries
    // again.
    try {
        m_controller.SetTutorialLibrary(m_loader.Load(progress.EpisodeKey, progress.ChapterKey, true));
    } catch (const std::exception& error) {
        // Those that there are go on.
        LogUtils::ExceptionLog(error, "The tutorials of " + progress.ChapterKey);
    }
}

// Runs at Begin and after each match level update. With a limit of 2, a level index of 2 changes
// nothing and 3 is the first that counts. Once the home tutorial is complete it returns early, so
// the marks are written and saved just once.
void ChapterTutorials::CompleteOpeningForOldHands() {
    const auto& levels = m_models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    if (levels.CurrentLevelIndex <= k_levelsOfOpening ||
        FTUEUtils::HasPlayerReachedDaytimeInWorldBuilder(true, m_progress, m_story))
        return;
    for (const char* tutorialID :
         {FTUEUtils::k_introTutorial, FTUEUtils::k_firstDialogueTutorial, FTUEUtils::k_homeTutorial})
        m_progress.GetTutorialProgressModel().MarkTutorialComplete(tutorialID);
    m_progress.Save();
}

void ChapterTutorials::OnSceneLoadStarted(const std::string& scene) {
    auto* launch = m_container.Find<WorldBuilderLaunchParametersProvider>();
    // Other scenes leave the launch parameters as they are, and without a provider there is
    // nothing to set.
    if (!launch || scene != m_container.Get<SceneSettings>().worldBuilderScene) return;
    launch->SetActiveParameters({FTUEUtils::GetContentModeForProgress(m_progress, m_story),
                                 FTUEUtils::GetWorldBuilderThemeForProgress(m_progress, m_story)});
}

}  // namespace Velmora
