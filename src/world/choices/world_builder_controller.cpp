#include "world/choices/world_builder_controller.h"

#include "core/audio/audio_dispatcher.h"
#include "core/utils/log_utils.h"
#include "hidden_object/settings/hog_settings_model.h"
#include "progression/prerequisites_service.h"
#include "world/camera/world_camera_input_controller.h"
#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_redeploy_icon_controller.h"
#include "world/choices/world_bulider_store_sequence_tracker.h"
#include "world/model/world_builder_ambience_controller.h"
#include "world/model/world_builder_data_override_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_builder_progression_data_store.h"
#include "world/model/world_model_loader.h"
#include "world/scene/held_screen.h"
#include "world/scene/world_builder_settings.h"
#include "world/view/world_entity_additional_view_settings.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_pigeon_manager.h"
#include "world/view/world_stage.h"
#include "world/view/world_view.h"

namespace Velmora {

namespace {

WorldBuilderLaunchParameters TakeLaunchParameters(WorldBuilderLaunchParametersProvider& provider) {
    const auto parameters = provider.GetActiveParameters();
    if (parameters.ResetParametersAfterLaunch) provider.ResetParameters();
    return parameters;
}

// How long a look waits that isn't alone; below 0 when it doesn't.
float DelayFor(const WorldEntityAdditionalViewSettings* settings, bool isPartOfNodeGroup, bool isPartOfCollection,
               float WorldEntityAdditionalViewSettings::*nodeGroupDelay,
               float WorldEntityAdditionalViewSettings::*collectionDelay) {
    if (!settings) return -1;
    if (isPartOfNodeGroup && settings->DelayWhenAppliedAsNodeGroup) return settings->*nodeGroupDelay;
    if (isPartOfCollection && settings->DelayWhenAppliedAsCollection) return settings->*collectionDelay;
    return -1;
}

}  // namespace

WorldBuilderController::WorldBuilderController(
    WorldStage& stage, WorldCameraInputController& input, WorldModelLoader& worldModelLoader,
    const WorldBuilderLibraryProvider& libraries, WorldBuilderProgressionDataStore& dataStore,
    WorldBuilderDataOverrideController& dataOverrides, const WorldBuilderChoiceDataProvider& choices,
    WorldBuilderAmbienceController& ambience, WorldBuilderLaunchParametersProvider& launchParametersProvider,
    const WorldBuilderSettings& settings, Content::ContentAbstractionSystem& cas)
    : m_stage(stage),
      m_libraries(libraries),
      m_dataStore(dataStore),
      m_choices(choices),
      m_ambience(ambience),
      m_settings(settings),
      m_launchParameters(TakeLaunchParameters(launchParametersProvider)),
      m_worldModel(worldModelLoader.TryGetWorldModel()) {
    // Without its file the world is only ground; the loader has said why.
    if (!m_worldModel) m_worldModel = std::make_unique<WorldModel>();
    WorldUtils::ApplyStartingAndChoiceDeltas(*m_worldModel, Progress(), dataOverrides, choices);
    m_worldView = std::make_unique<WorldView>(*m_worldModel, stage, &input, libraries, cas, settings, ambience,
                                              m_launchParameters);
    m_pigeons->Init(*m_worldView);
    m_worldView->OnLongTapStartedEvent.Add(this, &WorldBuilderController::OnEntityLongTapStarted);
    m_worldView->OnLongTapCompletedEvent.Add(this, &WorldBuilderController::OnEntityLongTapEnded);
    m_worldView->OnLongTapCancelledEvent.Add(this, &WorldBuilderController::OnEntityLongTapCancelled);

    m_redeployIcons =
        std::make_unique<WorldBuilderRedeployIconController>(dataStore, libraries, settings, choices, stage.Root());
    m_storeSequenceTracker = std::make_unique<WorldBuliderStoreSequenceTracker>(*m_scene, *m_storeController);
    RefreshEditModeUI();
    m_ui->OnEnterEditModeButtonEvent.Add(this, &WorldBuilderController::EnterRedeployEditMode);
    m_ui->OnRequestEditMode = [this](const std::string& plotID, Callback onDismissed) {
        return TryEnterRedeployEditMode(plotID, std::move(onDismissed));
    };
}

WorldBuilderController::~WorldBuilderController() = default;

void WorldBuilderController::ShutDown() {
    // It takes leave of the scene, which may be gone later.
    m_storeSequenceTracker.reset();
    m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
    m_ui->OnRequestEditMode = {};
    m_worldView->ShutDown();
}

CameraController& WorldBuilderController::CameraController() const { return m_stage.Camera(); }

void WorldBuilderController::RefreshEditModeUI() {
    m_ui->AllowToEnterEditMode(IsWorldBuilderAllowedToEnterEditMode());
    m_ui->AllowToEnterHOGBrowser(IsWorldBuilderAllowToEnterHOGBrowser());
}

bool WorldBuilderController::IsWorldBuilderAllowToEnterHOGBrowser() const {
    const auto settings = m_remoteSettings->GetDataModelCopy<HiddenObject::HOGSettingsModel>();
    return !settings || m_prerequisites->AreAllPrerequisitesMet(settings->UnlockPrerequisites);
}

// --- the save

WorldBuilderProgressModel& WorldBuilderController::Progress() const {
    // Looked up each time, since loading a save replaces it.
    return m_dataModels->GetOrRegisterForCurrentPlayer<WorldBuilderProgressModel>();
}

void WorldBuilderController::RequestSaveEntityUpdate(const std::string& entityID, const std::string& resourceID,
                                                     const std::string& choiceID) {
    Progress().CurrentSelected[entityID] = {resourceID, GetEntityNodeGroup(entityID), choiceID};
    m_stateChangedSinceLastSave = true;
}

void WorldBuilderController::SaveWorldDeltasDataStore() {
    if (std::exchange(m_stateChangedSinceLastSave, false)) m_dataStore.SaveWorldData();
}

std::string WorldBuilderController::GetEntityNodeGroup(const std::string& entityID) const {
    if (m_libraries.NodeGroupLibrary.entries.TryGet(entityID)) return entityID;
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.TryGetNodeGroupEntryFromNode(entityID);
    return group ? group->NodeGroupID : std::string{};
}

std::optional<std::string> WorldBuilderController::TryGetPlotIDForNodeGroupID(const std::string& nodeGroupID) const {
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.entries.TryGet(nodeGroupID);
    const WorldEntityModel* entity =
        group && !group->Nodes.empty() ? m_worldModel->TryGetEntity(group->Nodes.front()) : nullptr;
    return entity ? std::optional(entity->parentNode) : std::nullopt;
}

void WorldBuilderController::DebugEnableRedeployOfAllChoices() {
    for (const NodeGroupLibraryEntry& group : m_libraries.NodeGroupLibrary.entries) {
        const ChoiceSetLibraryEntry* set = m_libraries.ChoiceSetLibrary.entries.TryGet(group.ChoiceSetID);
        if (group.Nodes.size() != 1 || !set || set->Choices.empty()) continue;
        const std::string& choiceID = set->Choices.begin()->ChoiceID;
        const auto resourceID = m_choices.GetResourceIDForChoice(group.NodeGroupID, choiceID, true);
        if (resourceID) RequestSaveEntityUpdate(group.Nodes.front(), *resourceID, choiceID);
    }
    SaveWorldDeltasDataStore();
}

// --- what the places show

WorldEntityView* WorldBuilderController::ReplaceModelResource(const std::string& entityID,
                                                              const std::string& resourceID) {
    if (m_worldModel->UpdateEntityResource(entityID, resourceID))
        RequestSaveEntityUpdate(entityID, resourceID, k_overrideID);
    return UpdateEntityViewFromModel(entityID);
}

bool WorldBuilderController::RemoveModelResource(const std::string& entityID) {
    if (!m_worldModel->ResetEntityToEmptyEntity(entityID)) return false;
    UpdateEntityViewFromModel(entityID);
    RequestSaveEntityUpdate(entityID, WorldModel::k_defaultResourceID, k_overrideID);
    return true;
}

void WorldBuilderController::RemoveEntityWithAnimation(const std::string& entityID, Callback onRemoved) {
    const auto remove = [this, entityID, onRemoved = std::move(onRemoved)] {
        RemoveModelResource(entityID);
        if (m_overrideAnimationsForDebug) SaveWorldDeltasDataStore();
        if (onRemoved) onRemoved();
        m_eventNotifier->NotifyListeners("OnWorldEntityRemoved");
    };
    WorldEntityView* view = m_worldView->GetEntityView(entityID);
    if (!view || m_overrideAnimationsForDebug) return remove();
    view->PlaySwapOutAnimation(remove);
}

WorldEntityView* WorldBuilderController::UpdateEntityViewFromModel(const std::string& entityID) {
    const WorldEntityModel* entity = m_worldModel->TryGetEntity(entityID);
    return entity ? m_worldView->UpdateEntityView(*entity) : nullptr;
}

WorldEntityView* WorldBuilderController::UpdateEntityViewWithPreview(const std::string& entityID,
                                                                     const std::string& resourceID) {
    const WorldEntityModel* entity = m_worldModel->TryGetEntity(entityID);
    return entity ? m_worldView->UpdateEntityViewWithSpecificResource(*entity, resourceID) : nullptr;
}

WorldEntityView* WorldBuilderController::UpdateModelAndReturnNewView(const std::string& nodeID,
                                                                     const std::string& resourceID) {
    m_worldModel->UpdateEntityResource(nodeID, resourceID);
    return UpdateEntityViewFromModel(nodeID);
}

void WorldBuilderController::UpdateViewModelAndViewWithAnimation(const std::string& nodeID,
                                                                 const std::string& resourceID, Callback onComplete,
                                                                 bool isPartOfNodeGroup, bool isPartOfCollection) {
    const auto land = [=, this, onComplete = std::move(onComplete)] {
        LandLook(nodeID, resourceID, onComplete, isPartOfNodeGroup, isPartOfCollection);
    };
    WorldEntityView* current = m_worldView->GetEntityView(nodeID);
    if (!current) return land();
    const auto next = m_worldView->GetViewResourceObjectFromResource(resourceID);
    const auto settings = next ? next->Peek<WorldEntityAdditionalViewSettings>() : nullptr;
    const float delay = DelayFor(settings.get(), isPartOfNodeGroup, isPartOfCollection,
                                 &WorldEntityAdditionalViewSettings::PreviousViewNodeGroupSwapOutDelayTime,
                                 &WorldEntityAdditionalViewSettings::PreviousViewCollectionSwapOutDelayTime);
    current->PlayDelayedSwapOutAnimation(delay, {}, land);
}

void WorldBuilderController::LandLook(const std::string& nodeID, const std::string& resourceID,
                                      const Callback& onComplete, bool isPartOfNodeGroup, bool isPartOfCollection) {
    WorldEntityView* view = UpdateModelAndReturnNewView(nodeID, resourceID);
    if (!view) {
        if (onComplete) onComplete();
        return;
    }
    const float delay = DelayFor(view->AdditionalViewSettings(), isPartOfNodeGroup, isPartOfCollection,
                                 &WorldEntityAdditionalViewSettings::NodeGroupSwapInDelayTime,
                                 &WorldEntityAdditionalViewSettings::CollectionSpawnInDelayTime);
    const auto sound = [this, view = engine::Ref(view)] {
        PlayWorldBuilderAudioEntity(view, AudioEventTiming::OnChoiceSpawned, true);
    };
    view->PlayDelayedSwapInAnimation(delay, sound, onComplete);
}

void WorldBuilderController::UpdateWorldViewWithChoicePreview(const std::string& nodeID, const std::string& choiceID,
                                                              bool overrideLocks) {
    const auto resourceID = m_choices.GetResourceIDForChoice(nodeID, choiceID, overrideLocks);
    if (resourceID) UpdateModelAndReturnNewView(nodeID, *resourceID);
}

void WorldBuilderController::SaveChoice(const std::string& nodeID, const std::string& choiceID) {
    const auto resourceID = m_choices.GetResourceIDForChoice(nodeID, choiceID, false);
    if (resourceID) RequestSaveEntityUpdate(nodeID, *resourceID, choiceID);
}

void WorldBuilderController::UpdateAndSaveWorldViewWithChoice(const std::string& nodeID, const std::string& choiceID,
                                                              Callback onComplete, bool animate,
                                                              bool isPartOfCollection) {
    SaveChoice(nodeID, choiceID);
    const auto resourceID = m_choices.GetResourceIDForChoice(nodeID, choiceID, false);
    if (resourceID && animate)
        return UpdateViewModelAndViewWithAnimation(nodeID, *resourceID, std::move(onComplete), false,
                                                   isPartOfCollection);
    if (resourceID) UpdateModelAndReturnNewView(nodeID, *resourceID);
    if (onComplete) onComplete();
}

std::string WorldBuilderController::GetCurrentResourceID(const std::string& nodeID) const {
    const WorldEntityModel* entity = m_worldModel->TryGetEntity(nodeID);
    return entity ? entity->resourceID : std::string{};
}

const std::string& WorldBuilderController::GetAmbience() const { return m_ambience.ActiveAmbience(); }

void WorldBuilderController::PlayEntityAnimation(const std::string& entityID, const std::string& animationID) {
    WorldEntityView* view = m_worldView->GetEntityView(entityID);
    if (view && m_worldModel->TryGetEntity(entityID)) view->PlayNamedAnimation(animationID);
}

void WorldBuilderController::PlayWorldBuilderAudioEntity(const WorldEntityView* view, AudioEventTiming requiredTiming,
                                                         bool useFallback) const {
    const auto* own = view ? view->Get<WorldEntityAudioConfig>() : nullptr;
    if (own && own->when == AudioEventTiming::Never) return;
    if (own && own->when == requiredTiming && !own->audioEventID.empty()) {
        m_audioDispatcher->Play(own->audioEventID);
    } else if (useFallback && !m_settings.fallbackChoiceAudioTrigger.empty()) {
        m_audioDispatcher->Play(m_settings.fallbackChoiceAudioTrigger);
    }
}

}  // namespace Velmora
