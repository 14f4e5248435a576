#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/camera/camera_controller.h"
#include "core/input/input_service.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/event_notifier.h"
#include "engine/base/signal_bus.h"
#include "progression/prerequisite_advice.h"
#include "story/dialogue/stage/place_picture.h"
#include "world/camera/camera_position.h"
#include "world/choices/choice_set_preview.h"
#include "world/model/world_choices.h"
#include "world/scene/world_builder_launch_parameters.h"
#include "world/scene/world_builder_scene.h"
#include "world/scene/world_builder_ui.h"
#include "world/view/world_entity_audio_config.h"

namespace Velmora::Content {
class ContentAbstractionSystem;
}

namespace Velmora {

class AudioDispatcher;
class GameDataModelProvider;
class HeldScreen;
class KZRPrerequisitesService;
class PlayerProvider;
class PreviewAndApplyWorldBuilderChoicesFromStoreController;
class WorldBuilderAmbienceController;
class WorldBuilderChoiceDataProvider;
class WorldBuilderDataOverrideController;
class WorldBuilderLibraryProvider;
class WorldBuilderProgressionDataStore;
class WorldBuilderRedeployIconController;
class WorldBuliderStoreSequenceTracker;
class WorldCameraInputController;
class WorldEntityView;
class WorldModelLoader;
class WorldPigeonManager;
class WorldStage;
class WorldView;
struct WorldBuilderProgressModel;
struct WorldBuilderSettings;

// The middle of the home scene: builds the story's world, and is the only one who changes what its places show, be it
// for tasks, for choices of the player, or in edit mode. Every change that is to stay goes into the player's save.
class WorldBuilderController : public engine::Tracked, public engine::IDisposable, public DialogueSystem::IWorldLooks {
public:
    using Callback = std::function<void()>;
    // Stands in the save for the choice of a place that something else than a choice has changed.
    static constexpr const char* k_overrideID = "overridden";

    WorldBuilderController(WorldStage& stage, WorldCameraInputController& input, WorldModelLoader& worldModelLoader,
                           const WorldBuilderLibraryProvider& libraries, WorldBuilderProgressionDataStore& dataStore,
                           WorldBuilderDataOverrideController& dataOverrides,
                           const WorldBuilderChoiceDataProvider& choices, WorldBuilderAmbienceController& ambience,
                           WorldBuilderLaunchParametersProvider& launchParametersProvider,
                           const WorldBuilderSettings& settings, Content::ContentAbstractionSystem& cas);
    ~WorldBuilderController() override;
    void Dispose() override { ShutDown(); }
    void ShutDown();

    engine::Event<> OnDataResetEvent;
    engine::Event<> OnDeploySelectedEvent;  // the player accepted a choice that a task asked for
    engine::Event<> OnDeployAcceptedEvent;  // and it stands
    engine::Event<> OnRedeployAcceptedEvent;
    engine::Event<> OnReDeployCancelledEvent;

    WorldView& SceneWorldView() const { return *m_worldView; }
    Velmora::CameraController& CameraController() const;
    WorldBuilderAmbienceController& AmbienceController() const { return m_ambience; }
    const WorldBuilderLaunchParameters& LaunchParameters() const { return m_launchParameters; }
    WorldBuliderStoreSequenceTracker& StoreSequenceTracker() const { return *m_storeSequenceTracker; }

    // Shows or hides the buttons for edit mode and for hidden-object scenes; call after each task.
    void RefreshEditModeUI();
    bool IsWorldBuilderAllowToEnterHOGBrowser() const;
    void OnDataReset() { OnDataResetEvent(); }
    void OnTaskManagerReset() { OnDataResetEvent(); }
    void OnTaskStarted() { m_isTaskActive = true; }
    void OnTaskComplete() { m_isTaskActive = false; }
    void EnableTaskAnimationOverride() { m_overrideAnimationsForDebug = true; }
    void DebugEnableRedeployOfAllChoices();

