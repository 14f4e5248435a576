/*
 * Runs a strip of choices with one highlighted at a time, buttons to accept and cancel, and a
 * panel for locked choices. A press on an entry and SelectInitialChoiceView both end in
 * OnChoiceHighlighted, which moves the highlight, updates the accept button and the advice panel,
 * and then calls the choice's callback. Accepting and cancelling are only passed on as events, and
 * the owner decides what follows. Dismissal can't be undone: m_isDismissing stays set and the
 * object is destroyed at the end.
 */
#include "world/ui/choices/horizontal_ui_choice_controller.h"

#include "core/utils/log_utils.h"
#include "ui/text/localisation_utils.h"
#include "world/story/task_utils.h"
#include "world/ui/choices/world_builder_locked_choice_advice_panel_controller.h"

namespace Velmora {

REGISTER_COMPONENT(HorizontalUIChoiceController);
REGISTER_COMPONENT(WorldBuilderLockedChoiceAdvicePanelController);

HorizontalUIChoiceController* HorizontalUIChoiceController::Create(engine::Object* parent) {
    return engine::Instantiate<HorizontalUIChoiceController>(k_template, parent);
}

void HorizontalUIChoiceController::OnCreated() {
    // Waits until OnCreated because it dereferences the injected content system.
    m_CASK = std::make_unique<Content::CASK>(*m_contentAbstractionSystem);
    if (m_lockedChoiceAdvicePanel)
        m_lockedChoiceAdvicePanel->UnlockActionButtonPressedEvent.Add(
            this, &HorizontalUIChoiceController::OnUnlockActionButtonPressed);
}

// --- the choices

void HorizontalUIChoiceController::AddChoice(const ChoiceSetUIData& data, ChoiceSelected onSelected,
                                             ChoiceView::ProgressionRequested onProgressionRequested) {
    const std::string& choiceID = data.Choice.ChoiceID;
    auto* view = m_choiceTemplate.Instantiate(m_choiceRoot).Get<ChoiceView>();
    if (!view) return LogUtils::ErrorLog(m_choiceTemplate.Path() + ": the template has no ChoiceView");
    view->Initialise(data, {m_resolvedAssetProvider->TryGetResolvedAsset<std::string>(choiceID, "label").value_or(""),
                            m_itemIconProvider->FindSprite(choiceID), FindBadge(data.CollectionID)});
    view->OnButtonPressedEvent.Add(this, &HorizontalUIChoiceController::OnChoiceHighlighted);
    // Copies the data, so the callback still has it when the caller's own is gone.
    view->OnChoiceSelected = [data, onSelected = std::move(onSelected)] {
        if (onSelected) onSelected(data);
    };
    view->OnPrerequisiteProgressionRequested = std::move(onProgressionRequested);
    // Only the first price counts for the entry: with costs of 5 and then 20 it shows 5. A
    // quantity of 0 shows no price at all.
    const ChoiceCost cost = data.Choice.Cost.empty() ? ChoiceCost{} : data.Choice.Cost.front();
    if (data.CostVisuals != CostVisuals::None && cost.Quantity > 0)
        view->AddCostAndCurrency(cost.Quantity, cost.CurrencyID);
    m_choiceViews.emplace_back(view);
}

engine::SpriteRef HorizontalUIChoiceController::FindBadge(const std::string& collectionID) {
    if (collectionID.empty()) return nullptr;
    return m_CASK->LoadAsset<const engine::Sprite>(
        ChoiceCollectionUtils::GetCollectionChoiceBadgeFilePath(collectionID));
}

void HorizontalUIChoiceController::SelectInitialChoiceView(const std::string& choiceID) {
    for (const auto& view : m_choiceViews) {
        // Takes the first match in the order of adding. An id that no entry has leaves the
        // highlight as it was.
        if (choiceID.empty() || view->ChoiceID() == choiceID) return OnChoiceHighlighted(*view);
    }
}

void HorizontalUIChoiceController::OnChoiceHighlighted(ChoiceView& view) {
    // Entries can still be pressed while the strip animates out, and a new highlight would bring
    // the advice panel back.
    if (m_isDismissing) return;
    if (m_activeChoiceView) m_activeChoiceView->ClearHighlight();
    m_activeChoiceView = &view;
    view.SetHighlight();
    // Has to be set before UpdateActionButtonState, which reads it.
    m_allowActionButtonForHighlightedChoice = !view.ShowLocked();
    UpdateActionButtonState();
    // The test for empty advice also protects front() in ShowLockedInformationForChoice. A locked
    // choice without advice closes the panel, just as an open one does.
    if (view.ShowLocked() && !view.UnlockAdvice().empty()) ShowLockedInformationForChoice(view);
    else if (m_lockedChoiceAdvicePanel) m_lockedChoiceAdvicePanel->Dismiss();
    // Comes last, when highlight, button and panel are settled. Locked choices are reported too.
    if (view.OnChoiceSelected) view.OnChoiceSelected();
}

void HorizontalUIChoiceController::ShowLockedInformationForChoice(const ChoiceView& view) {
    if (!m_lockedChoiceAdvicePanel) return;
    // Most messages are texts already; those that are keys may name the choice.
    const std::string body = LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(
        view.UnlockAdvice().front()->Message(), "ProductName", view.ChoiceID());
    m_lockedChoiceAdvicePanel->Init(body, view.TestPrerequisiteActionability());
    m_lockedChoiceAdvicePanel->Present();
}

// --- the buttons

void HorizontalUIChoiceController::SetActionButtonActive(bool isActive) {
    m_allowActionButtonExternal = isActive;
    UpdateActionButtonState();
}

// Accepting is offered only while all three conditions hold: a locked choice hides the button even
// after SetActionButtonActive(true).
void HorizontalUIChoiceController::UpdateActionButtonState() {
    if (!m_actionButtonAnimator) return;
    // There is nothing to accept before the player has looked at something.
    const bool isOffered =
        m_activeChoiceView && m_allowActionButtonExternal && m_allowActionButtonForHighlightedChoice;
    engine::Object& button = m_actionButtonAnimator->GetObject();
    // Without this, going from one open choice to the next would play the button's entrance again.
    if (button.IsActive() == isOffered) return;
    button.SetActive(isOffered);
    if (isOffered) m_actionButtonAnimator->Present({}, true);
}

void HorizontalUIChoiceController::SetCancelButtonActive(bool isActive) {
    if (m_cancelButtonAnimator) m_cancelButtonAnimator->GetObject().SetActive(isActive);
}

void HorizontalUIChoiceController::OnAcceptButtonPressed() {
    if (m_isDismissing || !m_activeChoiceView) return;
    // The accept button is hidden for a locked choice, so a press that gets here is logged and
    // goes no further.
    if (m_activeChoiceView->ShowLocked()) {
        LogUtils::ErrorLog("Accept button press registered with locked Choice View selected");
        return;
    }
    OnActionButtonPressedEvent();
}

void HorizontalUIChoiceController::OnUnlockActionButtonPressed() {
    if (m_activeChoiceView) m_activeChoiceView->InvokePrerequisiteProgression();
}

// --- coming and going

void HorizontalUIChoiceController::Show() {
    GetObject().SetActive(true);
    UpdateActionButtonState();
    if (m_cancelButtonAnimator) m_cancelButtonAnimator->Present({}, true);
    m_eventNotifier->NotifyListeners("OnDeployMenuLaunched");
}

void HorizontalUIChoiceController::Dismiss(Callback onComplete) {
    // A second call returns at once and drops its onComplete; only the first caller hears of the
    // end.
    if (std::exchange(m_isDismissing, true)) return;
    if (m_activeChoiceView) m_activeChoiceView->ClearHighlight();
    if (m_lockedChoiceAdvicePanel) m_lockedChoiceAdvicePanel->Dismiss();
    // The Ref is tested because the strip may be gone before the animations end; onComplete is
    // called even then.
    const auto end = [self = engine::Ref(this), onComplete = std::move(onComplete)] {
        if (self) self->GetObject().Destroy();
        if (onComplete) onComplete();
    };
    // Three parts report: the options, the accept button and the cancel button. One that is absent
    // or inactive has nothing to animate and counts at once, so with accept hidden only two are
    // waited for. Another part needs a higher count, or the strip would be destroyed too early.
    const auto tracker = std::make_shared<CumulativeCallbackTracker>(3, end);
    const auto onGone = [tracker] { tracker->OnCallbackComplete(); };
    if (m_optionsAnimator && GetObject().IsActiveInTree()) m_optionsAnimator->TriggerAnimation("Exit", onGone);
    else onGone();
    for (const auto& button : {m_actionButtonAnimator, m_cancelButtonAnimator}) {
        if (button && button->GetObject().IsActiveInTree()) button->Dismiss(onGone);
        else onGone();
    }
}

void HorizontalUIChoiceController::LateUpdate() {
    if (!m_scrollRect || !m_choiceRoot) return;
    const bool exceeds = m_choiceRoot->Size().x > m_scrollRect->GetObject().Size().x;
    // Acts only on a change, so the player's scroll position isn't reset every frame. The flag
    // starts as false, so a strip that fits from the outset isn't touched.
    if (exceeds == m_exceedsScrollThresholdSize) return;
    m_exceedsScrollThresholdSize = exceeds;
    m_scrollRect->SetScrollable(exceeds);
    // A row 900 wide in a view of 800 scrolls and begins at 0; if it shrinks to 600 it is locked
    // and centred at 0.5.
    m_scrollRect->SetNormalizedPosition({exceeds ? 0.0f : 0.5f, 0.5f});
}

}  // namespace Velmora
