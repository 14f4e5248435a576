#include "app/startup/startup_bindings.h"

#include "app/startup/app_lifecycle.h"
#include "app/startup/asset_manifest_loader.h"
#include "app/startup/backend_configuration.h"
#include "app/startup/initialisation_controller.h"
#include "app/startup/loading_hint_provider.h"
#include "app/startup/navigation_context.h"
#include "app/startup/scene_context_resolver.h"
#include "app/startup/signals.h"
#include "app/startup/startup_progress.h"
#include "core/audio/audio_service.h"
#include "core/persistence/player_prefs_utils.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "core/services/user_properties_signal.h"
#include "core/utils/bind_record.h"
#include "engine/base/signal_bus.h"
#include "match3/levels/level_menu.h"
#include "services/consent/gdpr_service.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora::Core::Initialisation {

using engine::Container;
using namespace Analytics::Signals;

namespace {

void SetSavedPreferences(Container& container) {
    auto& audio = container.Get<IAudioService>();
    const auto& preferences = container.Get<PlayerPrefsUtils>();
    if (const auto isMuted = preferences.TryGetPlayerBool("muteBGM")) audio.MuteGroup(NamedAudioGroup::Music, *isMuted);
    if (const auto isMuted = preferences.TryGetPlayerBool("muteSFX")) {
        // All groups that the sound switch of the settings stands for.
        audio.MuteGroups({NamedAudioGroup::Dialog, NamedAudioGroup::Cinematic, NamedAudioGroup::Sfx,
                          NamedAudioGroup::CaseBrowser, NamedAudioGroup::Renovation},
                         *isMuted);
    }
}

void ConfirmGdpr(Container& container) {
    auto& controller = container.Get<InitialisationController>();
    if (controller.IsForDevelopers() || container.Get<GdprService>().GetTermsAndPolicyConsent()) {
        controller.TaskSequencer().TryComplete(InitialisationController::k_initPhaseGdprConfirmComplete);
        return;
    }
    const SceneSettings& scenes = container.Get<SceneSettings>();
    container.Get<TransitionService>().StartTransition({.targetScene = scenes.gdprScene, .duration = 0});
}

void SetLifecycleSignalTriggers(Container& container) {
    auto& signals = container.Get<engine::SignalBus>();
    signals.Fire(AppLaunchedSignal{});
    // A later start finds them in place.
    auto& lifecycle = AppLifecycle::AppLifecycle::GetInstance();
    auto& owner = container.Get<InitialisationController>();
    lifecycle.OnApplicationWillQuit.RemoveAll(&owner);
    lifecycle.OnApplicationPaused.RemoveAll(&owner);
    lifecycle.OnApplicationResumed.RemoveAll(&owner);
    lifecycle.OnApplicationWillQuit.Add(&owner, [&signals] { signals.Fire(AppClosedSignal{}); });
    lifecycle.OnApplicationPaused.Add(&owner, [&signals] { signals.Fire(AppPausedSignal{}); });
    lifecycle.OnApplicationResumed.Add(&owner, [&signals] { signals.Fire(AppResumedSignal{}); });
}

void SetGameSettingsUserProperties(Container& container) {
    const auto& consent = container.Get<GdprService>();
    const auto& audio = container.Get<IAudioService>();
    container.Get<engine::SignalBus>().Fire(UserPropertiesSignal{{
        {"app_language", container.Get<Localisation::LocalisationManager>().CurrentLanguage()->LanguageCode},
        {"gdpr_ads_allowed", consent.GetTargetedAdsConsentGiven()},
        {"gdpr_pushnotification_allowed", consent.GetPushNotificationsConsentGiven()},
        {"gdpr_targeting_allowed", consent.GetTargetedSalesConsentGiven()},
        {"music_status", !audio.IsGroupMuted(NamedAudioGroup::Music)},
        {"sound_status", !audio.IsGroupMuted(NamedAudioGroup::Sfx)},
    }});
}

void StartGame(Container& container) {
    if (const auto& level = container.Get<InitialisationController>().StartLevel())
        return container.Get<ILevelMenu>().Play(*level);
    const std::string& scene = container.Get<InitialisationController>().StartScene();
    if (!scene.empty())
        return container.Get<TransitionService>().StartTransition(
            {.targetScene = scene, .type = TransitionType::Animated});
    const SceneSettings& scenes = container.Get<SceneSettings>();
    container.Get<TransitionService>().StartTransition(
        {.targetScene = scenes.worldBuilderScene, .type = TransitionType::Animated});
}

void SupplyWork(Container& container) {
    auto& work = container.Get<StartupWork>();
    work.CallAt("RemoteSettingsServiceCompleteInit",
                [&container] { container.Get<RemoteSettingsService>().RefreshSettingsFromContentEngine(); });
    work.CallAt("InitSystemsPostContentRoot", [&container] { container.Get<AssetManifestLoader>().Init(); });
    work.CallAt("ConflictResolutionBegin",
                [&container] { container.Get<InitialisationController>().BeginConflictResolution(); });
    work.CallAt("SetSavedPreferencesPreSocial", [&container] { SetSavedPreferences(container); });
    work.CallAt("GdprConfirmBegin", [&container] { ConfirmGdpr(container); });
    work.CallAt("Signals", [&container] { SetLifecycleSignalTriggers(container); });
    work.CallAt("InitSettings", [&container] { SetGameSettingsUserProperties(container); });
    work.CallAt("StartGame", [&container] { StartGame(container); });
}

void DeclareSignals(engine::SignalBus& bus) {
    bus.Declare<AppLaunchedSignal>();
    bus.Declare<AppClosedSignal>();
    bus.Declare<AppPausedSignal>();
    bus.Declare<AppResumedSignal>();
    bus.Declare<GdprPopupShownSignal>();
    bus.Declare<UserPropertiesSignal>();
}

}  // namespace

void BindStartup(Container& container) {
    container.Single<AssetManifestLoader>();
    BindRecord<Context::NavigationContextNames>(container, "Settings/NavigationContext");
    container.Single<Context::KZRContextListener>().AtStart();
    container.Single<Utils::SceneContextResolver>();
    container.Single<Launcher::GMConfigurationKZR>().As<Launcher::IGMConfigProvider>();
    container.Single<TaskSequencer>();
    container.Single<InitialisationController>();
    container.Single<StartupProgress>().As<UI::IStartupProgress>();
    BindRecord<TransitionViewSettings>(container, "Settings/TransitionViewSettings");
    container.Single<LoadingHintProvider>().As<ILoadingHintProvider>();
    SupplyWork(container);
    DeclareSignals(container.Get<engine::SignalBus>());
}

}  // namespace Velmora::Core::Initialisation
