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
    if (!CurrentPopup()) ServicePopupQueue();
}

void PopupManager::PlacePopupInFrontOfQueue(AbstractPopupController& popup) {
    popup.GetObject().SetActive(false);
    AttachPopup(popup);
    QueueExtensions::SkipQueue(m_popupQueue, engine::Ref<AbstractPopupController>(&popup));
    if (!CurrentPopup()) ServicePopupQueue();
}

void PopupManager::ServicePopupQueue() {
    while (const auto next = QueueExtensions::TryDequeue(m_popupQueue)) {
        if (*next && !(*next)->GetObject().IsDestroyed()) return PushPopup(**next);
        LogUtils::WarningLog("An enqueued Popup was destroyed before is was pushed");
    }
}

void PopupManager::PushPopup(AbstractPopupController& popup, Callback onComplete, bool showOverlayOnFirstPopup) {
    popup.GetObject().SetActive(true);
    AbstractPopupController* current = CurrentPopup();
    // One that is on its way out must not be held up by another animation.
    if (current && current->IsDismissing()) current = nullptr;
    if (current && onComplete) {
        AttachPopup(popup);
        current->Hide([this, pushed = engine::Ref(&popup), onComplete = std::move(onComplete)] {
            if (pushed) PushAndLaunchPopup(*pushed);
            onComplete();
        });
        return;
    }
    if (current) current->Hide();
    else if (showOverlayOnFirstPopup) ShowOverlay();
    PushAndLaunchPopup(popup);
    if (onComplete) onComplete();
}

void PopupManager::PushAndLaunchPopup(AbstractPopupController& popup) {
    m_popupStack.emplace_back(&popup);
    popup.OnPopupClosingBegins.Add(this, [this, &popup] { OnPopupClosingBegins(popup); });
    popup.OnPopupClosed.Add(this, [this, &popup] { OnPopupClosed(popup, true); });
    AttachPopup(popup);
    popup.Launch();
    Notify("onPopupShown", popup);
    OnPopupLaunchedEvent.Raise();
    if (AbstractPopupController* current = CurrentPopup()) OnAfterPopupLaunchedEvent.Raise(*current);
}

// --- closing

void PopupManager::OnPopupClosingBegins(AbstractPopupController& popup) {
    // When the scene ends all popups close, and none may follow them.
    if (GetObject().IsDestroyed() || &popup != CurrentPopup()) return;
    Notify("onPopupClosing", popup);
    if (m_popupStack.size() == 1 && m_popupQueue.empty()) HideOverlay();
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
    if (wasCurrent && shouldShowNext) {
        if (AbstractPopupController* next = CurrentPopup()) next->Show();
        else ServicePopupQueue();
    }
    if (!CurrentPopup()) OnAllPopupsClosedEvent.Raise();
}

void PopupManager::SwapCurrentPopup(AbstractPopupController& popup) {
    AbstractPopupController* current = CurrentPopup();
    if (!current) throw std::invalid_argument("Tried to swap current popup when there is no current popup");
    popup.GetObject().SetActive(false);
    // Without the usual handlers the overlay stays, and neither stack nor queue goes on.
    current->OnPopupClosingBegins.RemoveAll(this);
    current->OnPopupClosed.RemoveAll(this);
    current->OnPopupClosed.Add(this, [this, current, next = engine::Ref(&popup)] {
        if (GetObject().IsDestroyed()) return;
        const auto shown = next;
        OnPopupClosed(*current, !shown);
        if (!shown) return;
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

// --- the layer as a whole

void PopupManager::ShowOverlay(Callback callback) {
    if (Overlay) Overlay->ResetTrigger(k_exitKey);
    if (Overlay && !std::exchange(m_overlayShown, true)) {
        return Overlay->TriggerAnimation(k_entryKey, std::move(callback));
    }
    if (callback) callback();
}

void PopupManager::HideOverlay(Callback callback) {
    if (Overlay) Overlay->ResetTrigger(k_entryKey);
    if (Overlay && std::exchange(m_overlayShown, false)) {
        return Overlay->TriggerAnimation(k_exitKey, std::move(callback));
    }
    if (callback) callback();
}

void PopupManager::Hide() {
    if (AbstractPopupController* current = CurrentPopup()) current->Hide();
    HideOverlay();
    OnPopupHiddenEvent.Raise();
}

void PopupManager::Show() {
    if (AbstractPopupController* current = CurrentPopup()) current->Show();
    ShowOverlay();
    OnPopupShownEvent.Raise();
}

}  // namespace Velmora
