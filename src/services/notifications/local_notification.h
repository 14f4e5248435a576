#pragma once

#include <string>
#include <vector>

#include "core/utils/date_time.h"

namespace Velmora {

// What a message does when its time lies in a quiet one.
struct QuietTimeNotificationSettings {
    bool IgnoreQuietTime = false;
    bool TryToPostpone = false;  // it comes at the end of the quiet time instead of never
    int QueuePriority = 0;       // of messages that come too close together, the highest stays
    DESCRIBE(QuietTimeNotificationSettings, (), IgnoreQuietTime, TryToPostpone, QueuePriority)
};

// Copies that follow a message.
struct RepeatingNotificationSettings {
    TimeSpan RepeatInterval{0};
    int RepetitionCount = 0;
    DESCRIBE(RepeatingNotificationSettings, (), RepeatInterval, RepetitionCount)
};

// A message for a player who is away, in the words that he will read.
struct LocalNotification {
    std::string Title;
    std::string Body;
    std::string Icon;
    std::string Channel;
    DateTime DeliveryTime;  // local
    QuietTimeNotificationSettings QuietTime;
    RepeatingNotificationSettings Repetition;
};

// Knows what there is to say when the player goes.
class INotificationBuilder {
public:
    virtual ~INotificationBuilder() = default;
    virtual std::vector<LocalNotification> BuildNotifications() = 0;
};

enum class NotificationStyle { None = 0, NoSound = 2, Default = 3, Popup = 4 };
DESCRIBE_ENUM(NotificationStyle, None, NoSound, Default, Popup)

// A kind of messages, and how much notice they want; those of style None are kept back.
struct NotificationChannel {
    std::string Id;
    NotificationStyle Style = NotificationStyle::None;
    bool IsValid() const { return !Id.empty(); }
    DESCRIBE(NotificationChannel, (), Id, Style)
};

// Who brings messages to the player.
class ILocalNotificationPlatform {
public:
    virtual ~ILocalNotificationPlatform() = default;
    virtual void SetNotificationChannels(std::vector<NotificationChannel> channels) = 0;
    virtual void ScheduleNotification(const LocalNotification& notification) = 0;
    virtual void CancelAllScheduledNotifications() = 0;
    virtual void DismissAllDisplayedNotifications() = 0;
};

}  // namespace Velmora
