/*
 * Builds the strip of looks for a node group, shows a tapped look on the entities, and makes the
 * selected one owned and saved. ConstructNodeGroupChoiceList fills m_choiceSetPreview and
 * m_selectedChoice, which the later steps read, so it has to run before a choice is bought or put
 * in place. Edit mode pays through TryPurchaseSelectedWorldBuilderChoice. A task goes from
 * TryInitiateChoiceForNodeGroupID to OnDeployEntitySelected, TryDeployCurrentSelectedChoice and
 * SaveCurrentDeployChoice, and its choice costs nothing.
 */
#include "core/utils/log_utils.h"
#include "economy/player/currency_spent_signal.h"
#include "economy/player/player.h"
#include "engine/base/storage/joint_write.h"
#include "world/choices/choice_set_ui_data.h"
#include "world/choices/choice_signals.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/story/task_utils.h"
#include "world/view/world_entity_additional_view_settings.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_view.h"

// How the player chooses: the strip with its looks, trying them on, paying, and putting one in its place.

namespace Velmora {

// --- what a choice would show

ChoiceSetPreview WorldBuilderController::CreateChoiceSetPreview(const std::string& nodeGroupID,
                                                                bool overrideLock) const {
    // Collects what stands at each node now and what each option would put there. An unknown group
    // gives a preview with nothing but its ID; a node or look that can't be found is logged and
    // left out.
    ChoiceSetPreview preview(nodeGroupID);
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.entries.TryGet(nodeGroupID);
    if (!group) return preview;
    for (const std::string& node : group->Nodes) {
        if (const WorldEntityModel* entity = m_worldModel->TryGetEntity(node)) preview.StoreOriginalChoice(*entity);
        else
            LogUtils::ErrorLog(
                fmt::format("The node group {} names the node {}, which the world doesn't have", nodeGroupID, node));
    }
    for (const WorldBuilderOption* option : m_choices.GetOptionsForChoiceSet(group->ChoiceSetID, overrideLock)) {
        const auto& looks = option->worldBuilderNodeIDList;
        // Looks and nodes belong together by index, and the shorter list ends the pairing. With
        // nodes {a, b} and looks {x, y, z}, i takes 0 and 1, so x goes to a, y to b, and z is left
        // out.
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

void WorldBuilderController::ShowEntityPreviewViews(const std::string& choiceID) {
    for (const auto& [entityID, resourceID] : m_choiceSetPreview->GetChoiceResourceList(choiceID)) {
        const WorldEntityView* shown = m_worldView->GetEntityView(entityID);
        // A place that shows this look already is passed over, so tapping the same choice twice
        // doesn't play the swap again.
        if (shown && shown->ResourceID == resourceID) continue;
        if (WorldEntityView* view = UpdateEntityViewWithPreview(entityID, resourceID)) view->PlaySwapInAnimation();
        else
            LogUtils::ErrorLog(
                fmt::format("Could not update entity view `{}` with resourceID `{}`.", entityID, resourceID));
    }
}

// Puts back each place whose view is missing or differs from the world's current resource; views
// that match already stay as they are.
void WorldBuilderController::RemoveChoicePreviewsFromView() {
    if (!m_choiceSetPreview) return;
    for (const auto& original : m_choiceSetPreview->GetOriginalResources()) {
        const WorldEntityView* shown = m_worldView->GetEntityView(original.entityID);
        if (!shown || shown->ResourceID != GetCurrentResourceID(original.entityID))
            UpdateEntityViewFromModel(original.entityID);
    }
}

// What stood there before comes back, so that it can leave properly; some looks give way to an empty place first.
void WorldBuilderController::PreparePreviewsForChoiceDeployment() {
    if (!m_choiceSetPreview) return;
    RemoveChoicePreviewsFromView();
    for (const auto& original : m_choiceSetPreview->GetOriginalResources()) {
        // Fetched only after the previews are gone, because putting the originals back may have
        // replaced the views. A place without settings, or whose settings ask to keep it, stays
        // until the new look comes.
        const WorldEntityView* view = m_worldView->GetEntityView(original.entityID);
        const auto* settings = view ? view->AdditionalViewSettings() : nullptr;
        if (!settings || settings->DoNotRemoveUntilNewChoiceSelectionApplied) continue;
        m_worldModel->ResetEntityToEmptyEntity(original.entityID);
        UpdateEntityViewFromModel(original.entityID);
    }
}

void WorldBuilderController::UpdateWorldViewWithChoiceSetPreview(const std::string& choiceID, bool animate,
                                                                 const Callback& onComplete) {
    const auto looks = m_choiceSetPreview->GetChoiceResourceList(choiceID);
    if (looks.empty()) return onComplete();
    if (!animate) {
        for (const auto& [entityID, resourceID] : looks) {
            UpdateModelAndReturnNewView(entityID, resourceID);
            onComplete();
        }
        return;
    }
    // The callbacks may come after this method has returned, so they share ownership of the
    // tracker. It is made for as many callbacks as there are looks: three places mean three calls
    // to OnCallbackComplete before onComplete is due.
    const auto tracker = std::make_shared<CumulativeCallbackTracker>(static_cast<int>(looks.size()), onComplete);
    for (const auto& [entityID, resourceID] : looks) {
        UpdateViewModelAndViewWithAnimation(
            entityID, resourceID, [tracker] { tracker->OnCallbackComplete(); }, looks.size() > 1, false);
    }
}

void WorldBuilderController::SaveCurrentChoiceForNode(const std::string& choiceID) {
    for (const auto& [entityID, resourceID] : m_choiceSetPreview->GetChoiceResourceList(choiceID))
        RequestSaveEntityUpdate(entityID, resourceID, choiceID);
}

// --- the strip

void WorldBuilderController::ConstructNodeGroupChoiceList(const std::string& nodeGroupID, bool hideCosts,
                                                          bool isCancellable, bool includeLocked) {
    // The preview is made anew with each strip, so its originals are what the world model has at
    // this moment. OnBackButtonPressed asks m_choicesCancellable before it gives up a choice.
    m_choiceSetPreview.emplace(CreateChoiceSetPreview(nodeGroupID, false));
    m_choicesCancellable = isCancellable;
    std::vector<ChoiceSetUIData> shown;
    for (const ChoiceSetChoice& choice : m_choices.GetChoiceSetChoices(nodeGroupID)) {
        ChoiceSetUIData data{choice};
        const ChoiceCollection* collection = m_choices.TryGetChoiceCollectionForChoice(choice.ChoiceID);
        if (collection) data.CollectionID = collection->ID;
        data.Visibility = m_choices.GetChoiceVisibility(choice.ChoiceID);
        if (data.Visibility == WorldBuilderChoiceVisibility::NotVisible) continue;
        if (data.Visibility == WorldBuilderChoiceVisibility::VisibleLocked) {
            if (!includeLocked) continue;
            data.UnlockAdvice = m_choices.GetChoiceUnlockAdvice(choice.ChoiceID);
        }
        const bool hasCost = !hideCosts && DoesChoiceCostsToRedeploy(choice.ChoiceID, nodeGroupID);
        data.CostVisuals = hasCost ? CostVisuals::Normal : CostVisuals::None;
        shown.push_back(std::move(data));
    }

    // Starts on the look saved for this group, or on the original one if nothing was saved. If the
    // strip lacks it, the first shown choice takes its place; with an empty strip m_selectedChoice
    // stays empty and a purchase is refused.
    const ResourceDeltaEntry* saved = Progress().CurrentSelected.Find(nodeGroupID);
    const ChoiceSetChoice* selected =
        m_choices.TryGetChoiceSetChoice(saved ? saved->ChoiceID : ChoiceSetPreview::k_originalResources, nodeGroupID);
    m_selectedChoice = selected ? std::optional(*selected) : std::nullopt;
    // What isn't offered can't be accepted either.
    const bool isShown = std::any_of(shown.begin(), shown.end(), [this](const ChoiceSetUIData& data) {
        return m_selectedChoice && data.Choice.ChoiceID == m_selectedChoice->ChoiceID;
    });
    if (!isShown) m_selectedChoice = shown.empty() ? std::nullopt : std::optional(shown.front().Choice);

    m_scene->ShopOpeningEvent.RemoveAll(this);
    m_scene->ShopOpeningEvent.Add(this, &WorldBuilderController::OnStoreOpenedViaSceneControllerDuringChoiceUI);
    m_ui->SetChoiceUIList(
        shown, m_selectedChoice ? m_selectedChoice->ChoiceID : std::string{},
        [this](const ChoiceSetUIData& data) { OnChoiceSelected(data.Choice); },
        [this](const PrerequisiteAdviceList& advices, bool isTest) {
            return OnChoiceUIPrerequisiteProgressionRequested(advices, isTest);
        },
        isCancellable);
}

// Leaves m_choiceSetPreview, m_selectedChoice and m_isRedeploying alone, so the strip can go while
// the choice itself is still under way, as it does when the store opens.
void WorldBuilderController::DismissChoiceList() {
    m_scene->ShopOpeningEvent.RemoveAll(this);
    m_ui->DismissChoiceList();
}

void WorldBuilderController::OnChoiceSelected(const ChoiceSetChoice& choice) {
    if (!m_choiceSetPreview) return;
    m_signalBus->Fire(ElementSelectSignal{PlotOfCurrentPreview(), m_choiceSetPreview->nodeGroupID, choice.ChoiceID});
    m_selectedChoice = choice;
    ShowEntityPreviewViews(choice.ChoiceID);
}

// With isTest set it only answers whether one of the advices leads somewhere, and nothing is left
// or opened. Otherwise the first advice of a known kind, in list order, is followed and the rest
// are ignored.
bool WorldBuilderController::OnChoiceUIPrerequisiteProgressionRequested(const PrerequisiteAdviceList& advices,
                                                                        bool isTest) {
    // The choice has to end before the mode does: CancelRedeployEntity takes the tried looks off
    // and closes the strip, which ExitRedeployEditMode doesn't do. No icons are shown again, as
    // the mode ends too.
    const auto leave = [this] {
        CancelRedeployEntity(false);
        ExitRedeployEditMode();
    };
    for (const auto& advice : advices) {
        if (const auto* offer = dynamic_cast<IViewSpecialOfferProgressionActionParameters*>(advice.get())) {
            if (isTest) return true;
            leave();
            m_scene->PresentSpecialOffer(offer->OfferID(), "ChoiceUISelected", {});
            return true;
        }
        if (const auto* shop = dynamic_cast<IViewTokenAndShopEventProgressionActionParameters*>(advice.get())) {
            if (isTest) return true;
            leave();
            m_scene->PresentTokenAndShopEvent(shop->InstanceID(), shop->ChoiceID());
            return true;
        }
        if (const auto* pass = dynamic_cast<IViewSeasonPassEventProgressionActionParameters*>(advice.get())) {
            if (isTest) return true;
            leave();
            m_scene->PresentSeasonPassEvent(pass->InstanceID(), pass->Tier());
            return true;
        }
    }
    return false;
}

// The strip makes way for the store, and comes back behind it.
void WorldBuilderController::OnStoreOpenedViaSceneControllerDuringChoiceUI() {
    m_scene->ShopClosingEvent.RemoveAll(this);
    m_scene->ShopClosingEvent.Add(this,
                                  &WorldBuilderController::OnStoreClosedAfterOpeningViaSceneControllerDuringChoiceUI);
    DismissChoiceList();
}

void WorldBuilderController::OnStoreClosedAfterOpeningViaSceneControllerDuringChoiceUI() {
    m_scene->ShopClosingEvent.RemoveAll(this);
    if (!m_isRedeploying) return;
    const std::string nodeGroupID = GetEntityNodeGroup(m_focusedChoiceEntity);
    AnimateCameraToPositionForRedeploy(nodeGroupID, [this, nodeGroupID] {
        // Asked again on arrival, because the choice may have been cancelled during the flight.
        // The tried looks come off first, since the new strip starts on the saved choice again.
        if (!m_isRedeploying) return;
        RemoveChoicePreviewsFromView();
        ConstructNodeGroupChoiceList(nodeGroupID, false, true, true);
    });
}

// --- paying

bool WorldBuilderController::DoesChoiceCostsToRedeploy(const std::string& choiceID,
                                                       const std::string& nodeGroupID) const {
    // Purchases are kept per group, so the same choice bought for another group doesn't count
    // here. A choice with a price of zero also gives true until it has been recorded.
    const auto* bought = Progress().PurchasedChoices.Find(nodeGroupID);
    return !bought || !bought->contains(choiceID);
}

bool WorldBuilderController::CanPlayerAffordCost(const ChoiceCost& cost) const {
    const auto owned = m_playerProvider->Player().Inventory().TryGetItemQuantity(cost.CurrencyID);
    return owned && *owned >= cost.Quantity;
}

// Makes the selected choice the player's, or returns a Purchase that isn't owned. At a price of
// 50, a player with 30 sees the store open and gets {}, while one with 80 pays 50 and gets {true,
// 50}. What was bought before comes back as {true} without payment.
WorldBuilderController::Purchase WorldBuilderController::TryPurchaseSelectedWorldBuilderChoice() {
    if (!m_selectedChoice) return {};
    const std::string& nodeGroupID = m_choiceSetPreview->nodeGroupID;
    if (!DoesChoiceCostsToRedeploy(m_selectedChoice->ChoiceID, nodeGroupID)) return {true};
    // Only the first entry of the cost list is charged; an empty list gives a default ChoiceCost.
    const ChoiceCost cost = m_selectedChoice->Cost.empty() ? ChoiceCost{} : m_selectedChoice->Cost.front();
    // The coins and the look are stored together, or neither is.
    const engine::JointWrite together;
    if (cost.Quantity > 0) {
        if (!CanPlayerAffordCost(cost)) {
            m_scene->ActivateShop(true);
            return {};
        }
        // Refused in spite of that: nothing was taken, and nothing is given.
        if (!m_playerProvider->Player().Inventory().TryExchange({{cost.CurrencyID, cost.Quantity}}, {})) return {};
        m_signalBus->Fire(CurrencySpentSignal{.SpentCurrencyId = cost.CurrencyID,
                                              .SpentQuantity = cost.Quantity,
                                              .PurchasedItemId = m_selectedChoice->ChoiceID,
                                              .Mode = "world_builder"});
    }
    // Runs for choices without a price too, so that DoesChoiceCostsToRedeploy gives false from now
    // on. Saving has to happen while `together` is alive, or the look would be stored apart from
    // the payment.
    AddChoiceToPurchasedItems(nodeGroupID, m_selectedChoice->ChoiceID);
    SaveWorldDeltasDataStore();
    return {true, cost.Quantity};
}

void WorldBuilderController::AddChoiceToPurchasedItems(const std::string& nodeGroupID, const std::string& choiceID) {
    // The group's entry is created on first use. Nothing is written out here; the flag only notes
    // that there is something to save.
    Progress().PurchasedChoices[nodeGroupID].insert(choiceID);
    m_stateChangedSinceLastSave = true;
}

// What a task puts up is the player's. Of a choice for several places he gets what it is at each of them.
void WorldBuilderController::PurchaseWorldBuilderChoiceForFree() {
    FireChoiceSelectedAnalytic({true, 0});
    const std::string& nodeGroupID = m_choiceSetPreview->nodeGroupID;
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.entries.TryGet(nodeGroupID);
    if (!group || group->Nodes.size() == 1) return AddChoiceToPurchasedItems(nodeGroupID, m_selectedChoice->ChoiceID);
    // For nodes a and b, the matching choice for a is recorded under a and the one for b under b,
    // so DoesChoiceCostsToRedeploy finds each under its own place. A node without a match is
    // skipped.
    for (const std::string& node : group->Nodes) {
        const auto* single = m_choices.GetChoiceSetChoiceFromAnotherOption(m_selectedChoice->ChoiceID, node);
        if (single) AddChoiceToPurchasedItems(node, single->ChoiceID);
    }
}

std::string WorldBuilderController::PlotOfCurrentPreview() const {
    const auto plotID = TryGetPlotIDForNodeGroupID(m_choiceSetPreview->nodeGroupID);
    if (!plotID) LogUtils::ErrorLog("Failed to get plotID for " + m_choiceSetPreview->nodeGroupID);
    return plotID.value_or(std::string{});
}

void WorldBuilderController::FireChoiceSelectedAnalytic(const Purchase& purchase) {
    m_signalBus->Fire(ChoiceSelectedSignal{PlotOfCurrentPreview(), m_choiceSetPreview->nodeGroupID,
                                           m_selectedChoice->ChoiceID, purchase.isOwned, purchase.cost});
}

// --- a choice that a task asks for

bool WorldBuilderController::TryInitiateChoiceForNodeGroupID(const std::string& nodeGroupID) {
    // A group without choices changes nothing and returns false. Otherwise the strip opens without
    // prices, locked looks or a way to cancel, and m_isDeploying makes CanEnterEditMode answer no.
    const ChoiceSetLibraryEntry* set = m_choices.TryGetChoiceSetInfoForNodeID(nodeGroupID);
    if (!set || set->Choices.empty()) return false;
    m_ui->OnAcceptButtonPressedEvent.RemoveAll(this);
    m_ui->OnAcceptButtonPressedEvent.Add(this, &WorldBuilderController::OnDeployEntitySelected);
    ConstructNodeGroupChoiceList(nodeGroupID, true, false, false);
    m_isDeploying = true;
    return true;
}

void WorldBuilderController::OnDeployEntitySelected() {
    m_ui->OnAcceptButtonPressedEvent.RemoveAll(this);
    m_isDeploying = false;
    // Needs the preview's list of originals. The preview and m_selectedChoice outlast the strip,
    // because TryDeployCurrentSelectedChoice and SaveCurrentDeployChoice still read both.
    PreparePreviewsForChoiceDeployment();
    DismissChoiceList();
    OnDeploySelectedEvent();
}

// True means that the looks are on their way; OnDeployAcceptedEvent follows once they are in
// place. Ownership and the save are left to SaveCurrentDeployChoice.
bool WorldBuilderController::TryDeployCurrentSelectedChoice() {
    if (!m_selectedChoice || !m_choiceSetPreview) {
        LogUtils::WarningLog("Attempted to deploy with no choice selected");
        return false;
    }
    UpdateWorldViewWithChoiceSetPreview(m_selectedChoice->ChoiceID, true, [this] { OnDeployAcceptedEvent(); });
    return true;
}

void WorldBuilderController::SaveCurrentDeployChoice() {
    if (!m_selectedChoice || !m_choiceSetPreview) return;
    PurchaseWorldBuilderChoiceForFree();
    SaveCurrentChoiceForNode(m_selectedChoice->ChoiceID);
    m_eventNotifier->NotifyListeners("OnWorldEntityDeployed");
}

}  // namespace Velmora
