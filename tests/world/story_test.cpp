/*
 * Follows the story from chapter to chapter: progress, rewards, locked content, signals, and what
 * a save brings back. The tests complete tasks by setting their state and then play the part of
 * the task list with SeeCeremony or TakeRewards, since the story moves on only when the player has
 * seen a chapter's end. Starting a second StoryGame on the same folder shows what was saved. Apart
 * from the last test, which reads the shipped costs, they use small task files written by SetUp or
 * WriteTasks.
 */
#include <gmock/gmock.h>

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "engine/base/log.h"
#include "story_game.h"
#include "world/story/lost_stars.h"
#include "world/story/story_progress_provider.h"
#include "world/story/story_signals.h"
#include "world/story/task_loader_utils.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

constexpr const char* k_chapters = "kz.chapter-group-game-settings-model.v2";

class Story : public StoryTest {
protected:
    void SetUp() override {
        StoryTest::SetUp();
        // Two tasks for each chapter, whose actions don't matter here.
        for (const char* chapter : {"E01C01", "E01C02", "E02C01"}) {
            // The doubled braces become single ones. For E01C01 this gives the tasks E01C01_A and
            // E01C01_B, of which only the first has a price, two stars.
            files.texts[fmt::format("TASK/DATA/{}.json", chapter)] = fmt::format(
                R"({{"instances": ["{0}_A", "{0}_B"], "unlockCosts": {{"{0}_A": [{{"type": "Star", "quantity": 2}}]}}}})",
                chapter);
        }
    }
    static void CompleteChapter(StoryGame& game) {
        // A copy, so both tasks belong to the same chapter whatever the first completion changes.
        const std::string chapter = game.story().CurrentChapter();
        game.Complete(chapter + "_A");
        game.Complete(chapter + "_B");
    }
    // What the task list does when it opens.
    static void SeeCeremony(StoryGame& game) {
        auto& story = game.story();
        // What was reached is marked as seen even if the chapter is not finished; only a finished
        // one goes on to the next.
        story.UpdateProgressionSeenByUserToChapterProgression();
        if (!story.IsCurrentChapterComplete()) return;
        // The last chapter of an episode is complete together with its episode, so the episode has
        // to be asked first.
        if (story.IsCurrentEpisodeComplete()) story.OnEpisodeCompleteSeenByUser();
        else story.OnChapterCompleteSeenByUser();
    }
    // The IDs are bare numbers without costs: a count of 3 writes "0", "1", "2". Writing again
    // with a higher count keeps the former IDs and adds new ones behind them.
    void WriteTasks(int count) {
        std::string tasks;
        for (int i = 0; i < count; ++i) tasks += fmt::format(R"({}"{}")", i == 0 ? "" : ", ", i);
        files.texts["TASK/DATA/E01C01.json"] = fmt::format(R"({{"instances": [{}]}})", tasks);
    }
    // What the task list gives when it opens.
    static std::vector<std::string> TakeRewards(StoryGame& game) {
        std::vector<std::string> ids;
        // The IDs are copied out first, because marking the progress as seen leaves no rewards
        // pending.
        for (const ProgressRewardModel& reward : game.story().GetPendingRewards()) ids.push_back(reward.ID);
        game.story().UpdateProgressionSeenByUserToChapterProgression();
        return ids;
    }
    static std::string Place(StoryGame& game) {
        return game.story().CurrentEpisode() + "/" + game.story().CurrentChapter();
    }
};