    // --- what the places show; nothing is written to the save before SaveWorldDeltasDataStore
    WorldEntityView* ReplaceModelResource(const std::string& entityID, const std::string& resourceID);
    // False when the world has no such place.
    bool RemoveModelResource(const std::string& entityID);
    // The callback always comes, also for a place that can't be seen.
    void RemoveEntityWithAnimation(const std::string& entityID, Callback onRemoved);
    WorldEntityView* UpdateEntityViewFromModel(const std::string& entityID);
    // Shows something that the world doesn't have.
    WorldEntityView* UpdateEntityViewWithPreview(const std::string& entityID, const std::string& resourceID);
    WorldEntityView* UpdateModelAndReturnNewView(const std::string& nodeID, const std::string& resourceID);
    // The old look leaves, the new one lands.
    void UpdateViewModelAndViewWithAnimation(const std::string& nodeID, const std::string& resourceID,
                                             Callback onComplete, bool isPartOfNodeGroup, bool isPartOfCollection);
    void UpdateWorldViewWithChoicePreview(const std::string& nodeID, const std::string& choiceID, bool overrideLocks);
    void ResetWorldViewAfterChoicePreview(const std::string& nodeID, const std::string& resourceID) {
        UpdateModelAndReturnNewView(nodeID, resourceID);
    }
    // Its place has it from the next visit on. What can be seen stays as it is.
    void SaveChoice(const std::string& nodeID, const std::string& choiceID);
    void UpdateAndSaveWorldViewWithChoice(const std::string& nodeID, const std::string& choiceID, Callback onComplete,
                                          bool animate, bool isPartOfCollection);
    // Empty for places that the world doesn't have.
    std::string GetCurrentResourceID(const std::string& nodeID) const override;
    const std::string& GetAmbience() const override;
    void PlayEntityAnimation(const std::string& entityID, const std::string& animationID);
    // Without a sound of its own, or without a view, the usual one.
    void PlayWorldBuilderAudioEntity(const WorldEntityView* view, AudioEventTiming requiredTiming,
                                     bool useFallback) const;
    void SaveWorldDeltasDataStore();
    // The group through which a place is changed; empty when there is none.
    std::string GetEntityNodeGroup(const std::string& entityID) const;
    std::optional<std::string> TryGetPlotIDForNodeGroupID(const std::string& nodeGroupID) const;

    // --- a choice that a task asks for: list, OnDeploySelectedEvent, TryDeploy..., OnDeployAcceptedEvent, Save...
    // False when there is nothing to choose.
    bool TryInitiateChoiceForNodeGroupID(const std::string& nodeGroupID);
    bool TryDeployCurrentSelectedChoice();
    void SaveCurrentDeployChoice();
    void OnDeployEnded() { m_isDeploying = false; }

    // --- choices
    ChoiceSetPreview CreateChoiceSetPreview(const std::string& nodeGroupID, bool overrideLock) const;
    void ConstructNodeGroupChoiceList(const std::string& nodeGroupID, bool hideCosts, bool isCancellable,
                                      bool includeLocked);
    void DismissChoiceList();
    bool DoesChoiceCostsToRedeploy(const std::string& choiceID, const std::string& nodeGroupID) const;
    // False, and nothing is opened, when none of the advices leads anywhere. A test only answers.
    bool OnChoiceUIPrerequisiteProgressionRequested(const PrerequisiteAdviceList& advices, bool isTest);

    // --- edit mode
    bool IsWorldBuilderAllowedToEnterEditMode() const;
    bool CanEnterEditMode() const;
    void EnterRedeployEditMode();
    // Goes to the plot first. The callback comes when the player leaves edit mode by its button.
    bool TryEnterRedeployEditMode(const std::string& plotID, Callback onDismissed);
    void ExitRedeployEditMode();
    bool IsInEditMode() const { return m_isInEditorMode; }
    bool CanRedeployEntityAtNode(const std::string& nodeID) const;
    void TryChangeRedeployEntity(const std::string& entityID);
    void CancelRedeployEntity(bool reshowIcons);

private:
    // world_builder_controller.cpp
    void RequestSaveEntityUpdate(const std::string& entityID, const std::string& resourceID,
                                 const std::string& choiceID);
    void LandLook(const std::string& nodeID, const std::string& resourceID, const Callback& onComplete,
                  bool isPartOfNodeGroup, bool isPartOfCollection);
    WorldBuilderProgressModel& Progress() const;

