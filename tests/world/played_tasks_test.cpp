/*
 * Plays story tasks through WorldBuilderTaskController and checks what is kept when one fails,
 * leaves the scene, waits for content or is cut off by the end of the game. TaskGame puts a
 * ListeningPlayer where the controller expects the interface; StartTask hands a task over, and
 * Play or PlayTask then moves time on. The end of the game is acted by copying the persistent
 * folder at a chosen moment and putting the copy in its place before another game starts on it.
 * Both games share that folder, so the order of copying, removing, renaming and starting matters.
 */
#include <gmock/gmock.h>

#include "core/scenes/task_steps_model.h"
#include "home_game.h"
#include "story/dialogue/dialogue_scene_info.h"
#include "world/story/task_loader_utils.h"
#include "world/story/world_builder_task_controller.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Costs one star: the tests that pay for it begin with exactly one and find none afterwards.
constexpr const char* k_stove = "T[E01C01T01_LIGHT_THE_STOVE]";

// A player who listens to what is said, tries a look on and takes it.
struct ListeningPlayer : PlainInterface {
    std::vector<std::string> heard;
    std::function<void()> whileHearing = [] {};
    // Runs whileHearing before onComplete, so a test can look at the state in the middle of a
    // dialogue. Both happen within this call, so a dialogue takes no game time of its own.
    void PresentDialogue(const DialogueSystem::DialogueSceneInfo& dialogue, bool, Callback onComplete) override {
        heard.push_back(dialogue.scenePath);
        whileHearing();
        onComplete();
    }
    // Does nothing while the strip of looks is empty, so PlayTask can call it at each step without
    // knowing when the task asks. The look is tried on before the accept event is raised, as that
    // event carries no look with it.
    void ChooseWhenAsked(const std::string& choice) {
        if (strip.empty()) return;
        Try(choice);
        OnAcceptButtonPressedEvent.Raise();
    }
};

struct TaskGame : HomeGame {
    // The interface is unbound and replaced, and the task services are bound, before anything is
    // fetched. The call of story() then creates the StoryProgressionManager, so that it is there
    // before a task starts.
    explicit TaskGame(StoryFiles& files) : HomeGame(files) {
        container.Unbind<IWorldBuilderUI>();
        container.Instance(listener).As<IWorldBuilderUI>();
        container.Single<MainTaskSource>();
        container.Single<TaskManagerProvider>();
        container.Single<WorldBuilderTaskController>();
        story();
        controller();
    }
    WorldBuilderTaskController& taskController() { return container.Get<WorldBuilderTaskController>(); }
    // The last argument stays E01C01 for each task, even when LeadThroughTheWholeStory starts
    // those of later chapters.
    void StartTask(const std::string& task) {
        taskController().StartActionsForTasks(TaskSourceType::Main, "", task, "E01C01");
    }
    // Looks for a choice before each tenth of a second, so the stove is answered as soon as a step
    // finds it asked. With 0 seconds the loop is not entered and the task stays where StartTask
    // left it.
    void PlayTask(double seconds) {
        for (double time = 0; time < seconds; time += 0.1) {
            listener.ChooseWhenAsked("STOVE_IRON");
            Play(0.1);
        }
    }
    ListeningPlayer listener;
};

struct PlayedTasks : StoryTest {
    void SetUp() override {
        StoryTest::SetUp();
        // The clock is static and outlives a game, so without this a test would begin at the time
        // where the one before it stopped.
        engine::Time::Reset();
    }
};

// An action that tells what happens to it.
struct NotedAction : ITaskAction {
    // Only a reference to the notes is kept, so the list must outlive the action. The type is
    // written with its namespace because the inherited member TaskResult hides the plain name.
    NotedAction(std::vector<std::string>& notes, std::string name, Velmora::TaskResult result)
        : notes(notes), name(std::move(name)), result(result) {}
    // Notes its name at the start and "kept" only when OnTaskComplete is raised, so the notes show
    // playing and keeping apart. The result is set after the awaited frame and after onPlayed,
    // which therefore runs while the action is still under way.
    engine::Routine Invoke() override {
        notes.push_back(name);
        OnTaskComplete.Add(this, [this] { notes.push_back(name + " kept"); });
        co_await engine::NextFrame();
        if (onPlayed) onPlayed();
        TaskResult = result;
    }
    TaskActionType ActionType() const override { return TaskActionType::GatedBase; }
    void UpdateSceneParameters(const WorldBuilderSceneParameters&) override {}
    void Populate(const engine::JsonValue&, engine::JsonReader&) override {}

    std::vector<std::string>& notes;
    std::string name;
    Velmora::TaskResult result;
    std::function<void()> onPlayed;
};

