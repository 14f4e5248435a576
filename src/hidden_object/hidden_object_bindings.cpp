/*
 * Registers the hidden-object services with the container in two parts. BindHiddenObject sets up
 * the level library, the replay services, the account signal and the prerequisite, and hooks into
 * startup; InstallHiddenObject, registered as an installer, adds the settings and the services
 * that load and run a level. The signal bus, prerequisite provider and startup work are fetched at
 * once, so they must be obtainable from the container beforehand.
 */
#include "hidden_object/hidden_object_bindings.h"

#include "core/utils/bind_record.h"
#include "core/utils/startup_work.h"
#include "engine/scene/scene.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/game/hog_hint_controller.h"
#include "hidden_object/replay/event_based_hog_replay_data.h"
#include "hidden_object/replay/hidden_object_level_reached_prerequisite.h"
#include "hidden_object/replay/hog_manager.h"
#include "hidden_object/ui/hog_ui_controller.h"
#include "progression/prerequisite_provider.h"

namespace Velmora::HiddenObject {

// The startup callbacks hold the container by reference, so it must outlive both steps. HOGManager
// is fetched only when a step runs, not while the bindings are being made.
void BindHiddenObject(engine::Container& container) {
    container.Get<engine::SignalBus>().Declare<HogAccountSignal>();
    auto prerequisites = std::make_unique<PrerequisiteGroup>();
    prerequisites->Add<HiddenObjectLevelReachedPrerequisite>(PrerequisiteType::HiddenObjectMasteryLevel);
    container.Get<PrerequisiteProvider>().AddProvider(std::move(prerequisites));
    container.Single<HOGLevelLibrary>();
    container.Single<HOGManager>();
    container.Single<EventBasedHOGReplayDataProvider>();
    // The save may know more lists of levels, also that of a player who takes over later.
    for (const char* step : {"InitSystemsPostPlayerSaveLoadedPreSocial", "InitSystemsPostPlayerSaveLoaded"})
        container.Get<StartupWork>().CallAt(step, [&container] { container.Get<HOGManager>().ResetLibrary(); });
}

namespace {

void InstallHiddenObject(engine::Container& container) {
    BindRecord<HiddenObjectGameSettings>(container, HiddenObjectGameSettings::k_path);
    container.Single<LevelLoadingDataRetrievalService>();
    container.Single<HiddenObjectGameplayDataLoader>();
    container.Single<HiddenObjectLevelLoader>();
    container.Single<HiddenObjectCameraInputController>();
    container.Single<HOGHintController>();
    container.Single<HiddenObjectGameController>();
}
REGISTER_INSTALLER(HiddenObject, InstallHiddenObject);

}  // namespace

}  // namespace Velmora::HiddenObject
