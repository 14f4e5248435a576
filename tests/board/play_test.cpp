/*
 * Plays moves on small drawn boards and on level files, and checks what is left on the board. Most
 * tests build a BoardGame from a picture, call Resolve so that the board comes to rest, make a
 * move by swap, tap or double tap, and compare the new picture or the model with what is expected.
 * Others look through the stages that a move left behind, to see what happened on the way. Seeds
 * are fixed, so a failure can be repeated.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"
#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "board/rules/selectors.h"
#include "board/rules/swaps.h"

namespace Velmora::Grid {
namespace {

struct Move {
    // Becomes part of the test's name, so it must be unique and hold just letters and digits.
    const char* name;
    const char* before;
    GridIndex index;
    std::optional<Direction> swap;  // none: a double tap
    const char* after;
};

class Moves : public testing::TestWithParam<Move> {};

TEST_P(Moves, LeadFromOneBoardToTheNext) {
    const Move& move = GetParam();
    BoardGame game(GameResources(), LevelOf(move.before), 1'000'000);
    // Brings the drawn board to rest first, so that the change seen afterwards is the move's own.
    game.Resolve();
    EXPECT_TRUE(move.swap ? game.Swap(move.index, *move.swap) : game.DoubleTap(move.index));
    EXPECT_EQ(Picture(game), Tidy(move.after));
}

// The last row of a picture is y 0. In the first case b and r change places in the left column,
// the bottom r r r goes, and b and g fall one cell. Pieces also slide sideways into a gap below:
// in BombsSetOffBombs the row bomb sets off the one at (3, 1), which empties the last column, and
// the g above the third column's b slides to (3, 0). A made special lies where the moved piece
// came to rest, as at (1, 0) after the four.
INSTANTIATE_TEST_SUITE_P(
    Board, Moves,
    testing::Values(Move{"ThreeInARowGoAndTheRestFalls",
                         "g . .\n"
                         "r b y\n"
                         "b r r\n",
                         {0, 0},
                         Direction::Up,
                         ". . .\n"
                         "g . .\n"
                         "b b y\n"},
                    Move{"FourMakeALineBombWhereThePlayerMoved",
                         "y r y g\n"
                         "r b r r\n",
                         {1, 1},
                         Direction::Down,
                         ". b . .\n"
                         "y | y g\n"},
                    Move{"FiveMakeAColorBomb",
                         "y g r g y\n"
                         "r r b r r\n",
                         {2, 1},
                         Direction::Down,
                         ". . b . .\n"
                         "y g @ g y\n"},
                    Move{"CornersMakeAnAreaBomb",
                         "r g y _\n"
                         "r y g _\n"
                         "g r r _\n"
                         "r b b _\n",
                         {0, 0},
                         Direction::Up,
                         ". . . _\n"
                         ". g y _\n"
                         "* y g _\n"
                         "g b b _\n"},
                    Move{"SquaresMakeARocket",
                         "r r g\n"
                         "r y r\n",
                         {2, 0},
                         Direction::Left,
                         ". . g\n"
                         ". ^ y\n"},
                    Move{"MatchesHitCratesBesideThem",
                         "y r 2 _\n"
                         "r y r 2\n",
                         {1, 1},
                         Direction::Down,
                         ". . 1 _\n"
                         "y y . 1\n"},
                    Move{"MatchesBreakACageAndLeaveWhatWasInIt",
                         "y r y\n"
                         "R b r\n",
                         {1, 1},
                         Direction::Down,
                         "y . .\n"
                         "r b y\n"},
                    Move{"LineBombClearsItsRow",
                         "r g b\n"
                         "y - y\n",
                         {1, 0},
                         std::nullopt,
                         ". . .\n"
                         "r g b\n"},
                    Move{"StoneStopsARocketAndBreaks", "r # g -\n", {3, 0}, std::nullopt, "r . . .\n"},
                    Move{"BombsSetOffBombs",
                         "g b g b\n"
                         "y - y |\n"
                         "b g b r\n",
                         {1, 1},
                         std::nullopt,
                         ". . . .\n"
                         "g b . .\n"
                         "b g b g\n"},
                    Move{"ColorBombTakesTheColourOfItsPartner",
                         "@ b r\n"
                         "b r b\n",
                         {0, 1},
                         Direction::Right,
                         ". . .\n"
                         ". r r\n"},
                    Move{"TwoLineBombsClearACross",
                         "g y _\n"
                         "- | b\n"
                         "r b r\n",
                         {0, 1},
                         Direction::Right,
                         ". . _\n"
                         ". . .\n"
                         "r g r\n"},
                    Move{"TwoColorBombsClearTheBoard",
                         "g y g\n"
                         "@ @ b\n",
                         {0, 0},
                         Direction::Right,
                         ". . .\n"
                         ". . .\n"},
                    Move{"ATokenMaySwapWithASpecialWithoutAMatch",
                         "g y g\n"
                         "r - b\n",
                         {0, 0},
                         Direction::Right,
                         ". . .\n"
                         "g y g\n"}),
    [](const auto& info) { return info.param.name; });

TEST(PlayedBoard, RefusesASwapWithoutAMatch) {
    BoardGame game(GameResources(), LevelOf("g r b\nr b r\n"), 1'000'000);
    game.Resolve();
    const std::string before = Picture(game);
    // The swap would give r r b above g b r, which has no three in a row, so both pieces stay and
    // the one move isn't spent.
    EXPECT_FALSE(game.Swap({0, 0}, Direction::Up));
    EXPECT_EQ(Picture(game), before);
    EXPECT_EQ(game.MovesLeft(), 1);
}

TEST(PlayedBoard, SwapsByTwoTaps) {
    BoardGame game(GameResources(), LevelOf("g . .\nr b y\nb r r\n"), 1'000'000);
    game.Resolve();
    // The first tap selects b and returns false, as no move was made yet. The second tries to swap
    // it with y, which matches nothing, and leaves both selected.
    EXPECT_FALSE(game.Tap({1, 1}));
    EXPECT_FALSE(game.Tap({2, 1})) << "nothing matches";
    EXPECT_EQ(game.Resolver().RuleContainer().SelectedEntityIDs().size(), 2u) << "so that the pair can be shown";
    // This tap begins a new pair instead of joining the old one. The next completes it and makes
    // the same move as ThreeInARowGoAndTheRestFalls.
    EXPECT_FALSE(game.Tap({0, 0}));
    EXPECT_TRUE(game.Tap({0, 1}));
    EXPECT_EQ(Picture(game), Tidy(". . .\ng . .\nb b y\n"));
}

TEST(PlayedBoard, AColourBombSwappedByTapsTakesTheColourOfItsPartner) {
    BoardGame game(GameResources(), LevelOf("b y b\nb g y\n@ g b\n"), 1'000'000);
    game.Resolve();
    // The bomb's partner is the g at (1, 0). There are four b and two g on the board, so a bomb
    // that went for the most frequent colour would clear b and leave g standing.
    game.Tap({0, 0});
    EXPECT_TRUE(game.Tap({1, 0}));
    EXPECT_EQ(Picture(game).find('g'), std::string::npos) << Picture(game);
    EXPECT_NE(Picture(game).find('b'), std::string::npos) << "the most frequent colour";
}

TEST(PlayedBoard, BoostsCostNoMove) {
    // Removing takes one tap and the free swap takes two. The free swap is carried out although it
    // makes no match: b and r in the left column change places and stay there.
    const struct {
        const char* boost;
        std::vector<GridIndex> taps;
        const char* after;
    } cases[] = {
        {"BoostM3InGameRemoveOne", {{1, 1}}, "g . b\nr y r\nb g *\n"},
        {"BoostM3InGameRemoveMultiple", {{1, 1}}, ". . .\n. . b\nb g *\n"},
        {"BoostM3InGameFreeSwap", {{0, 0}, {0, 1}}, "g y b\nb b r\nr g *\n"},
    };
    for (const auto& [boost, taps, after] : cases) {
        // The bomb is there so that a move remains and nothing is shuffled.
        BoardLevel level = LevelOf("g y b\nr b r\nb g *\n");
        // Set apart from the single move that LevelOf gives, so that a move spent by mistake shows
        // up as 4.
        level.moves = 5;
        BoardGame game(GameResources(), level, 1'000'000);
        game.Resolve();
        game.SelectBoost(boost);
        for (const GridIndex tap : taps) game.Tap(tap);
        EXPECT_EQ(game.MovesLeft(), 5) << boost;
        EXPECT_EQ(Picture(game), Tidy(after)) << boost;
    }
}

TEST(PlayedBoard, BottlesLeaveThroughTheExitAndCount) {
    BoardLevel level = LevelOf("v . .\nr b y\nb r r\n");
    // The exit isn't where the bottle starts but where it lands. The swap clears the bottom row, b
    // falls to (0, 0) and the bottle from (0, 2) to (0, 1). Its removal there meets the goal of 1.
    level.grid.tiles.push_back(Thing("TokenExit", {{0, 1}}));
    level.objectives.push_back({GameObjectiveDefs::ObjectiveType::RemoveEntities,
                                engine::ParseJson(R"({"goal": 1, "entries": [{"id": "Bottle"}]})", "test")});
    BoardGame game(GameResources(), level, 1'000'000);
    game.Resolve();
    EXPECT_TRUE(game.Swap({0, 0}, Direction::Up));
    EXPECT_TRUE(game.IsWon());
}

// A shuffle moves pieces, which reminds a bottle of the exit that it stands on. The board must come to rest all the
// same.
TEST(PlayedBoard, AShuffleMayLetABottleOut) {
    // No swap in this row brings three of a colour together, as the colours repeat in the order r,
    // b, g. The bottle stands on the exit from the start.
    BoardLevel level = LevelOf("v r b g r b g r\n");
    level.grid.tiles.push_back(Thing("TokenExit", {{0, 0}}));
    BoardGame game(GameResources(), level, 1'000'000);
    game.Resolve();
    EXPECT_EQ(Picture(game).find('v'), std::string::npos) << Picture(game);
    // Once the bottle is out, three r are left among seven pieces, enough for a row with a valid
    // swap such as r r b r.
    EXPECT_TRUE(GridRuleUtils::AnyValidSwappables(game.Resolver())) << Picture(game);
}

// A piece keeps what a blow doesn't change, since goals know it by that.
TEST(PlayedBoard, AHitKeepsWhatAPieceIsKnownBy) {
    BoardLevel level = LevelOf("r r r\ng . b\n");
    // The cabinet fills the gap under the ready match. Resolve clears r r r without a move, and
    // that hits the cabinet once: Health goes from 3 to 2 while Variation stays 2.
    level.grid.tokens.push_back(Thing("Cabinet", {{1, 0}}, {{"Health", 3}, {"Variation", 2}}));
    BoardGame game(GameResources(), level, 1'000'000);
    game.Resolve();
    const GridEntityModel& model = game.Resolver().CurrentModel();
    const auto& entities = model.GridEntities();
    // Looked up by its template, since the ID is given out when the board is built.
    const auto cabinet = std::find_if(entities.begin(), entities.end(), [](const GridEntity* entity) {
        return entity->GridEntityTemplateID() == "Cabinet";
    });
    ASSERT_NE(cabinet, entities.end());
    EXPECT_EQ(model.GetProperty<std::int32_t>(GridEntityPropertyType::Health, (*cabinet)->ID()), 2);
    EXPECT_EQ(model.GetProperty<std::int32_t>(GridEntityPropertyType::Variation, (*cabinet)->ID()), 2);
}

// A colour bomb beside a rocket turns pieces into rockets.
TEST(PlayedBoard, AStarGoesWithTheSpecialThatItsPieceBecomes) {
    BoardLevel level = LevelOf("b g r y\nr g b r\n@ - b g\n");
    // The stars share their cells with coloured pieces, one above the bomb and four along the top
    // row, so they lie on several colours.
    for (const GridIndex index : {GridIndex{0, 1}, GridIndex{0, 2}, GridIndex{1, 2}, GridIndex{2, 2}, GridIndex{3, 2}})
        level.grid.tokens.push_back(Thing("PinnedStar", {index}));
    level.moves = 5;
    BoardGame game(GameResources(), level, 1'000'000);
    game.Resolve();
    EXPECT_TRUE(game.Swap({0, 0}, Direction::Right));
    const GridEntityModel& model = game.Resolver().CurrentModel();
    // Wherever a star is still on the board, something that falls must be in the same cell. A star
    // left behind by its piece would lie alone or on a gap.
    for (const GridEntity* entity : model.GridEntities()) {
        if (entity->GridEntityTemplateID() == "PinnedStar") {
            EXPECT_TRUE(GridRuleUtils::GetFirstGridEntityAtIndexWithRule(
                model, game.Resolver().RuleContainer(), entity->Origin(), GridEntityRuleID::FallsWithGravity))
                << Picture(game);
        }
    }
}

TEST(PlayedBoard, BeltsHoldWhereSomebodyStays) {
    BoardLevel level = LevelOf("g y b r r\ny R r b g\n");
    // The four cells form a ring, in the order that the belt follows. The caged R at (1, 0) can't
    // be carried along, so its neighbours have to stay too.
    const GridIndex belt[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (int i = 0; i < 4; ++i) {
        level.grid.tiles.push_back(Thing("ConveyorBlocker", {belt[i]}, {{"ConveyorID", 1}, {"ConveyorOrder", i}}));
    }
    BoardGame game(GameResources(), level, 1'000'000);
    game.Resolve();
    // Makes r r r in the top row, away from the belt, so that a move is played. Had the belt
    // turned, the pieces in the two left columns would have changed places.
    EXPECT_TRUE(game.Swap({2, 0}, Direction::Up));
    EXPECT_EQ(Picture(game), Tidy("g y . . .\ny R b b g\n"));
}

// Those of the bomb's colour that its step doesn't take off the board.
GridEntityList LeftStandingBy(const GridDamageData& blast, const GridResolutionStage& stage) {
    // This model shows the board before the step's own records are applied. What the step removes
    // is still in it, which is why the removal has to be asked for separately.
    const GridEntityModel& model = stage.GridEntityModel();
    const auto colourOf = [&model](const GridEntity& entity) {
        return model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity.ID());
    };
    std::optional<SharedText> colour;
    // The bomb's colour isn't read from the blast but from the pieces in the damaged cells. Pieces
    // without a colour are passed over, and the last one found with a colour decides.
    for (const GridIndex index : blast.damagedIndices) {
        for (const GridEntity* entity : model.EntitiesAt(index)) colour = colourOf(*entity) ? colourOf(*entity) : colour;
    }
    GridEntityList left;
    for (const GridEntity* entity : model.GridEntities()) {
        // The first test keeps out pieces without a colour; otherwise they would equal an empty
        // colour when the blast hit nothing coloured.
        if (colourOf(*entity) && colourOf(*entity) == colour && !GridRuleUtils::WillEntityBeRemoved(*entity, stage))
            left.push_back(entity);
    }
    return left;
}

// Also when others set it off, and while everything falls.
TEST(PlayedBoard, LeavesNothingOfTheColourThatAColourBombClears) {
    const std::string path = "tests/board/levels/bombs.json";
    const BoardLevel level = BoardLevel::Read(*engine::Files::Read(path), path, Pictures());
    // Counted so that the test can't pass by looking at no blasts: the check at the end asks for
    // more than 100 over the twenty seeds.
    int blasts = 0;
    for (std::int64_t seed = 1; seed <= 20; ++seed) {
        BoardGame game(GameResources(), level, seed);
        game.Resolve();
        while (!game.IsOver()) {
            const GridEntityList bombs = GridRuleUtils::GetActivatableEntities(game.Resolver());
            if (bombs.empty()) break;
            // The remainder varies the choice from seed to seed and keeps it within the list, yet
            // the same seed picks the same way again.
            game.DoubleTap(bombs[static_cast<std::size_t>(seed) % bombs.size()]->Origin());
            for (const auto& stage : game.Resolver().AllResolutionStages()) {
                for (const auto& blast : stage->UnfilteredGridDamage()) {
                    // The source may be missing from the stage's model, so null has to be passed
                    // over before its template is read.
                    const GridEntity* source = stage->GridEntityModel().Get(blast->sourceEntityID);
                    if (!source || source->GridEntityTemplateID() != "SpecialColorBomb") continue;
                    ++blasts;
                    EXPECT_TRUE(LeftStandingBy(*blast, *stage).empty()) << "seed " << seed << "\n" << Picture(game);
                }
            }
        }
    }
    EXPECT_GT(blasts, 100);
}

// The same seed and the same moves give the same records, whatever is on the board.
std::string PlayGame(const std::string& path, std::int64_t seed) {
    BoardGame game(GameResources(), BoardLevel::Read(*engine::Files::Read(path), path, Pictures()), seed);
    game.Resolve();
    std::string records;
    // Stops after twelve moves, when the game is over or when no valid swap is left, whichever
    // comes first.
    for (int move = 0; move < 12 && !game.IsOver(); ++move) {
        const auto swaps = GridRuleUtils::GetValidSwapActions(game.Resolver(), 3);
        if (swaps.empty()) break;
        // The swap is read through a reference into swaps, so that list has to live until the move
        // is made.
        const auto& swap = *swaps.back();
        game.Swap(swap.entity->Origin(), game.Resolver().Layout().GetDirectionFromCoordinateOffset(swap.offset));
        // Records are gathered after each move, in the order of the stages, so a difference in any
        // step shows in the text.
        for (const auto& stage : game.Resolver().AllResolutionStages()) records += WriteRecords(*stage);
        EXPECT_TRUE(game.FindHoles().empty()) << path << "\n" << Picture(game);
    }
    return records;
}

TEST(PlayedBoard, RepeatsItselfWithTheSameSeed) {
    for (const char* level : {"plain", "blockers", "covers", "currents", "treasures"}) {
        const std::string path = std::string("tests/board/levels/") + level + ".json";
        const std::string first = PlayGame(path, 2'000'000);
        // Two empty texts would be equal as well, so the game must have left something to compare.
        EXPECT_GT(first.size(), 1000u) << path;
        // Compared inside EXPECT_TRUE, which keeps the long texts out of the message when they
        // differ.
        EXPECT_TRUE(first == PlayGame(path, 2'000'000)) << path;
        EXPECT_FALSE(first == PlayGame(path, 3'000'000)) << path;
    }
}

// The first boards of these levels teach what larger matches make, whatever else is drawn for them.
TEST(Levels, HaveTheMatchReadyThatTheirLessonShows) {
    const struct {
        const char* level;
        GridIndex from;
        Direction direction;
        const char* makes;
    } lessons[] = {{"TwoBaskets", {4, 4}, Direction::Left, "SpecialObjectiveBomb"},
                   {"BrokenCrates", {5, 4}, Direction::Left, "SpecialAreaBomb"},
                   {"ThinIce", {3, 4}, Direction::Down, "SpecialColorBomb"},
                   {"CagedGulls", {3, 3}, Direction::Right, "SpecialAreaLineBomb"}};
    for (const auto& [name, from, direction, makes] : lessons) {
        const std::string path = fmt::format("assets/content/MATCH/LEVELS/{}.json", name);
        const BoardLevel level = BoardLevel::Read(*engine::Files::Read(path), path, Pictures());
        // Ten seeds fill the rest of the board differently, while the lesson's swap has to work
        // with each of them.
        for (std::int64_t seed = 1'000'000; seed < 1'000'010; ++seed) {
            BoardGame game(GameResources(), level, seed);
            game.Resolve();
            EXPECT_TRUE(game.Swap(from, direction)) << name;
            // A special may go off later in the same move and be gone from the last stage, so one
            // stage that holds it is enough.
            const auto isMade = [&](const auto& stage) {
                return !GridUtils::FindAllEntitiesWithTemplateID(makes, stage->GridEntityModel()).empty();
            };
            EXPECT_TRUE(std::ranges::any_of(game.Resolver().AllResolutionStages(), isMade)) << name << ", " << seed;
        }
    }
}

}  // namespace
}  // namespace Velmora::Grid