TEST_F(PlayedTasks, StopGoOnAndKeepWhatWasDone) {
    TaskGame game(files);
    std::vector<std::string> notes;
    const auto action = [&](const char* name, TaskResult result) {
        return std::make_shared<NotedAction>(notes, name, result);
    };
    // Held in a variable because the second run gives it an onPlayed, while its result stays
    // CancelledByUser.
    const auto second = action("second", TaskResult::CancelledByUser);
    game.tasks().TaskLibrary.AddTask("TEST", true);
    game.tasks().TaskLibrary.AddActions(
        "TEST", {action("first", TaskResult::Success), second, action("third", TaskResult::Success)});
    game.tasks().SetTaskState("TEST", TaskState::Purchased);
    auto& controller = game.taskController();
    controller.OnTaskFailed.Add(&game, [&](TaskResult) { notes.push_back("failed"); });
    controller.OnTaskCompleted.Add(&game, [&](const TaskContext&) { notes.push_back("completed"); });

    // One that fails leaves the task as it was, and the interface as well.
    game.StartTask("TEST");
    // Hidden already before a frame has been played; the list of modes must be empty again after
    // the failure.
    EXPECT_EQ(game.listener.CurrentUIMode(), WorldBuilderUIMode::UIHiddenMode);
    game.Play(1);
    // The third is not begun and no "kept" appears, not even for the first, which had succeeded.
    EXPECT_THAT(notes, ElementsAre("first", "second", "failed"));
    EXPECT_THAT(game.listener.modes, IsEmpty());
    EXPECT_TRUE(game.tasks().IsTaskPurchased("TEST"));

    // One that leaves the scene has all before it kept, and says where the task goes on.
    notes.clear();
    std::optional<TaskContext> context;
    // Asks to leave from within the second action, before its result is set.
    second->onPlayed = [&] { context = controller.LeaveSceneWithTask(); };
    game.StartTask("TEST");
    game.Play(1);
    // Leaving keeps the first and second in their order, and "failed" still comes last, since the
    // second ends as cancelled.
    EXPECT_THAT(notes, ElementsAre("first", "second", "first kept", "second kept", "failed"));
    ASSERT_TRUE(context);
    // Steps count from 0: "first" is 0 and "second" is 1, so the task goes on at "third".
    EXPECT_EQ(context->Step, 2);

    notes.clear();
    controller.TryStartActionsForIncompleteTask(*context);
    game.Play(1);
    EXPECT_THAT(notes, ElementsAre("third", "third kept", "completed"));
    EXPECT_TRUE(game.tasks().IsTaskStateComplete("TEST"));

    // Who has won there and closed the game begins behind it, and only this time.
    game.Saved<TaskStepsModel>().GoOnAt(*context);
    // The saved step is used up by the first start, which begins at "third"; the next one begins
    // at "first" again. Only the front note is compared, as that later run passes the leaving
    // action once more.
    for (const char* first : {"third", "first"}) {
        notes.clear();
        game.StartTask("TEST");
        game.Play(1);
        EXPECT_EQ(notes.front(), first);
    }
}

// Lets nobody in before the test does.
struct ClosedGate : Content::IContentGate {
    bool isOpen = false;
    std::vector<std::string> inside;
    // The name is taken by value because the routine is suspended while the gate is shut, and a
    // reference might not live that long.
    engine::Routine Pass(std::string dependency) override {
        const auto untilOpen = engine::Until([this] { return isOpen; });
        co_await untilOpen;
        inside.push_back(dependency);
    }
    void Leave(const std::string& dependency) override { std::erase(inside, dependency); }
};

TEST_F(PlayedTasks, WaitForContentThatIsStillToCome) {
    // Declared before the game, so it is destroyed after it, as the container holds it by
    // reference.
    ClosedGate gate;
    TaskGame game(files);
    game.container.Instance(gate).As<Content::IContentGate>();
    std::vector<std::string> neededMeanwhile;
    // Copied while the dialogue is heard, because the gate has to be empty again by the end.
    game.listener.whileHearing = [&] { neededMeanwhile = gate.inside; };
    game.StartTask("T[E01C01T02_MEET_THE_STAFF]");
    game.Play(20);
    EXPECT_THAT(game.listener.heard, IsEmpty());
    gate.isOpen = true;
    game.Play(5);
    EXPECT_THAT(game.listener.heard, ElementsAre("DialogueFiles/E01C01T02"));
    EXPECT_THAT(neededMeanwhile, ElementsAre("Dialogue_E01C01T02"));
    EXPECT_THAT(gate.inside, IsEmpty());
}

