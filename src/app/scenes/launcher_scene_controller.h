#pragma once

#include "app/startup/initialisation_controller.h"
#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/transition_service.h"

namespace Velmora {

// The scene of the start-up: begins its steps, and shows the popups that they need.
class LauncherSceneController : public engine::Component, public IConflictResolutionScene {
public:
    // A parameter for this scene: the game goes on as another player, and only what is his is loaded.
    static constexpr const char* k_newUserRelaunch = "LauncherScene_NewUserFlow";

    std::string ApplicationVersion() const override;
    void ShowAppUpdate(bool isForced, std::function<void()> onUpdate, std::function<void()> onContinue) override;
    void ShowSaveConflict(const SaveConflict& conflict, ConflictAnswers answers) override;
    void OpenAppStore() override;
    void PauseLoadTime() override;
    void CompleteConflictResolution() override;

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    engine::Ref<PopupManager> m_popupManager;
    std::unique_ptr<SceneRemoteSettingsDataProvider> m_settings;
    std::unique_ptr<ConflictResolutionInitilisation> m_conflictResolution;
    engine::Inject<Core::Initialisation::InitialisationController> m_initialisationController;
    engine::Inject<LoadingMonitor> m_loadingMonitor;
    engine::Inject<IConflictBackend> m_conflictBackend;
    engine::Inject<RemoteSettingsService> m_remoteSettings;
    engine::Inject<GameDataModelProvider> m_gameDataModelProvider;
    engine::Inject<TransitionService> m_transitionService;
    DESCRIBE(LauncherSceneController, (engine::Component), m_popupManager)
};

}  // namespace Velmora
