/*
 * Puts each card in a container of its own, hidden until a routine presents it after its delay.
 * Dismissal drops the routines still waiting, sends the visible cards off one by one, and destroys
 * all containers once none is visible. m_isDismissing holds from the start of that until
 * RemoveCards.
 */
#include "ui/notifications/notifications_view_controller.h"

#include <algorithm>

#include "engine/scene/template.h"

namespace Velmora::UI {

REGISTER_COMPONENT(NotificationViewController);
REGISTER_COMPONENT(NotificationContainerController);
REGISTER_COMPONENT(NotificationsViewController);

void NotificationsViewController::AddNotificationView(NotificationViewController& card) {
    // Has to happen before the new container joins the list, or it would be destroyed along with
    // the old ones.
    if (m_isDismissing) ForceImmediateDismiss();
    auto* container =
        engine::Instantiate<NotificationContainerController>(k_notificationContainerViewPath, &GetObject());
    if (!container) return;
    card.GetObject().SetParent(container->Wrapper ? container->Wrapper.Get() : &container->GetObject());
    container->Hide();
    m_activeNotifications.emplace_back(container);
    // The new card is already counted: at 0.2 s the first waits 0.2 and the third 0.6. Cards on
    // show count too, until the list is cleared.
    StartRoutine(PresentLater(container, m_staggerTime * static_cast<float>(m_activeNotifications.size())), true);
}

engine::Routine NotificationsViewController::PresentLater(Container container, float seconds) {
    co_await engine::Seconds(seconds);
    // The container may have been destroyed during the wait.
    if (container) container->Present({}, true);
}

void NotificationsViewController::DismissNotifications() {
    if (m_isDismissing || m_activeNotifications.empty()) return;
    // Cards that have not come yet need not come any more.
    StopRoutines();
    m_isDismissing = true;
    // Must follow StopRoutines, which would otherwise end this routine too.
    StartRoutine(DismissOneByOne());
}

engine::Routine NotificationsViewController::DismissOneByOne() {
    for (const Container& container : m_activeNotifications) {
        // Cards that were never presented cost no pause.
        if (!container || !container->IsVisible()) continue;
        container->Dismiss();
        co_await engine::Seconds(m_staggerTime);
    }
    // Looks at the cards themselves: whoever else touches one would take its callback away.
    co_await engine::Until([this] {
        return std::none_of(m_activeNotifications.begin(), m_activeNotifications.end(),
                            [](const Container& container) { return container && container->IsVisible(); });
    });
    RemoveCards();
}

void NotificationsViewController::ForceImmediateDismiss() {
    // Also ends DismissOneByOne, which may be halfway through the list that RemoveCards clears.
    StopRoutines();
    RemoveCards();
}

void NotificationsViewController::RemoveCards() {
    for (const Container& container : m_activeNotifications) {
        if (container) container->GetObject().Destroy();
    }
    m_activeNotifications.clear();
    m_isDismissing = false;
}

// Nothing moves in an object that is switched off, so leaving cards would never be gone.
void NotificationsViewController::OnDisabled() {
    if (m_isDismissing) ForceImmediateDismiss();
}

}  // namespace Velmora::UI
