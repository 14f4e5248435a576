#pragma once

#include "app/startup/initialisation_controller.h"
#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "core/persistence/serialization/serialization_service.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "core/popups/popup_manager.h"

namespace Velmora {

// The scene of the start-up: begins its steps, and shows the popups that they need.
class LauncherSceneController : public engine::Component, public IConflictResolutionScene {
public:
    std::string ApplicationVersion() const override;
    void ShowAppUpdate(bool isForced, std::function<void()> onUpdate, std::function<void()> onContinue) override;
    void ShowSaveConflict(const SaveConflict& conflict, std::function<void()> onTheirs,
                          std::function<void()> onMine) override;
    void OpenAppStore() override;
    void PauseLoadTime() override {}
    void CompleteConflictResolution() override;

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    engine::Ref<PopupManager> m_popupManager;
    std::unique_ptr<SceneRemoteSettingsDataProvider> m_settings;
    std::unique_ptr<ConflictResolutionInitilisation> m_conflictResolution;
    engine::Inject<Core::Initialisation::InitialisationController> m_initialisationController;
    engine::Inject<IConflictBackend> m_conflictBackend;
    engine::Inject<RemoteSettingsService> m_remoteSettings;
    engine::Inject<SerializationService> m_serializationService;
    DESCRIBE(LauncherSceneController, (engine::Component), m_popupManager)
};

}  // namespace Velmora
