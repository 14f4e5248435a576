/*
 * Checks what a player is shown on coming home and which part of the interface has the screen
 * meanwhile. A sequencer runs tasks one after another in a set order, each holding up the next
 * until it is completed. A plan decides beforehand which steps are kept, with a model that
 * remembers between homecomings what had to wait. The screen tests cover the stack of UI modes,
 * both directly and through HeldScreen objects that give their mode back when they end.
 */
#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/base/routine.h"
#include "ui/ui_fixture.h"
#include "world/scene/held_screen.h"
#include "world/ui/scene_entry_sequencer.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {
namespace {

using enum SequenceTaskType;
using testing::ElementsAre;

// Tasks are started by routines, so a test has to step some frames before it can see what was
// shown.
void Frames(int count) {
    for (int i = 0; i < count; ++i) {
        engine::Time::Advance(0.1);
        engine::RoutineRunner::StepAll();
    }
}

TEST(ComingHome, ShowsOneThingAfterTheOtherInItsOrder) {
    SceneEntrySequencer sequencer;
    std::vector<std::string> shown;
    SceneEntryTask::Pointer open;
    // This order counts, not the order in which the tasks are added below. RestoreDefaultUIMode is
    // given no task, and that must not hold up the rest.
    sequencer.SetTaskOrder({MatchThreeRewardPopup, DailyReward, OpenTaskList, RestoreDefaultUIMode});
    sequencer.SequenceTask(OpenTaskList, [&](const auto& task) {
        shown.push_back(task->HasAnyPopupBeenActive() ? "tasks, quietly" : "tasks");
        task->Complete();
    });
    // A task that throws is logged and passed over; otherwise the task list behind it would wait
    // for good.
    sequencer.SequenceTask(DailyReward, [](const auto&) { throw std::runtime_error("no chest"); });
    sequencer.SequenceTask(MatchThreeRewardPopup, [&](const auto& task) {
        shown.push_back("gift");
        task->MarkPopupShown();
        // Keeps the task without completing it, like a popup that stays open. The test completes
        // it later to let the next one run.
        open = task;
    });
    const engine::LogCapture log;
    sequencer.RunSequencedTasks();
    Frames(3);
    EXPECT_THAT(shown, ElementsAre("gift")) << "until it is closed";
    open->Complete();
    Frames(3);
    EXPECT_THAT(shown, ElementsAre("gift", "tasks, quietly"));
    EXPECT_TRUE(log.Has("no chest"));
    EXPECT_FALSE(sequencer.IsTaskSequenced(OpenTaskList));
}

// What is shown at one homecoming; those in "asked" can't wait.
struct Homecoming {
    // Kept from one call to the next, so calling Shown repeatedly plays several homecomings in a
    // row, and the results depend on the calls before.
    HomecomingModel model;

