/*
 * Lets the shuffle solver search small boards drawn as text and checks its answer: either a plan
 * that leaves no match but at least one valid swap, or a failure with an empty plan. The solver
 * gets the game's own live model, so the board's picture is compared before and after the search.
 * A plan changes nothing until a test moves the entities itself. Seeds are fixed, which makes a
 * failing arrangement repeatable.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"
#include "board/rules/swaps.h"
#include "board/solvers/pattern_matcher.h"
#include "board/solvers/shuffle_solver.h"

namespace Velmora::Grid {
namespace {

ShuffleSolver::Plan Shuffle(BoardGame& game, bool& success) {
    GridResolver& resolver = game.Resolver();
    ShuffleSolver solver(resolver.CurrentModel(), resolver, resolver.RuleContainer(), resolver.Layout());
    ShuffleSolver::Plan plan;
    success = solver.TryGetShuffledGridEntitiesWithAtLeastOneMove(plan);
    return plan;
}

TEST(Shuffle, LeavesAMoveButNoMatch) {
    const char* picture = "r b r b r b\nb r b r b r\ng y g y g y\ny g 1 g 1 g\n. R . . . .\n";
    for (std::int64_t seed = 1'000'000; seed < 1'000'020; ++seed) {
        BoardGame game(GameResources(), LevelOf(picture), seed);
        GridEntityModel& model = game.Resolver().CurrentModel();
        const std::string before = Picture(game);
        bool success = false;
        const ShuffleSolver::Plan plan = Shuffle(game, success);
        ASSERT_TRUE(success);
        // Three rows of six letters give 18 and the fourth row adds four between its digits, hence
        // 22. The R at the bottom is the one left out.
        EXPECT_EQ(plan.size(), 22u);       // all tokens but the caged one
        EXPECT_EQ(Picture(game), before);  // the search puts everybody back

        // The plan names target cells, while MoveEntity wants an offset: from (1, 2) to (4, 0)
        // would be (3, -2). All offsets are worked out before the first move, and the moves then
        // go by ID, so moving no longer reads the plan's entities.
        std::vector<std::pair<NumericID, CoordinateOffset>> moves;
        for (const auto& [entity, target] : plan) moves.emplace_back(entity->ID(), target - entity->Origin());
        for (const auto& [id, offset] : moves) model.MoveEntity(id, offset);
        EXPECT_FALSE(
            GridUtils::AreAnyMatchesAvailable(model, game.Resolver().RuleContainer(), game.Resolver().Layout()))
            << Picture(game);
        EXPECT_TRUE(GridRuleUtils::AnyValidSwappables(game.Resolver())) << Picture(game);
    }
}

// One unlucky beginning must not decide.
TEST(Shuffle, FindsTheFewArrangementsOfACrowdedBoard) {
    // Letters stand three in a line in just two places here: the middle of the second row, and the
    // fifth column from the fourth row down.
    const char* picture = "# y # # # #\n# # g y g #\n# # # r # y\nb # y # r #\n# b # r g #\n# # # # y b\n";
    for (std::int64_t seed = 1'000'000; seed < 1'000'040; ++seed) {
        BoardGame game(GameResources(), LevelOf(picture), seed);
        bool success = false;
        Shuffle(game, success);
        EXPECT_TRUE(success) << seed;
    }
}

// Two reds and a caged one are enough for a match.
TEST(Shuffle, CountsWhatSitsInCages) {
    for (std::int64_t seed = 1'000'000; seed < 1'000'010; ++seed) {
        // The free tokens hold no colour three times. Only with the caged R do the reds make
        // three, so a solver that counted free tokens alone would give up.
        BoardGame game(GameResources(), LevelOf("r b y\nR g r\n"), seed);
        bool success = false;
        Shuffle(game, success);
        EXPECT_TRUE(success) << seed;
    }
}

TEST(Shuffle, GivesUpWhereNothingHelps) {
    for (const char* picture : {"r b\n",                     // too few of any colour
                                "r r r r\n",                 // always a match
                                "r g b\ng b r\nb r g\n"}) {  // three of each, but the search may end
        BoardGame game(GameResources(), LevelOf(picture), 1'000'000);
        const std::string before = Picture(game);
        bool success = false;
        const ShuffleSolver::Plan plan = Shuffle(game, success);
        // Either outcome is allowed for the third board, but the flag and the plan must agree.
        EXPECT_EQ(success, !plan.empty()) << picture;
        // The length picks the hopeless boards: their pictures have 4 and 8 characters, the third
        // has 18.
        if (std::string_view(picture).size() < 10) {
            EXPECT_FALSE(success) << picture;
        }
        EXPECT_EQ(Picture(game), before);
    }
}

TEST(PatternSizes, DependOnHowManyWereLaid) {
    const PatternSizeDistributionSet sizes = ShuffleSolver::CreateDefaultPatternSizeDistributionSet();
    RandomNumberProvider random(1'000'000);
    int large = 0;
    for (int i = 0; i < 1000; ++i) {
        // The comparison adds 1 for a drawn size of 4 and 0 otherwise. With none laid about half
        // of 1000 draws should be 4, with seven laid not one.
        large += sizes.Get(0)->GetRandomItem(random) == 4;
        EXPECT_NE(sizes.Get(7)->GetRandomItem(random), 4);
    }
    EXPECT_NEAR(large, 500, 80);
    EXPECT_EQ(sizes.Get(-1), nullptr);
}

}  // namespace
}  // namespace Velmora::Grid
