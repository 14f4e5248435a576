/*
 * Runs edit mode as two nested states: m_isInEditorMode for the whole visit, and within it
 * m_isRedeploying while one place is being changed. A long tap leads to TryChangeRedeployEntity,
 * which flies the camera there and then opens the strip. OnAcceptRedeployEntity or
 * CancelRedeployEntity ends the choice, both by way of OnRedeployEnded, and ExitRedeployEditMode
 * ends the mode. Steps that run after a flight or a screen change test these flags again, since
 * the state may have changed meanwhile.
 */
#include "core/utils/log_utils.h"
#include "progression/prerequisites_service.h"
#include "world/choices/redeploy_selection_icon.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_builder_redeploy_icon_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/scene/camera_moves.h"
#include "world/scene/held_screen.h"
#include "world/scene/world_builder_settings.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_view.h"

// Edit mode: icons stand over everything that has another look, a tap opens it, and what the player accepts stays.

namespace Velmora {

bool WorldBuilderController::IsWorldBuilderAllowedToEnterEditMode() const {
    const auto settings = m_remoteSettings->GetDataModelCopy<WorldBuilderSettingsModel>();
    // Without a settings model the mode is open to the player; prerequisites count only when there
    // is one.
    return !settings || m_prerequisites->AreAllPrerequisitesMet(settings->WorldBuilderEditorModePrerequisites);
}

bool WorldBuilderController::CanEnterEditMode() const {
    return m_ui->CurrentUIMode() == WorldBuilderUIMode::Default && !m_ui->IsDialogActive() && !m_ui->UIIsUpdating() &&
           !m_isTaskActive && !m_isDeploying && !m_isRedeploying && !m_isInEditorMode;
}

bool WorldBuilderController::CanRedeployEntityAtNode(const std::string& nodeID) const {
    // While the camera still flies to where edit mode begins, touches mean nothing.
    const WorldBuilderUIMode mode = m_ui->CurrentUIMode();
    // RedeployMode counts as ready too, so that the player can go straight from one open place to
    // another.
    const bool isReady = mode == WorldBuilderUIMode::RedeploySelectionMode || mode == WorldBuilderUIMode::RedeployMode;
    return m_isInEditorMode && isReady && !m_isTaskActive && m_choices.IsNodeAvailableForEditing(nodeID);
}

void WorldBuilderController::ShowRedeployIcons() {
    if (m_isInEditorMode && !m_isRedeploying) m_redeployIcons->ShowIcons();
}

// --- in and out

void WorldBuilderController::EnterRedeployEditMode() {
    m_choicesCancellable = true;
    if (m_isInEditorMode || !IsWorldBuilderAllowedToEnterEditMode()) return;
    // Set before the screen is pushed, because both of its callbacks depend on it: without it
    // there would be no icons and no back button.
    m_isInEditorMode = true;
    PushEditMode({});
}

void WorldBuilderController::PushEditMode(Callback onReady) {
    // The view to return to belongs to one visit, so a leftover from an earlier one is dropped.
    m_viewBeforeChoice.reset();
    m_editScreen = std::make_unique<HeldScreen>(
        &*m_ui, WorldBuilderUIMode::RedeploySelectionMode, false, false,
        [this] {
            m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
            if (m_isInEditorMode)
                m_inputService->OnBackButtonPressedEvent.Add(this, &WorldBuilderController::OnBackButtonPressed);
        },
        [this, onReady = std::move(onReady)] {
            ShowRedeployIcons();
            if (onReady) onReady();
            m_ui->OnExitEditModeButtonEvent.Add(this, &WorldBuilderController::ExitRedeployEditMode);
        });
}

bool WorldBuilderController::TryEnterRedeployEditMode(const std::string& plotID, Callback onDismissed) {
    if (m_isInEditorMode || !IsWorldBuilderAllowedToEnterEditMode()) return false;
    const PlotDefinition* plot = m_worldView->ResolvePlotID(plotID);
    if (!plot) return false;
    // Set before the flight, so that a second request on the way is refused.
    m_choicesCancellable = m_isInEditorMode = true;
    const auto onArrived = [this, onDismissed = std::move(onDismissed)] {
        PushEditMode([this, onDismissed] {
            if (!onDismissed) return;
            // Heard before the mode is left, and only this once: leaving takes all handlers off.
            m_ui->OnExitEditModeButtonEvent.Add(this, onDismissed);
        });
    };
    MoveCameraToNodeWithOffset(*this, *m_ui, plot->NodeID, plot->Offset, plot->FocusZoom, onArrived);
    return true;
}

void WorldBuilderController::ExitRedeployEditMode() {
    if (!m_isInEditorMode) return;
    // The flag falls first, so that ShowRedeployIcons and the screen's back button callback do
    // nothing from here on.
    m_isInEditorMode = false;
    m_redeployIcons->HideIcons(false);
    // Has to come before ReturnFromPlace, whose own flight it would otherwise cancel.
    FreeCamera();
    m_ui->OnExitEditModeButtonEvent.RemoveAll(this);
    m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
    m_editScreen.reset();
    ReturnFromPlace();
}

void WorldBuilderController::OnBackButtonPressed() {
    // A task's strip sets this to false, so there the back button can't get the player out of
    // choosing.
    if (!m_choicesCancellable) {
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

void WorldBuilderController::OnEntityLongTapStarted(const std::string& touchedEntity, const engine::Vec3& point) {
    // A brush stands for its own place, also where it hangs over another one.
    const auto* brushed = m_libraries.NodeGroupLibrary.entries.TryGet(m_redeployIcons->FindNodeGroupAt(point.XY()));
    const std::string entityID = brushed && !brushed->Nodes.empty() ? brushed->Nodes.front() : touchedEntity;
    if (!CanRedeployEntityAtNode(entityID)) return;
    m_longTapEntity = entityID;
    if (auto* icon = m_redeployIcons->GetRedeploySelectionIcon(GetEntityNodeGroup(entityID)))
        icon->PlaySelectedAnimation();
}

void WorldBuilderController::OnEntityLongTapEnded() {
    // The held entity is emptied right away, so a later end or cancel without a new touch does
    // nothing. Whether the place can be changed is asked again, because that may have ended while
    // the finger was down.
    const std::string entityID = std::exchange(m_longTapEntity, {});
    if (entityID.empty() || !CanRedeployEntityAtNode(entityID)) return;
    if (auto* icon = m_redeployIcons->GetRedeploySelectionIcon(GetEntityNodeGroup(entityID)))
        icon->PlayDeselectedAnimation();
    TryChangeRedeployEntity(entityID);
}

void WorldBuilderController::OnEntityLongTapCancelled() {
    const std::string entityID = std::exchange(m_longTapEntity, {});
    if (entityID.empty() || !CanRedeployEntityAtNode(entityID)) return;
    if (auto* icon = m_redeployIcons->GetRedeploySelectionIcon(GetEntityNodeGroup(entityID)))
        icon->PlayDeselectedAnimation();
}

void WorldBuilderController::TryChangeRedeployEntity(const std::string& entityID) {
    if (!CanRedeployEntityAtNode(entityID)) return;
    if (m_isRedeploying && m_focusedChoiceEntity == entityID) return;
    if (auto* icon = m_redeployIcons->GetRedeploySelectionIcon(GetEntityNodeGroup(entityID)))
        icon->PlayTappedAnimation();
    // SetupRedeployChoicesAndEnterRedeploy refuses while a choice is open, so the old one has to
    // end first. The icons stay hidden and the camera doesn't go back, as the next flight starts
    // at once.
    if (m_isRedeploying) CancelRedeployEntity(false);
    FreeCamera();
    const auto& camera = CameraController();
    // Stored for the first place only. Going from A to B and then cancelling leads back to the
    // view before A, not to the one at A.
    if (!m_viewBeforeChoice) m_viewBeforeChoice = {camera.Position(), camera.GetCameraOrthographicSize()};
    AnimateCameraToPositionForRedeploy(GetEntityNodeGroup(entityID),
                                       [this, entityID] { SetupRedeployChoicesAndEnterRedeploy(entityID); });
}

void WorldBuilderController::AnimateCameraToPositionForRedeploy(const std::string& nodeGroupID, Callback onArrived) {
    const ChoiceCameraPosition* place =
        m_libraries.ChoiceSelectionInformationLibrary.RedeployCameraPositions.TryGet(nodeGroupID);
    // A missing position costs only the flight: the callback runs at once, so the choice opens all
    // the same.
    if (!place) {
        LogUtils::ErrorLog(fmt::format("{} has no redeploy camera position for {}",
                                       WorldBuilderLibraryProvider::k_choiceSelectionInformationLibraryVirtualFileName,
                                       nodeGroupID));
        return onArrived();
    }
    CameraController().AnimateToPosition(place->CameraPosition, place->CameraZoomLevel, -1, std::move(onArrived));
}

// --- changing it

void WorldBuilderController::SetupRedeployChoicesAndEnterRedeploy(const std::string& entityID) {
    // Runs on arrival, when a task may have started or the mode may have ended since the tap, so
    // the conditions are checked anew.
    if (m_isDeploying || m_isRedeploying || !CanRedeployEntityAtNode(entityID)) return;
    const std::string nodeGroupID = GetEntityNodeGroup(entityID);
    if (!m_choices.TryGetChoiceSetInfoForNodeID(nodeGroupID)) return;
    m_focusedChoiceEntity = entityID;
    // Raised before the icons go, so that ShowRedeployIcons does nothing while the place is open;
    // openStrip and the strip's return after a store visit rely on it too.
    m_isRedeploying = true;
    m_redeployIcons->HideIcons(false);
    const auto openStrip = [this, nodeGroupID] {
        if (!m_isRedeploying) return;
        m_ui->OnAcceptButtonPressedEvent.Add(this, &WorldBuilderController::OnAcceptRedeployEntity);
        m_ui->OnCancelButtonPressedEvent.Add(this, &WorldBuilderController::OnCancelRedeployEntity);
        ConstructNodeGroupChoiceList(nodeGroupID, false, true, true);
    };
    m_choiceScreen = std::make_unique<HeldScreen>(&*m_ui, WorldBuilderUIMode::RedeployMode, true, false,
                                                  HeldScreen::Callback{}, openStrip);
}

void WorldBuilderController::OnAcceptRedeployEntity() {
    // Without the means the store opens; its closing brings the strip back.
    const Purchase purchase = TryPurchaseSelectedWorldBuilderChoice();
    if (!purchase.isOwned) return;
    // Takes the handlers off before anything is placed, so a second press can't accept again.
    // m_choiceSetPreview has to last until the analytic is sent, because the placing, the
    // animation, the saving and the plot lookup all read it.
    OnRedeployEnded();
    UpdateWorldViewWithChoiceSetPreview(m_selectedChoice->ChoiceID, false, [this] { OnRedeployAcceptedEvent(); });
    CelebrateAcceptedLook();
    SaveCurrentChoiceForNode(m_selectedChoice->ChoiceID);
    SaveWorldDeltasDataStore();
    FireChoiceSelectedAnalytic(purchase);
    m_choiceSetPreview.reset();
    m_choiceScreen.reset();
    ShowRedeployIcons();
    ReturnFromPlace();
    m_eventNotifier->NotifyListeners("OnWorldEntityRedeployed");
}

// It was tried on already; now it drops into its place for good.
void WorldBuilderController::CelebrateAcceptedLook() {
    for (const auto& look : m_choiceSetPreview->GetChoiceResourceList(m_selectedChoice->ChoiceID)) {
        WorldEntityView* view = m_worldView->GetEntityView(look.entityID);
        if (!view) continue;
        view->PlayDeployAnimation();
        PlayWorldBuilderAudioEntity(view, AudioEventTiming::OnChoiceSpawned, true);
    }
}

// Ends the choice without keeping it; a call when none is open does nothing. With reshowIcons
// false the icons and the camera are left to the caller, who either opens another place or leaves
// the mode.
void WorldBuilderController::CancelRedeployEntity(bool reshowIcons) {
    if (!m_isRedeploying) return;
    OnRedeployEnded();
    // Reads the originals from m_choiceSetPreview, so it must come before the reset.
    RemoveChoicePreviewsFromView();
    m_choiceSetPreview.reset();
    OnReDeployCancelledEvent();
    m_choiceScreen.reset();
    if (!reshowIcons) return;
    ShowRedeployIcons();
    ReturnFromPlace();
}

// The part that accepting and cancelling share. With the flag down and the closing handler gone,
// neither a strip still on its way nor the end of a store visit can open the list again.
void WorldBuilderController::OnRedeployEnded() {
    m_isRedeploying = false;
    m_ui->OnAcceptButtonPressedEvent.RemoveAll(this);
    m_ui->OnCancelButtonPressedEvent.RemoveAll(this);
    m_scene->ShopClosingEvent.RemoveAll(this);
    DismissChoiceList();
    FreeCamera();
}

// A flight that is broken off would keep the camera from the player.
void WorldBuilderController::FreeCamera() {
    if (!CameraController().IsMoving()) return;
    CameraController().CancelAnimateToPosition();
    CameraController().LockCamera = false;
    CameraController().ApplyVelocity = true;
}

// The player sees again what he saw before he looked closely, however many places he has been to.
void WorldBuilderController::ReturnFromPlace() {
    constexpr float k_seconds = 0.5f;
    if (!m_viewBeforeChoice) return;
    // The view is forgotten on arrival and not here, so it is still known while the flight goes
    // on.
    CameraController().AnimateToPosition(m_viewBeforeChoice->DesiredCameraLocation,
                                         m_viewBeforeChoice->DesiredCameraZoom, k_seconds,
                                         [this] { m_viewBeforeChoice.reset(); });
}

}  // namespace Velmora
