/*
 * Shows an event's shop and the smaller notices around it. Setup has to come before Launch, which
 * opens the browser at the chosen item; each Show then brings items and progress up to date. The
 * shop popup sells nothing itself: presses on items and on the preview leave it as events, and
 * whoever opened it acts on them.
 */
#include "events/token_shop/token_and_shop_event_popup.h"

namespace Velmora {

REGISTER_COMPONENT(TokenAndShopEventPopup);
REGISTER_COMPONENT(TokenAndShopEventMinimumTaskPopup);
REGISTER_COMPONENT(TokenAndShopEventNotEnoughTokensPopup);
REGISTER_COMPONENT(TokenAndShopEventInfoPopup);

// --- the stall

void TokenAndShopEventPopup::Setup(const TokenAndShopEventInstance& event, const std::string& focusedChoiceID) {
    m_event = &event;
    m_focusedChoiceID = focusedChoiceID;
    event.DressObject(GetObject());
    m_currencies->SetPrimaryCurrencyView(event.ID());
    // Once the event has ended there is nothing to count down to, so the timer gets a fixed text
    // and the description speaks of the last chance.
    const bool isOver = event.State() == TokenAndShopEventState::Ended;
    m_description->SetText(event.Texts().GetLocalisation(isOver ? "l-shop-event-last-chance" : "l-shop-event-text"));
    if (isOver) m_timer->ForceTimerLocalisedText("I[LAST_CHANCE]");
    else m_timer->Setup(event.EndTime(), "I[LAST_CHANCE]");
    const std::string grandPrize = event.GrandPrizeUnlockable();
    // Without a grand prize or a picture for it, the image stays as it is.
    if (const auto picture = grandPrize.empty() ? nullptr : m_icons->GetSprite(grandPrize))
        m_grandPrize->SetSprite(picture);
    m_browser->Setup(event);
    m_browser->rootPopup = this;
    // Only passes the choice on to whoever listens to the popup.
    m_browser->OnButtonPressedAction.Add(this,
                                         [this](const std::string& choiceID) { ItemPressedEvent.Raise(choiceID); });
    ShowProgress();
}

// What is reached already is the player's, and needs no mark any more.
void TokenAndShopEventPopup::ShowProgress() {
    const float progress = m_event->CurrentProgress();
    std::vector<ProgressReward> ahead;
    for (const ShopProgressReward& reward : m_event->Prizes().ProgressRewards) {
        // The opposite of the test in TakeDueProgressRewards: at a progress of 0.5 the mark at 0.5
        // is gone and the one at 0.75 remains.
        if (reward.ProgressThreshold > progress)
            ahead.push_back({reward.ProgressThreshold, reward.ProgressIcon, reward.Rewards});
    }
    m_progressBar->PopulateRewards(std::move(ahead));
    m_progressBar->ForceUpdateBarVisuals(progress);
}

void TokenAndShopEventPopup::Launch() {
    AbstractPopupController::Launch();
    // Skipped when Setup hasn't been called, as the browser then has no event to show.
    if (m_event) m_browser->ShowView({}, {{}, m_focusedChoiceID});
}

void TokenAndShopEventPopup::Show(AnimationCallback onViewShown) {
    if (m_event) {
        // Something may have been bought while the popup was covered, so this is done before it
        // appears again.
        m_browser->RefreshDisplay();
        ShowProgress();
    }
    AbstractPopupController::Show(std::move(onViewShown));
}

// The browser follows the popup, so items can't be pressed while the popup takes no input.
void TokenAndShopEventPopup::OnInteractiveChanging(bool isInteractive) { m_browser->SetIsInteractive(isInteractive); }

void TokenAndShopEventPopup::OnEventInfoPressed() {
    // The info popup is given the same event, so it is dressed in the same texts and looks.
    if (IsInteractive() && m_event)
        manager->Push<TokenAndShopEventInfoPopup>([this](auto& popup) { popup.Setup(*m_event); });
}

void TokenAndShopEventPopup::PreviewAllWorldItems() {
    if (IsInteractive()) PreviewPressedEvent.Raise();
}

// --- what else it has to say

void TokenAndShopEventNoticePopup::Setup(const TokenAndShopEventInstance& event,
                                         std::function<void()> onPrimaryButton) {
    event.DressObject(GetObject());
    m_onPrimaryButton = std::move(onPrimaryButton);
}

void TokenAndShopEventNoticePopup::OnPrimaryButtonPressed() {
    if (!IsInteractive()) return;
    // Without an action the button simply closes the notice.
    if (!m_onPrimaryButton) return Dismiss();
    // Comes before the action so that a second press can't start it again. The notice isn't closed
    // here; that is left to the action.
    SetIsInteractive(false);
    m_onPrimaryButton();
}

}  // namespace Velmora
