/*
 * Finishes new popups with the steps they share: a canvas group, and a locker that switches it off
 * while the popup closes. PostProcess runs the steps in order and moves what they return into the
 * popup's Extensions. The popup's events call the locker by its bare address, so it has to stay
 * there.
 */
#include "core/popups/popup_factory.h"

#include "core/popups/popup_input_lockers.h"

namespace Velmora {

REGISTER_COMPONENT(CanvasGroupBehaviourPopupInputLocker);

namespace {

std::unique_ptr<BasePopupExtension> CheckForCanvasGroup(AbstractPopupController& popup) {
    if (!popup.Get<engine::CanvasGroup>()) popup.GetObject().Add<engine::CanvasGroup>();
    return nullptr;
}

std::unique_ptr<BasePopupExtension> BuildCanvasGroupPopupInputLocker(AbstractPopupController& popup) {
    auto locker = std::make_unique<CanvasGroupPopupInputLocker>(popup.GetObject());
    popup.OnPopupClosingBegins.Add(locker.get(), &CanvasGroupPopupInputLocker::OnTransitionStart);
    popup.OnPopupClosed.Add(locker.get(), &CanvasGroupPopupInputLocker::OnTransitionEnd);
    return locker;
}

}  // namespace

std::vector<PopupPostProcess> SharedExtendedPopupFactory::PostProcessActions() {
    // The locker looks up the canvas group just once, when it is made, so the group must be there
    // first.
    return {CheckForCanvasGroup, BuildCanvasGroupPopupInputLocker};
}

void SharedExtendedPopupFactory::PostProcess(const std::vector<PopupPostProcess>& actions,
                                             AbstractPopupController& popup) {
    for (const PopupPostProcess& action : actions) {
        if (auto extension = action(popup)) popup.Extensions.push_back(std::move(extension));
    }
}

void AbstractBehaviourPopupInputLocker::OnCreated() {
    // Without a popup to listen to, this locker has no effect.
    if (!m_popupController) return;
    m_popupController->OnPopupClosingBegins.Add(this, &AbstractBehaviourPopupInputLocker::OnTransitionStart);
    m_popupController->OnPopupClosed.Add(this, &AbstractBehaviourPopupInputLocker::OnTransitionEnd);
}

}  // namespace Velmora
