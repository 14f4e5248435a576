/*
 * Shows an event's item in its place in the world and sells it there for tokens. Show opens a
 * strip with a single choice and highlights it, which starts the preview. Cancelling puts back the
 * view that Show noted in m_originalResource; accepting does so too, then pays, stores and lets
 * the item appear. While m_isAnimating is set, from the purchase until shortly after the item
 * stands, preview, accept and cancel do nothing.
 */
#include "world/ui/collect_event/collect_event_choice_ui_controller.h"

#include "engine/base/storage/joint_write.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"
#include "world/scene/camera_moves.h"
#include "world/ui/choices/horizontal_ui_choice_controller.h"

namespace Velmora {

namespace {
constexpr const char* k_choiceTemplate = "Prefabs/UI/WorldBuilder/ChoiceThumbnailWBPreview";
}

// --- looking at it

void CollectEventChoiceUIController::Show(const std::string& choiceID, const std::string& nodeGroupID,
                                          bool isPurchaseAllowed) {
    const auto* item = m_eventData.FindItem(choiceID);
    const ChoiceSetChoice* choice = m_worldBuilderChoiceDataProvider.TryGetChoiceSetChoice(choiceID, nodeGroupID);
    // An unknown item or choice ends here, before a strip is made or any state is changed.
    if (!item || !choice) return;
    m_choiceView = HorizontalUIChoiceController::Create(m_containerTransform);
    if (!m_choiceView) return;
    m_nodeGroupID = nodeGroupID;
    m_selectedChoice = choice->ChoiceID;
    m_originalResource = m_worldBuilderController.GetCurrentResourceID(nodeGroupID);

    m_choiceView->InitChoiceTemplate(k_choiceTemplate);
    m_choiceView->SetCancelButtonActive(true);
    m_choiceView->SetActionButtonActive(isPurchaseAllowed);
    m_choiceView->Show();
    m_choiceView->OnActionButtonPressedEvent.Add(this, &CollectEventChoiceUIController::OnAcceptButtonPressed);
    m_choiceView->OnCancelButtonPressedEvent.Add(this, &CollectEventChoiceUIController::OnCancelButtonPressed);

    ChoiceSetUIData data{*choice};
    const ChoiceCollection* collection = m_worldBuilderChoiceDataProvider.TryGetChoiceCollectionForChoice(choiceID);
    if (collection) data.CollectionID = collection->ID;
    // Replaces the choice's own cost in this copy: an item for 30 tokens shows 30, whatever it
    // costs elsewhere.
    data.Choice.Cost = {{m_eventData.TokenID, item->Cost}};
    data.CostVisuals = CostVisuals::Overridden;
    m_choiceView->AddChoice(data, [this](const ChoiceSetUIData&) { ShowPreview(); });
    // Must follow AddChoice, as it searches the entries already added. It calls ShowPreview before
    // it returns, so m_nodeGroupID and m_selectedChoice have to be set by now.
    m_choiceView->SelectInitialChoiceView(m_selectedChoice);

    const CameraPosition view = CameraPositionOf(m_worldBuilderController, {nodeGroupID});
    m_worldBuilderController.CameraController().AnimateToPositionObservingSoftLimits(view.DesiredCameraLocation,
                                                                                     view.DesiredCameraZoom);
}

void CollectEventChoiceUIController::ShowPreview() {
    if (!m_isAnimating) m_changes.UpdateWorldViewWithChoicePreview(m_nodeGroupID, m_selectedChoice, true);
}

void CollectEventChoiceUIController::RestoreView() {
    m_changes.ResetWorldViewAfterChoicePreview(m_nodeGroupID, m_originalResource);
}

void CollectEventChoiceUIController::Hide() {
    // May be called again: the strip ignores a second Dismiss, and the Ref is tested because the
    // strip destroys itself.
    if (m_choiceView) m_choiceView->Dismiss();
}

void CollectEventChoiceUIController::OnCancelButtonPressed() {
    if (m_isAnimating) return;
    RestoreView();
    OnCancelButtonPressedEvent.Raise();
}

// --- buying it

bool CollectEventChoiceUIController::CanAffordWorldItem(const std::string& choiceID) const {
    const auto* item = m_eventData.FindItem(choiceID);
    // An exact amount is enough: 30 tokens buy an item for 30. An unknown item counts as not
    // affordable.
    return item && m_tokens.Quantity() >= item->Cost;
}

bool CollectEventChoiceUIController::TryPurchaseItem(const std::string& choiceID) {
    if (!CanAffordWorldItem(choiceID)) return false;
    const auto* item = m_eventData.FindItem(choiceID);
    // Lives until the function returns, so the award, the payment, the world's change and what the
    // listeners of OnPurchasedEvent store fall within one joint write.
    const engine::JointWrite together;
    m_unlockables.AwardUnlockable(item->UnlockableID);
    // Checked before the tokens are taken, so an award that fails costs nothing.
    if (!m_unlockables.IsExactUnlockableOwned(item->UnlockableID)) return false;
    if (item->Cost > 0) m_tokens.SetQuantity(m_tokens.Quantity() - item->Cost);
    m_changes.SaveChoice(m_nodeGroupID, choiceID);
    m_changes.AddChoiceToPurchasedItems(m_nodeGroupID, choiceID);
    m_changes.SaveWorldDeltasDataStore();
    OnPurchasedEvent.Raise();
    m_currencies.RequestSave(true);
    return true;
}

void CollectEventChoiceUIController::OnAcceptButtonPressed() {
    if (m_isAnimating || m_selectedChoice.empty()) return;
    // Ends the preview first, so a refused purchase leaves the old view and a bought item appears
    // from there.
    RestoreView();
    if (!TryPurchaseItem(m_selectedChoice)) return OnCantAffordEvent.Raise();
    // Emptied so that another accept does nothing, even once m_isAnimating is false again.
    const std::string bought = std::exchange(m_selectedChoice, {});
    m_isAnimating = true;
    OnWorldObjectAnimationEvent.Raise();
    Hide();
    // The callback comes later, perhaps when the shop has already dropped this controller; then it
    // does nothing.
    const engine::Ref<CollectEventChoiceUIController> self = this;
    const auto onStands = [self] {
        if (self) engine::RoutineRunner::Start(self->LetItBeSeen(), self.Get());
    };
    m_changes.UpdateAndSaveWorldViewWithChoice(m_nodeGroupID, bought, onStands, true, false);
    m_changes.SaveWorldDeltasDataStore();
}

// Before anything covers it again.
engine::Routine CollectEventChoiceUIController::LetItBeSeen() {
    co_await engine::Seconds(0.7f);
    // Cleared before the event, so a listener that calls Show for another item gets its preview.
    m_isAnimating = false;
    OnActionButtonPressedEvent.Raise();
}

}  // namespace Velmora