    SceneEntryPlan Plan(const std::vector<SequenceTaskType>& news, const std::vector<SequenceTaskType>& asked = {}) {
        SceneEntryPlan plan;
        for (const auto type : news) plan.Add({.type = type, .isPopup = true, .canWait = true});
        for (const auto type : asked) plan.Add({.type = type, .isPopup = true});
        plan.Add({.type = TaskNotifications, .waitsForTransition = true});
        // Comes after the steps are added, because what is dropped depends on what else is in the
        // plan.
        plan.DropWhatGivesWay(model);
        return plan;
    }
    std::vector<SequenceTaskType> Shown(const std::vector<SequenceTaskType>& news,
                                        const std::vector<SequenceTaskType>& asked = {}) {
        std::vector<SequenceTaskType> types;
        const SceneEntryPlan plan = Plan(news, asked);
        for (const auto& step : plan.Steps()) types.push_back(step.type);
        return types;
    }
};

TEST(ComingHome, ShowsOneThingAtATimeAndLetsNoneWaitForEver) {
    Homecoming home;
    const std::vector<SequenceTaskType> news{DailyReward, VaultPopups, Lesson};
    // Three popups want to be shown and one gets its turn each time, so the fourth homecoming
    // begins the round again.
    EXPECT_THAT(home.Shown(news), ElementsAre(DailyReward, TaskNotifications));
    EXPECT_THAT(home.Shown(news), ElementsAre(VaultPopups, TaskNotifications)) << "the gift is due every day";
    EXPECT_THAT(home.Shown(news), ElementsAre(Lesson, TaskNotifications));
    EXPECT_THAT(home.Shown(news), ElementsAre(DailyReward, TaskNotifications));
    // What was won comes besides, but not two boxes.
    EXPECT_THAT(home.Shown({DailyReward}, {MatchThreeRewardPopup}),
                ElementsAre(MatchThreeRewardPopup, TaskNotifications));
    EXPECT_THAT(home.Shown({DailyReward, Lesson}, {MatchThreeRewardPopup}),
                ElementsAre(Lesson, MatchThreeRewardPopup, TaskNotifications));
}

TEST(ComingHome, WhoAlwaysAsksForSomethingIsShownTheRestNowAndThen) {
    Homecoming home;
    const std::vector<SequenceTaskType> news{DailyReward, Lesson};
    for (int i = 0; i < 2; ++i) {
        // Twice the news gives way to the task list, and the third time the lesson is shown before
        // it. The count then starts afresh, so the second round goes the same way. DailyReward
        // isn't shown beside the task list and has to wait for a homecoming without it.
        for (int inVain = 0; inVain < 2; ++inVain)
            EXPECT_THAT(home.Shown(news, {OpenTaskList}), ElementsAre(OpenTaskList));
        EXPECT_THAT(home.Shown(news, {OpenTaskList}), ElementsAre(Lesson, OpenTaskList));
    }
    EXPECT_THAT(home.Shown(news), ElementsAre(DailyReward, TaskNotifications));
}

TEST(ComingHome, WhoAskedForSomethingIsntShownTheRest) {
    Homecoming home;
    EXPECT_THAT(home.Shown({DailyReward, Lesson}, {OpenTaskList}), ElementsAre(OpenTaskList));
    // Of two things that were asked for, the first is kept. The notifications stay as well, while
    // the task list on its own drops them.
    EXPECT_THAT(home.Shown({Lesson, DailyReward}, {OpenCrossPromo, OpenTaskList}),
                ElementsAre(OpenCrossPromo, TaskNotifications));
    EXPECT_THAT(home.Shown({Lesson, DailyReward}), ElementsAre(DailyReward, TaskNotifications)) << "it waited longer";
    EXPECT_THAT(home.Shown({}, {SeasonPass, LeagueOfMasteryPopup}), ElementsAre(SeasonPass, TaskNotifications));
    // News about tasks waits for the curtains; behind a popup they are open anyway.
    EXPECT_TRUE(home.Plan({}).WaitsForTransition());
    // RateUs is a popup that comes before the notifications, so the plan as a whole needn't wait.
    EXPECT_FALSE(home.Plan({RateUs}).WaitsForTransition());
}

// The order of the members matters: audio is built with quiet, and ui with topMenu, audio and
// signals, so ui comes last and is destroyed first.
struct ScreenOfHome : testing::Test {
    QuietAudio quiet;
    AudioDispatcher audio{quiet};
    UI::TopMenuController topMenu;
    engine::SignalBus signals;
    WorldBuilderUIController ui{topMenu, audio, signals};
};

TEST_F(ScreenOfHome, GoesBackToWhoeverStillHasIt) {
    using enum WorldBuilderUIMode;
    ui.PushUIMode(Default, false, true);
    // Optionals let the test end the holders in another order than they began, as a stack of plain
    // locals couldn't.
    std::optional<HeldScreen> hub, dialogue, popup;
    hub.emplace(&ui, TaskListMode);
    dialogue.emplace(&ui, UIHiddenMode);
    popup.emplace(&ui, UIHiddenMode);
    // Gives back a mode from beneath the other two, which must leave the top as it is. The
    // dialogue and the popup hold the same mode, so ending one must not take away the other's.
    hub.reset();
    dialogue.reset();
    EXPECT_EQ(ui.CurrentUIMode(), UIHiddenMode) << "the popup over them is still there";
    int changes = 0;
    ui.OnUIModeChanged.Add(&changes, [&changes] { ++changes; });
    popup->GiveBack();
    EXPECT_TRUE(ui.CurrentUIModeIsTopLevel());
    popup.reset();
    EXPECT_EQ(changes, 1) << "it was given back already";
}

TEST_F(ScreenOfHome, IsOnlyPoppedFromTheTopAndNeverWhileThePlayerLeaves) {
    using enum WorldBuilderUIMode;
    ui.PushUIMode(TaskListMode, true);
    ui.PushUIMode(UIHiddenMode, true);
    // The mode to pop has to be named and has to be on top; TaskListMode lies beneath
    // UIHiddenMode, so nothing is popped.
    EXPECT_FALSE(ui.PopUIMode(TaskListMode, false));
    ui.PreventUiModePop = true;
    EXPECT_FALSE(ui.PopUIMode(UIHiddenMode, false));
    ui.PreventUiModePop = false;
    EXPECT_TRUE(ui.PopUIMode(UIHiddenMode, false));
    EXPECT_EQ(ui.CurrentUIMode(), TaskListMode);
}

}  // namespace
}  // namespace Velmora
