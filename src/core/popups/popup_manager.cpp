/*
 * Keeps the open popups on a stack and the waiting ones in a queue, and moves on when one closes.
 * PushPopup hides the top popup, and PushAndLaunchPopup stacks the new one and listens for its
 * end. OnPopupClosed then takes it off and shows the one below, or turns to the queue when the
 * stack is empty. ReviewOverlay follows such changes and works out anew whether the sheet is dark.
 * The closing handlers do nothing once the manager's object is destroyed, because the popups close
 * with the scene.
 */
#include "core/popups/popup_manager.h"

#include <algorithm>
#include <stdexcept>

#include "core/popups/screen_covering_service.h"
#include "core/utils/collection_utils.h"
#include "core/utils/log_utils.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(PopupOverlayController);
REGISTER_COMPONENT(PopupManager);

namespace {

constexpr const char* k_entryKey = "Entry";
constexpr const char* k_exitKey = "Exit";

}  // namespace

void PopupManager::OnCreated() {
    if (IsForWholeScene) GetObject().GetScene().GetContainer().Instance(*this);
    if (m_inputService) m_inputService->OnBackButtonPressedEvent.Add(this, &PopupManager::OnBackButtonPressed);
}

void PopupManager::OnDestroyed() {
    if (m_inputService) m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
    // Only what OnCreated has bound is unbound, so the end of a stage's own layer leaves the
    // scene's manager in place.
    if (IsForWholeScene) GetObject().GetScene().GetContainer().Unbind<PopupManager>();
}

engine::Container& PopupManager::SceneContainer() const { return GetObject().GetScene().GetContainer(); }

// --- opening

void PopupManager::AttachPopup(AbstractPopupController& popup) {
    if (PopupContainer && popup.GetObject().Parent() != PopupContainer.Get()) {
        popup.GetObject().SetParent(PopupContainer);
    }
    popup.manager = this;
}

void PopupManager::EnqueuePopup(AbstractPopupController& popup) {
    popup.GetObject().SetActive(false);
    AttachPopup(popup);
    m_popupQueue.emplace_back(&popup);
    // With A open, B and C just wait here; B comes when A has closed, and C after B.
    if (!CurrentPopup()) ServicePopupQueue();
    ReviewOverlay();
}

void PopupManager::PlacePopupInFrontOfQueue(AbstractPopupController& popup) {
    popup.GetObject().SetActive(false);
    AttachPopup(popup);
    QueueExtensions::SkipQueue(m_popupQueue, engine::Ref<AbstractPopupController>(&popup));
    if (!CurrentPopup()) ServicePopupQueue();
    ReviewOverlay();
}

void PopupManager::ServicePopupQueue() {
    while (const auto next = QueueExtensions::TryDequeue(m_popupQueue)) {
        // One popup is pushed and the rest stay queued; entries whose popup is gone are dropped on
        // the way to it.
        if (*next && !(*next)->GetObject().IsDestroyed()) return PushPopup(**next);
        LogUtils::WarningLog("An enqueued Popup was destroyed before is was pushed");
    }
}

void PopupManager::PushPopup(AbstractPopupController& popup, Callback onComplete) {
    popup.GetObject().SetActive(true);
    AbstractPopupController* current = CurrentPopup();
    // One that is on its way out must not be held up by another animation.
    if (current && current->IsDismissing()) current = nullptr;
    if (current && onComplete) {
        AttachPopup(popup);
        // Until the current popup is hidden, the new one isn't on the stack and CurrentPopup still
        // gives the old one. The new one may be destroyed during that wait; then nothing is
        // launched, but onComplete runs all the same.
        current->Hide([this, pushed = engine::Ref(&popup), onComplete = std::move(onComplete)] {
            if (pushed) PushAndLaunchPopup(*pushed);
            onComplete();
        });
        return;
    }
    if (current) current->Hide();
    PushAndLaunchPopup(popup);
    if (onComplete) onComplete();
}

void PopupManager::PushAndLaunchPopup(AbstractPopupController& popup) {
    // Stacked and listened to before Launch, so that whoever hears of the opening already finds it
    // as the current popup, and a popup that closes during its launch is still taken off.
    m_popupStack.emplace_back(&popup);
    popup.OnPopupClosingBegins.Add(this, [this, &popup] { OnPopupClosingBegins(popup); });
    popup.OnPopupClosed.Add(this, [this, &popup] { OnPopupClosed(popup, true); });
    AttachPopup(popup);
    popup.Launch();
    ReviewOverlay();
    Notify("onPopupShown", popup);
    OnPopupLaunchedEvent.Raise();
    // Asked again, since a listener of the event before may have opened or closed a popup.
    if (AbstractPopupController* current = CurrentPopup()) OnAfterPopupLaunchedEvent.Raise(*current);
}

// --- closing

void PopupManager::OnPopupClosingBegins(AbstractPopupController& popup) {
    // When the scene ends all popups close, and none may follow them.
    if (GetObject().IsDestroyed()) return;
    ReviewOverlay();
    if (&popup == CurrentPopup()) Notify("onPopupClosing", popup);
}

