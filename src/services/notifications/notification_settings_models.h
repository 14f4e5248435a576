#pragma once

#include <string>
#include <vector>

#include "core/persistence/json/value_converters.h"
#include "core/persistence/settings/game_settings_data_model.h"
#include "services/notifications/local_notification.h"
#include "services/notifications/quiet_time_bucket.h"

namespace Velmora {

// Whether messages come at all, how close together, and when they leave the player alone.
struct LocalNotificationServiceSettingsModel : SettingsModel<LocalNotificationServiceSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.local-notification-service-settings-model.v1";

    TimeSpan MinTimeFromAppBackground{0};  // for who only looks at something else for a moment
    TimeSpan MinTimeBetweenNotifications{0};
    bool Enable = false;
    bool DebugPrints = false;
    std::vector<QuietTimeBucketSettings> QuietTimeBuckets;
    std::vector<NotificationChannel> NotificationChannels;

    DESCRIBE(LocalNotificationServiceSettingsModel, (GameSettingsDataModel), MinTimeFromAppBackground,
             MinTimeBetweenNotifications, Enable, DebugPrints, QuietTimeBuckets, NotificationChannels)
};

// What a message says: keys of texts, which may name {{PlayerName}}, {{CatName}} and {{DogName}}.
struct BaseNotificationDataModel {
    std::string Title;
    std::string Body;
    std::string BigIcon;
    std::string Channel;
    QuietTimeNotificationSettings QuietTimeSettings;
    RepeatingNotificationSettings RepetitionSettings;

    bool IsValid() const { return !Title.empty() && !Body.empty() && !Channel.empty(); }
    DESCRIBE(BaseNotificationDataModel, (), Title, Body, BigIcon, Channel, QuietTimeSettings, RepetitionSettings)
};

struct TimeSpanNotificationDataModel : BaseNotificationDataModel {
    Velmora::TimeSpan TimeSpan{0};  // since the player's visit began
    DESCRIBE(TimeSpanNotificationDataModel, (BaseNotificationDataModel), TimeSpan)
};

// Only for who stands there in the story; an empty name asks for nothing.
struct ProgressNotificationDataModel : TimeSpanNotificationDataModel {
    std::string CompletedTaskId;
    std::string PendingTaskId;
    DESCRIBE(ProgressNotificationDataModel, (TimeSpanNotificationDataModel), CompletedTaskId, PendingTaskId)
};

// All messages there are.
struct LocalNotificationsSettingsModel : SettingsModel<LocalNotificationsSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.local-notifications-settings-model.v2";

    struct ProgressNotificationsSettingsModel {
        std::vector<ProgressNotificationDataModel> TaskProgressNotifications;      // the first that fits
        std::vector<TimeSpanNotificationDataModel> FallbackProgressNotifications;  // any of them when none does
        DESCRIBE(ProgressNotificationsSettingsModel, (), TaskProgressNotifications, FallbackProgressNotifications)
    };
    ProgressNotificationsSettingsModel ProgressRetentionNotifications;
    std::vector<TimeSpanNotificationDataModel> GenericRetentionNotifications;  // all of them
    std::vector<BaseNotificationDataModel> LivesRefillNotifications;           // any of them
    std::vector<BaseNotificationDataModel> EnergyRefillNotifications;

    // Drops what is incomplete, and puts those with a time of their own in its order.
    void OnPostDeserialisation() override;
    DESCRIBE(LocalNotificationsSettingsModel, (GameSettingsDataModel), ProgressRetentionNotifications,
             GenericRetentionNotifications, LivesRefillNotifications, EnergyRefillNotifications)
};

}  // namespace Velmora
