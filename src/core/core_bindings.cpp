/*
 * Tells the container how to provide the services of the core and the settings they read. Single
 * describes a service by its type or by a function that makes it, BindRecord ties a settings type
 * to its path, and BindCreated hands over a component that exists already. One further object
 * passes the frame on to the services kept in the ServiceManager.
 */
#include "core/core_bindings.h"

#include "core/audio/audio_dispatcher.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/audio/middleware_audio_service.h"
#include "core/audio/multiple_audio_trigger_dispatcher.h"
#include "core/finder/object_finder_system.h"
#include "core/input/gesture_service.h"
#include "core/popups/screen_covering_service.h"
#include "core/scenes/scene_loading_service.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "core/scenes/world_builder_session_state.h"
#include "core/services/service_manager.h"
#include "core/utils/bind_record.h"
#include "core/utils/event_notifier.h"
#include "engine/base/frame_time.h"
#include "engine/base/signal_bus.h"

namespace Velmora {

using engine::Container;

namespace {

// A component that lives on an object of its own; the scene owns it, the container only hands it out.
template <class T>
void BindCreated(Container& container) {
    // Create runs right here, during binding, not when the service is first asked for.
    container.Instance(T::Create());
}

// Hands the frame on to services that were made by hand, beside the container. All others are IUpdatable.
class HandMadeServices : public engine::IUpdatable {
public:
    // Ties the end of the hand-made services to that of this object.
    ~HandMadeServices() override { Core::Services::ServiceManager::Clear(); }
    void Update() override { Core::Services::ServiceManager::Update(engine::Time::Delta()); }
};

}  // namespace

void BindCore(Container& container) {
    container.Single<engine::SignalBus>([](Container&) { return std::make_unique<engine::SignalBus>(); });
    BindRecord<SceneSettings>(container, "Settings/SceneSettings");
    container.Single<EventNotifier>();
    BindCreated<UpdateController>(container);
    // Its work lies in Update and the destructor rather than in calls from others, hence AtStart.
    container.Single<HandMadeServices>().AtStart();
    container.Single<InputService>().AtStart();
    container.Single<GestureService>().AtStart();
    container.Single<ObjectFinderSystem>();
    // Made through a function that passes no settings, so the constructor takes the game's own
    // record.
    container.Single<MiddlewareAudioService>([](Container&) { return std::make_unique<MiddlewareAudioService>(); })
        .As<IAudioService>();
    container.Single<AudioDispatcher>();
    container.Single<MultipleAudioTriggerDispatcher>();
    // BackgroundMusicDispatcher keeps a pointer to these settings, so they have to live as long as
    // it does.
    BindRecord<BackgroundMusicDispatcher::Settings>(container, BackgroundMusicDispatcher::Settings::k_path);
    container.Single<BackgroundMusicDispatcher>();
    container.Single<ScreenCoveringService>();
    BindCreated<SceneLoadingService>(container);
    BindCreated<TransitionService>(container);
    container.Single<WorldBuilderSessionState>();
}

}  // namespace Velmora
