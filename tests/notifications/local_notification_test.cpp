/*
 * Checks when local notifications are really delivered, and how the settings for them are tidied.
 * One fake object supplies the wanted notifications and also acts as the platform that records
 * what gets scheduled. A test fills in its wishes and the service's rules first and then lets the
 * application lose focus, which is the moment the schedule is made. The expected lists are
 * ordered, so they check the sequence as well as the times.
 */
#include <gmock/gmock.h>

#include "services/notifications/local_notification_service.h"
#include "services/notifications/notification_settings_models.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// 16 May 2031 is a Friday.
DateTime Friday(int hour, int minute = 0) { return {2031, 5, 16, hour, minute}; }
DateTime Saturday(int hour, int minute = 0) { return {2031, 5, 17, hour, minute}; }

struct Reminders : INotificationBuilder, ILocalNotificationPlatform {
    std::vector<LocalNotification> BuildNotifications() override { return wanted; }
    void SetNotificationChannels(std::vector<NotificationChannel>) override {}
    void ScheduleNotification(const LocalNotification& notification) override {
        // Eight characters from the ninth on leave day, hour and minute, such as 16T08:00; year
        // and month are not compared.
        scheduled.push_back(notification.Title + " " + notification.DeliveryTime.ToText().substr(8, 8));
    }
    void CancelAllScheduledNotifications() override { scheduled.clear(); }
    void DismissAllDisplayedNotifications() override {}

    void Want(const char* title, DateTime time, int priority = 0, bool canWait = true) {
        wanted.push_back({.Title = title, .DeliveryTime = time, .QuietTime = {false, canWait, priority}});
    }
    std::vector<LocalNotification> wanted;
    std::vector<std::string> scheduled;  // "title day"T"hour:minute"
};

struct LocalNotificationTest : testing::Test {
    // The service keeps to the same object for both roles; it is declared after the reminders
    // because it is built with a reference to them.
    LocalNotificationTest() { service.AddFactory(reminders); }
    const std::vector<std::string>& Leave() {
        service.OnApplicationFocus(false);
        return reminders.scheduled;
    }
    static QuietTimeBucketSettings FridayNight(int room, int cooldown = 0) {
        using namespace std::chrono_literals;
        // The hours run past midnight, but the day is that of the message. On Friday both 03:00
        // and 23:30 are quiet and wait for the next 08:00, while Saturday 03:00 is not touched.
        return {DayOfWeek::Friday, DayOfWeek::Friday, 22h, 8h, room, cooldown, "Night", true};
    }

    Reminders reminders;
    LocalNotificationService service{reminders};
};

TEST_F(LocalNotificationTest, WaitForTheEndOfAQuietTime) {
    service.QuietTimeBuckets = {FridayNight(9)};
    reminders.Want("late", Friday(23, 30));
    reminders.Want("early", Friday(3));
    reminders.Want("day", Friday(12));
    reminders.Want("morning after", Saturday(3));  // the day of the message counts
    reminders.Want("never", Friday(23), 0, false);
    reminders.Want("urgent", Friday(23));
    reminders.wanted.back().QuietTime.IgnoreQuietTime = true;
    EXPECT_THAT(Leave(), ElementsAre("early 16T08:00", "day 16T12:00", "urgent 16T23:00", "morning after 17T03:00",
                                     "late 17T08:00"));
    // Coming back to the application clears the schedule; with the service disabled, leaving again
    // adds nothing.
    service.OnApplicationFocus(true);
    EXPECT_TRUE(reminders.scheduled.empty());
    service.Enable = false;
    EXPECT_TRUE(Leave().empty());
}

TEST_F(LocalNotificationTest, OnlyTheMostImportantFindRoomAfterIt) {
    // With no room at all, this bucket alone would let none of the three through.
    QuietTimeBucketSettings everyDay = FridayNight(0);
    everyDay.EndDayOfWeek = DayOfWeek::Sunday;                   // over the week's end
    service.QuietTimeBuckets = {everyDay, FridayNight(2, 600)};  // the last one that fits counts
    reminders.Want("least", Friday(23), 1);
    reminders.Want("most", Friday(23), 5);
    reminders.Want("more", Friday(23), 3);
    // The two places go to priorities 5 and 3, and 1 is dropped. The cooldown of 600 seconds puts
    // the second ten minutes after the first.
    EXPECT_THAT(Leave(), ElementsAre("most 17T08:00", "more 17T08:10"));
}

TEST_F(LocalNotificationTest, KeepTheirDistance) {
    using namespace std::chrono_literals;
    service.MinTimeBetweenNotifications = 1h;
    reminders.Want("first", Friday(10), 1);
    reminders.Want("second", Friday(10, 20), 1);
    // Within an hour of both others and more important than either, so it alone is kept.
    reminders.Want("third", Friday(10, 40), 2);
    reminders.Want("past", DateTime(1999, 1, 1));
    // The repeats, a day apart, are long past as well, so none is scheduled.
    reminders.wanted.back().Repetition = {std::chrono::days(1), 3};
    reminders.Want("again", Friday(14));
    // One repetition means two deliveries, the second a day after the first.
    reminders.wanted.back().Repetition = {24h, 1};
    EXPECT_THAT(Leave(), ElementsAre("third 16T10:40", "again 16T14:00", "again 17T14:00"));
}

TEST(LocalNotificationsSettings, DropWhatIsIncompleteAndSortByTime) {
    using namespace std::chrono_literals;
    TimeSpanNotificationDataModel complete;
    complete.Title = complete.Body = complete.Channel = "x";
    complete.TimeSpan = 48h;
    TimeSpanNotificationDataModel sooner = complete, silent = complete;
    sooner.TimeSpan = 24h;
    silent.Channel = "";
    LocalNotificationsSettingsModel model;
    // The later one stands first, so the order checked below can only come from sorting.
    model.GenericRetentionNotifications = {complete, silent, sooner};
    model.OnPostDeserialisation();
    ASSERT_EQ(model.GenericRetentionNotifications.size(), 2u);
    EXPECT_EQ(model.GenericRetentionNotifications.front().TimeSpan, 24h);
}

}  // namespace
}  // namespace Velmora
