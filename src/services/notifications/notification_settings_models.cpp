/*
 * Cleans the message lists once they are read from the settings, so that the builders meet only
 * templates with a title, a body and a channel.
 */
#include "services/notifications/notification_settings_models.h"

#include <algorithm>

namespace Velmora {

namespace {

template <class Notification>
void DropIncomplete(std::vector<Notification>& notifications) {
    std::erase_if(notifications, [](const Notification& one) { return !one.IsValid(); });
}

template <class Notification>
void TidyAndSort(std::vector<Notification>& notifications) {
    DropIncomplete(notifications);
    // Builders take the first task message that fits, so this order makes it the earliest; equal
    // times keep the order of the settings.
    std::ranges::stable_sort(notifications, {}, &Notification::TimeSpan);
}

}  // namespace

void LocalNotificationsSettingsModel::OnPostDeserialisation() {
    TidyAndSort(ProgressRetentionNotifications.TaskProgressNotifications);
    TidyAndSort(ProgressRetentionNotifications.FallbackProgressNotifications);
    TidyAndSort(GenericRetentionNotifications);
    DropIncomplete(LivesRefillNotifications);
    DropIncomplete(EnergyRefillNotifications);
}

}  // namespace Velmora