TEST_F(Story, GoesFromChapterToChapterUntilItEnds) {
    StoryGame game(files);
    auto& story = game.story();
    std::vector<std::string> ended;
    story.OnEndOfChapterReachedEvent.Add(this, [&ended](const std::string& chapter) { ended.push_back(chapter); });
    EXPECT_EQ(Place(game), "E01/E01C01");
    game.Complete("E01C01_A");
    // One of two tasks is done, so the chapter stands at a half.
    EXPECT_FLOAT_EQ(story.GetCurrentChapterProgress(), 0.5f);
    EXPECT_FALSE(story.HasUserSeenProgression());
    game.Complete("E01C01_B");
    EXPECT_THAT(ended, ElementsAre("E01C01"));
    EXPECT_EQ(Place(game), "E01/E01C01") << "the player has not seen its end";
    EXPECT_TRUE(story.HasUnseenTaskProgress());

    SeeCeremony(game);
    EXPECT_EQ(Place(game), "E01/E01C02");
    // The library holds the tasks of the new chapter only.
    EXPECT_THAT(game.tasks().TaskLibrary.Identifiers(), ElementsAre("E01C02_A", "E01C02_B"));
    CompleteChapter(game);
    EXPECT_TRUE(story.IsCurrentEpisodeComplete());
    SeeCeremony(game);
    EXPECT_EQ(Place(game), "E02/E02C01");
    // Episodes are counted from 1 here.
    EXPECT_EQ(story.GetCurrentEpisodeInformation().currentEpisode, 2);
    EXPECT_FALSE(story.OutOfContent());
    CompleteChapter(game);
    SeeCeremony(game);
    EXPECT_TRUE(story.OutOfContent());
    // With no chapter left, asking for new content must say no and not begin anything.
    EXPECT_FALSE(story.CheckForNewContentAndProgressToNextChapterOrEpisode());
}

TEST_F(Story, KeepsTheEndOfAChapterForThePlayerWhoMissedIt) {
    {
        StoryGame game(files);
        game.Complete("E01C01_A");
        // Half of the chapter is seen, then the second task is completed and saved without being
        // seen. The next game has to find exactly this gap.
        game.story().UpdateProgressionSeenByUserToChapterProgression();
        game.Complete("E01C01_B");
        game.Save();
    }
    {
        StoryGame game(files);
        auto& story = game.story();
        EXPECT_EQ(Place(game), "E01/E01C01");
        EXPECT_FLOAT_EQ(story.ChapterProgressionSeenByUser, 0.5f);
        EXPECT_TRUE(story.AreRewardsPending()) << "the gift box at the end";
        story.UpdateProgressionSeenByUserToChapterProgression();
        EXPECT_FALSE(story.AreRewardsPending());
        EXPECT_TRUE(story.HasChapterToEnd()) << "when the game was closed behind the gift";
        SeeCeremony(game);
        EXPECT_EQ(Place(game), "E01/E01C02");
        EXPECT_FALSE(story.HasChapterToEnd());
        // This time the end of a chapter that also ends its episode is saved unseen.
        CompleteChapter(game);
        game.Save();
    }
    StoryGame game(files);
    EXPECT_EQ(Place(game), "E01/E01C02");
    EXPECT_TRUE(game.story().IsCurrentEpisodeComplete());
    SeeCeremony(game);
    EXPECT_EQ(Place(game), "E02/E02C01");
    game.Save();
    StoryGame last(files);
    EXPECT_EQ(Place(last), "E02/E02C01");
    // What was seen belongs to a chapter, so it starts from nothing in the new one.
    EXPECT_FLOAT_EQ(last.story().ChapterProgressionSeenByUser, 0);
}

TEST_F(Story, GivesEachRewardOnceHoweverTheChapterChanges) {
    WriteTasks(5);
    {
        StoryGame game(files);
        game.story();
        // Three of five tasks are 0.6 of the chapter, enough for the reward at halfway.
        for (const char* task : {"0", "1", "2"}) game.Complete(task);
        EXPECT_THAT(TakeRewards(game), ElementsAre("E01C01/Halfway"));
        game.Save();
    }
    // Not valid JSON, so the chapter can't be read. A save written in this state must not lose
    // which rewards were given.
    files.texts["TASK/DATA/E01C01.json"] = "[";
    {
        const engine::LogCapture log;
        StoryGame game(files);
        EXPECT_THAT(TakeRewards(game), ElementsAre());
        game.Save();
    }
    // With seven tasks the three finished ones are only about 0.43, below the half. Two more make
    // 5 of 7, about 0.71, and cross it a second time without a second reward.
    WriteTasks(7);
    StoryGame game(files);
    EXPECT_THAT(TakeRewards(game), ElementsAre());
    for (const char* task : {"3", "4"}) game.Complete(task);
    EXPECT_THAT(TakeRewards(game), ElementsAre()) << "more than half again";
    for (const char* task : {"5", "6"}) game.Complete(task);
    EXPECT_THAT(TakeRewards(game), ElementsAre("E01C01/End"));
}