    // world_builder_controller_choices.cpp
    struct Purchase {
        bool isOwned = false;  // bought now or before
        int cost = 0;          // what was charged now
    };
    void OnChoiceSelected(const ChoiceSetChoice& choice);
    void ShowEntityPreviewViews(const std::string& choiceID);
    void RemoveChoicePreviewsFromView();
    void PreparePreviewsForChoiceDeployment();
    void UpdateWorldViewWithChoiceSetPreview(const std::string& choiceID, bool animate, const Callback& onComplete);
    void SaveCurrentChoiceForNode(const std::string& choiceID);
    bool CanPlayerAffordCost(const ChoiceCost& cost) const;
    Purchase TryPurchaseSelectedWorldBuilderChoice();
    void PurchaseWorldBuilderChoiceForFree();
    void AddChoiceToPurchasedItems(const std::string& nodeGroupID, const std::string& choiceID);
    void FireChoiceSelectedAnalytic(const Purchase& purchase);
    std::string PlotOfCurrentPreview() const;
    void OnDeployEntitySelected();
    void OnStoreOpenedViaSceneControllerDuringChoiceUI();
    void OnStoreClosedAfterOpeningViaSceneControllerDuringChoiceUI();

    // world_builder_controller_edit_mode.cpp
    void ShowRedeployIcons();
    void PushEditMode(Callback onReady);
    void OnBackButtonPressed();
    void OnEntityLongTapStarted(const std::string& entityID, const engine::Vec3& point);
    void OnEntityLongTapEnded();
    void OnEntityLongTapCancelled();
    void AnimateCameraToPositionForRedeploy(const std::string& nodeGroupID, Callback onArrived);
    void SetupRedeployChoicesAndEnterRedeploy(const std::string& entityID);
    void OnAcceptRedeployEntity();
    void CelebrateAcceptedLook();
    void OnCancelRedeployEntity() { CancelRedeployEntity(true); }
    void OnRedeployEnded();
    void FreeCamera();
    void ReturnFromPlace();

    WorldStage& m_stage;
    const WorldBuilderLibraryProvider& m_libraries;
    WorldBuilderProgressionDataStore& m_dataStore;
    const WorldBuilderChoiceDataProvider& m_choices;
    WorldBuilderAmbienceController& m_ambience;
    const WorldBuilderSettings& m_settings;
    const WorldBuilderLaunchParameters m_launchParameters;

    engine::Inject<IWorldBuilderUI> m_ui;
    engine::Inject<IWorldBuilderScene> m_scene;
    engine::Inject<GameDataModelProvider> m_dataModels;
    engine::Inject<InputService> m_inputService;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<GlobalRemoteSettingsProvider> m_remoteSettings;
    engine::Inject<KZRPrerequisitesService> m_prerequisites;
    engine::Inject<WorldPigeonManager> m_pigeons;
    engine::Inject<PreviewAndApplyWorldBuilderChoicesFromStoreController> m_storeController;

    std::unique_ptr<WorldModel> m_worldModel;
    std::unique_ptr<WorldView> m_worldView;
    std::unique_ptr<WorldBuilderRedeployIconController> m_redeployIcons;
    std::unique_ptr<WorldBuliderStoreSequenceTracker> m_storeSequenceTracker;

    std::optional<ChoiceSetPreview> m_choiceSetPreview;  // of the places whose choices are shown
    std::optional<ChoiceSetChoice> m_selectedChoice;
    std::string m_focusedChoiceEntity;
    std::string m_longTapEntity;
    std::unique_ptr<HeldScreen> m_editScreen;    // in edit mode
    std::unique_ptr<HeldScreen> m_choiceScreen;  // while the looks of one place are open there
    std::optional<CameraPosition> m_viewBeforeChoice;
    bool m_stateChangedSinceLastSave = false;
    bool m_isDeploying = false;
    bool m_isRedeploying = false;
    bool m_isInEditorMode = false;
    bool m_isTaskActive = false;
    bool m_choicesCancellable = false;
    bool m_overrideAnimationsForDebug = false;
};

}  // namespace Velmora
