#pragma once

#include <memory>

#include "core/camera/camera_controller.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "story/dialogue/stage/place_picture.h"
#include "world/scene/world_builder_launch_parameters.h"
#include "world/scene/world_builder_ui.h"

namespace Velmora::Content {
class ContentAbstractionSystem;
}

namespace Velmora {

class GameDataModelProvider;
class KZRPrerequisitesService;
class WorldBuilderAmbienceController;
class WorldBuilderChoiceDataProvider;
class WorldBuilderDataOverrideController;
class WorldBuilderLibraryProvider;
class WorldCameraInputController;
class WorldModel;
class WorldModelLoader;
class WorldPigeonManager;
class WorldStage;
class WorldView;
struct WorldBuilderSettings;

// The middle of the home scene: builds the story's world as the player left it, and knows what may be done there now.
// WorldChanges changes what its places show, ChoicePicker lets the player choose a look, and EditMode another one.
class WorldBuilderController : public engine::Tracked, public engine::IDisposable, public DialogueSystem::IWorldLooks {
public:
    WorldBuilderController(WorldStage& stage, WorldCameraInputController& input, WorldModelLoader& worldModelLoader,
                           const WorldBuilderLibraryProvider& libraries,
                           WorldBuilderDataOverrideController& dataOverrides,
                           const WorldBuilderChoiceDataProvider& choices, WorldBuilderAmbienceController& ambience,
                           WorldBuilderLaunchParametersProvider& launchParametersProvider,
                           const WorldBuilderSettings& settings, Content::ContentAbstractionSystem& cas,
                           GameDataModelProvider& dataModels, WorldPigeonManager& pigeons);
    ~WorldBuilderController() override;
    void Dispose() override;

    engine::Event<> OnDataResetEvent;

    WorldModel& Model() const { return *m_worldModel; }
    WorldView& SceneWorldView() const { return *m_worldView; }
    Velmora::CameraController& CameraController() const;
    WorldBuilderAmbienceController& AmbienceController() const { return m_ambience; }
    // Empty for places that the world doesn't have.
    std::string GetCurrentResourceID(const std::string& nodeID) const override;
    const std::string& GetAmbience() const override;
    const WorldBuilderLaunchParameters& LaunchParameters() const { return m_launchParameters; }

    // Shows or hides the buttons for edit mode and for hidden-object scenes; call after each task.
    void RefreshEditModeUI();
    bool IsWorldBuilderAllowedToEnterEditMode() const;
    bool IsWorldBuilderAllowToEnterHOGBrowser() const;
    void OnDataReset() { OnDataResetEvent(); }
    void OnTaskManagerReset() { OnDataResetEvent(); }
    void OnTaskStarted() { m_isTaskActive = true; }
    void OnTaskComplete() { m_isTaskActive = false; }
    bool IsTaskActive() const { return m_isTaskActive; }

private:
    WorldStage& m_stage;
    WorldBuilderAmbienceController& m_ambience;
    const WorldBuilderLaunchParameters m_launchParameters;
    engine::Inject<IWorldBuilderUI> m_ui;
    engine::Inject<GlobalRemoteSettingsProvider> m_remoteSettings;
    engine::Inject<KZRPrerequisitesService> m_prerequisites;

    std::unique_ptr<WorldModel> m_worldModel;
    std::unique_ptr<WorldView> m_worldView;
    bool m_isTaskActive = false;
};

}  // namespace Velmora
