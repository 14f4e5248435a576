/*
 * Binds the services behind the home scene and its hub in two groups. BindHomeScene is registered
 * as the installer named WorldBuilder; BindHub takes whatever container its caller gives it, and
 * also hangs two jobs onto named steps of the startup work. The bindings are single instances, so
 * parts that take each other by reference share the same state.
 */
#include "world/ui/hub_bindings.h"

#include "core/utils/bind_record.h"
#include "core/utils/startup_work.h"
#include "engine/scene/scene.h"
#include "hidden_object/replay/event_based_hog_replay_data.h"
#include "hidden_object/replay/hog_manager.h"
#include "match3/game/match_level_difficulty_breaker_provider.h"
#include "match3/levels/level_library.h"
#include "progression/prerequisites_service.h"
#include "world/cases/case_data_service.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"
#include "world/model/world_builder_library_provider.h"
#include "world/scene/world_builder_launch_parameters.h"
#include "world/scene/world_builder_scene_parameters.h"
#include "world/scene/world_builder_settings.h"
#include "world/scene/world_builder_start_order.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_data_check.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/background_manager.h"
#include "world/ui/cache_ad_listener.h"
#include "world/ui/cross_feature/replay_pastime.h"
#include "world/ui/cross_feature/story_pastime.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"
#include "world/ui/home_tasks.h"
#include "world/ui/lesson_moment.h"
#include "world/ui/scene_entry.h"
#include "world/ui/tasks/chapter_ceremonies.h"
#include "world/ui/tasks/progress_rewards.h"
#include "world/ui/world_builder_actions_player.h"
#include "world/ui/world_builder_scene_controller.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

// What lives as long as a visit. The world, its data and whatever else belongs to home is bound by the parts that bring
// it; those that must be made in a certain order say so (world/scene/world_builder_start_order.h).
void BindHomeScene(engine::Container& container) {
    container.Single<SceneRemoteSettingsDataProvider>().As<ISceneRemoteSettingsDataProvider>().AtStart().Order(
        WorldBuilderStartOrder::k_remoteSettings);
    BindRecord<WorldBuilderSettings>(container, WorldBuilderSettings::k_path);
    container.Single<WorldBuilderSceneParamProvider>();
    container.Single<WorldBuilderTaskController>();
    // Bound under an interface as well, while HomeTasks takes the class itself.
    container.Single<WorldBuilderUIController>().As<IWorldBuilderUI>();
    container.Single<WorldBuilderSceneController>().As<IWorldBuilderScene>();
    // GoToMatchThreeUIAction resets this one when a level starts, so whoever lines up entry tasks
    // has to share it.
    container.Single<SceneEntrySequencer>();
    container.Single<LessonMoment>().AtStart();
    container.Single<SceneEntry>();
    container.Single<GoToMatchThreeUIAction>();
    container.Single<MatchThree::MatchDifficultyProvider>();
    container.Single<LevelPopupLauncher>();
    container.Single<WorldBuilderActionsPlayer>();
    container.Single<CacheAdListener>().AtStart();
    container.Single<ProgressRewards>();
    container.Single<WorldObjectRewardCeremony>();
    container.Single<ChapterCeremonies>();
    // Made at once, because its constructor subscribes to the task list and task events; made on
    // demand it would miss those raised before.
    container.Single<HomeTasks>().AtStart();
}
// BindHomeScene is local to this file, so this registration is the way by which it is reached.
REGISTER_INSTALLER(WorldBuilder, BindHomeScene);

}  // namespace

void BindHub(engine::Container& container) {
    container.Single<ReplayPastime>();
    container.Single<StoryPastime>();
    container.Single<WorldBuilderLaunchParametersProvider>();
    container.Single<BackgroundManager>().As<MatchThree::IStoryBackgrounds>().AtStart();
    // Init waits for its step in the startup work instead of running while things are being bound.
    // The container is held by reference and must outlive that work.
    container.Get<StartupWork>().CallAt("InitBackgroundManager",
                                        [&container] { container.Get<BackgroundManager>().Init(); });
    container.Get<StartupWork>().CallAt("InitSystemsPostPlayerSaveLoaded", [&container] {
        // Teaches the check which match level ids exist: an id is known when the library has a
        // description for it. The library is fetched at each question, so it needn't be ready when
        // this is set up.
        container.Get<StoryDataCheck>().Know(NamedThing::MatchLevel, [&container](const std::string& id) {
            return container.Get<MatchThree::LevelLibrary>().GetLevelDescription(id) != nullptr;
        });
    });
}

}  // namespace Velmora
