/*
 * Feeds short chapter texts to a StoryGame and checks what becomes of them: the task library, the
 * payment of unlock costs, the task list with its three places, and task managers from other
 * sources. Write has to come before game.story(), because the chapter is read there and later
 * changes to the text would be missed. The list test runs two games in a row over the same files,
 * so that what the first one saved decides what the second one shows.
 */
#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "story_game.h"
#include "world/story/task_list_view_model.h"
#include "world/story/task_loader_utils.h"
#include "world/story/task_utils.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Takes the one type that the game has no action for.
class Wave : public TaskAction<Wave, TaskActionType::GatedBase> {
public:
    // Without co_return this would not be a coroutine and would have to return a Routine of its
    // own. As it stands, the action is over as soon as it runs.
    engine::Routine Invoke() override { co_return; }
    // Keeps the manager so that the test can see that the scene parameters also reach actions
    // built from JSON.
    void UpdateSceneParameters(const WorldBuilderSceneParameters& parameters) override {
        taskManager = parameters.taskManager;
    }
    // The default differs from the 3 in the chapter text, so a 3 can have come from nowhere but
    // the data.
    int times = 1;
    ITaskManager* taskManager = nullptr;
    DESCRIBE(Wave, (), times)
};
REGISTER_TASK_ACTION(Wave);

class Tasks : public StoryTest {
protected:
    // Chapter files are read when their chapter begins.
    void Write(const char* chapter) { files.texts["TASK/DATA/E01C01.json"] = chapter; }
};

TEST_F(Tasks, AreReadAndWhatIsWrongIsNamed) {
    Write(R"({
        "instances": ["A", "B"], "colour": "red",
        "actions": {"A": [{"type": "GatedBase", "data": {"times": 3}}, {"type": "3"}, {"type": "Dance"},
                          {"type": "GatedBase", "data": {"tims": 4}}], "C": []},
        "prerequisites": {"B": [{"type": "CompletedTask", "data": {"taskID": "A"}}, {"type": "Moon"}]},
        "timedUnlocks": {"A": "1.00:00:00", "B": "soon"},
        "unlockCosts": {"A": [{"type": "Star", "quantity": 3}]},
        "taskPriorities": {"B": {"TaskPriority": "High"}}})");
    // Has to exist before game.story(), since the messages checked at the end are logged while the
    // chapter is read.
    engine::LogCapture log;
    StoryGame game(files);
    game.story();
    const auto& library = game.tasks().TaskLibrary;
    EXPECT_THAT(library.Identifiers(), ElementsAre("A", "B"));
    // Four entries give three actions. "Dance" is dropped, the type written as "3" is accepted,
    // and the entry with the misspelt "tims" stays, with just its field reported.
    ASSERT_EQ(library.TryGetActions("A")->size(), 3u);
    const auto& wave = dynamic_cast<const Wave&>(*library.TryGetActions("A")->front());
    EXPECT_EQ(wave.times, 3);
    EXPECT_EQ(wave.taskManager, &game.tasks());
    // No actions means null, not an empty list, so callers have to test the pointer first.
    EXPECT_EQ(library.TryGetActions("B"), nullptr);
    EXPECT_THAT(*library.TryGetCosts("A"), ElementsAre(TaskCost{"Star", 3}));
    EXPECT_EQ(library.TryGetCosts("B"), nullptr);
    // Days stand before the dot, so "1.00:00:00" is one day. "soon" can't be read and leaves B
    // without a timed unlock.
    EXPECT_EQ(library.TryGetTimedUnlock("A"), TimeSpan(std::chrono::days(1)));
    EXPECT_EQ(library.TryGetTimedUnlock("B"), std::nullopt);
    // A negative result puts the first task ahead: B is High and A has no priority at all.
    EXPECT_LT(game.tasks().CompareTaskPriority("B", "A"), 0);
    EXPECT_TRUE(log.Has("TASK/DATA/E01C01.json: colour"));
    // The index counts the entries as written in the file, not the actions that were kept, so it
    // leads straight to the faulty one.
    EXPECT_TRUE(log.Has("TASK/DATA/E01C01.json: actions.A[2]: there is no action of the type \"Dance\""));
    EXPECT_TRUE(log.Has("TASK/DATA/E01C01.json: actions.A[3]: tims"));
    EXPECT_TRUE(log.Has("TASK/DATA/E01C01.json: prerequisites.B[1]: there is no prerequisite of the type \"Moon\""));
}

TEST_F(Tasks, TakeTheirWholePriceOrNothing) {
    Write(R"({"instances": ["FREE", "UNPRICED", "TWICE", "ODD"], "unlockCosts": {
        "FREE": [], "TWICE": [{"type": "Star", "quantity": 2}, {"type": "Star", "quantity": 2}],
        "ODD": [{"type": "Star", "quantity": 1}, {"type": "Pearl", "quantity": 1}]}})");
    StoryGame game(files);
    game.story();
    game.Give("Star", 3);
    auto& tasks = game.tasks();
    // An empty price list is a price of nothing and can be paid. A task without an entry in
    // unlockCosts, as UNPRICED below, is refused.
    EXPECT_TRUE(tasks.TryPayCostsForTask("FREE"));
    EXPECT_FALSE(tasks.TryPayCostsForTask("UNPRICED"));
    // Both entries name Stars, so the price is 2 + 2 = 4 against 3 in hand. Testing each entry by
    // itself would let this through.
    EXPECT_FALSE(tasks.TryPayCostsForTask("TWICE"));
    engine::LogCapture log;
    // The one Star could be paid but the Pearl could not, so the Star must not be taken either.
    // The count of 3 below shows that no refusal cost anything.
    EXPECT_FALSE(tasks.TryPayCostsForTask("ODD"));
    EXPECT_TRUE(log.Has("Unable to find Pearl in player inventory"));
    EXPECT_EQ(game.Have("Star"), 3);
    game.Give("Star", 2);
    EXPECT_TRUE(tasks.TryPayCostsForTask("TWICE"));
    // 3 + 2 = 5 Stars, less the whole price of 4, leaves 1.
    EXPECT_EQ(game.Have("Star"), 1);
}

