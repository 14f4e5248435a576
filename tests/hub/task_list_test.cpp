/*
 * Tests that rewards for completed tasks are credited once, even when the game ends at an awkward
 * moment, and when an episode's intro is shown. Each StoryGame in a test is one run of the game
 * over the same files, so what a later run sees must have been saved by an earlier one. Credit
 * returns what it has newly given, and an empty list means that nothing was due.
 */
#include <gmock/gmock.h>

#include "world/story_game.h"
#include "world/ui/tasks/chapter_ceremonies.h"
#include "world/ui/tasks/progress_rewards.h"

namespace Velmora {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

struct ProgressRewardsTest : StoryTest {
    static std::vector<ItemInformation> Credit(StoryGame& game) {
        game.story();
        return game.container.Make<ProgressRewards>()->Credit();
    }
    static void CompleteTasks(StoryGame& game, int count) {
        const std::vector<std::string> tasks{"T[E01C01T01_LIGHT_THE_STOVE]", "T[E01C01T02_MEET_THE_STAFF]",
                                             "T[E01C01T03_OPEN_THE_WINDOWS]", "T[E01C01T04_HANG_THE_SIGN]",
                                             "T[E01C01T05_SEARCH_THE_ATTIC]"};
        game.story();  // it must have begun
        // Completes the first tasks of the list, counted from its start. A call with 3 after a
        // call with 2 therefore names the first two again and adds only the third.
        for (int i = 0; i < count; ++i) game.Complete(tasks[static_cast<std::size_t>(i)]);
        game.Save();
    }
};

TEST_F(ProgressRewardsTest, AreGivenOnceWhateverEndsTheGame) {
    int coins = 0;
    {
        StoryGame game(files);
        coins = game.Have("Coin");
        CompleteTasks(game, 2);
        EXPECT_THAT(Credit(game), IsEmpty()) << "the first mark stands at three tasks of five";
        CompleteTasks(game, 3);
    }  // before the list was opened
    {
        StoryGame game(files);
        EXPECT_THAT(Credit(game), SizeIs(1));
        EXPECT_EQ(game.Have("Coin"), coins + 100);
    }  // before the ceremony had begun
    StoryGame game(files);
    // The run before this one credited the coins, and the test did not call Save there, so the
    // credit must have been kept without it.
    EXPECT_EQ(game.Have("Coin"), coins + 100);
    EXPECT_THAT(Credit(game), IsEmpty());
}

TEST_F(ProgressRewardsTest, OfSeveralMarksAtATimeAreAllGiven) {
    StoryGame game(files);
    const int coins = game.Have("Coin");
    CompleteTasks(game, 5);
    EXPECT_THAT(Credit(game), SizeIs(2)) << "the coins of both marks, and a boost";
    // The first mark gives 100, so the second adds 400. Both come as a single entry for coins.
    EXPECT_EQ(game.Have("Coin"), coins + 500);
}

TEST(EpisodeIntros, ArePlayedAtTheChangeOfEpisodeAndLaterAlsoAsARecap) {
    using Utils = EpisodeCeremonyUtils;
    for (const auto& [episode, atChange, asRecap] :
         {std::tuple{0, false, false}, {1, false, false}, {2, true, false}, {4, true, false}, {5, true, true}}) {
        EXPECT_EQ(Utils::ShouldShowIntroForEpisodeIndex(episode, false), atChange) << episode;
        EXPECT_EQ(Utils::ShouldShowIntroForEpisodeIndex(episode, true), asRecap) << episode;
    }
}

}  // namespace
}  // namespace Velmora
