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
    sequencer.SetTaskOrder({MatchThreeRewardPopup, DailyReward, OpenTaskList, RestoreDefaultUIMode});
    sequencer.SequenceTask(OpenTaskList, [&](const auto& task) {
        shown.push_back(task->HasAnyPopupBeenActive() ? "tasks, quietly" : "tasks");
        task->Complete();
    });
    sequencer.SequenceTask(DailyReward, [](const auto&) { throw std::runtime_error("no chest"); });
    sequencer.SequenceTask(MatchThreeRewardPopup, [&](const auto& task) {
        shown.push_back("gift");
        task->MarkPopupShown();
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

TEST(ComingHome, WhoAskedForSomethingIsntShownTheRest) {
    const auto plan = [](std::initializer_list<SequenceTaskType> types) {
        SceneEntryPlan plan;
        for (const auto type : types) {
            plan.Add({.type = type,
                      .body = {},
                      .waitsForTransition = type == TaskNotifications || type == DailyReward,
                      .isPopup = type == DailyReward || type == RateUs});
        }
        plan.DropWhatGivesWay();
        return plan;
    };
    const auto types = [](const SceneEntryPlan& plan) {
        std::vector<SequenceTaskType> types;
        for (const auto& step : plan.Steps()) types.push_back(step.type);
        return types;
    };
    EXPECT_THAT(types(plan({OpenTaskList, DailyReward, VaultPopups, RateUs})), ElementsAre(OpenTaskList, RateUs));
    EXPECT_THAT(types(plan({OpenCrossPromo, OpenTaskList, DailyReward})), ElementsAre(OpenCrossPromo, DailyReward));
    EXPECT_THAT(types(plan({SeasonPass, LeagueOfMasteryPopup})), ElementsAre(SeasonPass));
    // News about tasks waits for the curtains; behind a popup they are open anyway.
    EXPECT_TRUE(plan({TaskNotifications}).WaitsForTransition());
    EXPECT_FALSE(plan({TaskNotifications, RateUs}).WaitsForTransition());
    EXPECT_TRUE(plan({DailyReward, TaskNotifications}).WaitsForTransition());
}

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
    std::optional<HeldScreen> hub, dialogue, popup;
    hub.emplace(&ui, TaskListMode);
    dialogue.emplace(&ui, UIHiddenMode);
    popup.emplace(&ui, UIHiddenMode);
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
    EXPECT_FALSE(ui.PopUIMode(TaskListMode, false));
    ui.PreventUiModePop = true;
    EXPECT_FALSE(ui.PopUIMode(UIHiddenMode, false));
    ui.PreventUiModePop = false;
    EXPECT_TRUE(ui.PopUIMode(UIHiddenMode, false));
    EXPECT_EQ(ui.CurrentUIMode(), TaskListMode);
}

}  // namespace
}  // namespace Velmora