TEST_F(Tasks, FillThreePlacesAndReplaceWhatIsDone) {
    Write(R"({"instances": ["A", "B", "C", "D", "E", "F"],
        "prerequisites": {"F": [{"type": "CompletedTask", "data": {"taskID": "A"}}]},
        "taskPriorities": {"A": {"TaskPriority": "High"}, "C": {"TaskPriority": "Medium"}, "E": {"TaskPriority": 2}}})");
    {
        StoryGame game(files);
        game.story();
        EXPECT_TRUE(game.tasks().AnyUnseenNewTasks());
        TaskListViewModel first(game.tasks());
        // A, E and C have priorities and take the three places, E with its priority given as a
        // number. B and D have none and wait, and F is barred until A is complete.
        EXPECT_THAT(first.CurrentTaskIDViewOrder(), ElementsAre("A", "E", "C"));
        EXPECT_TRUE(first.BufferedTasksWaiting());
        EXPECT_FALSE(first.TasksToIntroduce());
        // Storing the view is what marks the tasks as seen, as the next check shows.
        first.CopyCurrentViewDataToCache();
        EXPECT_FALSE(game.tasks().AnyUnseenNewTasks());
        game.Complete("A");
        EXPECT_TRUE(game.tasks().AnyUnseenNewTasks());
        game.Save();
    }
    StoryGame game(files);
    game.story();
    TaskListViewModel next(game.tasks());
    EXPECT_TRUE(next.TaskHaveUnseenChanges);
    // The order of these calls matters: taking out A frees a place, and introducing then fills it
    // with B, which stands before D in the chapter.
    EXPECT_THAT(next.MarkAllTaskCompleteAndIDGetList(), ElementsAre("A"));
    EXPECT_THAT(next.IntroduceAllPendingNewTasksAndGetIDList(), ElementsAre("B"));
    EXPECT_THAT(next.CurrentTaskIDViewOrder(), ElementsAre("E", "C", "B"));
    next.CopyCurrentViewDataToCache();
    // A second view model starts from the cache just written, so A is not reported as completed
    // again.
    EXPECT_THAT(TaskListViewModel(game.tasks()).MarkAllTaskCompleteAndIDGetList(), IsEmpty());
    EXPECT_THAT(game.Saved<CachedTaskManagerView>().AwaitingTasksViews, ElementsAre("D", "F"));
}

TEST_F(Tasks, OfOtherSourcesArePlayedTheSameWay) {
    // Serves as source and as progress store at once. It keeps ownership of the manager and hands
    // out a bare pointer, so it is declared before the provider and outlives it.
    struct Pass : ITaskSource, ITaskProgressProvider {
        ITaskManager* GetTaskManager(const std::string& key, const WorldBuilderSceneParameters& parameters) override {
            if (key != "SPRING") return nullptr;
            // The new manager is built before the old one is freed, so a second call would return
            // a different address. The equal pointers further down therefore show that the
            // provider asks once and remembers.
            manager = std::make_unique<LightweightTaskManager>(TaskSourceType::SeasonPassEvent, key, parameters, this);
            manager->AddOrUpdateTask("GIFT", {std::make_shared<Wave>()});
            return manager.get();
        }
        void SetTaskState(const std::string&, TaskState newState) override { state = newState; }
        TaskState GetTaskState(const std::string&) const override { return state; }
        std::unique_ptr<LightweightTaskManager> manager;
        TaskState state = TaskState::Incomplete;
    } pass;
    StoryGame game(files);
    MainTaskSource main(game.tasks());
    TaskManagerProvider provider(main, game.container.Get<WorldBuilderSceneParamProvider>());
    EXPECT_EQ(provider.GetTaskManager(TaskSourceType::Main, ""), &game.tasks());
    EXPECT_EQ(provider.GetTaskManager(TaskSourceType::Main, "SPRING"), nullptr);
    engine::LogCapture log;
    EXPECT_EQ(provider.GetTaskManager(TaskSourceType::SeasonPassEvent, "SPRING"), nullptr);
    EXPECT_TRUE(log.Has("No registered source for TaskSourceType SeasonPassEvent"));

    // The failed lookup above is not remembered: the same key works once a source is registered.
    provider.RegisterTaskSource(TaskSourceType::SeasonPassEvent, pass);
    ITaskManager* spring = provider.GetTaskManager(TaskSourceType::SeasonPassEvent, "SPRING");
    ASSERT_NE(spring, nullptr);
    EXPECT_EQ(provider.GetTaskManager(TaskSourceType::SeasonPassEvent, "SPRING"), spring);
    EXPECT_EQ(spring->GetTaskActions("GIFT")->size(), 1u);
    spring->SetTaskState("GIFT", TaskState::Complete);
    // The manager passes the state on to the provider it was given.
    EXPECT_EQ(pass.state, TaskState::Complete);
    EXPECT_EQ(spring->GetTaskActions("OTHER"), nullptr);
}

}  // namespace
}  // namespace Velmora
