#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "core/input/input_service.h"
#include "core/popups/popup_factory.h"
#include "core/utils/event_notifier.h"

namespace Velmora {

// The dim sheet behind the popups. Its animator knows the triggers "Entry" and "Exit".
class PopupOverlayController : public AnimatedGameComponent {
    DESCRIBE(PopupOverlayController, (AnimatedGameComponent))
};

enum class OverlayLook { Light, Dark };

// The popups of one scene. Those on the stack are open, and only the top one is seen; those in the queue wait until the
// stack is empty. Behind them it is dark while one is open or about to follow; who needs it otherwise has a HeldOverlay.
// Found in the scene's container; it ends with its scene and so do its popups.
class PopupManager : public engine::Component {
public:
    using Callback = std::function<void()>;
    // A popup that needs no setting up.
    struct Nothing {
        void operator()(AbstractPopupController&) const {}
    };
    // How callers hand a popup over.
    enum class LaunchTypes { Enqueue, Push, Swap };

    engine::Event<> OnPopupLaunchedEvent;
    engine::Event<AbstractPopupController&> OnAfterPopupLaunchedEvent;
    // The whole layer was brought back, or put away for a while.
    engine::Event<> OnPopupShownEvent;
    engine::Event<> OnPopupHiddenEvent;
    // The closed popup is still the current one.
    engine::Event<> OnPopupClosedEvent;
    engine::Event<> OnAllPopupsClosedEvent;

    // None when no popup is open.
    AbstractPopupController* CurrentPopup() const { return m_popupStack.empty() ? nullptr : m_popupStack.back().Get(); }
    bool HasNoActivePopup() const { return CurrentPopup() == nullptr; }
    int GetNumPopupsStacked() const { return static_cast<int>(m_popupStack.size()); }
    bool IsPopupQueued() const { return !m_popupQueue.empty(); }
    bool OverlayShown() const { return m_overlayShown; }

    // The usual way to open a popup: makes it from its own template (Popup::PopupPath), lets `setUp` fill it, and shows
    // it when all that came before it are closed. Further arguments go to the popup's Construct. None, with an error in
    // the log, when there is no such template.
    //
    //     m_popupManager->Enqueue<GenericPopup>([](GenericPopup& popup) { popup.Populate("T[LOST]", "I[TIP]", "B[OK]");
    //     });
    template <class Popup, class SetUp = Nothing, class... Arguments>
    Popup* Enqueue(SetUp setUp = {}, const Arguments&... arguments) {
        Popup* popup = Make<Popup>(arguments...);
        if (!popup) return nullptr;
        setUp(*popup);
        EnqueuePopup(*popup);
        return popup;
    }
    // The same, but over the current popup and at once.
    template <class Popup, class SetUp = Nothing, class... Arguments>
    Popup* Push(SetUp setUp = {}, const Arguments&... arguments) {
        Popup* popup = Make<Popup>(arguments...);
        if (!popup) return nullptr;
        setUp(*popup);
        PushPopup(*popup);
        return popup;
    }
    // Only makes the popup, for those who open it in a way of their own.
    template <class Popup, class... Arguments>
    Popup* Make(const Arguments&... arguments) const {
        return ExtendedPopupFactory<Popup, const Arguments&...>(SceneContainer(), Popup::PopupPath)
            .Create(arguments...);
    }

    // Shows the popup when all that came before it are closed.
    void EnqueuePopup(AbstractPopupController& popup);
    void PlacePopupInFrontOfQueue(AbstractPopupController& popup);
    // Shows the popup now, over the current one. With a callback it waits until that one has gone out of sight.
    void PushPopup(AbstractPopupController& popup, Callback onComplete = {});
    // Closes the current popup and shows the other in its place. Throws when there is none to close.
    void SwapCurrentPopup(AbstractPopupController& popup);
    void DismissCurrentPopup();

    // Puts the current popup out of sight until Show, such as behind a gift. Nothing comes back when it has closed.
    void Hide();
    void Show();

    // For HeldOverlay.
    int HoldOverlay(OverlayLook look);
    void GiveBackOverlay(int ticket);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    engine::Container& SceneContainer() const;
    void AttachPopup(AbstractPopupController& popup);
    void ServicePopupQueue();
    void PushAndLaunchPopup(AbstractPopupController& popup);
    void OnPopupClosingBegins(AbstractPopupController& popup);
    void OnPopupClosed(AbstractPopupController& popup, bool shouldShowNext);
    void OnBackButtonPressed();
    AbstractPopupController* FrontPopup() const;
    bool ShouldBeDark() const;
    void ReviewOverlay();
    void Notify(const char* eventID, AbstractPopupController& popup);

    engine::Ref<engine::Object> PopupContainer;
    engine::Ref<AnimatedGameComponent> Overlay;
    // A stage that is put up over the scene brings a layer of its own, which only the stage knows.
    bool IsForWholeScene = true;
    // What the sheet is held at, the newest last, and the popup for which that counts.
    struct OverlayHold {
        int ticket;
        OverlayLook look;
        engine::Ref<AbstractPopupController> popup;
    };
    bool m_overlayShown = false;
    std::vector<OverlayHold> m_overlayHolds;
    int m_lastTicket = 0;
    engine::Ref<AbstractPopupController> m_putAway;
    engine::Ref<AbstractPopupController> m_swappedIn;  // waits for the one whose place it takes
    std::deque<engine::Ref<AbstractPopupController>> m_popupQueue;
    std::vector<engine::Ref<AbstractPopupController>> m_popupStack;  // the top last
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<InputService> m_inputService;

    DESCRIBE(PopupManager, (engine::Component), PopupContainer, Overlay, IsForWholeScene, DismissCurrentPopup)
};

}  // namespace Velmora
