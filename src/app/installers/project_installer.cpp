#include "app/installers/project_installer.h"

#include "app/startup/asset_manifest_loader.h"
#include "app/startup/backend_configuration.h"
#include "app/startup/initialisation_controller.h"
#include "app/startup/loading_hint_provider.h"
#include "app/startup/navigation_context.h"
#include "app/startup/scene_context_resolver.h"
#include "app/startup/signals.h"
#include "app/startup/startup_progress.h"
#include "content/content_bindings.h"
#include "content/view/engine_assets.h"
#include "core/audio/audio_dispatcher.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/audio/middleware_audio_service.h"
#include "core/audio/multiple_audio_trigger_dispatcher.h"
#include "core/finder/object_finder_system.h"
#include "core/input/gesture_service.h"
#include "core/persistence/serialization/progress_model_registrar.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/popups/screen_covering_service.h"
#include "core/scenes/scene_loading_service.h"
#include "core/services/event_notifier.h"
#include "core/services/user_properties_signal.h"
#include "core/utils/bind_record.h"
#include "economy/economy_bindings.h"
#include "engine/base/preferences.h"
#include "match3/game/match3_bindings.h"
#include "progression/progression_bindings.h"
#include "services/localisation/localisation_manager.h"
#include "ui/ui_bindings.h"

namespace Velmora {

namespace {

using engine::Container;

// A component that lives on an object of its own; the scene owns it, the container only hands it out.
template <class T>
void BindCreated(Container& container) {
    container.Instance(T::Create());
}

void BindCore(Container& container) {
    container.Single<engine::Preferences>([](Container&) {
        return std::make_unique<engine::Preferences>(engine::Folders::Persistent() / "Preferences.json");
    });
    container.Single<engine::SignalBus>([](Container&) { return std::make_unique<engine::SignalBus>(); });
    BindRecord<SceneSettings>(container, "Settings/SceneSettings");
    BindRecord<TransitionViewSettings>(container, "Settings/TransitionViewSettings");
    container.Single<EventNotifier>();
    BindCreated<UpdateController>(container);
    container.Single<InputService>().AtStart();
    container.Single<GestureService>().AtStart();
    container.Single<ObjectFinderSystem>();
    container.Single<MiddlewareAudioService>([](Container&) { return std::make_unique<MiddlewareAudioService>(); })
        .As<IAudioService>();
    container.Single<AudioDispatcher>();
    container.Single<MultipleAudioTriggerDispatcher>();
    BindRecord<BackgroundMusicDispatcher::Settings>(container, BackgroundMusicDispatcher::Settings::k_path);
    container.Single<BackgroundMusicDispatcher>();
    container.Single<ScreenCoveringService>();
    BindCreated<SceneLoadingService>(container);
    container.Single<LoadingHintProvider>().As<ILoadingHintProvider>();
    BindCreated<TransitionService>(container);
}

void BindPlayersState(Container& container) {
    container.Single<SerializationService>();
    container.Single<PlayerStateController>();
    container.Single<GameDataModelProvider>();
    container.Single<ProgressModelRegistrar>().AtStart();
    container.Single<PlayerPrefsUtils>();
    container.Single<RemoteSettingsService>([](Container&) { return std::make_unique<RemoteSettingsService>(); });
    container.Single<GlobalRemoteSettingsProvider>();
    container.Single<GdprService>();
    container.Single<Core::Localisation::LocalisationManager>(
        [](Container&) { return std::make_unique<Core::Localisation::LocalisationManager>(); });
}

void BindStartup(Container& container) {
    container.Single<AssetManifestLoader>();
    BindRecord<Core::Context::NavigationContextNames>(container, "Settings/NavigationContext");
    container.Single<Core::Context::KZRContextListener>().AtStart();
    container.Single<Core::Utils::SceneContextResolver>();
    container.Single<Launcher::GMConfigurationKZR>().As<Launcher::IGMConfigProvider>();
    container.Single<Core::Initialisation::TaskSequencer>();
    container.Single<Core::Initialisation::InitialisationController>();
    container.Single<Core::Initialisation::StartupProgress>().As<UI::IStartupProgress>();
}

void DeclareSignals(engine::SignalBus& bus) {
    using namespace Core::Analytics::Signals;
    bus.Declare<AppLaunchedSignal>();
    bus.Declare<AppClosedSignal>();
    bus.Declare<AppPausedSignal>();
    bus.Declare<AppResumedSignal>();
    bus.Declare<GdprPopupShownSignal>();
    bus.Declare<UserPropertiesSignal>();
}

}  // namespace

void InstallProject(Container& container) {
    BindCore(container);
    BindPlayersState(container);
    Content::BindContent(container);
    BindProgression(container);
    BindEconomy(container);
    UI::BindUI(container);
    MatchThree::BindMatchThree(container);
    BindStartup(container);
    DeclareSignals(container.Get<engine::SignalBus>());
}

}  // namespace Velmora
