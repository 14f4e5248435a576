/*
 * Holds the state and the entry points of edit mode, in which a long tap picks a place and the
 * player gives it another look. The outer state is m_isInEditorMode with m_editScreen, the inner
 * one m_isRedeploying with m_choiceScreen, and the inner one has to end before the outer. Events
 * from the UI, the world's view and the picker drive the private handlers.
 */
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/input/input_service.h"
#include "core/utils/event_notifier.h"
#include "world/camera/camera_position.h"
#include "world/choices/world_builder_redeploy_icon_controller.h"
#include "world/scene/held_screen.h"
#include "world/scene/world_builder_ui.h"

namespace Velmora {

class ChoicePicker;
class WorldBuilderController;
class WorldChanges;
class WorldStage;

// Lets the player furnish anew: icons stand over everything that has another look, a tap opens it, and what he accepts
// stays.
class EditMode : public engine::Tracked, public engine::IDisposable {
public:
    using Callback = std::function<void()>;

    // Keeps references to most of what it is given, so those objects must outlive it. The world's
    // view must exist already, since its events are connected here.
    EditMode(WorldBuilderController& world, WorldChanges& changes, ChoicePicker& picker, WorldStage& stage,
             const WorldBuilderLibraryProvider& libraries, const WorldBuilderChoiceDataProvider& choices,
             const WorldBuilderProgressionDataStore& dataStore, const WorldBuilderSettings& settings,
             InputService& inputService, EventNotifier& eventNotifier);
    void Dispose() override;

    // Can come more than once for one purchase, as the picker calls back for each place that
    // changes.
    engine::Event<> OnRedeployAcceptedEvent;
    engine::Event<> OnReDeployCancelledEvent;

    bool CanEnterEditMode() const;
    void EnterRedeployEditMode();
    // Goes to the plot first. The callback comes when the player leaves edit mode by its button.
    bool TryEnterRedeployEditMode(const std::string& plotID, Callback onDismissed);
    void ExitRedeployEditMode();

    bool CanRedeployEntityAtNode(const std::string& nodeID) const;
    void TryChangeRedeployEntity(const std::string& entityID);
    // False is for callers that move on at once: the icons stay hidden and the camera isn't sent
    // back.
    void CancelRedeployEntity(bool reshowIcons);

private:
    RedeploySelectionIcon* IconOver(const std::string& entityID) const;  // or none
    void ShowRedeployIcons();
    void PushEditMode(Callback onReady);
    void OnBackButtonPressed();
    void OnEntityLongTapStarted(const std::string& entityID, const engine::Vec3& point);
    void OnEntityLongTapEnded();
    void OnEntityLongTapCancelled();
    void AnimateCameraToPositionForRedeploy(const std::string& nodeGroupID, Callback onArrived);
    void SetupRedeployChoicesAndEnterRedeploy(const std::string& entityID);
    void OnStoreLeft();
    void OnLeaveForOffer();
    void OnAcceptRedeployEntity();
    void OnCancelRedeployEntity() { CancelRedeployEntity(true); }
    void OnRedeployEnded();
    void FreeCamera();
    void ReturnFromPlace();

    WorldBuilderController& m_world;
    WorldChanges& m_changes;
    ChoicePicker& m_picker;
    const WorldBuilderLibraryProvider& m_libraries;
    const WorldBuilderChoiceDataProvider& m_choices;
    InputService& m_inputService;
    EventNotifier& m_eventNotifier;
    engine::Inject<IWorldBuilderUI> m_ui;

    WorldBuilderRedeployIconController m_redeployIcons;
    // Not cleared when the place closes, so it counts only while m_isRedeploying is true.
    std::string m_focusedChoiceEntity;
    // Empty except between the accepted start of a long tap and its end or cancelling.
    std::string m_longTapEntity;
    std::unique_ptr<HeldScreen> m_editScreen;    // in edit mode
    std::unique_ptr<HeldScreen> m_choiceScreen;  // while the looks of one place are open there
    std::optional<CameraPosition> m_viewBeforeChoice;
    bool m_isRedeploying = false;
    // Goes up before the flight to a plot, so it can be true while m_editScreen is still empty.
    bool m_isInEditorMode = false;
};

}  // namespace Velmora
