/*
 * Plays one swap on a tiny board for each kind of entity and checks what became of it. A picture
 * gives the plain tokens and extra things are laid on top by cell, with x counted from the left
 * and y from the bottom row. In the usual board the swap makes three reds in the lower row at x 0
 * to 2; they vanish and the upper tokens fall. Where a thing lies relative to those three cells
 * therefore decides whether it is hit, touched or left alone.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"

// The game's own templates, each in the situation that it is made for.
namespace Velmora::Grid {
namespace {

using Things = std::vector<GridLoader::RawGridEntityData>;
const GridLoader::RawEntityPropertyData k_oneHealth{"Health", std::int64_t{1}};

struct Templates : testing::Test {
    // Three reds come together in the lower row when (1, 1) moves down.
    static constexpr const char* k_redsMeet = "y r y g\nr b r b\n";

    // Builds a new game on each call, so a test can play twice and the second board starts
    // untouched. Objectives are read from the fixture and must be set before the call. The board
    // is resolved once before the swap, and the swap has to be accepted, or the checks that follow
    // would mean nothing.
    void Play(const char* picture, const Things& things, GridIndex index = {1, 1},
              Direction direction = Direction::Down) {
        BoardLevel level = LevelOf(picture);
        level.grid.tokens.insert(level.grid.tokens.end(), things.begin(), things.end());
        level.objectives = objectives;
        game = std::make_unique<BoardGame>(GameResources(), level, 1'000'000);
        game->Resolve();
        ASSERT_TRUE(game->Swap(index, direction)) << Picture(*game);
    }
    // Counts entities, not cells: a carpet over three cells counts as one.
    int Count(std::string_view templateID) const {
        int count = 0;
        for (const GridEntity* entity : game->Resolver().CurrentModel().GridEntities())
            count += entity->GridEntityTemplateID() == templateID;
        return count;
    }
    // Gives the first entity with this template, or null if there is none. The result belongs to
    // the current game, so fetch it again after another Play.
    const GridEntity* Find(std::string_view templateID) const {
        for (const GridEntity* entity : game->Resolver().CurrentModel().GridEntities()) {
            if (entity->GridEntityTemplateID() == templateID) return entity;
        }
        return nullptr;
    }
    std::vector<RawObjective> objectives;
    std::unique_ptr<BoardGame> game;
};

TEST_F(Templates, PearlTakesTheColourBesideIt) {
    // The pearl o at (3, 0) lies next to the matched red at (2, 0) and ends as an r.
    Play("y r y _\nr b r o\n", {});
    EXPECT_EQ(Picture(*game), Tidy(". . . _\ny b y r\n"));
}

TEST_F(Templates, PearlCopiesNoLantern) {
    // The lantern stands between the match and the pearl, so it is the pearl's neighbour in the
    // row. Its charge of 0 out of 9 keeps it from filling up here. A second CreatorStaticBlocker
    // would mean that the pearl had copied it.
    Play("y r y b _\nr b r . o\n", {Thing("CreatorStaticBlocker", {{3, 0}},
                                          {{"MatchCategory", std::string("Pink")},
                                           {"Charge", std::int64_t{0}},
                                           {"MaxCharge", std::int64_t{9}},
                                           {"CreatedEntityTemplateID", std::string("Token")}})});
    EXPECT_EQ(Count("CreatorStaticBlocker"), 1);
}

TEST_F(Templates, StarGoesWithItsToken) {
    // The star at (0, 0) sits on a matched red and goes with it. The one at (2, 1) sits on a
    // yellow token, which drops one cell.
    Play(k_redsMeet, {Thing("PinnedStar", {{0, 0}}), Thing("PinnedStar", {{2, 1}})});
    ASSERT_EQ(Count("PinnedStar"), 1);
    EXPECT_EQ(Find("PinnedStar")->Origin(), (GridIndex{2, 0}));  // its token fell
}

TEST_F(Templates, NetFallsWithItsToken) {
    // The net lies right above the matched cell (0, 0), yet keeps its one health and comes down
    // with the yellow token.
    Play(k_redsMeet, {Thing("Net", {{0, 1}}, {k_oneHealth})});
    EXPECT_EQ(Find("Net")->Origin(), (GridIndex{0, 0}));
}

TEST_F(Templates, GiftBecomesASpecialToken) {
    Play("y r y _\nr b r .\n", {Thing("PreGameBoostBlocker", {{3, 0}}, {k_oneHealth})});
    EXPECT_EQ(Count("PreGameBoostBlocker"), 0);
    // Which special token comes out is left open; the sum only demands that there is exactly one.
    EXPECT_EQ(Count("SpecialLineHorizontalBomb") + Count("SpecialLineVerticalBomb") + Count("SpecialAreaBomb") +
                  Count("SpecialObjectiveBomb"),
              1);
}

TEST_F(Templates, BarrelShowsWhatItHeld) {
    // Barrel and pink token share the cell (3, 0), beside the match. The hit takes the barrel's
    // one health and leaves the token.
    Play("y r y _\nr b r .\n", {Thing("Barrel", {{3, 0}}, {k_oneHealth}),
                                Thing("Token", {{3, 0}}, {{"MatchCategory", std::string("Pink")}})});
    EXPECT_EQ(Picture(*game), Tidy(". . . _\ny b y p\n"));
    const GridEntityModel& model = game->Resolver().CurrentModel();
    // What lay in the barrel must be visible again, so no entity left in the cell may still be
    // hidden.
    for (const GridEntity* entity : model.EntitiesAt({3, 0}))
        EXPECT_FALSE(model.GetProperty<bool>(GridEntityPropertyType::HideEntityView, entity->ID()));
}

TEST_F(Templates, LinkedBlockersWaitForEachOther) {
    const Things pair{
        Thing("LinkedBlocker", {{3, 0}}, {{"CustomType", std::string("A")}, k_oneHealth}),
        Thing("LinkedBlocker", {{3, 1}}, {{"CustomType", std::string("A")}, {"Health", std::int64_t{2}}})};
    // The match touches only the lower blocker at (3, 0). Its health of 1 would be used up, but
    // its partner of type A still has 2, so both stay.
    Play("y r y .\nr b r .\n", pair);
    EXPECT_EQ(Count("LinkedBlocker"), 2);
    // Now the types differ. The reds meet in the middle row and touch the A at (3, 1), which has
    // no partner to wait for and goes; the B above it remains.
    Play("y r r .\nr b r .\nb r b _\n",
         {Thing("LinkedBlocker", {{3, 1}}, {{"CustomType", std::string("A")}, k_oneHealth}),
          Thing("LinkedBlocker", {{3, 2}}, {{"CustomType", std::string("B")}, k_oneHealth})},
         {1, 2}, Direction::Down);
    EXPECT_EQ(Count("LinkedBlocker"), 1);
}

TEST_F(Templates, KeysOpenACoverPieceByPiece) {
    const auto cover = [](int x, int order) {
        return Thing("CoveringBlocker", {{x, 1}},
                     {{"GroupID", std::int64_t{1}}, {"GroupOrder", std::int64_t{order}}, k_oneHealth});
    };
    // Keys are red because they have to be part of the red match to open anything.
    const auto key = [](int x, int y) {
        return Thing("CoveringBlockerUnlockToken", {{x, y}}, {{"MatchCategory", std::string("Red")}});
    };
    const Things ground{Thing("CoveringBlockerTile", {{3, 1}, {4, 1}}, {{"GroupID", std::int64_t{1}}})};
    Things things = ground;
    things.insert(things.end(), {cover(3, 0), cover(4, 1), key(0, 0)});
    // Only the key at (0, 0) is in the match: one covered cell is left, and both covers are still
    // there.
    Play("y r y g p\n. b r b y\n", things);
    EXPECT_EQ(Count("CoveringBlocker"), 2);
    EXPECT_EQ(Count("CoveredCell"), 1);
    // A second key takes the place of the red token at (2, 0), so one match now uses two keys,
    // enough for the two covers. The sum is zero only if covers, covered cells and the tile are
    // all gone.
    things.push_back(key(2, 0));
    Play("y r y g p\n. b . b y\n", things);
    EXPECT_EQ(Count("CoveringBlocker") + Count("CoveredCell") + Count("CoveringBlockerTile"), 0);
}

TEST_F(Templates, AKeyThatBecomesASpecialOpensItsCoverForTheGoal) {
    objectives = engine::FromJson<std::vector<RawObjective>>(engine::ParseJson(
        R"([{"type": "RemoveEntities", "data": {"goal": 1, "entries": [{"id": "CoveringBlocker"}]}}])", "goal"));
    // Swapping @ with | puts the red key in no line of three, so the cover at (4, 0) has to open
    // through the effect of that swap. Removing it must also count for the goal of 1.
    Play("@ | r b r\n. b g r .\n",
         {Thing("CoveringBlockerUnlockToken", {{0, 0}}, {{"MatchCategory", std::string("Red")}}),
          Thing("CoveringBlocker", {{4, 0}},
                {{"GroupID", std::int64_t{1}}, {"GroupOrder", std::int64_t{0}}, k_oneHealth})},
         {0, 1}, Direction::Right);
    EXPECT_EQ(Count("CoveringBlocker") + Count("LooseKey"), 0);
    EXPECT_TRUE(game->IsWon());
}

TEST_F(Templates, LanternTurnsTokensWhenItIsFull) {
    // At (3, 1) the lantern touches neither a matched cell nor its charge limit. That no p appears
    // also shows that a pink lantern is not itself drawn as p.
    Play("y r y .\nr b r b\n", {Thing("CreatorStaticBlocker", {{3, 1}},
                                      {{"MatchCategory", std::string("Pink")},
                                       {"Charge", std::int64_t{1}},
                                       {"MaxCharge", std::int64_t{2}},
                                       {"CreatedEntityTemplateID", std::string("Token")}})});
    EXPECT_EQ(Picture(*game).find('p'), std::string::npos);  // nothing matched beside it
    // At (3, 0) it lies beside the match, so its charge goes from 1 to the full 2 and two pink
    // tokens appear.
    Play("y r y b\nr b r .\n", {Thing("CreatorStaticBlocker", {{3, 0}},
                                      {{"MatchCategory", std::string("Pink")},
                                       {"Charge", std::int64_t{1}},
                                       {"MaxCharge", std::int64_t{2}},
                                       {"CreatedEntityTemplateID", std::string("Token")}})});
    const std::string after = Picture(*game);
    EXPECT_EQ(std::count(after.begin(), after.end(), 'p'), 2) << after;
}

TEST_F(Templates, CarpetGrowsWhereAMatchTouchesIt) {
    Play(k_redsMeet, {Thing("SpreadingTile", {{0, 0}})});
    // The carpet stays one entity: its own cell plus the two other matched ones make three.
    EXPECT_EQ(Find("SpreadingTile")->GridIndices().size(), 3u);
}

TEST_F(Templates, DirtGoesWithTheTokensOnIt) {
    // One entity covers three separate cells. The match clears (0, 0) and (1, 0), and the origin
    // moves to the cell that is left.
    Play(k_redsMeet, {Thing("DirtTile", {{0, 0}, {1, 0}, {3, 0}})});
    ASSERT_EQ(Find("DirtTile")->GridIndices().size(), 1u);
    EXPECT_EQ(Find("DirtTile")->Origin(), (GridIndex{3, 0}));
}

TEST_F(Templates, WallBreaksWhenAMatchSpansIt) {
    // Both cells of the first wall are in the match, so it runs across that wall. Of the second
    // wall only (2, 0) is matched, which is not enough.
    Play(k_redsMeet, {Thing("BreakableWall", {{0, 0}, {1, 0}}, {k_oneHealth}),
                      Thing("BreakableWall", {{2, 0}, {3, 0}}, {k_oneHealth})});
    ASSERT_EQ(Count("BreakableWall"), 1);
    EXPECT_EQ(Find("BreakableWall")->Origin(), (GridIndex{2, 0}));
}

TEST_F(Templates, BarnaclesGrowUnlessOneWasBroken) {
    const GridLoader::RawEntityPropertyData first{"Variation", std::int64_t{1}};
    Play("y r y g\nr b r b\n", {Thing("SpreadableCage", {{3, 1}}, {first})});
    EXPECT_EQ(Count("SpreadableCage"), 2);
    // The cage at (0, 0) is on a matched red and breaks. Two less one is 1; growth in the same
    // turn would have made it 2 again.
    Play("y r y g\nr b r b\n",
         {Thing("SpreadableCage", {{3, 1}}, {first}), Thing("SpreadableCage", {{0, 0}}, {first})});
    EXPECT_EQ(Count("SpreadableCage"), 1);
}

TEST_F(Templates, KelpGrowsUnlessItWasCut) {
    Play("y r y g\nr b r b\n", {Thing("SpreadableBlocker", {{3, 1}})});
    // Unlike the barnacles, which add entities, kelp adds cells to the one it has, so its cells
    // are counted.
    EXPECT_EQ(Find("SpreadableBlocker")->GridIndices().size(), 2u);
    // The cell (3, 0) lies beside the match and is cut off. The cell that remains must not grow
    // back in the same turn.
    Play("y r y g\nr b r b\n", {Thing("SpreadableBlocker", {{3, 0}, {3, 1}})});
    EXPECT_EQ(Find("SpreadableBlocker")->GridIndices().size(), 1u);
}

}  // namespace
}  // namespace Velmora::Grid