TEST_F(Story, KnowsFromAnOlderSaveWhichRewardsWereGiven) {
    WriteTasks(5);
    {
        StoryGame game(files);
        game.story();
        for (const char* task : {"0", "1", "2"}) game.Complete(task);
        TakeRewards(game);
        for (const char* task : {"3", "4"}) game.Complete(task);
        // Makes the save look as if it had no record of given rewards. What was seen, 3 of 5, then
        // has to show that the halfway reward was taken, while the end, reached afterwards, was
        // not.
        game.Saved<SeenByUserProgressModel>().GivenRewards.reset();
        game.Save();
    }
    StoryGame game(files);
    EXPECT_THAT(TakeRewards(game), ElementsAre("E01C01/End")) << "earned before the update, and not taken";
}

TEST_F(Story, WaitsForWhatIsNotReleased) {
    const char* locked = R"({"Chapters": {"E01C01": {}, "E01C02": {"ChapterLockingGateID": "Gate"}}})";
    // A condition that is met keeps the gate shut: with "Always" the chapter stays locked, with an
    // empty list it opens.
    const auto gate = [](const char* conditions) {
        return fmt::format(
            R"({{"LockingGates": {{"Gate": {{"Prerequisites": [{}]}}, "Lock_Default_Unlocked": {{}}, "Lock_Default_Locked": {{"Prerequisites": [{{"type": "Always"}}]}}}}}})",
            conditions);
    };
    StoryGame game(files);
    game.Set(k_chapters, locked);
    game.Set("kz.locking-gate-settings-model.v1", gate(R"({"type": "Always"})").c_str());
    auto& story = game.story();
    CompleteChapter(game);
    // The player has seen the end, yet the place stays the same, because the next chapter is
    // behind the gate.
    SeeCeremony(game);
    EXPECT_EQ(Place(game), "E01/E01C01");
    EXPECT_TRUE(story.OutOfContent());
    EXPECT_FALSE(story.CheckForNewContentAndProgressToNextChapterOrEpisode());

    // The third block set in this game has priority 3 and so outranks the shut gate, which had 2.
    game.Set("kz.locking-gate-settings-model.v1", gate("").c_str());
    EXPECT_TRUE(story.CheckForNewContentAndProgressToNextChapterOrEpisode());
    EXPECT_EQ(Place(game), "E01/E01C02");
    EXPECT_FALSE(story.OutOfContent());
}

TEST_F(Story, TellsWhatHappened) {
    StoryGame game(files);
    auto& bus = game.container.Get<engine::SignalBus>();
    std::vector<std::string> told;
    // Subscribed before story() is fetched for the first time, as the current chapter is told when
    // the manager comes to life.
    bus.Subscribe<CurrentChapterSignal>(this, [&](const auto& signal) { told.push_back(signal.ChapterId); });
    bus.Subscribe<TaskCompletedSignal>(
        this, [&](const auto& signal) { told.push_back(fmt::format("{} {}", signal.TaskId, signal.StarsRequired)); });
    bus.Subscribe<CacheAdSignal>(this, [&](const auto& signal) { told.push_back(signal.Context); });
    game.story();
    game.Complete("E01C01_A");
    game.story().TryPrepareRewardAdPlacement();  // the next task fills the chapter, the reward at 0.6 lies nearer
    // The number behind the task is its price from SetUp. The context of an advertisement would
    // stand here too, so its absence is checked as well.
    EXPECT_THAT(told, ElementsAre("E01C01", "E01C01_A 2"));
}

TEST_F(Story, IsKnownInNumbersEverywhere) {
    StoryGame game(files);
    auto& provider = game.container.Get<StoryProgressProvider>();
    int changes = 0;
    provider.OnStoryProgressChanged.Add(this, [&changes](const StoryProgress&) { ++changes; });
    EXPECT_EQ(provider.GetProgress().ChapterKey, "E01C01");
    game.story();
    CompleteChapter(game);
    SeeCeremony(game);
    EXPECT_EQ(provider.GetProgress().ChapterKey, "E01C02") << "told by the chapter that begins";
    CompleteChapter(game);
    // Asked with true, the provider looks past the finished chapter: it gives the first chapter of
    // the second episode, although the player has not yet seen the end of E01C02.
    const StoryProgress& progress = provider.GetProgress(true);
    EXPECT_EQ(progress.EpisodeIndex, 2);
    EXPECT_EQ(progress.ChapterIndex, 1);
    EXPECT_EQ(progress.EpisodeKey, "E02");
    provider.RefreshProgress();
    EXPECT_EQ(changes, 3);
}

