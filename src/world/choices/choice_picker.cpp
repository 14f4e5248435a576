/*
 * Lets the player pick a look for a node group, from the strip of choices to the look that stands
 * in the world. Building the strip fills the preview and the selected choice, which the later
 * steps share: selecting an entry changes views, and taking previews down redraws them from the
 * model. A look is then either paid for and kept, or, when a task asks for it, deployed with an
 * animation and recorded without cost. Paying, keeping and recording all read the preview, so it
 * has to last until they are done.
 */
#include "world/choices/choice_picker.h"

#include "core/utils/log_utils.h"
#include "economy/player/currency_spent_signal.h"
#include "economy/player/player.h"
#include "engine/base/storage/joint_write.h"
#include "world/choices/choice_set_ui_data.h"
#include "world/choices/choice_signals.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"
#include "world/model/world_builder_library_provider.h"
#include "world/story/task_utils.h"
#include "world/view/world_entity_additional_view_settings.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_view.h"

namespace Velmora {

// --- what a choice would show

ChoiceSetPreview ChoicePicker::CreateChoiceSetPreview(const std::string& nodeGroupID, bool overrideLock) const {
    // For an unknown group the preview carries the group's id and no looks.
    ChoiceSetPreview preview(nodeGroupID);
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.entries.TryGet(nodeGroupID);
    if (!group) return preview;
    for (const std::string& node : group->Nodes) {
        if (const WorldEntityModel* entity = m_world.Model().TryGetEntity(node)) preview.StoreOriginalChoice(*entity);
        else
            LogUtils::ErrorLog(
                fmt::format("The node group {} names the node {}, which the world doesn't have", nodeGroupID, node));
    }
    for (const WorldBuilderOption* option : m_choices.GetOptionsForChoiceSet(group->ChoiceSetID, overrideLock)) {
        const auto& looks = option->worldBuilderNodeIDList;
        // Looks and nodes are paired by position, up to the shorter list: with three looks and two
        // nodes, the third look is left out.
        for (std::size_t i = 0; i < std::min(looks.size(), group->Nodes.size()); ++i) {
            const WorldBuilderNodeOption* look = m_libraries.NodeOptionLibrary.optionData.TryGet(looks[i]);
            if (look) preview.AddChoice(option->optionID, group->Nodes[i], look->worldBuilderResourceDataID);
            else
                LogUtils::ErrorLog(fmt::format("The option {} names the node option {}, which doesn't exist",
                                               option->optionID, looks[i]));
        }
    }
    return preview;
}

// Needs a preview, which it reads without a check.
void ChoicePicker::ShowEntityPreviewViews(const std::string& choiceID) {
    for (const auto& [entityID, resourceID] : m_choiceSetPreview->GetChoiceResourceList(choiceID)) {
        const WorldEntityView* shown = m_world.SceneWorldView().GetEntityView(entityID);
        // A place that already shows this look is passed over, so its swap animation doesn't play
        // again.
        if (shown && shown->ResourceID == resourceID) continue;
        if (WorldEntityView* view = m_changes.UpdateEntityViewWithPreview(entityID, resourceID))
            view->PlaySwapInAnimation();
        else
            LogUtils::ErrorLog(
                fmt::format("Could not update entity view `{}` with resourceID `{}`.", entityID, resourceID));
    }
}

// Redraws from the model only the places whose view is missing or differs from the model's current
// resource. The preview itself is kept, because deployment still needs it afterwards.
void ChoicePicker::RemoveChoicePreviewsFromView() {
    if (!m_choiceSetPreview) return;
    for (const auto& original : m_choiceSetPreview->GetOriginalResources()) {
        const WorldEntityView* shown = m_world.SceneWorldView().GetEntityView(original.entityID);
        if (!shown || shown->ResourceID != m_world.GetCurrentResourceID(original.entityID))
            m_changes.UpdateEntityViewFromModel(original.entityID);
    }
}

// What stood there before comes back, so that it can leave properly; some looks give way to an empty place first.
void ChoicePicker::PreparePreviewsForChoiceDeployment() {
    if (!m_choiceSetPreview) return;
    RemoveChoicePreviewsFromView();
    for (const auto& original : m_choiceSetPreview->GetOriginalResources()) {
        const WorldEntityView* view = m_world.SceneWorldView().GetEntityView(original.entityID);
        const auto* settings = view ? view->AdditionalViewSettings() : nullptr;
        // Places without additional settings, or with this flag set, keep their old look until the
        // new one is applied.
        if (!settings || settings->DoNotRemoveUntilNewChoiceSelectionApplied) continue;
        // The model is emptied first, because the view is then rebuilt from it.
        m_world.Model().ResetEntityToEmptyEntity(original.entityID);
        m_changes.UpdateEntityViewFromModel(original.entityID);
    }
}

void ChoicePicker::UpdateWorldViewWithChoiceSetPreview(const std::string& choiceID, bool animate,
                                                       const Callback& onComplete) {
    const auto looks = m_choiceSetPreview->GetChoiceResourceList(choiceID);
    // With nothing to put up no callback would ever come, so the caller is told at once.
    if (looks.empty()) return onComplete();
    if (!animate) {
        for (const auto& [entityID, resourceID] : looks) {
            m_changes.UpdateModelAndReturnNewView(entityID, resourceID);
            onComplete();
        }
        return;
    }
    // The looks share one tracker that is given their number, so for three looks the caller hears
    // back after the third has finished, not after the first. The callbacks hold it by shared
    // pointer, which keeps it alive beyond this method.
    const auto tracker = std::make_shared<CumulativeCallbackTracker>(static_cast<int>(looks.size()), onComplete);
    for (const auto& [entityID, resourceID] : looks) {
        m_changes.UpdateViewModelAndViewWithAnimation(
            entityID, resourceID, [tracker] { tracker->OnCallbackComplete(); }, looks.size() > 1, false);
    }
}

void ChoicePicker::SaveCurrentChoiceForNode(const std::string& choiceID) {
    for (const auto& [entityID, resourceID] : m_choiceSetPreview->GetChoiceResourceList(choiceID))
        m_changes.RequestSaveEntityUpdate(entityID, resourceID, choiceID);
}

// --- the strip

void ChoicePicker::ConstructNodeGroupChoiceList(const std::string& nodeGroupID, bool hideCosts, bool isCancellable,
                                                bool includeLocked) {
    // Replaces any earlier preview, so the methods that follow work on this group.
    m_choiceSetPreview.emplace(CreateChoiceSetPreview(nodeGroupID, false));
    std::vector<ChoiceSetUIData> shown;
    for (const ChoiceSetChoice& choice : m_choices.GetChoiceSetChoices(nodeGroupID)) {
        ChoiceSetUIData data{choice};
        const ChoiceCollection* collection = m_choices.TryGetChoiceCollectionForChoice(choice.ChoiceID);
        if (collection) data.CollectionID = collection->ID;
        data.Visibility = m_choices.GetChoiceVisibility(choice.ChoiceID);
        if (data.Visibility == WorldBuilderChoiceVisibility::NotVisible) continue;
        if (data.Visibility == WorldBuilderChoiceVisibility::VisibleLocked) {
            // Locked choices appear only on request, and then with advice on how to unlock them.
            if (!includeLocked) continue;
            data.UnlockAdvice = m_choices.GetChoiceUnlockAdvice(choice.ChoiceID);
        }
        // A cost is shown only while the choice isn't yet bought for this group.
        const bool hasCost = !hideCosts && DoesChoiceCostsToRedeploy(choice.ChoiceID, nodeGroupID);
        data.CostVisuals = hasCost ? CostVisuals::Normal : CostVisuals::None;
        shown.push_back(std::move(data));
    }

    const ResourceDeltaEntry* saved = m_changes.Progress().CurrentSelected.Find(nodeGroupID);
    // Without a saved selection, the entry for the original resources is looked up instead.
    const ChoiceSetChoice* selected =
        m_choices.TryGetChoiceSetChoice(saved ? saved->ChoiceID : ChoiceSetPreview::k_originalResources, nodeGroupID);
    m_selectedChoice = selected ? std::optional(*selected) : std::nullopt;
    // What isn't offered can't be accepted either.
    const bool isShown = std::any_of(shown.begin(), shown.end(), [this](const ChoiceSetUIData& data) {
        return m_selectedChoice && data.Choice.ChoiceID == m_selectedChoice->ChoiceID;
    });
    // If the saved choice is B but only A and C are shown, A becomes the selected one; with an
    // empty strip nothing is selected.
    if (!isShown) m_selectedChoice = shown.empty() ? std::nullopt : std::optional(shown.front().Choice);

    // Removed before it is added, so that building the strip twice in a row doesn't leave two
    // handlers.
    m_scene->ShopOpeningEvent.RemoveAll(this);
    m_scene->ShopOpeningEvent.Add(this, &ChoicePicker::OnStoreOpenedViaSceneControllerDuringChoiceUI);
    m_ui->SetChoiceUIList(
        shown, m_selectedChoice ? m_selectedChoice->ChoiceID : std::string{},
        [this](const ChoiceSetUIData& data) { OnChoiceSelected(data.Choice); },
        [this](const PrerequisiteAdviceList& advices, bool isTest) {
            return OnChoiceUIPrerequisiteProgressionRequested(advices, isTest);
        },
        isCancellable);
}

// Takes away the strip and the shop handlers only. The preview and the selected choice stay, since
// deployment goes on with them after the strip is gone.
void ChoicePicker::DismissChoiceList() {
    m_scene->ShopOpeningEvent.RemoveAll(this);
    m_scene->ShopClosingEvent.RemoveAll(this);
    m_ui->DismissChoiceList();
}

void ChoicePicker::CancelChoice() {
    // Has to run before the reset, because the preview lists the places to restore.
    RemoveChoicePreviewsFromView();
    m_choiceSetPreview.reset();
}

void ChoicePicker::OnChoiceSelected(const ChoiceSetChoice& choice) {
    // A selection that arrives after the preview was dropped is ignored.
    if (!m_choiceSetPreview) return;
    m_signalBus->Fire(ElementSelectSignal{PlotOfCurrentPreview(), m_choiceSetPreview->nodeGroupID, choice.ChoiceID});
    m_selectedChoice = choice;
    ShowEntityPreviewViews(choice.ChoiceID);
}

// Follows the first advice that leads to an offer, a shop event or a season pass, and returns
// false if none does. With isTest it only answers whether there is such an advice and opens
// nothing.
bool ChoicePicker::OnChoiceUIPrerequisiteProgressionRequested(const PrerequisiteAdviceList& advices, bool isTest) {
    for (const auto& advice : advices) {
        if (const auto* offer = dynamic_cast<IViewSpecialOfferProgressionActionParameters*>(advice.get())) {
            if (isTest) return true;
            // Leaving comes first, so that listeners have acted before the offer is presented; the
            // two cases below keep the same order.
            OnLeaveForOfferEvent();
            m_scene->PresentSpecialOffer(offer->OfferID(), "choice_ui_selected", {});
            return true;
        }
        if (const auto* shop = dynamic_cast<IViewTokenAndShopEventProgressionActionParameters*>(advice.get())) {
            if (isTest) return true;
            OnLeaveForOfferEvent();
            m_scene->PresentTokenAndShopEvent(shop->InstanceID(), shop->ChoiceID());
            return true;
        }
        if (const auto* pass = dynamic_cast<IViewSeasonPassEventProgressionActionParameters*>(advice.get())) {
            if (isTest) return true;
            OnLeaveForOfferEvent();
            m_scene->PresentSeasonPassEvent(pass->InstanceID(), pass->Tier());
            return true;
        }
    }
    return false;
}

void ChoicePicker::OnStoreOpenedViaSceneControllerDuringChoiceUI() {
    DismissChoiceList();
    // Added only after the dismissal above, which removes every closing handler of this object and
    // would take this one with it.
    m_scene->ShopClosingEvent.Add(this, &ChoicePicker::OnStoreClosedAfterOpeningViaSceneControllerDuringChoiceUI);
}

void ChoicePicker::OnStoreClosedAfterOpeningViaSceneControllerDuringChoiceUI() {
    m_scene->ShopClosingEvent.RemoveAll(this);
    OnStoreLeftEvent();
}

// --- paying

bool ChoicePicker::DoesChoiceCostsToRedeploy(const std::string& choiceID, const std::string& nodeGroupID) const {
    // Purchases are kept per node group, so a choice bought for one group still costs something in
    // another.
    const auto* bought = m_changes.Progress().PurchasedChoices.Find(nodeGroupID);
    return !bought || !bought->contains(choiceID);
}

bool ChoicePicker::CanPlayerAffordCost(const ChoiceCost& cost) const {
    const auto owned = m_playerProvider->Player().Inventory().TryGetItemQuantity(cost.CurrencyID);
    // An inventory that gives no quantity for the currency counts as too little.
    return owned && *owned >= cost.Quantity;
}

// Returns an empty Purchase if nothing is selected, the coins don't suffice or the exchange is
// refused. A choice already bought for this group comes back as owned without a new charge; a new
// one for 50 coins comes back as owned with a cost of 50.
ChoicePicker::Purchase ChoicePicker::TryPurchaseSelectedWorldBuilderChoice() {
    if (!m_selectedChoice) return {};
    const std::string& nodeGroupID = m_choiceSetPreview->nodeGroupID;
    if (!DoesChoiceCostsToRedeploy(m_selectedChoice->ChoiceID, nodeGroupID)) return {true};
    // Only the first cost entry is charged.
    const ChoiceCost cost = m_selectedChoice->Cost.empty() ? ChoiceCost{} : m_selectedChoice->Cost.front();
    // The coins and the look are stored together, or neither is.
    const engine::JointWrite together;
    // A choice that costs nothing skips the exchange and the signal, but is still recorded as
    // bought below.
    if (cost.Quantity > 0) {
        if (!CanPlayerAffordCost(cost)) {
            m_scene->ActivateShop(true);
            return {};
        }
        // Refused in spite of that: nothing was taken, and nothing is given.
        if (!m_playerProvider->Player().Inventory().TryExchange({{cost.CurrencyID, cost.Quantity}}, {})) return {};
        // Fired only after the exchange has succeeded, so no spending is reported that didn't
        // happen.
        m_signalBus->Fire(CurrencySpentSignal{.SpentCurrencyId = cost.CurrencyID,
                                              .SpentQuantity = cost.Quantity,
                                              .PurchasedItemId = m_selectedChoice->ChoiceID,
                                              .Mode = "world_builder"});
    }
    m_changes.AddChoiceToPurchasedItems(nodeGroupID, m_selectedChoice->ChoiceID);
    m_changes.SaveWorldDeltasDataStore();
    return {true, cost.Quantity};
}

// Needs both a selected choice and a preview; neither is checked here.
void ChoicePicker::KeepPurchasedChoice(const Purchase& purchase, const Callback& onStands) {
    UpdateWorldViewWithChoiceSetPreview(m_selectedChoice->ChoiceID, false, onStands);
    // Comes after the update, because it looks the views up by entity id and should animate those
    // that stand there now.
    CelebrateAcceptedLook();
    SaveCurrentChoiceForNode(m_selectedChoice->ChoiceID);
    m_changes.SaveWorldDeltasDataStore();
    // The signal reads the group from the preview, so it must be fired before the reset.
    FireChoiceSelectedAnalytic(purchase);
    m_choiceSetPreview.reset();
}

// It was tried on already; now it drops into its place for good.
void ChoicePicker::CelebrateAcceptedLook() {
    for (const auto& look : m_choiceSetPreview->GetChoiceResourceList(m_selectedChoice->ChoiceID)) {
        WorldEntityView* view = m_world.SceneWorldView().GetEntityView(look.entityID);
        if (!view) continue;
        view->PlayDeployAnimation();
        m_changes.PlayWorldBuilderAudioEntity(view, AudioEventTiming::OnChoiceSpawned, true);
    }
}

// What a task puts up is the player's. Of a choice for several places he gets what it is at each of them.
void ChoicePicker::PurchaseWorldBuilderChoiceForFree() {
    FireChoiceSelectedAnalytic({true, 0});
    const std::string& nodeGroupID = m_choiceSetPreview->nodeGroupID;
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.entries.TryGet(nodeGroupID);
    // A single place, or a group that isn't in the library, is recorded under the group's own id.
    if (!group || group->Nodes.size() == 1)
        return m_changes.AddChoiceToPurchasedItems(nodeGroupID, m_selectedChoice->ChoiceID);
    for (const std::string& node : group->Nodes) {
        // For a group of nodes N1 and N2, each node gets its own entry with the matching single
        // choice; a node without a match gets none.
        const auto* single = m_choices.GetChoiceSetChoiceFromAnotherOption(m_selectedChoice->ChoiceID, node);
        if (single) m_changes.AddChoiceToPurchasedItems(node, single->ChoiceID);
    }
}

// An unknown plot is logged and gives an empty string, so the signals are still sent.
std::string ChoicePicker::PlotOfCurrentPreview() const {
    const auto plotID = m_changes.TryGetPlotIDForNodeGroupID(m_choiceSetPreview->nodeGroupID);
    if (!plotID) LogUtils::ErrorLog("Failed to get plotID for " + m_choiceSetPreview->nodeGroupID);
    return plotID.value_or(std::string{});
}

void ChoicePicker::FireChoiceSelectedAnalytic(const Purchase& purchase) {
    m_signalBus->Fire(ChoiceSelectedSignal{PlotOfCurrentPreview(), m_choiceSetPreview->nodeGroupID,
                                           m_selectedChoice->ChoiceID, purchase.isOwned, purchase.cost});
}

// --- a choice that a task asks for

bool ChoicePicker::TryInitiateChoiceForNodeGroupID(const std::string& nodeGroupID) {
    const ChoiceSetLibraryEntry* set = m_choices.TryGetChoiceSetInfoForNodeID(nodeGroupID);
    if (!set || set->Choices.empty()) return false;
    // Cleared first, so that one press of the button is handled once even if an earlier request
    // was never accepted.
    m_ui->OnAcceptButtonPressedEvent.RemoveAll(this);
    m_ui->OnAcceptButtonPressedEvent.Add(this, &ChoicePicker::OnDeployEntitySelected);
    ConstructNodeGroupChoiceList(nodeGroupID, true, false, false);
    m_isDeploying = true;
    return true;
}

void ChoicePicker::OnDeployEntitySelected() {
    m_ui->OnAcceptButtonPressedEvent.RemoveAll(this);
    m_isDeploying = false;
    // Restores the old looks while the preview still lists their places. The preview is not reset
    // here, because TryDeployCurrentSelectedChoice takes the new looks from it.
    PreparePreviewsForChoiceDeployment();
    DismissChoiceList();
    OnDeploySelectedEvent();
}

bool ChoicePicker::TryDeployCurrentSelectedChoice() {
    if (!m_selectedChoice || !m_choiceSetPreview) {
        LogUtils::WarningLog("Attempted to deploy with no choice selected");
        return false;
    }
    // OnDeployAcceptedEvent follows once the looks have finished; true only means that the
    // deployment was started.
    UpdateWorldViewWithChoiceSetPreview(m_selectedChoice->ChoiceID, true, [this] { OnDeployAcceptedEvent(); });
    return true;
}

void ChoicePicker::SaveCurrentDeployChoice() {
    if (!m_selectedChoice || !m_choiceSetPreview) return;
    PurchaseWorldBuilderChoiceForFree();
    SaveCurrentChoiceForNode(m_selectedChoice->ChoiceID);
    // Comes last, so that listeners find the choice already recorded.
    m_eventNotifier->NotifyListeners("OnWorldEntityDeployed");
}

// Puts up a look without asking the player: the first choice that is visible and unlocked, with no
// strip and no animation. If the first is locked and the second is not, the second is taken.
void ChoicePicker::PutUpFirstChoice(const std::string& nodeGroupID) {
    const std::vector<ChoiceSetChoice> choices = m_choices.GetChoiceSetChoices(nodeGroupID);
    const auto first = std::ranges::find_if(choices, [this](const ChoiceSetChoice& choice) {
        return m_choices.GetChoiceVisibility(choice.ChoiceID) == WorldBuilderChoiceVisibility::VisibleUnlocked;
    });
    // Leaves before the preview and the selection are touched, so with no unlocked choice
    // everything stays as it was.
    if (first == choices.end()) return;
    m_choiceSetPreview.emplace(CreateChoiceSetPreview(nodeGroupID, false));
    m_selectedChoice = *first;
    UpdateWorldViewWithChoiceSetPreview(first->ChoiceID, false, [] {});
    SaveCurrentDeployChoice();
}

}  // namespace Velmora
