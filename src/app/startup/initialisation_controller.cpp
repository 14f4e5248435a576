#include "app/startup/initialisation_controller.h"

#include "app/startup/app_lifecycle.h"
#include "app/startup/asset_manifest_loader.h"
#include "app/startup/signals.h"
#include "content/content_bindings.h"
#include "core/services/user_properties_signal.h"
#include "core/utils/log_utils.h"
#include "economy/inventory/item_manager.h"
#include "match3/levels/level_menu.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora::Core::Initialisation {

using engine::Task;
using namespace Analytics::Signals;

InitialisationController::InitialisationController(
    engine::Container& container, Initialisation::TaskSequencer& taskSequencer, SceneSettings& sceneSettings,
    TransitionService& transitionService, engine::SignalBus& signalBus, RemoteSettingsService& remoteSettings,
    PlayerProvider& playerProvider, ItemManagerProvider& itemManagerProvider,
    UnlockableDataManager& unlockableDataManager, GdprService& gdprService, IAudioService& audioService,
    PlayerPrefsUtils& playerPrefs)
    : m_container(container),
      m_taskSequencer(taskSequencer),
      m_sceneSettings(sceneSettings),
      m_transitionService(transitionService),
      m_signalBus(signalBus),
      m_remoteSettings(remoteSettings),
      m_playerProvider(playerProvider),
      m_itemManagerProvider(itemManagerProvider),
      m_unlockableDataManager(unlockableDataManager),
      m_gdprService(gdprService),
      m_audioService(audioService),
      m_playerPrefs(playerPrefs) {}

void InitialisationController::Add(const char* name, Step step, std::vector<std::string> prerequisites) {
    m_taskSequencer.Add(
        name, [this, step] { return (this->*step)(); }, std::move(prerequisites));
}

void InitialisationController::BeginInitialisationSequence() {
    // The launcher may be entered again; steps of an earlier start must not count for this one.
    m_taskSequencer.Reset();
    OnInitStartedEvent.Raise();
    using Self = InitialisationController;
    Add("GameManagerSetup", &Self::SetupBackend);
    Add("RemoteSettingsServiceCompleteInit", &Self::InitRemoteSettings, {"GameManagerSetup"});
    Add("InitializeDLCService", &Self::InitContent);
    Add("InitSystemsPostContentRoot", &Self::InitSystemsPostContentRoot, {"InitializeDLCService"});
    Add("ConflictResolutionBegin", &Self::BeginConflictResolution, {"RemoteSettingsServiceCompleteInit"});
    m_taskSequencer.AddWaitForTriggerEvent(k_initPhaseConflictResolutionComplete, {"ConflictResolutionBegin"});
    Add("LoadPlayerSave", &Self::LoadPlayerSave, {k_initPhaseConflictResolutionComplete});
    Add("InitSystemsPostPlayerSaveLoaded", &Self::InitSystemsPostPlayerSaveLoaded,
        {"LoadPlayerSave", "InitSystemsPostContentRoot"});
    Add("SetSavedPreferences", &Self::SetSavedPreferences, {"LoadPlayerSave"});
    Add("InventoryInit", &Self::InitInventory, {"LoadPlayerSave"});
    Add("GdprConfirmBegin", &Self::ConfirmGdpr, {"LoadPlayerSave", "InitializeDLCService"});
    m_taskSequencer.AddWaitForTriggerEvent(k_initPhaseGdprConfirmComplete, {"GdprConfirmBegin"});
    Add("Signals", &Self::SetLifecycleSignalTriggers, {k_initPhaseGdprConfirmComplete});
    Add("FinishLauncher", &Self::ExitLauncher,
        {"InventoryInit", "Signals", "InitSystemsPostPlayerSaveLoaded", "SetSavedPreferences"});
}

// No backend is the normal state: the game says so and plays on by itself.
Task<> InitialisationController::SetupBackend() {
    LogUtils::DebugLog("No backend is configured; the game goes on offline");
    co_return;
}

Task<> InitialisationController::InitRemoteSettings() {
    m_remoteSettings.RefreshSettingsFromContentEngine();
    co_return;
}

Task<> InitialisationController::InitContent() {
    Content::MountShippedPacks(m_container);
    co_return;
}

