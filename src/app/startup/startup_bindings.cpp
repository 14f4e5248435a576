/*
 * Binds the start-up classes into the container and supplies the work for named start-up steps.
 * BindStartup makes its bindings first and then calls helpers that fetch services and hang
 * handlers on them. SupplyWork ties functions to step names, so preferences, terms, social login,
 * lifecycle signals and finally StartGame run later, when their step is reached. Steps and
 * handlers hold the container by reference, so it must outlive them. InitialisationController is
 * shared by many of them: it answers how the game was started and is the key under which lifecycle
 * and player-switch handlers are registered.
 */
#include "app/startup/startup_bindings.h"

#include "analytics/navigation_context.h"
#include "app/scenes/launcher_scene_controller.h"
#include "app/startup/application_controller.h"
#include "app/startup/asset_manifest_loader.h"
#include "app/startup/initialisation_controller.h"
#include "app/startup/loading_hint_provider.h"
#include "app/startup/package_check.h"
#include "app/startup/startup_progress.h"
#include "app/startup/storage_messages.h"
#include "app/startup/task_sequencer_anr_source.h"
#include "backend/client/game_manager_service.h"
#include "content/build_info_provider.h"
#include "content/content_abstraction_system.h"
#include "content/content_bindings.h"
#include "content/resource_cleanup_service.h"
#include "core/audio/audio_service.h"
#include "core/lifecycle/app_lifecycle.h"
#include "core/lifecycle/app_signals.h"
#include "core/persistence/persistence_bindings.h"
#include "core/persistence/player_prefs_utils.h"
#include "core/scenes/scene_context_resolver.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "core/services/user_properties_signal.h"
#include "core/utils/bind_record.h"
#include "economy/player/player.h"
#include "economy/settings/currency_conversion_service.h"
#include "engine/app/main_loop.h"
#include "engine/app/start_pictures.h"
#include "engine/audio/audio.h"
#include "engine/base/preferences.h"
#include "engine/base/signal_bus.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/template.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_menu.h"
#include "services/consent/gdpr_popup_shown_signal.h"
#include "services/localisation/localisation_manager.h"
#include "services/notifications/local_notification_service_initialiser.h"
#include "story/tutorials/tutorial_controller.h"
#include "world/story/lost_stars.h"
#include "world/tutorials/ftue_utils.h"

namespace Velmora::Core::Initialisation {

using engine::Container;
using namespace Analytics::Signals;

namespace {

// Supplied for two steps, one before and one after the social login, so it must bear being run
// again. A preference that was never saved leaves its groups as they are.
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

// Either completes the phase at once or opens the scene with the terms. In the second case nothing
// here completes it, so the steps behind it wait until that happens elsewhere.
void ConfirmGdpr(Container& container) {
    auto& controller = container.Get<InitialisationController>();
    if (controller.IsForDevelopers() || container.Get<GdprService>().GetTermsAndPolicyConsent()) {
        controller.TaskSequencer().TryComplete(InitialisationController::k_initPhaseGdprConfirmComplete);
        return;
    }
    // The time that the player spends on the terms is not loading, so the watch stands still until
    // ResumeLoad is called for the same name.
    container.Get<LoadingMonitor>().PauseLoad(LoadingMonitor::k_gameLoadTime);
    const SceneSettings& scenes = container.Get<SceneSettings>();
    container.Get<TransitionService>().StartTransition({.targetScene = scenes.gdprScene, .duration = 0});
}

void TransitionToSocial(Container& container) {
    auto& controller = container.Get<InitialisationController>();
    // Without a title there is no scene in which the login could end, so the phase is completed
    // here. Otherwise the steps behind it would wait for good.
    if (!controller.HasTitle()) {
        controller.TaskSequencer().TryComplete(InitialisationController::k_initPhaseSocialLoginComplete);
        return;
    }
    container.Get<TransitionService>().StartTransition({.targetScene = container.Get<SceneSettings>().socialLoginScene,
                                                        .duration = 0,
                                                        .waitAfterSceneLoadCompletes = false});
}

// Announces the launch and passes on quitting, pausing and resuming as signals. Each run fires
// AppLaunchedSignal again, while the handlers are replaced rather than added to.
void SetLifecycleSignalTriggers(Container& container) {
    auto& signals = container.Get<engine::SignalBus>();
    signals.Fire(AppLaunchedSignal{});
    // A later start finds them in place.
    auto& lifecycle = AppLifecycle::AppLifecycle::GetInstance();
    auto& owner = container.Get<InitialisationController>();
    // Removing by owner comes before adding. Without it a second run would leave two sets of
    // handlers, and one pause would fire AppPausedSignal twice.
    lifecycle.OnApplicationWillQuit.RemoveAll(&owner);
    lifecycle.OnApplicationPaused.RemoveAll(&owner);
    lifecycle.OnApplicationResumed.RemoveAll(&owner);
    lifecycle.OnApplicationWillQuit.Add(&owner, [&signals] { signals.Fire(AppClosedSignal{}); });
    lifecycle.OnApplicationPaused.Add(&owner, [&signals] { signals.Fire(AppPausedSignal{}); });
    lifecycle.OnApplicationResumed.Add(&owner, [&signals] { signals.Fire(AppResumedSignal{}); });
    // The second handler for resuming, next to the one that fires the signal. It fetches the
    // service only when the game comes back, not while the start-up runs.
    lifecycle.OnApplicationResumed.Add(
        &owner, [&container] { container.Get<CurrencyConversionService>().OnApplicationDidEnterForeground(); });
}

// Reports the settings as they stand at this moment. The two status values are the reverse of
// muted, so a muted music group gives music_status false. Of the groups behind the sound switch
// only Sfx is asked, which is enough as long as SetSavedPreferences mutes them together.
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
        {"notif_allowed", container.Get<LocalNotificationServiceInitialiser>().AreAllowed()},
    }});
}

