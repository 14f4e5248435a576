/*
 * Puts the notification services into the project's container and keeps the message service in
 * step with the remote settings and the player's consent. The service starts switched off. Init,
 * called at a step of the startup work and again on each settings update, copies the limits over
 * and switches it on if both operators and player agree. Focus changes go straight to the service,
 * so its fields are all that decides what happens when the player leaves.
 */
#include "services/notifications/local_notification_service_initialiser.h"

#include "analytics/session_tracker.h"
#include "core/lifecycle/app_lifecycle.h"
#include "core/utils/startup_work.h"
#include "engine/scene/scene.h"
#include "services/notifications/desktop_notification_platform.h"
#include "services/notifications/notification_builders.h"
#include "services/notifications/notification_settings_models.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

namespace {

void BindNotifications(engine::Container& container) {
    container.Single<DesktopNotificationPlatform>().As<ILocalNotificationPlatform>().AtStart();
    container.Single<LocalNotificationService>();
    container.Single<LocalNotificationServiceInitialiser>();
    // The builders enter themselves with the service in their constructors, so they have to exist
    // before the player first leaves.
    container.Single<ProgressLocalNotificationsBuilder>().AtStart();
    container.Single<LivesLocalNotificationsBuilder>().AtStart();
    container.Single<EnergyLocalNotificationsBuilder>().AtStart();
    container.Get<StartupWork>().CallAt("SetSavedPreferences",
                                        [&container] { container.Get<LocalNotificationServiceInitialiser>().Init(); });
}
REGISTER_INSTALLER(Project, BindNotifications);

}  // namespace

LocalNotificationServiceInitialiser::LocalNotificationServiceInitialiser(LocalNotificationService& service,
                                                                         GlobalRemoteSettingsProvider& settings,
                                                                         GdprService& consents)
    : m_service(service), m_settings(settings), m_consents(consents) {
    // Whoever leaves before the start is over has nothing to be reminded of.
    m_service.Enable = false;
    settings.OnRemoteSettingsUpdated.Add(this, &LocalNotificationServiceInitialiser::Init);
    Core::AppLifecycle::AppLifecycle::GetInstance().OnApplicationFocusStateChanged.Add(
        &service, &LocalNotificationService::OnApplicationFocus);
}

void LocalNotificationServiceInitialiser::Init() {
    const auto settings = m_settings.TryGetDataModelCopy<LocalNotificationServiceSettingsModel>();
    // Without settings all stays as it was: off if none have ever come, otherwise as the last ones
    // said.
    if (!settings) return;
    m_areOffered = settings->Enable;
    // The operators' switch is kept apart from the result, so that Allow can combine it with a new
    // answer without reading the consent back.
    m_service.Enable = m_areOffered && AreAllowed();
    m_service.PrintDebug = settings->DebugPrints;
    m_service.MinTimeBetweenNotifications = settings->MinTimeBetweenNotifications;
    m_service.MinTimeFromAppBackground = settings->MinTimeFromAppBackground;
    m_service.QuietTimeBuckets = settings->QuietTimeBuckets;
    // A bucket without a name is left out. The order of the rest is kept, which matters because
    // the service prefers the last that fits.
    std::erase_if(m_service.QuietTimeBuckets, [](const auto& bucket) { return !bucket.IsValid(); });
    std::erase_if(settings->NotificationChannels, [](const auto& channel) { return !channel.IsValid(); });
    m_service.Platform().SetNotificationChannels(settings->NotificationChannels);
}

void LocalNotificationServiceInitialiser::Allow(bool areAllowed) {
    m_consents.SetConsent(ConsentCategory::PUSH_NOTIFICATIONS, areAllowed ? ConsentType::Given : ConsentType::Denied);
    m_service.Enable = m_areOffered && areAllowed;
    const auto settings = m_settings.TryGetDataModelCopy<LocalNotificationServiceSettingsModel>();
    // No sample is shown after a refusal, while the operators have messages switched off, or when
    // there is no channel to send it through.
    if (!m_service.Enable || !settings || settings->NotificationChannels.empty()) return;
    // This goes to the platform directly, past quiet times and the minimum time from leaving,
    // because the player is present and has just asked for it.
    m_service.Platform().ScheduleNotification({.Title = LocalisationUtils::GetLocalisedTextFromKey("T[MESSAGES_ON]"),
                                               .Body = LocalisationUtils::GetLocalisedTextFromKey("I[MESSAGES_ON]"),
                                               .Icon = "applications-games",
                                               .Channel = settings->NotificationChannels.front().Id,
                                               .DeliveryTime = DateTime::Now()});
}

}  // namespace Velmora
