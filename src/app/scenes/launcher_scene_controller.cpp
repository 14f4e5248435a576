/*
 * Starts the launcher scene and serves as the scene that conflict resolution talks to. OnCreated
 * sets up logging and builds the conflict resolution, which gets this object as its scene, then
 * hands it to the initialisation controller; that has to be done before OnStart begins a sequence.
 * From then on control comes back through the interface: popups carry the player's answers to the
 * callbacks, and CompleteConflictResolution lets the waiting steps go on.
 */
#include "app/scenes/launcher_scene_controller.h"

#include "analytics/performance_monitor.h"
#include "app/popups/app_update_popup.h"
#include "core/log/configuration_builder.h"
#include "core/log/debug_manager.h"
#include "core/services/app_store_utils.h"
#include "core/utils/build_info.h"
#include "core/utils/log_utils.h"
#include "engine/app/main_loop.h"
#include "engine/scene/scene.h"
#include "services/accounts/multiple_device_conflict_resolution_popup.h"

namespace Velmora {

REGISTER_COMPONENT(LauncherSceneController);

void LauncherSceneController::OnCreated() {
    DebugManager::Initialise(
        ConfigurationBuilder()
            .AddAppender("EngineAppender", std::make_shared<EngineAppenderDefinition>())
            .SetRootLogLevel(LogLevel::Info)
            .SetLogLevelForType("Velmora.Http.HttpRequestDebug", LogLevel::Verbose)
            .SetLogLevelForType("Velmora.Core.ConnectivityService.ConnectivityService", LogLevel::Verbose)
            .AttachAppenderToRoot("EngineAppender")
            .BuildXml());
    // The conflict resolution is built with *m_settings, so the settings are made first. The
    // header declares the two members in the same order, so the settings are also destroyed last.
    m_settings = std::make_unique<SceneRemoteSettingsDataProvider>(*m_remoteSettings);
    m_conflictResolution =
        std::make_unique<ConflictResolutionInitilisation>(m_conflictBackend.Find(), *this, *m_settings);
    m_initialisationController->Setup(*m_conflictResolution);
}

void LauncherSceneController::OnStart() {
    constexpr double k_secondsForSteps = 2;
    engine::MainLoop::Hurry(k_secondsForSteps);
    const auto& parameters = m_transitionService->SceneParameters;
    // Missing parameters count like an unset flag: both lead to the full cold start.
    if (!parameters || !parameters->GetParameterOfType<bool>(k_newUserRelaunch))
        return m_initialisationController->BeginInitialisationSequence();
    // What his save doesn't mention must not be left from the other player.
    m_gameDataModelProvider->Reset();
    m_initialisationController->BeginNewUserSequence();
}

std::string LauncherSceneController::ApplicationVersion() const { return BuildManager::Data().ApplicationVersion; }

// The start-up waits for one of the two callbacks. Where no popup can be queued, onContinue is
// called directly, or the start would stand still. That is why onContinue is copied into the popup
// while onUpdate may be moved.
void LauncherSceneController::ShowAppUpdate(bool isForced, std::function<void()> onUpdate,
                                            std::function<void()> onContinue) {
    const bool isShown = m_popupManager && m_popupManager->Enqueue<AppUpdatePopup>([&](AppUpdatePopup& popup) {
        popup.Setup(isForced);
        popup.SetPrimaryButtonAction(std::move(onUpdate)).SetSecondaryButtonAction(onContinue);
    });
    if (!isShown) onContinue();
}

void LauncherSceneController::ShowSaveConflict(const SaveConflict& conflict, ConflictAnswers answers) {
    using Popup = MultipleDeviceConflictResolutionPopup;
    // The callback captures by reference, so it has to run before this method returns.
    const bool isShown = m_popupManager && m_popupManager->Enqueue<Popup>([&](Popup& popup) {
        popup.Setup(conflict);
        popup.SetPrimaryButtonAction(answers.onTheirs).SetSecondaryButtonAction(answers.onMine);
        popup.SetLaterButtonAction(answers.onLater);
    });
    // With no popup to ask in, the conflict is put off rather than decided for the player.
    if (!isShown) answers.onLater();
}

void LauncherSceneController::OpenAppStore() {
    if (!AppStoreUtils::OpenAppStore()) LogUtils::WarningLog("There is no store to open");
}

// The time a player spends on the conflict is measured on its own and doesn't count as load time.
void LauncherSceneController::PauseLoadTime() {
    m_loadingMonitor->PauseLoad(PerformanceDefs::k_gameLoadTime);
    m_loadingMonitor->LoadStarted(PerformanceDefs::k_conflictResolution);
}

void LauncherSceneController::CompleteConflictResolution() {
    using Core::Initialisation::InitialisationController;
    m_loadingMonitor->LoadEnded(PerformanceDefs::k_conflictResolution);
    m_loadingMonitor->ResumeLoad(LoadingMonitor::k_gameLoadTime);
    // Comes last, when the measurements are in order again, because it frees the steps that wait
    // for this trigger.
    m_initialisationController->TaskSequencer().TryComplete(
        InitialisationController::k_initPhaseConflictResolutionComplete);
}

}  // namespace Velmora
