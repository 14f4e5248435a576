/*
 * Checks the messages that come and go over the game: stacked notification cards, toasts and
 * buttons that call for attention. Time is moved on with Play between calls, and what was shown or
 * reported is gathered into a short string, so one comparison covers both content and order.
 * Several checks come straight after a call, with no time played, because that effect must be
 * immediate.
 */
#include "engine/base/resources.h"
#include "ui/notifications/call_to_action.h"
#include "ui/notifications/notifications_view_controller.h"
#include "ui/notifications/toast_view_controller.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

struct Notifications : UIFixture {
    Notifications()
        : news(*Make(R"({"NotificationsViewController": {"staggerTime": 0.3}})").Get<NotificationsViewController>()) {}
    void Add(int count) {
        for (int i = 0; i < count; ++i) {
            news.AddNotificationView(*Make(R"({"NotificationViewController": {}})").Get<NotificationViewController>());
        }
    }
    // One letter for each card: there, leaving, or not seen.
    std::string Cards() const {
        std::string cards;
        for (const engine::Object* child : news.GetObject().Children()) {
            const auto* card = child->Get<UIAnimatedGameComponent>();
            // IsActive is asked first, since a leaving card is no longer active but still visible.
            // A removed card is no child any more, so an empty string means that none are left.
            cards += card->IsActive() ? 'T' : card->IsVisible() ? 'l' : '-';
        }
        return cards;
    }
    NotificationsViewController& news;
};

TEST_F(Notifications, ComeAndGoOneAfterAnother) {
    Add(3);
    EXPECT_EQ(Cards(), "---");
    Play(1.45);
    EXPECT_EQ(Cards(), "TTT");
    // Two taps at the same moment send away only the first card. The next follows after the 0.3 s
    // stagger, so at 0.35 s the second is leaving and the third still stands.
    news.OnTapped();
    news.OnTapped();
    EXPECT_EQ(Cards(), "lTT");
    Play(0.35);
    EXPECT_EQ(Cards(), "-lT");
    Play(1);
    EXPECT_EQ(Cards(), "");
}

TEST_F(Notifications, LeaveAtOnceWhenTappedEarlyOrReplaced) {
    Add(3);
    Play(0.4);  // one is coming
    news.OnTapped();
    Play(0.6);
    EXPECT_EQ(Cards(), "");
    Play(1);
    EXPECT_EQ(Cards(), "") << "a card came after all were sent away";

    Add(2);
    Play(1.2);
    news.OnTapped();
    // A new card does not wait for the old ones to finish leaving: they are removed at once, and
    // the single '-' is the newcomer.
    Add(1);
    EXPECT_EQ(Cards(), "-");
    Play(0.8);
    EXPECT_EQ(Cards(), "T");
    news.OnTapped();
    news.GetObject().SetActive(false);
    news.GetObject().SetActive(true);
    EXPECT_EQ(Cards(), "");
}

TEST_F(Notifications, ToastsSayAllTheirMessagesAndGo) {
    const auto settings = engine::Resources::Record<ToastViewFactory::Settings>(ToastViewFactory::Settings::k_path);
    ToastViewController* toast = ToastViewFactory(*settings).LaunchOutOfMoves(*canvas);
    ASSERT_TRUE(toast);
    // The toast destroys itself when it is done, so the raw pointer must not be used after
    // Play(6). The Ref turns empty instead and proves that it went.
    const engine::Ref<ToastViewController> watched = toast;
    const engine::Ref<LocalisedText> text = toast->GetObject().GetInChildren<LocalisedText>();
    std::string said;
    bool isFinished = false;
    toast->onToastPresentedDelegate = [&] { said += text->GetLabel()->Text() + ". "; };
    toast->onCeremonyFinishedDelegate = [&] { isFinished = true; };
    Play(6);
    EXPECT_EQ(said, "No more moves. Shuffle!. No matches. ");
    EXPECT_TRUE(isFinished);
    EXPECT_FALSE(watched);
}

TEST_F(Notifications, CallsToActionStartAndStopOnce) {
    auto* button = engine::Instantiate<CallToActionComponent>("Controls/ShiningButton", canvas);
    std::string notes;
    button->StartedEvent.Add(button, [&] { notes += "started "; });
    button->StoppedEvent.Add(button, [&] { notes += "stopped "; });
    const auto* animator = button->Get<engine::Animator>();
    // Nothing is running yet, so this stop must not raise an event, nor may the second start
    // below.
    button->StopCallToAction("Shine");
    button->StartCallToAction("Shine");
    button->StartCallToAction("Shine");
    Play(0.1);
    EXPECT_TRUE(animator->IsInState("Shine"));
    // With no frame between these calls, both events must still come, as they follow the calls and
    // not the animator's progress.
    button->StopCallToAction("Shine");
    button->StartCallToAction("Shine");
    button->StopCallToAction("Shine");
    Play(0.1);
    EXPECT_TRUE(animator->IsInState("Rest"));
    EXPECT_EQ(notes, "started stopped started stopped ");
}

}  // namespace
}  // namespace Velmora::UI
