/*
 * Assembles the home world once, in the constructor: it takes the launch parameters, gets the
 * model, applies the starting state and the player's choices, and then builds the view on the
 * result. Afterwards it answers what places show and tells the UI which modes may be entered,
 * judged by remote settings and prerequisites.
 */
#include "world/choices/world_builder_controller.h"

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/scenes/world_builder_ambience_controller.h"
#include "hidden_object/settings/hog_settings_model.h"
#include "progression/prerequisites_service.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/model/world_builder_data_override_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_model_loader.h"
#include "world/scene/world_builder_settings.h"
#include "world/view/world_pigeon_manager.h"
#include "world/view/world_stage.h"
#include "world/view/world_view.h"

namespace Velmora {

static WorldBuilderLaunchParameters TakeLaunchParameters(WorldBuilderLaunchParametersProvider& provider) {
    // Held as a copy, so the reset in the next line cannot change what is returned.
    const auto parameters = provider.GetActiveParameters();
    if (parameters.ResetParametersAfterLaunch) provider.ResetParameters();
    return parameters;
}

WorldBuilderController::WorldBuilderController(
    WorldStage& stage, WorldCameraInputController& input, WorldModelLoader& worldModelLoader,
    const WorldBuilderLibraryProvider& libraries, WorldBuilderDataOverrideController& dataOverrides,
    const WorldBuilderChoiceDataProvider& choices, WorldBuilderAmbienceController& ambience,
    WorldBuilderLaunchParametersProvider& launchParametersProvider, const WorldBuilderSettings& settings,
    Content::ContentAbstractionSystem& cas, GameDataModelProvider& dataModels, WorldPigeonManager& pigeons)
    : m_stage(stage),
      m_ambience(ambience),
      m_launchParameters(TakeLaunchParameters(launchParametersProvider)),
      m_worldModel(worldModelLoader.TryGetWorldModel()) {
    // Without its file the world is only ground; the loader has said why.
    if (!m_worldModel) m_worldModel = std::make_unique<WorldModel>();
    // Registers a progress model if the player has none yet, so a new player also gets a valid one
    // to apply.
    auto& progress = dataModels.GetOrRegisterForCurrentPlayer<WorldBuilderProgressModel>();
    // Has to come before the view is built, so that the view receives a model which already holds
    // the player's choices.
    WorldUtils::ApplyStartingAndChoiceDeltas(*m_worldModel, progress, dataOverrides, choices);
    m_worldView = std::make_unique<WorldView>(*m_worldModel, stage, &input, libraries, cas, settings, ambience,
                                              m_launchParameters);
    // Needs the finished view, as it is dereferenced here.
    pigeons.Init(*m_worldView);
    RefreshEditModeUI();
}

// Defined here because the header only declares WorldModel and WorldView, and their unique_ptrs
// need the complete types to delete them. Members go in reverse order of declaration, so the view
// is destroyed before the model.
WorldBuilderController::~WorldBuilderController() = default;

// Shuts the view down but keeps the object, so SceneWorldView still refers to a valid one until
// the destructor runs.
void WorldBuilderController::Dispose() { m_worldView->ShutDown(); }

CameraController& WorldBuilderController::CameraController() const { return m_stage.Camera(); }

std::string WorldBuilderController::GetCurrentResourceID(const std::string& nodeID) const {
    const WorldEntityModel* entity = m_worldModel->TryGetEntity(nodeID);
    return entity ? entity->resourceID : std::string{};
}

const std::string& WorldBuilderController::GetAmbience() const { return m_ambience.ActiveAmbience(); }

void WorldBuilderController::RefreshEditModeUI() {
    m_ui->AllowToEnterEditMode(IsWorldBuilderAllowedToEnterEditMode());
    m_ui->AllowToEnterHOGBrowser(IsWorldBuilderAllowToEnterHOGBrowser());
}

bool WorldBuilderController::IsWorldBuilderAllowedToEnterEditMode() const {
    const auto settings = m_remoteSettings->GetDataModelCopy<WorldBuilderSettingsModel>();
    // Missing settings mean no restriction: edit mode is then allowed without asking for any
    // prerequisite.
    return !settings || m_prerequisites->AreAllPrerequisitesMet(settings->WorldBuilderEditorModePrerequisites);
}

bool WorldBuilderController::IsWorldBuilderAllowToEnterHOGBrowser() const {
    const auto settings = m_remoteSettings->GetDataModelCopy<HiddenObject::HOGSettingsModel>();
    // Follows the same rule as edit mode, with the hidden-object settings' own conditions, so one
    // button can be shown without the other.
    return !settings || m_prerequisites->AreAllPrerequisitesMet(settings->UnlockPrerequisites);
}

}  // namespace Velmora