Task<> InitialisationController::InitSystemsPostContentRoot() {
    m_container.Get<AssetManifestLoader>().Init();
    co_return;
}

Task<> InitialisationController::BeginConflictResolution() {
    if (m_conflictResolution) m_conflictResolution->Begin();
    else m_taskSequencer.TryComplete(k_initPhaseConflictResolutionComplete);
    co_return;
}

Task<> InitialisationController::LoadPlayerSave() {
    co_await m_playerProvider.Player().ReadProgressSaveDataFromExternalSource();
}

Task<> InitialisationController::InitSystemsPostPlayerSaveLoaded() {
    m_unlockableDataManager.Initialize();
    co_return;
}

Task<> InitialisationController::SetSavedPreferences() {
    if (const auto isMuted = m_playerPrefs.TryGetPlayerBool("muteBGM"))
        m_audioService.MuteGroup(NamedAudioGroup::Music, *isMuted);
    if (const auto isMuted = m_playerPrefs.TryGetPlayerBool("muteSFX")) {
        // All groups that the sound switch of the settings stands for.
        m_audioService.MuteGroups({NamedAudioGroup::Dialog, NamedAudioGroup::Cinematic, NamedAudioGroup::Sfx,
                                   NamedAudioGroup::CaseBrowser, NamedAudioGroup::Renovation},
                                  *isMuted);
    }
    co_return;
}

Task<> InitialisationController::InitInventory() {
    const auto manager = std::make_shared<ItemManager>(m_playerProvider.Player().Identifier());
    const Task<> loading = manager->ReloadData();
    co_await loading;
    m_itemManagerProvider.SetItemManager(manager);
}

Task<> InitialisationController::ConfirmGdpr() {
    if (m_startLevel || m_gdprService.GetTermsAndPolicyConsent())
        m_taskSequencer.TryComplete(k_initPhaseGdprConfirmComplete);
    else m_transitionService.StartTransition({.targetScene = m_sceneSettings.gdprScene, .duration = 0});
    co_return;
}

Task<> InitialisationController::SetLifecycleSignalTriggers() {
    m_signalBus.Fire(AppLaunchedSignal{});
    if (std::exchange(m_hasLifecycleSignals, true)) co_return;
    auto& lifecycle = AppLifecycle::AppLifecycle::GetInstance();
    lifecycle.OnApplicationWillQuit.Add(this, [this] { m_signalBus.Fire(AppClosedSignal{}); });
    lifecycle.OnApplicationPaused.Add(this, [this] { m_signalBus.Fire(AppPausedSignal{}); });
    lifecycle.OnApplicationResumed.Add(this, [this] { m_signalBus.Fire(AppResumedSignal{}); });
}

Task<> InitialisationController::ExitLauncher() {
    OnInitStartedEvent.Raise();
    using Self = InitialisationController;
    Add("InitSettings", &Self::SetGameSettingsUserProperties, {"FinishLauncher"});
    Add("StartGame", &Self::StartGame, {"InitSettings"});
    co_return;
}

Task<> InitialisationController::SetGameSettingsUserProperties() {
    const auto& language = m_container.Get<Localisation::LocalisationManager>().CurrentLanguage();
    m_signalBus.Fire(UserPropertiesSignal{{
        {"app_language", language->LanguageCode},
        {"gdpr_ads_allowed", m_gdprService.GetTargetedAdsConsentGiven()},
        {"gdpr_pushnotification_allowed", m_gdprService.GetPushNotificationsConsentGiven()},
        {"gdpr_targeting_allowed", m_gdprService.GetTargetedSalesConsentGiven()},
        {"music_status", !m_audioService.IsGroupMuted(NamedAudioGroup::Music)},
        {"sound_status", !m_audioService.IsGroupMuted(NamedAudioGroup::Sfx)},
    }});
    co_return;
}

Task<> InitialisationController::StartGame() {
    if (m_startLevel) m_container.Get<ILevelMenu>().Play(*m_startLevel);
    else
        m_transitionService.StartTransition(
            {.targetScene = m_sceneSettings.worldBuilderScene, .type = TransitionType::Animated});
    co_return;
}

}  // namespace Velmora::Core::Initialisation