TEST_F(Story, OpensWhatWaitsForIt) {
    StoryGame game(files);
    game.story();
    // The ID goes under "LevelID" for each of the three types, episodes and tasks included.
    const auto isMet = [&game](const char* type, const char* id) {
        RawPrerequisite raw;
        raw.type = type;
        raw.data["LevelID"] = id;
        return game.container.Get<KZRPrerequisitesService>().IsPrerequisiteMet(raw);
    };
    // Being in an episode or chapter counts as having reached it. Upper and lower case make no
    // difference, and a chapter is named as episode, hyphen, chapter.
    EXPECT_TRUE(isMet("EpisodeReached", "e01"));
    EXPECT_FALSE(isMet("EpisodeReached", "E02"));
    EXPECT_TRUE(isMet("ChapterReached", "E01-e01c01"));
    EXPECT_FALSE(isMet("ChapterReached", "E01-E01C02"));
    EXPECT_FALSE(isMet("TaskComplete", "E01C01_A"));
    game.Complete("E01C01_A");
    EXPECT_TRUE(isMet("TaskComplete", "e01c01_a"));
}

// A damaged file of goods, or another device's, has taken some.
TEST_F(Story, GivesBackTheStarsThatThePlayerLacks) {
    engine::LogCapture log;
    const auto starsAfterLoading = [this](int level, bool isAllWon, int stars, std::vector<std::string> tasks) {
        // Writes that are due go out before the folder is removed, so nothing from the round
        // before reappears in this one.
        engine::PlayerFiles::WriteDue();
        std::filesystem::remove_all(Persistent(""));
        StoryGame game(files);
        game.Give("Star", stars);
        auto& levels = game.Saved<MatchThreeLevelsProgressModel>();
        levels.CurrentLevelIndex = level;
        levels.EndOfContentReached = isAllWon;
        for (const std::string& task : tasks) game.Complete(task);
        // The last task is only bought and not completed; its price has to count all the same.
        if (!tasks.empty()) game.tasks().SetTaskState(tasks.back(), TaskState::Purchased);
        auto& lost = game.container.Get<LostStars>();
        lost.Update();
        // Update must leave the stars alone until OnLoaded has been called.
        EXPECT_EQ(game.Have("Star"), stars) << "not before the save is there";
        lost.OnLoaded();
        lost.Update();
        // A second Update must not give the same stars again: 3 stay 3 and don't become 6.
        lost.Update();
        return game.Have("Star");
    };
    EXPECT_EQ(starsAfterLoading(1, false, 0, {}), 0);
    // At level 6 five levels are won, one star each; the task cost 2, so 3 should be there.
    EXPECT_EQ(starsAfterLoading(6, false, 0, {"E01C01_A"}), 3);
    // With everything won, level 6 counts as well: 6 stars less 2 and 2 leave 2, and the one he
    // has is raised to that.
    EXPECT_EQ(starsAfterLoading(6, true, 1, {"E01C01_A", "E01C02_A"}), 2) << "those of finished chapters count, too";
    // By the same count 3 would be due, but 9 are there and none is taken.
    EXPECT_EQ(starsAfterLoading(6, false, 9, {"E01C01_A"}), 9) << "what he has more stays his";
    // E09C01 has no task file, so the price of its task is unknown and nothing is given, not even
    // for the known one.
    EXPECT_EQ(starsAfterLoading(6, false, 0, {"E01C01_A", "E09C01_A"}), 0) << "nobody knows what that one cost";
}

// The twenty levels give one star each.
TEST_F(StoryTest, CostsAsManyStarsAsThereAreToWin) {
    int stars = 0;
    for (const char* chapter : {"E01C01", "E01C02", "E02C01"}) {
        const auto tasks = TaskLoaderUtils::LoadTaskFile(std::string(chapter) + ".json", files);
        // Takes the first entry of each list of costs as the price in stars, so a list must not be
        // empty and the stars have to stand first.
        for (const auto& [taskID, costs] : tasks.unlockCosts) stars += costs.front().quantity;
    }
    // Exactly equal: a higher sum would leave a task that can't be paid for, a lower one stars
    // with nothing to spend them on.
    EXPECT_EQ(stars, 20);
}

}  // namespace
}  // namespace Velmora
