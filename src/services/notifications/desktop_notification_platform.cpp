/*
 * Holds scheduled messages until they are due and shows them on the desktop while the game runs.
 * Update takes out the due ones; on quitting, LeaveBehind hands the remaining ones to the desktop
 * with their times. Channels must be set before messages are scheduled, because a message of an
 * unknown channel is dropped with a warning.
 */
#include "services/notifications/desktop_notification_platform.h"

#include <algorithm>

#include "core/lifecycle/app_lifecycle.h"
#include "core/utils/build_info.h"
#include "core/utils/log_utils.h"
#include "engine/platform/desktop.h"

namespace Velmora {

DesktopNotificationPlatform::DesktopNotificationPlatform()
    : m_notices("Tern Bay", BuildManager::Data().ApplicationIdentifier) {
    Core::AppLifecycle::AppLifecycle::GetInstance().OnApplicationWillQuit.Add(
        this, &DesktopNotificationPlatform::LeaveBehind);
    if (engine::Desktop::HasScreen()) m_notices.TakeBack();
}

void DesktopNotificationPlatform::ScheduleNotification(const LocalNotification& notification) {
    const auto channel = std::ranges::find(m_channels, notification.Channel, &NotificationChannel::Id);
    if (channel == m_channels.end())
        LogUtils::WarningLog(fmt::format("The channel '{}' has not been registered yet!", notification.Channel));
    else if (channel->Style != NotificationStyle::None) m_scheduled.push_back(notification);
}

engine::DesktopNotice DesktopNotificationPlatform::NoticeOf(const LocalNotification& notification) const {
    // Looked up again when the notice is made, because the channels can be replaced after
    // scheduling. If the channel is gone by then, the notice is not silent.
    const auto channel = std::ranges::find(m_channels, notification.Channel, &NotificationChannel::Id);
    const bool isSilent = channel != m_channels.end() && channel->Style == NotificationStyle::NoSound;
    return {notification.Title, notification.Body, notification.Icon, isSilent};
}

void DesktopNotificationPlatform::Update() {
    if (m_scheduled.empty()) return;
    // The time is read once, so that one pass measures the messages against the same moment.
    std::erase_if(m_scheduled, [this, now = DateTime::Now()](const LocalNotification& notification) {
        if (notification.DeliveryTime > now) return false;
        if (engine::Desktop::HasScreen()) m_notices.Show(NoticeOf(notification));
        // Due messages go even when there is no screen to show them on, so they do not pile up.
        return true;
    });
}

void DesktopNotificationPlatform::LeaveBehind() {
    std::vector<engine::DesktopNotices::Timed> notices;
    for (const LocalNotification& notification : m_scheduled) {
        // Delivery times are local, while the desktop is given system clock times. The remaining
        // wait carries over: a message due in 90 minutes gets the system's now plus 90 minutes.
        const TimeSpan wait = notification.DeliveryTime - DateTime::Now();
        notices.push_back(
            {std::chrono::system_clock::now() + std::chrono::duration_cast<std::chrono::system_clock::duration>(wait),
             NoticeOf(notification)});
    }
    if (!notices.empty() && engine::Desktop::HasScreen()) m_notices.LeaveBehind(notices);
}

}  // namespace Velmora