void PopupManager::OnPopupClosed(AbstractPopupController& popup, bool shouldShowNext) {
    if (GetObject().IsDestroyed()) return;
    popup.OnPopupClosingBegins.RemoveAll(this);
    popup.OnPopupClosed.RemoveAll(this);
    OnPopupClosedEvent.Raise();
    Notify("onPopupClosed", popup);

    // A listener may have opened another one over it.
    const bool wasCurrent = CurrentPopup() == &popup;
    std::erase_if(m_popupStack, [&popup](const auto& stacked) { return !stacked || stacked.Get() == &popup; });
    // With A below B, closing B brings A back, while closing A under B shows nothing new.
    if (wasCurrent && shouldShowNext) {
        AbstractPopupController* next = CurrentPopup();
        if (!next) ServicePopupQueue();
        // One that is on its way out, too, must not be called back, and one that was put away waits for Show.
        else if (!next->IsDismissing() && next != m_putAway.Get()) next->Show();
    }
    ReviewOverlay();
    if (!CurrentPopup()) OnAllPopupsClosedEvent.Raise();
}

void PopupManager::SwapCurrentPopup(AbstractPopupController& popup) {
    AbstractPopupController* current = CurrentPopup();
    if (!current) throw std::invalid_argument("Tried to swap current popup when there is no current popup");
    popup.GetObject().SetActive(false);
    // Keeps the sheet dark while the old popup leaves and the new one isn't on the stack yet.
    m_swappedIn = &popup;
    // Without the usual handlers neither stack nor queue goes on.
    current->OnPopupClosingBegins.RemoveAll(this);
    current->OnPopupClosed.RemoveAll(this);
    current->OnPopupClosed.Add(this, [this, current, next = engine::Ref(&popup)] {
        if (GetObject().IsDestroyed()) return;
        const auto shown = next;
        // The popup below stays hidden when the new one follows. If the new one was destroyed
        // meanwhile, the stack or the queue goes on as usual.
        OnPopupClosed(*current, !shown);
        m_swappedIn = nullptr;
        if (!shown) return ReviewOverlay();
        shown->GetObject().SetActive(true);
        PushAndLaunchPopup(*shown);
    });
    current->Dismiss();
}

void PopupManager::DismissCurrentPopup() {
    if (AbstractPopupController* current = CurrentPopup()) current->Dismiss();
}

void PopupManager::OnBackButtonPressed() {
    const auto* covering = SceneContainer().Find<ScreenCoveringService>();
    if (covering && covering->CatchesInput()) return;
    AbstractPopupController* current = CurrentPopup();
    if (current && !current->IsDismissing()) current->OnBackButtonPressed();
}

void PopupManager::Notify(const char* eventID, AbstractPopupController& popup) {
    if (m_eventNotifier) m_eventNotifier->NotifyListeners({eventID, {{"Popup", &popup}}});
}

// --- the dark sheet

// None when all that are there are closing.
AbstractPopupController* PopupManager::FrontPopup() const {
    // Searched from the top down: with A below B and B closing, this gives A, whereas CurrentPopup
    // still gives B.
    const auto front = std::find_if(m_popupStack.rbegin(), m_popupStack.rend(),
                                    [](const auto& popup) { return popup && !popup->IsDismissing(); });
    return front == m_popupStack.rend() ? nullptr : front->Get();
}

// The newest hold taken for the front popup decides. If A is held light and B opens over it, no
// hold fits B and it gets dark; when B closes, A's hold counts again. Without a hold, a front
// popup means dark unless it was put away. With no front popup, one that is about to follow keeps
// the sheet dark, so it doesn't flicker in between.
bool PopupManager::ShouldBeDark() const {
    const AbstractPopupController* front = FrontPopup();
    const auto hold = std::find_if(m_overlayHolds.rbegin(), m_overlayHolds.rend(),
                                   [front](const OverlayHold& held) { return held.popup.Get() == front; });
    if (hold != m_overlayHolds.rend()) return hold->look == OverlayLook::Dark;
    if (front) return front != m_putAway.Get();
    return m_swappedIn || !m_popupQueue.empty();
}

void PopupManager::ReviewOverlay() {
    const bool isDark = ShouldBeDark();
    // The new state is stored only when there is a sheet to move, and an unchanged state fires no
    // trigger.
    if (!Overlay || GetObject().IsDestroyed() || std::exchange(m_overlayShown, isDark) == isDark) return;
    // A contrary trigger still pending from a quick change would otherwise turn the sheet back.
    Overlay->ResetTrigger(isDark ? k_exitKey : k_entryKey);
    Overlay->TriggerAnimation(isDark ? k_entryKey : k_exitKey);
}

int PopupManager::HoldOverlay(OverlayLook look) {
    // The hold belongs to the popup in front now, or to the state without one if there is none.
    m_overlayHolds.push_back({++m_lastTicket, look, FrontPopup()});
    ReviewOverlay();
    return m_lastTicket;
}

void PopupManager::GiveBackOverlay(int ticket) {
    std::erase_if(m_overlayHolds, [ticket](const OverlayHold& hold) { return hold.ticket == ticket; });
    ReviewOverlay();
}

// --- the layer as a whole

void PopupManager::Hide() {
    // Remembered before the review, which is light for a front popup that was put away. It also
    // keeps OnPopupClosed from showing this popup when one opened over it closes.
    m_putAway = FrontPopup();
    if (m_putAway) m_putAway->Hide();
    ReviewOverlay();
    OnPopupHiddenEvent.Raise();
}

// m_putAway is emptied before the review, so that the popup counts as dark again. If another popup
// lies over it, closing that one will now show it.
void PopupManager::Show() {
    // Meanwhile it may have closed, or lie below another one, which brings it back.
    const engine::Ref<AbstractPopupController> shown = std::exchange(m_putAway, {});
    if (shown && shown.Get() == CurrentPopup() && !shown->IsDismissing()) shown->Show();
    ReviewOverlay();
    OnPopupShownEvent.Raise();
}

}  // namespace Velmora
