#pragma once

#include <vector>

#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/platform/desktop_notices.h"
#include "services/notifications/local_notification.h"

namespace Velmora {

// Brings messages to the player's desktop: by itself as long as the game runs behind other windows, and by the
// desktop's own timers after it was closed.
class DesktopNotificationPlatform : public ILocalNotificationPlatform,
                                    public engine::IUpdatable,
                                    public engine::Tracked {
public:
    DesktopNotificationPlatform();

    void SetNotificationChannels(std::vector<NotificationChannel> channels) override {
        m_channels = std::move(channels);
    }
    void ScheduleNotification(const LocalNotification& notification) override;
    void CancelAllScheduledNotifications() override { m_scheduled.clear(); }
    void DismissAllDisplayedNotifications() override { m_notices.CloseShown(); }

    const std::vector<LocalNotification>& Scheduled() const { return m_scheduled; }
    // Shows those whose time has come.
    void Update() override;

private:
    engine::DesktopNotice NoticeOf(const LocalNotification& notification) const;
    void LeaveBehind();

    engine::DesktopNotices m_notices;
    std::vector<NotificationChannel> m_channels;
    std::vector<LocalNotification> m_scheduled;
};

}  // namespace Velmora
