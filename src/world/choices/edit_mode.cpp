/*
 * Runs edit mode as two nested states: m_isInEditorMode while icons are offered, and
 * m_isRedeploying while the looks of one place are open. A long tap on a place or its icon flies
 * the camera there, opens a held screen and has the picker build the strip. Accepting, cancelling,
 * the back button or leaving for an offer unwinds that again. The callbacks that open a strip run
 * later, after a flight or a screen change, so they test the state again. The view from before the
 * first place is kept so that the camera can return to it.
 */
#include "world/choices/edit_mode.h"

#include "core/utils/log_utils.h"
#include "world/choices/choice_picker.h"
#include "world/choices/redeploy_selection_icon.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"
#include "world/model/world_builder_library_provider.h"
#include "world/scene/camera_moves.h"
#include "world/view/world_stage.h"
#include "world/view/world_view.h"

namespace Velmora {

EditMode::EditMode(WorldBuilderController& world, WorldChanges& changes, ChoicePicker& picker, WorldStage& stage,
                   const WorldBuilderLibraryProvider& libraries, const WorldBuilderChoiceDataProvider& choices,
                   const WorldBuilderProgressionDataStore& dataStore, const WorldBuilderSettings& settings,
                   InputService& inputService, EventNotifier& eventNotifier)
    : m_world(world),
      m_changes(changes),
      m_picker(picker),
      m_libraries(libraries),
      m_choices(choices),
      m_inputService(inputService),
      m_eventNotifier(eventNotifier),
      m_redeployIcons(dataStore, libraries, settings, choices, stage.Root()) {
    WorldView& view = world.SceneWorldView();
    view.OnLongTapStartedEvent.Add(this, &EditMode::OnEntityLongTapStarted);
    view.OnLongTapCompletedEvent.Add(this, &EditMode::OnEntityLongTapEnded);
    view.OnLongTapCancelledEvent.Add(this, &EditMode::OnEntityLongTapCancelled);
    picker.OnStoreLeftEvent.Add(this, &EditMode::OnStoreLeft);
    picker.OnLeaveForOfferEvent.Add(this, &EditMode::OnLeaveForOffer);
    m_ui->OnEnterEditModeButtonEvent.Add(this, &EditMode::EnterRedeployEditMode);
    // The UI learns at once whether edit mode will be entered; the mode itself opens only after
    // the camera's flight.
    m_ui->OnRequestEditMode = [this](const std::string& plotID, Callback onDismissed) {
        return TryEnterRedeployEditMode(plotID, std::move(onDismissed));
    };
}

// OnRequestEditMode holds a lambda that captures this, so left in place it would call into a
// destroyed object.
void EditMode::Dispose() {
    m_inputService.OnBackButtonPressedEvent.RemoveAll(this);
    m_ui->OnRequestEditMode = {};
}

// The picker is asked as well, because a deployment that it runs sets neither of the two flags
// here.
bool EditMode::CanEnterEditMode() const {
    return m_ui->CurrentUIMode() == WorldBuilderUIMode::Default && !m_ui->IsDialogActive() && !m_ui->UIIsUpdating() &&
           !m_world.IsTaskActive() && !m_picker.IsDeploying() && !m_isRedeploying && !m_isInEditorMode;
}

// Asked again at each stage of a tap and on the camera's arrival, since the mode or a task can
// change in between. Both redeploy modes count, so another place can be picked while the strip of
// the first is still open.
bool EditMode::CanRedeployEntityAtNode(const std::string& nodeID) const {
    // While the camera still flies to where edit mode begins, touches mean nothing.
    const WorldBuilderUIMode mode = m_ui->CurrentUIMode();
    const bool isReady = mode == WorldBuilderUIMode::RedeploySelectionMode || mode == WorldBuilderUIMode::RedeployMode;
    return m_isInEditorMode && isReady && !m_world.IsTaskActive() && m_choices.IsNodeAvailableForEditing(nodeID);
}

// Does nothing while a place is open, so callers that close one must clear m_isRedeploying first,
// as OnRedeployEnded does.
void EditMode::ShowRedeployIcons() {
    if (m_isInEditorMode && !m_isRedeploying) m_redeployIcons.ShowIcons();
}

// --- in and out

void EditMode::EnterRedeployEditMode() {
    if (m_isInEditorMode || !m_world.IsWorldBuilderAllowedToEnterEditMode()) return;
    // Set before PushEditMode, whose callbacks take on the back button and show the icons only
    // when the flag is up.
    m_isInEditorMode = true;
    PushEditMode({});
}

void EditMode::PushEditMode(Callback onReady) {
    // A view left from an earlier visit must not become the goal of this visit's return flight.
    m_viewBeforeChoice.reset();
    m_editScreen = std::make_unique<HeldScreen>(
        &*m_ui, WorldBuilderUIMode::RedeploySelectionMode, false, false,
        [this] {
            // Removed before it is added, so one press calls the handler once however often this
            // runs. With the mode already left, it only removes.
            m_inputService.OnBackButtonPressedEvent.RemoveAll(this);
            if (m_isInEditorMode) m_inputService.OnBackButtonPressedEvent.Add(this, &EditMode::OnBackButtonPressed);
        },
        [this, onReady = std::move(onReady)] {
            ShowRedeployIcons();
            // The order matters: onReady may add its own handler for the exit button, and that one
            // has to stand ahead of ExitRedeployEditMode.
            if (onReady) onReady();
            m_ui->OnExitEditModeButtonEvent.Add(this, &EditMode::ExitRedeployEditMode);
        });
}

// False means that nothing was started and onDismissed will not be called: edit mode is already
// on, isn't allowed, or the plot is unknown. True comes back before the camera arrives; the flag
// is raised at once, so a second request during the flight is refused.
bool EditMode::TryEnterRedeployEditMode(const std::string& plotID, Callback onDismissed) {
    if (m_isInEditorMode || !m_world.IsWorldBuilderAllowedToEnterEditMode()) return false;
    const PlotDefinition* plot = m_world.SceneWorldView().ResolvePlotID(plotID);
    if (!plot) return false;
    m_isInEditorMode = true;
    const auto onArrived = [this, onDismissed = std::move(onDismissed)] {
        PushEditMode([this, onDismissed] {
            // An empty callback isn't added, since calling an empty std::function throws.
            if (!onDismissed) return;
            // Heard before the mode is left, and only this once: leaving takes all handlers off.
            m_ui->OnExitEditModeButtonEvent.Add(this, onDismissed);
        });
    };
    MoveCameraToNodeWithOffset(m_world, *m_ui, plot->NodeID, plot->Offset, plot->FocusZoom, onArrived);
    return true;
}

// Clears the flag first, so whatever runs during the teardown finds the mode over, and a second
// call returns at once. It closes the outer state only; an open place has to be cancelled before.
// A running flight is broken off before ReturnFromPlace starts its own.
void EditMode::ExitRedeployEditMode() {
    if (!m_isInEditorMode) return;
    m_isInEditorMode = false;
    m_redeployIcons.HideIcons(false);
    FreeCamera();
    m_ui->OnExitEditModeButtonEvent.RemoveAll(this);
    m_inputService.OnBackButtonPressedEvent.RemoveAll(this);
    m_editScreen.reset();
    ReturnFromPlace();
}

// Goes back one level for each press: from a place's strip to the icons, and from the icons out of
// edit mode.
void EditMode::OnBackButtonPressed() {
    if (m_picker.IsDeploying()) {
        LogUtils::WarningLog("OnBackButtonPressed but view is not cancellable");
        return;
    }
    switch (m_ui->CurrentUIMode()) {
        case WorldBuilderUIMode::RedeployMode: return CancelRedeployEntity(true);
        case WorldBuilderUIMode::RedeploySelectionMode: return ExitRedeployEditMode();
        default: return;
    }
}

// --- picking a place

RedeploySelectionIcon* EditMode::IconOver(const std::string& entityID) const {
    // Icons are found by group, so every entity of a group leads to the same icon.
    return m_redeployIcons.GetRedeploySelectionIcon(m_changes.GetEntityNodeGroup(entityID));
}

void EditMode::OnEntityLongTapStarted(const std::string& touchedEntity, const engine::Vec3& point) {
    // A brush stands for its own place, also where it hangs over another one.
    const auto* brushed = m_libraries.NodeGroupLibrary.entries.TryGet(m_redeployIcons.FindNodeGroupAt(point.XY()));
    // When a brush is hit, the first node speaks for its whole group; without a hit, or with an
    // empty group, the touched entity counts.
    const std::string entityID = brushed && !brushed->Nodes.empty() ? brushed->Nodes.front() : touchedEntity;
    if (!CanRedeployEntityAtNode(entityID)) return;
    // Remembered because the events for the end and the cancelling of a tap don't say which entity
    // they mean.
    m_longTapEntity = entityID;
    if (auto* icon = IconOver(entityID)) icon->PlaySelectedAnimation();
}

void EditMode::OnEntityLongTapEnded() {
    // Emptied at once, so the tap is used up even when the place can't be changed any more, and an
    // end without an accepted start does nothing.
    const std::string entityID = std::exchange(m_longTapEntity, {});
    if (entityID.empty() || !CanRedeployEntityAtNode(entityID)) return;
    if (auto* icon = IconOver(entityID)) icon->PlayDeselectedAnimation();
    TryChangeRedeployEntity(entityID);
}

void EditMode::OnEntityLongTapCancelled() {
    const std::string entityID = std::exchange(m_longTapEntity, {});
    if (entityID.empty() || !CanRedeployEntityAtNode(entityID)) return;
    if (auto* icon = IconOver(entityID)) icon->PlayDeselectedAnimation();
}

// Moves from place to place without leaving edit mode: an open place is cancelled, the camera
// flies to the new one, and its strip opens on arrival.
void EditMode::TryChangeRedeployEntity(const std::string& entityID) {
    if (!CanRedeployEntityAtNode(entityID)) return;
    // Without this, a tap on the place that is already open would throw away what the player is
    // trying on.
    if (m_isRedeploying && m_focusedChoiceEntity == entityID) return;
    if (auto* icon = IconOver(entityID)) icon->PlayTappedAnimation();
    // With false, no icons come back and no return flight starts, which would compete with the
    // flight to the new place.
    if (m_isRedeploying) CancelRedeployEntity(false);
    FreeCamera();
    const auto& camera = m_world.CameraController();
    // Only the first place stores the view. With zoom 8 before place A and zoom 4 at A, going on
    // to B keeps the 8, so the return leads to where the player began.
    if (!m_viewBeforeChoice) m_viewBeforeChoice = {camera.Position(), camera.GetCameraOrthographicSize()};
    AnimateCameraToPositionForRedeploy(m_changes.GetEntityNodeGroup(entityID),
                                       [this, entityID] { SetupRedeployChoicesAndEnterRedeploy(entityID); });
}

void EditMode::AnimateCameraToPositionForRedeploy(const std::string& nodeGroupID, Callback onArrived) {
    const ChoiceCameraPosition* place =
        m_libraries.ChoiceSelectionInformationLibrary.RedeployCameraPositions.TryGet(nodeGroupID);
    if (!place) {
        LogUtils::ErrorLog(fmt::format("{} has no redeploy camera position for {}",
                                       WorldBuilderLibraryProvider::k_choiceSelectionInformationLibraryVirtualFileName,
                                       nodeGroupID));
        // A missing position costs only the flight: the callback still runs, and the strip opens
        // with the camera where it is.
        return onArrived();
    }
    m_world.CameraController().AnimateToPosition(place->CameraPosition, place->CameraZoomLevel, -1,
                                                 std::move(onArrived));
}

// --- changing it

void EditMode::SetupRedeployChoicesAndEnterRedeploy(const std::string& entityID) {
    // The tap's tests are repeated, because this runs only after the flight. When one fails, or
    // the group has no choices, no flag has been set and the icons are left as they are.
    if (m_picker.IsDeploying() || m_isRedeploying || !CanRedeployEntityAtNode(entityID)) return;
    const std::string nodeGroupID = m_changes.GetEntityNodeGroup(entityID);
    if (!m_choices.TryGetChoiceSetInfoForNodeID(nodeGroupID)) return;
    m_focusedChoiceEntity = entityID;
    // Raised before the screen is made, because openStrip gives up when it finds the flag down.
    m_isRedeploying = true;
    m_redeployIcons.HideIcons(false);
    const auto openStrip = [this, nodeGroupID] {
        // The place may have been cancelled while the screen was opening. OnRedeployEnded has then
        // already run, and nothing would take off handlers added now.
        if (!m_isRedeploying) return;
        m_ui->OnAcceptButtonPressedEvent.Add(this, &EditMode::OnAcceptRedeployEntity);
        m_ui->OnCancelButtonPressedEvent.Add(this, &EditMode::OnCancelRedeployEntity);
        // Costs are shown, the strip can be cancelled and locked looks are included. OnStoreLeft
        // passes the same arguments, so that the same strip returns.
        m_picker.ConstructNodeGroupChoiceList(nodeGroupID, false, true, true);
    };
    m_choiceScreen = std::make_unique<HeldScreen>(&*m_ui, WorldBuilderUIMode::RedeployMode, true, false,
                                                  HeldScreen::Callback{}, openStrip);
}

// The strip comes back behind the store, without what was tried on.
void EditMode::OnStoreLeft() {
    if (!m_isRedeploying) return;
    const std::string nodeGroupID = m_changes.GetEntityNodeGroup(m_focusedChoiceEntity);
    AnimateCameraToPositionForRedeploy(nodeGroupID, [this, nodeGroupID] {
        // The place may have been closed during the flight. If it is still open, its accept and
        // cancel handlers are still attached, so only the strip is built anew.
        if (!m_isRedeploying) return;
        m_picker.CancelChoice();
        m_picker.ConstructNodeGroupChoiceList(nodeGroupID, false, true, true);
    });
}

void EditMode::OnLeaveForOffer() {
    // The place goes first, since leaving edit mode touches neither m_isRedeploying nor
    // m_choiceScreen.
    CancelRedeployEntity(false);
    ExitRedeployEditMode();
}

void EditMode::OnAcceptRedeployEntity() {
    // Without the means the store opens; its closing brings the strip back.
    const ChoicePicker::Purchase purchase = m_picker.TryPurchaseSelectedWorldBuilderChoice();
    // The place stays open with m_isRedeploying set, which OnStoreLeft needs to restore the strip.
    if (!purchase.isOwned) return;
    // Closes the place without CancelChoice, which would put the old look back. It also clears the
    // flag that would keep ShowRedeployIcons below from doing anything.
    OnRedeployEnded();
    m_picker.KeepPurchasedChoice(purchase, [this] { OnRedeployAcceptedEvent(); });
    m_choiceScreen.reset();
    ShowRedeployIcons();
    ReturnFromPlace();
    m_eventNotifier.NotifyListeners("OnWorldEntityRedeployed");
}

// Does nothing when no place is open, so callers needn't ask first. With reshowIcons false, the
// caller decides where the camera goes next.
void EditMode::CancelRedeployEntity(bool reshowIcons) {
    if (!m_isRedeploying) return;
    OnRedeployEnded();
    m_picker.CancelChoice();
    OnReDeployCancelledEvent();
    m_choiceScreen.reset();
    if (!reshowIcons) return;
    ShowRedeployIcons();
    ReturnFromPlace();
}

// Shared by accepting and cancelling. The cleared flag stops flights and screens that are still
// under way from opening a strip, and the handlers go so that they don't pile up from one place to
// the next.
void EditMode::OnRedeployEnded() {
    m_isRedeploying = false;
    m_ui->OnAcceptButtonPressedEvent.RemoveAll(this);
    m_ui->OnCancelButtonPressedEvent.RemoveAll(this);
    m_picker.DismissChoiceList();
    FreeCamera();
}

// A flight that is broken off would keep the camera from the player.
void EditMode::FreeCamera() {
    // Lock and velocity are touched only when a flight was under way, so a camera that stands
    // still keeps its settings.
    if (!m_world.CameraController().IsMoving()) return;
    m_world.CameraController().CancelAnimateToPosition();
    m_world.CameraController().LockCamera = false;
    m_world.CameraController().ApplyVelocity = true;
}

// The player sees again what he saw before he looked closely, however many places he has been to.
void EditMode::ReturnFromPlace() {
    constexpr float k_seconds = 0.5f;
    // Without a stored view there is nowhere to return to. The flight's callback clears the view,
    // so until it has run, a newly opened place keeps the first view instead of one from halfway
    // back.
    if (!m_viewBeforeChoice) return;
    m_world.CameraController().AnimateToPosition(m_viewBeforeChoice->DesiredCameraLocation,
                                                 m_viewBeforeChoice->DesiredCameraZoom, k_seconds,
                                                 [this] { m_viewBeforeChoice.reset(); });
}

}  // namespace Velmora
