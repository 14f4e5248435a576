/*
 * Builds the messages from the templates in the settings, when the service asks for them as the
 * player leaves. The resource builder makes at most one, timed for the refill. The progress
 * builder makes at most one about the story, plus every generic one whose time is still to come.
 * All times are handed over as local ones, since the service compares them with the local clock
 * and with the hours of the quiet times.
 */
#include "services/notifications/notification_builders.h"

#include <algorithm>

#include "analytics/session_tracker.h"
#include "core/utils/list_utils.h"
#include "story/dialogue/conversation_localisation_utils.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

LocalNotification SettingsNotificationsBuilder::Build(const BaseNotificationDataModel& model,
                                                      const DateTime& deliveryTime) const {
    using Names = DialogueSystem::ConversationLocalisationUtils;
    // Title and Body are keys, and the texts behind them may use these names, so both get the same
    // set of values.
    const LocalisationUtils::NamedValues names{
        {Names::k_playerNameKey, Names::PlainName(&m_models, NameProperty::Player)},
        {Names::k_catNameKey, Names::PlainName(&m_models, NameProperty::Cat)},
        {Names::k_dogNameKey, Names::PlainName(&m_models, NameProperty::Dog)}};
    return {.Title = LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(model.Title, names),
            .Body = LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(model.Body, names),
            .Icon = model.BigIcon,
            .Channel = model.Channel,
            .DeliveryTime = deliveryTime,
            .QuietTime = model.QuietTimeSettings,
            .Repetition = model.RepetitionSettings};
}

std::vector<LocalNotification> ResourceLocalNotificationsBuilder::BuildNotifications() {
    const auto settings = m_settings.TryGetDataModelCopy<LocalNotificationsSettingsModel>();
    const auto fullAt = m_resource.TryGetTimeOfResourcesRefill();
    // No settings, no refill time or no templates means no message; the empty list must be caught
    // before one is picked from it.
    if (!settings || !fullAt || ((*settings).*m_templates).empty()) return {};
    return {Build(ListUtils::PickRandom((*settings).*m_templates), fullAt->ToLocal())};
}

std::vector<LocalNotification> ProgressLocalNotificationsBuilder::BuildNotifications() {
    const auto settings = m_settings.TryGetDataModelCopy<LocalNotificationsSettingsModel>();
    if (!settings) return {};
    std::vector<LocalNotification> notifications;
    // The choice points into settings, so it has to be built into a message while settings is
    // still alive.
    if (const auto* progress = ChooseProgress(settings->ProgressRetentionNotifications))
        notifications.push_back(Build(*progress, TimeOf(*progress)));
    for (const TimeSpanNotificationDataModel& model : settings->GenericRetentionNotifications) {
        if (TimeOf(model) > DateTime::Now()) notifications.push_back(Build(model, TimeOf(model)));
    }
    return notifications;
}

const TimeSpanNotificationDataModel* ProgressLocalNotificationsBuilder::ChooseProgress(
    const LocalNotificationsSettingsModel::ProgressNotificationsSettingsModel& model) const {
    const DateTime now = DateTime::Now();
    // The list is sorted by time when the settings are read, so the first that fits is also the
    // earliest. One that is already past is skipped: for a visit begun at 18:00, a span of 30
    // minutes is no use to who leaves at 19:00.
    for (const ProgressNotificationDataModel& candidate : model.TaskProgressNotifications) {
        const bool isThere = candidate.CompletedTaskId.empty() || IsComplete(candidate.CompletedTaskId);
        if (isThere && !IsComplete(candidate.PendingTaskId) && TimeOf(candidate) > now) return &candidate;
    }
    std::vector<const TimeSpanNotificationDataModel*> others;
    for (const TimeSpanNotificationDataModel& candidate : model.FallbackProgressNotifications) {
        if (TimeOf(candidate) > now) others.push_back(&candidate);
    }
    return others.empty() ? nullptr : ListUtils::PickRandom(others);
}

DateTime ProgressLocalNotificationsBuilder::TimeOf(const TimeSpanNotificationDataModel& model) const {
    return m_sessions.CurrentSession().StartTime.ToLocal() + model.TimeSpan;
}

bool ProgressLocalNotificationsBuilder::IsComplete(const std::string& task) const {
    const auto* progress = m_models.TryGetForCurrentPlayer<TaskProgressModel>();
    // A player without progress, or a task without a record, counts as not complete, so a task
    // never begun can still be the pending one.
    const TaskStateModel* state = progress ? progress->Tasks.TryGet(task) : nullptr;
    return state && state->State == TaskState::Complete;
}

}  // namespace Velmora
