/*
 * Plays a queue of messages through one banner. The factory chooses the messages and launches the
 * toast, which shows the first at once. Each time the clip ends, the next one follows, until an
 * empty queue ends the toast.
 */
#include "ui/notifications/toast_view_controller.h"

namespace Velmora::UI {

REGISTER_COMPONENT(ToastViewController);

void ToastViewController::Initialise(std::deque<ToastMessage> messages) {
    m_pendingToasts = std::move(messages);
    PresentNextMessage();
}

bool ToastViewController::PresentNextMessage() {
    if (m_pendingToasts.empty()) return false;
    const ToastMessage message = std::move(m_pendingToasts.front());
    m_pendingToasts.pop_front();
    if (m_text) m_text->Populate(message.text);
    if (m_picture) m_picture->SetSprite(message.picture);
    // The same trigger serves each message, so the clip runs once for each.
    if (animator) animator->SetTrigger("Start");
    return true;
}

void ToastViewController::OnToastPresented() {
    // Called for each message, not once for the toast: three times after LaunchOutOfMoves.
    if (onToastPresentedDelegate) onToastPresentedDelegate();
}

void ToastViewController::OnAnimationComplete() {
    if (PresentNextMessage()) return;
    GetObject().Destroy();
    if (onCeremonyFinishedDelegate) onCeremonyFinishedDelegate();
}

ToastViewController* ToastViewFactory::LaunchOutOfMoves(engine::Object& parent) const {
    // They are shown in this order.
    return Launch(parent, {m_settings.outOfMoves, m_settings.shuffle, m_settings.noMatches});
}

ToastViewController* ToastViewFactory::LaunchShuffleCeremony(engine::Object& parent) const {
    return Launch(parent, {m_settings.shuffle});
}

ToastViewController* ToastViewFactory::Launch(engine::Object& parent, std::deque<ToastMessage> messages) const {
    auto* toast = engine::Instantiate<ToastViewController>(m_settings.toastViewTemplate.Path(), &parent);
    // The first message is set up before the caller has the pointer to add its delegates;
    // Initialise itself calls neither.
    if (toast) toast->Initialise(std::move(messages));
    return toast;
}

}  // namespace Velmora::UI
