/*
 * Turns what the builders have to say into messages for the platform while the player is away, and
 * calls them off when he returns. On leaving, the list goes through Gather, then FilterQuietTimes,
 * which hands those that can wait to Postpone, then CleanUp, and what is left is scheduled. Quiet
 * times come before CleanUp because they move delivery times, and the gaps must be judged by the
 * final ones.
 */
#include "services/notifications/local_notification_service.h"

#include <algorithm>
#include <map>

#include "core/utils/log_utils.h"

namespace Velmora {

void LocalNotificationService::OnForeground() {
    m_platform.DismissAllDisplayedNotifications();
    m_platform.CancelAllScheduledNotifications();
}

void LocalNotificationService::OnBackground() {
    if (!Enable) return;
    LogUtils::Tell("reminding the player", [this] {
        for (const LocalNotification& notification : CleanUp(FilterQuietTimes(Gather()))) {
            Trace("Scheduled", notification);
            m_platform.ScheduleNotification(notification);
        }
    });
}

LocalNotificationService::Notifications LocalNotificationService::Gather() const {
    Notifications all;
    for (INotificationBuilder* builder : m_notificationBuilders) {
        for (const LocalNotification& built : builder->BuildNotifications()) {
            Trace("Gathered", built);
            all.push_back(built);
            if (built.Repetition.RepeatInterval <= TimeSpan(0)) continue;
            // The repeats come on top of the original: a message at 10:00 with an interval of one
            // day and a count of 3 gives four entries, the last at 10:00 three days later. The
            // factor i is needed because every copy starts from the first time.
            for (int i = 1; i <= built.Repetition.RepetitionCount; ++i) {
                all.push_back(built);
                all.back().DeliveryTime += built.Repetition.RepeatInterval * i;
            }
        }
    }
    return all;
}

// Those that fall into a quiet time wait for its end, or are dropped.
LocalNotificationService::Notifications LocalNotificationService::FilterQuietTimes(Notifications notifications) const {
    Notifications staying;
    std::map<std::size_t, Notifications> waiting;  // by the quiet time
    for (const LocalNotification& notification : notifications) {
        // The search runs backwards, so the distance to rend, less one, is the index in the list:
        // with three entries, a match on the last gives 3 - 1 = 2.
        const auto bucket = std::find_if(
            QuietTimeBuckets.rbegin(), QuietTimeBuckets.rend(),
            [&](const auto& candidate) { return candidate.DoesTimeMatchQuietTime(notification.DeliveryTime); });
        if (bucket == QuietTimeBuckets.rend() || notification.QuietTime.IgnoreQuietTime)
            staying.push_back(notification);
        else if (notification.QuietTime.TryToPostpone)
            waiting[static_cast<std::size_t>(QuietTimeBuckets.rend() - bucket) - 1].push_back(notification);
        else Trace("Dropped in a quiet time", notification);
    }
    for (auto& [bucket, those] : waiting) {
        for (const LocalNotification& notification : Postpone(std::move(those), QuietTimeBuckets[bucket]))
            staying.push_back(notification);
    }
    return staying;
}

// The most important first, and only so many.
LocalNotificationService::Notifications LocalNotificationService::Postpone(
    Notifications waiting, const QuietTimeBucketSettings& bucket) const {
    std::ranges::stable_sort(waiting, std::greater(), [](const auto& one) { return one.QuietTime.QueuePriority; });
    // A negative size counts as 0 and drops all that wait. Cast as it is, it would become a huge
    // number and let them all through.
    const auto room = static_cast<std::size_t>(std::max(bucket.PostponementQueueMaxSize, 0));
    waiting.resize(std::min(waiting.size(), room));
    const TimeSpan cooldown = std::chrono::seconds(bucket.PostponementCooldownInSeconds);
    for (std::size_t i = 0; i < waiting.size(); ++i) {
        // With an end at 08:00 and a cooldown of 60 seconds, three messages of one night come at
        // 08:00, 08:01 and 08:02.
        waiting[i].DeliveryTime = bucket.EndAfter(waiting[i].DeliveryTime) + cooldown * static_cast<std::int64_t>(i);
        Trace("Postponed", waiting[i]);
    }
    return waiting;
}

// Of those that come too close to one another, the most important stays; of equals, the first.
LocalNotificationService::Notifications LocalNotificationService::CleanUp(Notifications notifications) const {
    const DateTime earliest = DateTime::Now() + MinTimeFromAppBackground;
    std::erase_if(notifications, [&](const LocalNotification& one) {
        if (one.DeliveryTime >= earliest) return false;
        Trace("Too early", one);
        return true;
    });
    // The loop below looks only at the last one kept, which is enough only when the list is in
    // order of time.
    std::ranges::stable_sort(notifications, {}, &LocalNotification::DeliveryTime);
    Notifications kept;
    for (const LocalNotification& next : notifications) {
        const bool isTooClose =
            !kept.empty() && next.DeliveryTime - kept.back().DeliveryTime < MinTimeBetweenNotifications;
        const bool isMoreImportant = isTooClose && next.QuietTime.QueuePriority > kept.back().QuietTime.QueuePriority;
        if (isTooClose) Trace("Too close to another", isMoreImportant ? kept.back() : next);
        // The newcomer is never earlier than the one it replaces, so the gap to the message before
        // cannot shrink. With a minimum of 30 minutes, 10:00 at priority 1 gives way to 10:20 at
        // priority 2, and 10:40 at priority 1 is then too close and goes.
        if (isMoreImportant) kept.back() = next;
        else if (!isTooClose) kept.push_back(next);
    }
    return kept;
}

void LocalNotificationService::Trace(std::string_view what, const LocalNotification& notification) const {
    if (!PrintDebug) return;
    LogUtils::DebugLog(fmt::format("{}: {} - {} {} - Priority {}", what, notification.Title,
                                   engine::EnumName(static_cast<DayOfWeek>(notification.DeliveryTime.DayOfWeek())),
                                   notification.DeliveryTime.ToText(), notification.QuietTime.QueuePriority));
}

}  // namespace Velmora
