#pragma once

#include <vector>

#include "ui/animated/ui_animated_game_component.h"

namespace Velmora::UI {

// Base of the cards that tell news: a new task, a new clue.
class NotificationViewController : public engine::Component {
    DESCRIBE(NotificationViewController, (engine::Component))
};

// The frame around a card, which brings it in and takes it away.
class NotificationContainerController : public UIAnimatedGameComponent {
public:
    engine::Ref<engine::Object> Wrapper;  // where the card goes
    DESCRIBE(NotificationContainerController, (UIAnimatedGameComponent), Wrapper)
};

// Shows cards one after another below its object, and sends them off in the same order when the player has read them.
class NotificationsViewController : public engine::Component {
public:
    static constexpr const char* k_notificationContainerViewPath = "Prefabs/UI/Notifications/NotificationContainerView";

    // A card that comes while the old ones leave takes their place at once.
    void AddNotificationView(NotificationViewController& card);
    void DismissNotifications();
    void OnTapped() { DismissNotifications(); }
    void OnSkipPressed() { DismissNotifications(); }
    void ForceImmediateDismiss();

protected:
    void OnDisabled() override;

private:
    using Container = engine::Ref<NotificationContainerController>;
    static engine::Routine PresentLater(Container container, float seconds);
    engine::Routine DismissOneByOne();
    void RemoveCards();

    float m_staggerTime = 0.2f;
    std::vector<Container> m_activeNotifications;  // in order of arrival
    bool m_isDismissing = false;
    DESCRIBE(NotificationsViewController, (engine::Component), m_staggerTime, DismissNotifications, OnTapped,
             OnSkipPressed, ForceImmediateDismiss)
};

}  // namespace Velmora::UI
