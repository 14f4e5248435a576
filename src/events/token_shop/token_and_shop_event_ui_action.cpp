/*
 * Picks the popup that fits the state of a token-and-shop event and links the popups that follow
 * from it. Scene entry, the event's icon and the scene controller come in through
 * TryOpenRelevantPopup. The stall raises events that lead back here and put the purchase popup on
 * top of it; the outcome of a purchase then takes that popup's place. Closing the stall of an
 * ended event leads to the conclusion. m_shop ties these steps together: presses are checked
 * against it, and it is dismissed when there is nothing left to buy.
 */
#include "events/token_shop/token_and_shop_event_ui_action.h"

#include "core/utils/log_utils.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "events/token_shop/token_and_shop_event_popup.h"
#include "events/token_shop/token_and_shop_event_purchase_popup.h"
#include "events/token_shop/token_shop_event_ceremonies.h"
#include "world/scene/held_screen.h"

namespace Velmora {

REGISTER_COMPONENT(TokenAndShopEventTransientIcon);

using State = TokenAndShopEventState;

TokenAndShopEventUIAction::TokenAndShopEventUIAction(TokenAndShopEventController& events, TransientIconManager& icons,
                                                     SceneEntrySequencer& sequencer, IWorldBuilderUI& ui,
                                                     WorldBuilderSceneController& scene,
                                                     LevelPopupLauncher& levelPopups, WorldBuilderSessionState& session,
                                                     WorldBuilderChoiceDataProvider& choices,
                                                     WorldObjectRewardCeremony& worldObjects)
    : m_events(events),
      m_icons(icons),
      m_ui(ui),
      m_levelPopups(levelPopups),
      m_session(session),
      m_choices(choices),
      m_worldObjects(worldObjects) {
    sequencer.PlanningEvent.Add(this, &TokenAndShopEventUIAction::PlanSteps);
    events.StateChangedEvent.Add(this, [this](Instance& event) { RefreshTransientIcon(event); });
    // TryOpenRelevantPopup answers false for a null event, so the result of the lookup can go in
    // unchecked.
    scene.OnPresentTokenAndShopEvent = [this](const std::string& instanceID, const std::string& choiceID) {
        return TryOpenRelevantPopup(m_events.FindByInstanceID(instanceID), choiceID);
    };
    // State changes from before the subscription above aren't heard here, so an event that is
    // already in one of these states gets its icon requested directly.
    if (const Instance* event = events.GetEvent({State::Hype, State::Active, State::Ended}))
        RefreshTransientIcon(*event);
}

// --- coming home

// What is over is concluded; who has left for a level from the stall comes back to it.
void TokenAndShopEventUIAction::PlanSteps(SceneEntryPlan& plan) {
    // Read and cleared in one step, so the request counts for one homecoming, even if no event is
    // found below.
    const bool isAskedFor = std::exchange(m_session.RequestPresentTASEPopup, false);
    // It may have ended on the way home.
    if (const Instance* active = m_events.GetActiveEvent()) active->RequestStateUpdate();
    // Looked up after the state update, so that an event which the update has just ended is found
    // here. An ended event gets its step whether or not the player asked for it, an active one
    // just on request.
    Instance* event = m_events.GetEvent({State::Ended});
    if (!event && isAskedFor) event = m_events.GetActiveEvent();
    if (!event) return;
    plan.Add({.type = SequenceTaskType::TokenAndShopEventPopup,
              .body =
                  [this, event = engine::Ref(event)](const SceneEntryTask::Pointer& task) {
                      // The event may be gone by the time the step runs. The reference is then
                      // null, nothing opens, and the step completes at once instead of waiting for
                      // a popup to close.
                      if (!TryOpenRelevantPopup(event)) return task->Complete();
                      task->MarkPopupShown();
                      // Subscribed under the task and not under this, so that RemoveAll takes away
                      // this one listener and the step completes once. It waits for the whole
                      // chain of popups, not just for the stall.
                      m_popupManager->OnAllPopupsClosedEvent.Add(task.get(), [this, task] {
                          m_popupManager->OnAllPopupsClosedEvent.RemoveAll(task.get());
                          task->Complete();
                      });
                  },
              .waitsForTransition = true,
              .isPopup = true});
}

// Ended still counts as visible, so the icon outlasts the active time. The add request can go out
// again as the event moves from Hype to Active to Ended. For NotVisible nothing is requested,
// neither adding nor removing.
void TokenAndShopEventUIAction::RefreshTransientIcon(const Instance& event) {
    const State state = event.State();
    if (state == State::Terminated || !event.IsThere()) m_icons.RequestRemoveIcon(event.ID());
    else if (state != State::NotVisible) m_icons.RequestAddIcon(TriggerableType::TokenAndShopEvent, event.ID());
}

// --- the stall

bool TokenAndShopEventUIAction::TryOpenRelevantPopup(Instance* event, const std::string& focusedChoiceID) {
    if (!event) return false;
    switch (event->State()) {
        case State::Hype:
            // A failed Push gives null and thus false, which callers such as the scene entry step
            // need in order not to wait for it.
            return m_popupManager->Push<TokenAndShopEventMinimumTaskPopup>(
                       [event](auto& popup) { popup.Setup(*event); }) != nullptr;
        case State::Active:
        case State::Ended: return TryOpenTokenAndShopEvent(*event, focusedChoiceID);
        default: return false;
    }
}

bool TokenAndShopEventUIAction::TryOpenTokenAndShopEvent(Instance& event, const std::string& focusedChoiceID) {
    auto* popup = m_popupManager->Make<TokenAndShopEventPopup>();
    // Leaves before m_shop or the save data are touched, so a stall that couldn't be made doesn't
    // count as seen.
    if (!popup) return false;
    m_shop = popup;
    // The progress popup starts its bar at SeenProgress. Opened at 0.4, the stall saves 0.4; if a
    // purchase then brings the event to 0.5, the bar counts from 0.4 to 0.5.
    event.ChangeSaveData([&event](auto& saved) {
        saved.HasSeenTutorial = true;
        saved.SeenProgress = event.CurrentProgress();
    });
    popup->Setup(event, focusedChoiceID);
    HeldScreen::WhileOpen(*popup, m_ui, WorldBuilderUIMode::TokenAndShopEventPopup);
    // With two fingers one can reach two things at once, which would take the camera from each other.
    const auto isInFront = [this] { return m_popupManager->CurrentPopup() == m_shop.Get(); };
    // An event in which the player never took part goes while he looks at it.
    popup->ItemPressedEvent.Add(this, [this, isInFront, event = engine::Ref(&event)](const std::string& choiceID) {
        // Once the purchase popup is on top, the current popup is no longer the stall, and a
        // second press ends here.
        if (event && isInFront()) ShowInWorld(*event, choiceID);
    });
    popup->PreviewPressedEvent.Add(this, [this, isInFront, event = engine::Ref(&event)] {
        if (event && isInFront()) PreviewAllWorldItems(*event);
    });
    // Purchases change what the player can afford without necessarily changing the event's state,
    // so the icon is refreshed by hand. It may have been removed by now, hence the null checks.
    popup->OnPopupClosed.Add(this, [this, event = engine::Ref(&event)] {
        if (!event) return;
        const TransientIcon* icon = m_icons.FindIcon(event->ID());
        if (auto* shown = icon ? icon->Get<TokenAndShopEventTransientIcon>() : nullptr) shown->Refresh();
        if (event->State() == State::Ended) Conclude(*event);
    });
    // Pushed last, with its data and listeners in place, so that nothing raised while it opens is
    // missed.
    m_popupManager->PushPopup(*popup);
    return true;
}

// Nothing is bought here. Locks are overridden because the list includes things that the player
// doesn't own yet.
void TokenAndShopEventUIAction::PreviewAllWorldItems(const Instance& event) {
    engine::RoutineRunner::Start(
        m_pendingChoices->ShowPreviewOfWorldBuilderItems(
            {.items = m_choices.GetNodeGroupChoicePairsFromChoiceIDs(GetChoicesInUnlockOrder(event)),
             .cameraPosition = event.Prizes().PreviewCameraData,
             .overrideLocks = true,
             .message = event.Texts().GetLocalisation("t-shop-event-fullpreview")}),
        this);
}

// Cheap things first, and between them what the player gets for buying them, as early as that can be.
std::vector<std::string> TokenAndShopEventUIAction::GetChoicesInUnlockOrder(const Instance& event) const {
    // A copy, like the rewards below, because the items get sorted and the rewards used up. The
    // sort is stable, so things of equal cost keep the event's order.
    auto items = event.PurchasableItems;
    std::ranges::stable_sort(items, {}, &TokenAndShopEventPurchasableItem::Cost);
    auto rewards = event.Prizes().ProgressRewards;
    std::vector<std::string> choices;
    for (std::size_t i = 0; i < items.size(); ++i) {
        choices.push_back(items[i].ChoiceID);
        // The share of things that come before this one. The first reward with a threshold above
        // it follows the thing, at most one per thing. With four things and thresholds 0.25 and
        // 0.5, the first thing (share 0) is followed by the 0.25 reward, the second (share 0.25)
        // by the 0.5 reward, and the last two by none.
        const float progress = static_cast<float>(i) / static_cast<float>(items.size());
        const auto next = std::ranges::find_if(
            rewards, [progress](const ShopProgressReward& reward) { return reward.ProgressThreshold > progress; });
        if (next == rewards.end()) continue;
        // Items that don't parse as a world look add no choice, but their reward is used up all
        // the same.
        for (const ItemInformation& item : next->Rewards) {
            if (const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(item.ItemID))
                choices.push_back(look->choice);
        }
        rewards.erase(next);
    }
    return choices;
}

// --- buying

void TokenAndShopEventUIAction::ShowInWorld(Instance& event, const std::string& choiceID) {
    // The press may come after the event was withdrawn; the stall then closes instead of offering
    // the thing.
    if (!event.IsThere()) return m_shop->Dismiss();
    const std::string nodeGroupID = m_worldObjects.TryGetWorldObjectIdentifiers(choiceID);
    if (nodeGroupID.empty()) return LogUtils::ErrorLog("The world has no place for " + choiceID);
    // Pushed and not swapped, so the stall stays beneath and the player returns to it afterwards.
    m_popupManager->Push<TokenAndShopEventPurchasePopup>([&](TokenAndShopEventPurchasePopup& popup) {
        popup.Setup(event, choiceID, nodeGroupID);
        popup.BoughtEvent.Add(this, [this, &event] { ShowProgress(event); });
        popup.CantAffordEvent.Add(this, [this, &event] { ShowNotEnoughTokens(event); });
    });
}

void TokenAndShopEventUIAction::ShowProgress(Instance& event) {
    auto* popup = m_popupManager->Make<TokenShopEventProgressPopup>();
    // Without a progress popup the purchase popup still has to go, or the player would stay in
    // front of a thing he has already bought.
    if (!popup) return m_popupManager->DismissCurrentPopup();
    popup->Setup(event);
    popup->OnPopupClosed.Add(this, [this, event = engine::Ref(&event)] {
        if (!event || !event->IsComplete()) return;
        // There is nothing left to buy.
        event->RequestStateUpdate();
        // Comes after the state update, because closing the stall runs the handler from
        // TryOpenTokenAndShopEvent, which reads the state to decide on the conclusion.
        if (m_shop) m_shop->Dismiss(true);
    });
    m_popupManager->SwapCurrentPopup(*popup);
}

void TokenAndShopEventUIAction::ShowNotEnoughTokens(const Instance& event) {
    auto* popup = m_popupManager->Make<TokenAndShopEventNotEnoughTokensPopup>();
    if (!popup) return m_popupManager->DismissCurrentPopup();
    // The button swaps this notice for the level selection, where more tokens can be won.
    popup->Setup(event, [this] {
        m_levelPopups.DirectlyLaunchLevelSelectPopupFromPopup(MatchThreeTransitionOrigin::TokenAndShopEvent,
                                                              LevelPopupLauncher::LaunchType::Swap, {});
    });
    m_popupManager->SwapCurrentPopup(*popup);
}

// --- the end

void TokenAndShopEventUIAction::Conclude(Instance& event) {
    // Closing the stall of an ended event leads here each time, so the saved mark keeps the
    // ceremony from being queued again.
    if (event.SaveData().HasShownConclusionCeremony) return;
    m_popupManager->Enqueue<TokenShopEventFinalRewardPopup>(
        [&event](TokenShopEventFinalRewardPopup& popup) { popup.Setup(event); });
}

// --- the icon

void TokenAndShopEventTransientIcon::OnStart() {
    // The event is looked up on each press and not kept, since it may go while the icon is still
    // there.
    Get<TransientIcon>()->OnElementSelectedEvent.Add(
        this, [this] { m_popups->TryOpenRelevantPopup(m_events->FindByID(Get<TransientIcon>()->ID())); });
    m_events->StateChangedEvent.Add(this, [this](TokenAndShopEventInstance&) { Refresh(); });
    Refresh();
}

void TokenAndShopEventTransientIcon::Refresh() {
    auto* icon = Get<TransientIcon>();
    const TokenAndShopEventInstance* event = m_events->FindByID(icon->ID());
    // Leaves the icon as it is; taking it away is up to RefreshTransientIcon.
    if (!event) return;
    icon->ShowPicture(m_itemIcons->FindSprite(event->ID()));
    // The last branch takes whatever is neither Hype nor Active, so an ended event shows the
    // last-chance text.
    if (event->State() == State::Hype) icon->ShowText("L[COMING_SOON]");
    else if (event->State() == State::Active) StartRoutine(ShowTimeLeft());
    else icon->ShowText(TransientIcon::k_lastChanceKey);
    // An exact balance is enough: with 50 tokens, an unbought thing for 50 raises the call to
    // action, one for 51 doesn't.
    const auto isAffordable = [event](const auto& item) {
        return !event->IsPurchased(item) && item.Cost <= event->Tokens();
    };
    icon->ShowCallToAction(std::ranges::any_of(event->PurchasableItems, isAffordable));
}

// When its days count from the player's first visit, the end is known a moment after that.
engine::Routine TokenAndShopEventTransientIcon::ShowTimeLeft() {
    auto* icon = Get<TransientIcon>();
    const auto event = engine::Ref(m_events->FindByID(icon->ID()));
    // An end within a day of the largest date counts as not yet known. A missing event reads the
    // same way, so the wait below goes on for it.
    const auto hasEnd = [event] { return event && event->EndTime() < DateTime::k_max - std::chrono::days(1); };
    if (!hasEnd()) icon->HidePlate();
    const auto untilItHasAnEnd = engine::Until(hasEnd);
    co_await untilItHasAnEnd;
    // The wait can outlast the active state. Refresh has then put up another text, which the
    // countdown must not replace.
    if (event->State() == State::Active) icon->ShowTimeUntil(event->EndTime());
}

}  // namespace Velmora
