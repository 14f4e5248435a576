/*
 * Declares the builders that tell the service what to say to an absent player. The common base
 * enters each with the service and turns a template into a message; the derived classes decide
 * which templates to use and when they are due. Lives and energy differ only in the resource and
 * the list of templates they pass to their shared parent. The progress builder counts from the
 * start of the visit instead.
 */
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "services/notifications/local_notification_service.h"
#include "services/notifications/notification_settings_models.h"

namespace Velmora {

// A reference is all that is needed here, so the name will do.
class SessionTracker;

// Makes messages of what the settings list.
class SettingsNotificationsBuilder : public INotificationBuilder {
protected:
    // The service keeps a bare pointer to the builder and offers no way to remove it, so a builder
    // has to live for as long as the service may gather. Only the address is taken here: the
    // derived part does not exist yet, and nothing may be built until it does.
    SettingsNotificationsBuilder(LocalNotificationService& service, const GlobalRemoteSettingsProvider& settings,
                                 GameDataModelProvider& models)
        : m_settings(settings), m_models(models) {
        service.AddFactory(*this);
    }
    // In the player's language, with the names that he gave.
    LocalNotification Build(const BaseNotificationDataModel& model, const DateTime& deliveryTime) const;

    // Read afresh at each gathering, so changed settings count from the next time the player
    // leaves.
    const GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_models;
};

// Says that something has come back in full.
class ResourceLocalNotificationsBuilder : public SettingsNotificationsBuilder {
public:
    using Templates = std::vector<BaseNotificationDataModel>;
    // The last argument is a pointer to a member: it names a list inside the settings model, not
    // the list itself, and is applied to whatever settings are current when messages are built.
    ResourceLocalNotificationsBuilder(LocalNotificationService& service, const GlobalRemoteSettingsProvider& settings,
                                      GameDataModelProvider& models, CumulativeResourceController& resource,
                                      Templates LocalNotificationsSettingsModel::*templates)
        : SettingsNotificationsBuilder(service, settings, models), m_resource(resource), m_templates(templates) {}

    std::vector<LocalNotification> BuildNotifications() override;

private:
    // Asked for the time at which it will be full; while it gives none, there is nothing to
    // announce.
    CumulativeResourceController& m_resource;
    Templates LocalNotificationsSettingsModel::*m_templates;
};

class LivesLocalNotificationsBuilder : public ResourceLocalNotificationsBuilder {
public:
    LivesLocalNotificationsBuilder(LocalNotificationService& service, const GlobalRemoteSettingsProvider& settings,
                                   GameDataModelProvider& models, PlayerLivesController& lives)
        : ResourceLocalNotificationsBuilder(service, settings, models, lives,
                                            &LocalNotificationsSettingsModel::LivesRefillNotifications) {}
};

class EnergyLocalNotificationsBuilder : public ResourceLocalNotificationsBuilder {
public:
    EnergyLocalNotificationsBuilder(LocalNotificationService& service, const GlobalRemoteSettingsProvider& settings,
                                    GameDataModelProvider& models, EnergyController& energy)
        : ResourceLocalNotificationsBuilder(service, settings, models, energy,
                                            &LocalNotificationsSettingsModel::EnergyRefillNotifications) {}
};

// Reminds a player who stays away: of what he was about to do in the story, and that he is missed.
class ProgressLocalNotificationsBuilder : public SettingsNotificationsBuilder {
public:
    ProgressLocalNotificationsBuilder(LocalNotificationService& service, const GlobalRemoteSettingsProvider& settings,
                                      GameDataModelProvider& models, const SessionTracker& sessions)
        : SettingsNotificationsBuilder(service, settings, models), m_sessions(sessions) {}

    std::vector<LocalNotification> BuildNotifications() override;

private:
    // Returns a pointer into the given model, or null if nothing is still to come. The caller must
    // keep the model alive while using it.
    const TimeSpanNotificationDataModel* ChooseProgress(
        const LocalNotificationsSettingsModel::ProgressNotificationsSettingsModel& model) const;
    // When the visit began, in local time, and that much later.
    DateTime TimeOf(const TimeSpanNotificationDataModel& model) const;
    bool IsComplete(const std::string& task) const;

    // Gives the start of the current visit, from which all the spans are counted.
    const SessionTracker& m_sessions;
};

}  // namespace Velmora