// Ends the loading and opens the first scene. The choices are tried in order: a level, then a
// requested scene, then the world builder scene as home. Only one of them starts, since each
// earlier one returns.
void StartGame(Container& container) {
    container.Get<InitialisationController>().OnGameStarted();
    container.Get<InitialisationController>().EndLoad(LoadingMonitor::k_gameLoadTime);
    engine::MainLoop::Hurry(0);
    engine::StartPictures::EndSoon();
    // Who goes straight to a level or a scene wants to see that.
    const auto& startup = container.Get<InitialisationController>();
    // Applies only if a developer start did not ask for tutorials; a player's start keeps them.
    if (startup.IsForDevelopers() && !startup.HasTutorials()) {
        container.Get<Tutorial::TutorialController>().DisableTutorials();
        FTUEUtils::FlagNonStandardFlow();
    }
    const std::string& scene = startup.StartScene();
    // Stays empty if no level was asked for, and the level branch is then skipped. The check below
    // can replace even a level that was given: with the match scene requested, no level data and
    // 12 as the current level, it becomes 12 and Play is tried with it.
    std::optional<int> level = startup.StartLevel();
    // Who wants the match scene without a level means the player's next one.
    if (scene == container.Get<SceneSettings>().matchGameScene &&
        !container.Get<MatchThree::LevelConfigurationDataProvider>().Data())
        level = container.Get<ILevelMenu>().CurrentLevel();
    // If Play refuses the level, the function goes on to the requested scene, or to home if there
    // is none.
    if (level && container.Get<ILevelMenu>().Play({.level = *level})) return;
    if (!scene.empty()) {
        return container.Get<TransitionService>().StartTransition(
            {.targetScene = scene, .type = TransitionType::Animated, .waitAfterSceneLoadCompletes = false});
    }
    // Only reached on the way home, because the level and scene branches have returned by now.
    if (startup.IsHeadlessForbidden()) FTUEUtils::FlagNonStandardFlow();
    const auto& scenes = container.Get<SceneSettings>();
    auto& transitions = container.Get<TransitionService>();
    // Animated is the default; the branches below change it for the intro or for a start from the
    // title.
    TransitionService::Transition home{.targetScene = scenes.worldBuilderScene,
                                       .type = TransitionType::Animated,
                                       .waitAfterSceneLoadCompletes = false};
    // A start with IsHeadlessForbidden counts as having seen the intro, and the tutorial progress
    // is then not asked. The intro is tested before the title, so a new player who comes from the
    // social login scene gets Black and not Static.
    const bool hasSeenIntro = startup.IsHeadlessForbidden() ||
                              FTUEUtils::HasPlayerSeenIntroCinematic(container.Get<TutorialProgressDataStore>());
    if (!hasSeenIntro) {
        // The opening film comes out of the dark.
        home.type = TransitionType::Black;
    } else if (transitions.CurrentSceneFullName() == scenes.socialLoginScene) {
        // The title's picture gives way by itself.
        home.type = TransitionType::Static;
        home.duration = 0;
    }
    transitions.StartTransition(std::move(home));
}

// Saving reads again what could not be read.
engine::Task<engine::FileState> LoadPreferences(engine::Preferences& preferences) {
    preferences.Save();
    // The result comes from the state of the file after the save: a file that is still left alone
    // could not be read, and the caller is told Unreadable.
    const bool isRead = !engine::PlayerFiles::IsLeftAlone(PreferencesFile());
    co_return isRead ? engine::FileState::Whole : engine::FileState::Unreadable;
}

// Whoever changed the player: the game begins again with what belongs to the new one. On the title nothing has begun
// yet, and the save is read anew there.
void FollowPlayer(Container& container) {
    auto& controller = container.Get<InitialisationController>();
    container.Get<GameManagerService>().OnSwitchedPlayer.Add(&controller, [&container, &controller](bool isAnother) {
        // A switch that ends with the same player changes nothing, so neither the lost stars nor
        // the scene are touched.
        if (!isAnother) return;
        // Comes before the check for a started game, so the lost stars follow the new player on
        // the title as well.
        container.Get<LostStars>().OnSwitchedPlayer();
        if (!controller.IsGameStarted()) return;
        auto parameters = std::make_shared<GenericSceneParameters>();
        // Tells the launcher scene that this is a relaunch for a new user and not a first start.
        // The parameters are shared because the transition keeps them beyond this handler.
        parameters->SetParameterOfType<bool>(LauncherSceneController::k_newUserRelaunch, true);
        container.Get<TransitionService>().StartTransition({.targetScene = container.Get<SceneSettings>().launcherScene,
                                                            .duration = 0.125f,
                                                            .type = TransitionType::Animated,
                                                            .parameters = std::move(parameters)});
    });
}

