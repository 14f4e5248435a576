#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "services/consent/gdpr_service.h"
#include "services/notifications/local_notification_service.h"

namespace Velmora {

// Sets the messages up as the settings say, and lets them come only to a player who has asked for them.
class LocalNotificationServiceInitialiser : public engine::Tracked {
public:
    LocalNotificationServiceInitialiser(LocalNotificationService& service, GlobalRemoteSettingsProvider& settings,
                                        GdprService& consents);

    // Takes the settings as they are now, and again whenever they change.
    void Init();

    // Whether the player has a say: not while the operators have switched them off for everybody.
    bool CanBeAllowed() const { return m_areOffered; }
    bool AreAllowed() const { return m_consents.GetPushNotificationsConsentGiven(); }
    // Who allows them sees at once what they look like.
    void Allow(bool areAllowed);

private:
    LocalNotificationService& m_service;
    GlobalRemoteSettingsProvider& m_settings;
    GdprService& m_consents;
    bool m_areOffered = false;
};

}  // namespace Velmora
