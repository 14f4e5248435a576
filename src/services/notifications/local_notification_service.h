#pragma once

#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "services/notifications/local_notification.h"
#include "services/notifications/quiet_time_bucket.h"

namespace Velmora {

// Reminds a player who is away. When he turns to something else, it asks its builders what there is to say, and lets
// the desktop say it at its time: not in quiet times, and never too much at once. When he comes back, all of it is off.
class LocalNotificationService : public engine::Tracked {
public:
    explicit LocalNotificationService(ILocalNotificationPlatform& platform) : m_platform(platform) { OnForeground(); }

    void AddFactory(INotificationBuilder& builder) { m_notificationBuilders.push_back(&builder); }
    ILocalNotificationPlatform& Platform() const { return m_platform; }

    bool Enable = true;
    bool PrintDebug = false;  // the log tells what becomes of each message
    TimeSpan MinTimeFromAppBackground{0};
    TimeSpan MinTimeBetweenNotifications{0};
    std::vector<QuietTimeBucketSettings> QuietTimeBuckets;  // of several that fit, the last counts

    void OnApplicationFocus(bool hasFocus) { hasFocus ? OnForeground() : OnBackground(); }
    void OnForeground();
    void OnBackground();

private:
    using Notifications = std::vector<LocalNotification>;

    Notifications Gather() const;
    Notifications FilterQuietTimes(Notifications notifications) const;
    Notifications Postpone(Notifications waiting, const QuietTimeBucketSettings& bucket) const;
    Notifications CleanUp(Notifications notifications) const;
    void Trace(std::string_view what, const LocalNotification& notification) const;

    ILocalNotificationPlatform& m_platform;
    std::vector<INotificationBuilder*> m_notificationBuilders;
};

}  // namespace Velmora