// Gives the named steps their work. The names must match those in the step lists letter for
// letter. At takes work that returns a task to be awaited, CallAt takes a plain call. The work is
// looked up by name, so a step such as StartGame, which stands in both the exit list and the new
// user list, has the same function in both.
void SupplyWork(Container& container) {
    auto& work = container.Get<StartupWork>();
    // AreShippedPacksWhole is asked when the step runs, not when it is supplied. The step lasts
    // until Finish ends, so steps that depend on it wait while the player reads about damaged
    // files.
    work.At("InitializeDLCService",
            [&container] { return container.Get<PackageCheck>().Finish(Content::AreShippedPacksWhole(container)); });
    work.At("LoadPlayerSave", [&container] {
        return LoadOrAsk(
            container.Find<IStorageMessages>(), IStorageMessages::File::Progress,
            [&container] { return LoadPreferences(container.Get<engine::Preferences>()); }, [] {});
    });
    work.CallAt("InitSystemsPostContentRoot", [&container] { container.Get<AssetManifestLoader>().Init(); });
    work.CallAt("ConflictResolutionBegin",
                [&container] { container.Get<InitialisationController>().BeginConflictResolution(); });
    // Both names get the same function: the first applies the preferences before the social login,
    // the second applies them again after it, when the login may have changed them.
    for (const char* step : {"SetSavedPreferencesPreSocial", "SetSavedPreferences"})
        work.CallAt(step, [&container] { SetSavedPreferences(container); });
    work.CallAt("GdprConfirmBegin", [&container] { ConfirmGdpr(container); });
    work.CallAt("BeginSocial", [&container] { TransitionToSocial(container); });
    work.CallAt("Signals", [&container] { SetLifecycleSignalTriggers(container); });
    work.CallAt("InitSettings", [&container] { SetGameSettingsUserProperties(container); });
    work.CallAt("StartGame", [&container] { StartGame(container); });
}

// Makes room while the curtains are closed, and again when the next scene stands.
void BindCleanup(Container& container) {
    container.Single<Content::ResourceCleanupService>([](Container&) {
        // The service gets its work as a coroutine that awaits nothing, so both releases run in
        // one go.
        return std::make_unique<Content::ResourceCleanupService>([]() -> engine::Task<> {
            engine::PictureLibrary::ReleaseUnused();
            engine::Audio::ReleaseUnused();
            co_return;
        });
    });
    auto& content = container.Get<Content::ContentAbstractionSystem>();
    // The old scene is hidden by now, so content can be let go without the player seeing it
    // vanish.
    container.Get<TransitionService>().OldSceneCoveredEvent.Add(&content,
                                                                [&content] { content.InvokeReleaseSignal(); });
}

void BindStallWatch(Container& container) {
    auto* watch = engine::Instantiate<ANRBuoy>("Prefabs/StallWatch");
    // The watch is optional: without the prefab no source is bound either, and the start-up goes
    // on.
    if (!watch) return;
    // The start-up passes through several scenes, and the watch has to outlast each change.
    watch->GetObject().KeepAcrossScenes();
    container.Single<TaskSequencerANRSource>();
    watch->AddANRSource(container.Get<TaskSequencerANRSource>());
}

}  // namespace

// The order matters: the helpers at the end call Get at once, so what they fetch must be bound by
// then. InitialisationController is bound here, but TransitionService, StartupWork,
// GameManagerService and the signal bus are not, so they have to be in the container before this
// call.
void BindStartup(Container& container) {
    container.Single<AssetManifestLoader>();
    BindRecord<Context::NavigationContextNames>(container, "Settings/NavigationContext");
    container.Single<Context::KZRContextListener>().AtStart();
    container.Single<Utils::SceneContextResolver>();
    container.Single<StorageMessages>().As<IStorageMessages>().AtStart();
    // Its constructor already begins the search for damaged files, long before the
    // InitializeDLCService step awaits the result.
    container.Single<PackageCheck>().AtStart();
    container.Single<TaskSequencer>();
    container.Single<InitialisationController>();
    container.Single<StartupProgress>().As<UI::IStartupProgress>();
    BindRecord<TransitionViewSettings>(container, "Settings/TransitionViewSettings");
    container.Single<LoadingHintProvider>().As<ILoadingHintProvider>();
    BindRecord<ApplicationDataProvider::Settings>(container, "Settings/Application");
    container.Single<ApplicationDataProvider>();
    container.Single<ApplicationController>().AtStart();
    container.Single<KZRBuildInfoProvider>();
    BindCleanup(container);
    BindStallWatch(container);
    SupplyWork(container);
    FollowPlayer(container);
    container.Get<engine::SignalBus>().Declare<GdprPopupShownSignal>();
}

}  // namespace Velmora::Core::Initialisation
