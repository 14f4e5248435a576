/*
 * Follows the daily gift through its popup, the icon beside the world and the saved state of its
 * event. The tests get home, move the game's clock instead of waiting for a day, and compare what
 * the icon's plate says with how the scheduler counts the runs. Completing the staff task comes
 * first, because before it there is no icon at all.
 */
#include "analytics/signals/event_signals.h"
#include "core/scenes/transition_service.h"
#include "economy/rewards/daily_reward_system.h"
#include "economy/ui/daily/daily_reward_popup.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "played_game.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

struct GiftOfTheDay : PlayedGame {
    void MeetTheStaff() {
        project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks.Add(
            TaskStateModel("T[E01C01T02_MEET_THE_STAFF]", TaskState::Complete));
    }
    void ComeHome() {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(8);
    }
    // Adds to the offset that is already there, so nights add up: three calls with 24 put the
    // clock 72 hours ahead.
    void Sleep(int hours) {
        auto& time = project.Get<ServerSyncedTimeService>();
        time.SetOffset(time.Offset() + std::chrono::hours(hours));
    }
    void TapIcon() {
        Tap(*FindInScenes<TransientIcon>()->GetObject().FindChild("Button"));
        ASSERT_TRUE(PlayUntil([] { return FindInScenes<DailyRewardPopup>() != nullptr; }, 3));
        Wait(1);
    }
    // None while there is no icon.
    static std::string Plate() {
        const TransientIcon* icon =
            engine::Scenes::Active().GetContainer().Get<TransientIconManager>().FindIcon("DailyReward");
        return icon ? icon->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text() : "";
    }
    // How the scheduler has it: its runs, and whether the last one goes on.
    std::pair<int, bool> Runs() {
        const auto* run = project.Get<TriggerableEventsDataManager>().TryGetSavedState("DailyReward");
        // A gift that has never begun has no saved state and counts as (0, false). After the first
        // one is offered it is (1, true), and once taken (1, false).
        return run ? std::pair(run->TimesActivated, !run->Expired) : std::pair(0, false);
    }
};

TEST_F(GiftOfTheDay, WaitsBesideTheWorldUntilItIsTaken) {
    StartAtHome();
    Wait(5);
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "") << "in the first night there is a stove to light";
    MeetTheStaff();
    ComeHome();
    auto* popup = FindInScenes<DailyRewardPopup>();
    ASSERT_TRUE(popup) << "it is offered at once";
    // Closing is not taking, so the plate goes on offering the gift.
    popup->OnCloseButtonPressed();
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "For you");

    TapIcon();
    FindInScenes<DailyRewardPopup>()->OnOkPressed();
    EXPECT_NE(Plate(), "For you") << "it tells when the next one comes";
}

// Each gift is a run of its own, and between two the icon tells when the next one comes.
TEST_F(GiftOfTheDay, BeginsAnewEachDay) {
    int begun = 0;
    project.Get<engine::SignalBus>().Subscribe<EventStartedSignal>(this, [&begun](const EventStartedSignal& signal) {
        // The comparison adds 1 for the daily gift and 0 for other events that start.
        begun += signal.EventIdentifier == AnalyticsEventIdentifiers::k_dailyReward;
    });
    StartAtHome();
    Wait(5);
    ASSERT_TRUE(CloseEverything());
    MeetTheStaff();
    for (int day = 1; day <= 3; ++day) {
        SCOPED_TRACE(day);
        ComeHome();
        EXPECT_EQ(Runs(), std::pair(day, true));
        auto* popup = FindInScenes<DailyRewardPopup>();
        ASSERT_TRUE(popup);
        popup->OnOkPressed();
        ASSERT_TRUE(CloseEverything());
        EXPECT_EQ(Runs(), std::pair(day, false));
        // A second visit on the same day must neither start a run nor open the popup; the plate
        // then shows a text that is neither empty nor the offer.
        ComeHome();
        EXPECT_EQ(Runs(), std::pair(day, false)) << "the next one isn't due yet";
        EXPECT_FALSE(FindInScenes<DailyRewardPopup>());
        const std::string wait = Plate();
        EXPECT_NE(wait, "");
        EXPECT_NE(wait, "For you");
        Sleep(24);
    }
    // Checked before any more frames are played: the third Sleep has made a fourth gift due, but
    // it hasn't begun yet.
    EXPECT_EQ(begun, 3);

    // A day that begins while he is at home.
    Wait(2);
    EXPECT_EQ(Plate(), "For you");
    TapIcon();
    // Opened but not taken, so the fourth run still goes on.
    EXPECT_EQ(Runs(), std::pair(4, true));
}

}  // namespace
}  // namespace Velmora