TEST_F(PlayedTasks, NeverTakeStarsForNothing) {
    TaskGame game(files);
    // Brings the stars to exactly one, whatever there was: with 0 it adds 1, with 5 it takes 4.
    game.Give(ItemBankTypes::k_star, 1 - game.Have(ItemBankTypes::k_star));
    game.Save();
    // The game ends while it pays.
    const engine::Path then = m_root / "then";
    // Added after Give, so only the payment sets it off. Waiting for the workers puts writes under
    // way on the disk before the copy. The copy refuses files that exist already, so the payment
    // may change a quantity only once.
    game.player().Inventory().OnItemQuantityChangedEvent.Add(&game, [&](const std::string&, int) {
        engine::WorkerPool::WaitUntilIdle();
        std::filesystem::copy(m_root / "persistent", then, std::filesystem::copy_options::recursive);
    });
    ASSERT_TRUE(game.taskController().TryPayCostForTask(k_stove, game.tasks()));
    EXPECT_EQ(game.Have(ItemBankTypes::k_star), 0);
    // Lets writes that are still due finish, so none lands in the folder that is now replaced.
    StoryGame::Settle();

    std::filesystem::remove_all(m_root / "persistent");
    std::filesystem::rename(then, m_root / "persistent");
    StoryGame later(files);
    // Holds for both outcomes: bought with no star left, or not bought with the star still there.
    EXPECT_EQ(later.tasks().IsTaskPurchased(k_stove), later.Have(ItemBankTypes::k_star) == 0);
}

// The game ends at any moment of a bought task, without a chance to save. What was paid for is there when it starts
// again, and the task can be played to its end.
TEST_F(PlayedTasks, SurviveTheEndOfTheGameAtEveryStep) {
    // Cuts the task at 0, 0.5, 1 and so on up to 7.5 seconds.
    for (int step = 0; step < 16; ++step) {
        SCOPED_TRACE(step);
        std::filesystem::remove_all(m_root / "persistent");
        const engine::Path atTheEnd = m_root / "end";
        {
            TaskGame game(files);
            game.Give(ItemBankTypes::k_star, 1 - game.Have(ItemBankTypes::k_star));
            game.Save();
            ASSERT_TRUE(game.taskController().TryPayCostForTask(k_stove, game.tasks()));
            game.StartTask(k_stove);
            game.PlayTask(step * 0.5);
            StoryGame::Settle();
            // Taken while the game still lives, so nothing its destruction might write gets into
            // the copy. The block then ends the game before the folder is replaced.
            std::filesystem::copy(m_root / "persistent", atTheEnd, std::filesystem::copy_options::recursive);
        }
        std::filesystem::remove_all(m_root / "persistent");
        std::filesystem::rename(atTheEnd, m_root / "persistent");

        TaskGame later(files);
        EXPECT_EQ(later.Have(ItemBankTypes::k_star), 0);
        // A late cut may find the task complete, and then it is not started again.
        if (!later.tasks().IsTaskStateComplete(k_stove)) {
            ASSERT_TRUE(later.tasks().IsTaskPurchased(k_stove));
            later.StartTask(k_stove);
            later.PlayTask(12);
        }
        EXPECT_TRUE(later.tasks().IsTaskStateComplete(k_stove));
        EXPECT_EQ(later.Shows("STOVE"), "STOVE_IRON");
        EXPECT_EQ(later.Shows("CAT_STOVE"), "CAT_ASLEEP");
        EXPECT_EQ(later.Shows("CAT_DOOR"), "Location");
    }
}

TEST_F(PlayedTasks, LeadThroughTheWholeStory) {
    TaskGame game(files);
    for (int chapter = 0; chapter < 3; ++chapter) {
        // Goes over a copy of the identifiers, so the loop doesn't depend on the library's own
        // list while tasks are played.
        for (const std::string& task : std::vector(game.tasks().TaskLibrary.Identifiers())) {
            SCOPED_TRACE(task);
            game.StartTask(task);
            // Gives each task up to 400 steps of 0.1, which is 40 seconds of game time, so one
            // that hangs fails instead of running forever.
            for (int i = 0; i < 400 && !game.tasks().IsTaskStateComplete(task); ++i) {
                if (!game.listener.strip.empty())
                    game.listener.ChooseWhenAsked(game.listener.strip.back().Choice.ChoiceID);
                game.Play(0.1);
            }
            ASSERT_TRUE(game.tasks().IsTaskStateComplete(task));
            EXPECT_THAT(game.listener.modes, IsEmpty());
        }
        // The episode is asked first because its last chapter is complete as well.
        if (game.story().IsCurrentEpisodeComplete()) game.story().OnEpisodeCompleteSeenByUser();
        else game.story().OnChapterCompleteSeenByUser();
    }
    EXPECT_TRUE(game.story().OutOfContent());
    EXPECT_EQ(game.listener.heard.size(), 16) << "one for each task, and two about the boat shed";
}

}  // namespace
}  // namespace Velmora
