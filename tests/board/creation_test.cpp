/*
 * Checks how a board comes from raw level data, from the single steps up to whole games. The first
 * tests crop and read raw grids, the fixture draws from weighted sets under limits, and the rest
 * build a BoardGame from a text picture and look at its pieces, its errors or its layers. Seeds
 * are fixed, so a random board or draw is the same on each run. The last test turns raw objectives
 * into a model.
 */
#include <gtest/gtest.h>

#include "board/creation/distribution_set.h"
#include "board/creation/grid_layering_provider.h"
#include "board/objectives/level_objectives.h"
#include "board/played_board.h"
#include "board/rules/swaps.h"
#include "board/solvers/pattern_matcher.h"
#include "engine/base/log.h"

namespace Velmora::Grid {
namespace {

using GridLoader::RawGridData;

TEST(RawGrid, CropsToTheCellsInUse) {
    RawGridData grid;
    grid.width = grid.height = 50;
    grid.Crop();
    EXPECT_EQ(grid.width, 50);  // nothing to go by
    // The cells in use span x 3 to 7 and y 2 to 9, hence 5 by 8. The lowest x and y become the
    // origin: (3, 2) moves to (0, 0) and (7, 9) to (4, 7).
    grid.tiles = {Thing("BoardTile", {{3, 2}, {7, 2}})};
    grid.tokens = {Thing("Token", {{7, 9}})};
    grid.Crop();
    EXPECT_EQ(std::pair(grid.width, grid.height), std::pair(5, 8));
    EXPECT_EQ(grid.tiles[0].gridIndices[0], (GridIndex{0, 0}));
    EXPECT_EQ(grid.tokens[0].gridIndices[0], (GridIndex{4, 7}));

    // Something without a cell is an error, not something to pass over.
    grid.tokens.push_back(Thing("Token", {}));
    EXPECT_THROW(grid.Crop(), engine::DataError);
    // This replaces the empty list, so the far cell is the only thing wrong now. It would stretch
    // the grid to about a billion columns.
    grid.tokens.back().gridIndices = {{1'000'000'000, 0}};
    EXPECT_THROW(grid.Crop(), engine::DataError);
}

TEST(RawGrid, ReadsASingleEntityAsTheLast) {
    const auto item = engine::FromJson<GridLoader::RawGridEntityDistributionItemModel>(engine::ParseJson(
        R"({"Key": "k", "entity": {"id": "E"}, "entities": [{"id": "A", "properties": [{"name": "Activated", "value": true}]}], "probability": 3})",
        "item"));
    // The lone "entity" goes behind the "entities" and its own field is emptied, so that one list
    // holds everything.
    ASSERT_EQ(item.entities.size(), 2u);
    EXPECT_EQ(item.entities[1].id, "E");
    EXPECT_FALSE(item.entity);
    // A JSON true is kept as text, with a capital letter.
    EXPECT_EQ(GridLoader::CreateEntityDataFromRawData(item.entities[0]).Properties()[0].stringValue, "True");
}

// GoogleTest makes a new fixture for each test, so every test starts with an empty model and the
// generator at its seed. Within a test, draws share both, and their order matters.
class Distribution : public testing::Test {
protected:
    static GridLoader::RawGridEntityDistributionItemModel Item(const char* colour, std::int32_t probability) {
        GridLoader::RawGridEntityDistributionItemModel item;
        item.entities = {Thing("Token", {}, {{"MatchCategory", colour}})};
        item.probability = probability;
        return item;
    }
    static GridEntityDistributionSetController SetOf(
        std::vector<GridLoader::RawGridEntityDistributionItemModel> items) {
        return {GridEntityDistributionSetModel({"Tokens", std::move(items)}), nullptr};
    }
    // Gives the drawn colour, or "nothing" if the set has no item to offer. It reads the first
    // property of the first entity, so it suits only items that have one, as those made by Item
    // do.
    SharedText Draw(GridEntityDistributionSetController& set) {
        const auto item = set.GetRandomItem(model, random);
        return item ? item->entities.front().Properties().front().stringValue : SharedText("nothing");
    }
    GridEntityModel model;
    RandomNumberProvider random{1'000'000};
};

TEST_F(Distribution, DrawsByWeight) {
    auto set = SetOf({Item("Red", 1), Item("Blue", 0), Item("Green", 3)});
    std::map<std::string, int> counts;
    for (int i = 0; i < 4000; ++i) ++counts[Draw(set)];
    // Blue weighs 0 and must not turn up at all. Red weighs 1 of 4, so about 1000 of 4000 draws;
    // the standard deviation is about 27, which leaves the margin of 120 ample.
    EXPECT_EQ(counts.size(), 2u);
    EXPECT_NEAR(counts["Red"], 1000, 120);
}

TEST_F(Distribution, KeepsItsLimitsWithoutADraw) {
    auto item = Item("Red", 1);
    item.maximumPerResolution = 2;
    item.maximumTokensForDistribution = 3;
    auto set = SetOf({item});
    EXPECT_EQ(Draw(set), "Red");
    EXPECT_EQ(Draw(set), "Red");
    // A copy of the generator shows whether the next draw uses up a number. With nothing left to
    // choose from it must not, or later draws would shift.
    RandomNumberProvider before = random;
    EXPECT_EQ(Draw(set), "nothing");
    EXPECT_EQ(before.Next(), random.Next());
    // A new resolution lifts the limit of 2 but keeps the total: the next Red is the third of 3,
    // and then the set is exhausted until Reset.
    set.StartNewResolution();
    EXPECT_EQ(Draw(set), "Red");
    EXPECT_EQ(Draw(set), "nothing");
    set.Reset();
    EXPECT_EQ(Draw(set), "Red");
}

TEST_F(Distribution, CountsTokensOnTheBoardAndOnTheirWay) {
    GridEntityPropertyDefs::RegisterProperties(model.PropertyModel());
    GridEntityFactory factory;
    for (std::int32_t x = 0; x < 4; ++x) {
        auto token = factory.CreateGridEntity("Token", std::vector<GridIndex>{{x, 0}});
        // Three Reds and a Blue. If the Blue counted against Red's limit of 4, the first draw
        // below would already give nothing.
        model.SetProperty(GridEntityPropertyType::MatchCategory, token->ID(), SharedText(x == 3 ? "Blue" : "Red"));
        model.AddEntity(std::move(token));
    }
    auto item = Item("Red", 1);
    item.maximumTokensOnBoard = 4;
    auto set = SetOf({item});
    // Three on the board and this one on its way make 4, so the second draw finds the limit
    // reached.
    EXPECT_EQ(Draw(set), "Red");
    EXPECT_EQ(Draw(set), "nothing");
    set.StartNewStage();
    EXPECT_EQ(Draw(set), "Red") << "only the board counts now, and it didn't come down there";
}

TEST_F(Distribution, FillsABoardUpToItsLimit) {
    BoardLevel level = LevelOf("? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n");
    auto& items = level.grid.distributionSets.front().items;
    // Red has 90 of 93 parts of the weight, so without a limit nearly all 24 cells would be red.
    // Exactly 5 means that the limit is reached and not passed.
    items = {Item("Red", 90), Item("Blue", 1), Item("Green", 1), Item("Yellow", 1)};
    items.front().maximumTokensOnBoard = 5;
    for (std::int64_t seed = 1'000'000; seed < 1'000'010; ++seed) {
        const BoardGame game(GameResources(), level, seed);
        const std::string board = Picture(game);
        EXPECT_EQ(std::count(board.begin(), board.end(), 'r'), 5) << board;
    }
}

// Also when a board is drawn several times before it has a move.
TEST_F(Distribution, GivesEachPieceAColourBesideBottles) {
    BoardLevel level = LevelOf("? ? ?\n? ? ?\n");
    auto& items = level.grid.distributionSets.front().items;
    auto bottle = Item("", 3);
    // The bottle has no colour of its own, and with a weight of 3 it mixes with the tokens of the
    // level's own set.
    bottle.entities = {Thing("Bottle", {})};
    items.push_back(bottle);
    for (std::int64_t seed = 1'000'000; seed < 1'000'020; ++seed) {
        const BoardGame game(GameResources(), level, seed);
        const GridEntityModel& board = game.Resolver().CurrentModel();
        for (const GridEntity* entity : board.GridEntities()) {
            if (entity->GridEntityTemplateID() != "Token") continue;
            // "Random" stands for a colour still to be chosen, so no token of a finished board may
            // keep it.
            EXPECT_NE(board.GetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID()), "Random");
        }
    }
}

GridLoader::RawGridEntityData Teleporter(GridIndex entrance, GridIndex exit) {
    return Thing("Teleporter", {entrance, exit},
                 {{"DirectionBegin", std::string("Down")}, {"DirectionEnd", std::string("Down")}});
}

// Each case spoils a fresh level of 2 by 2 cells in one way and names a part of the message that
// must come back, so that whoever made the level can find the mistake.
TEST(BoardCreation, RefusesBrokenLevelsAndSaysWhereTheyBreak) {
    const struct {
        const char* says;
        std::function<void(RawGridData&)> spoil;
    } cases[] = {
        {"tokens[0] \"Tokken\"", [](RawGridData& grid) { grid.tokens[0].id = "Tokken"; }},
        {"(9, 0)",
         [](RawGridData& grid) {
             grid.tokens[0].gridIndices = {{9, 0}};
         }},
        {"no distribution set \"Gone\"", [](RawGridData& grid) { grid.defaultDistributionSet = "Gone"; }},
        {"two sets", [](RawGridData& grid) { grid.distributionSets.push_back(grid.distributionSets[0]); }},
        {"in \"spawnerConfigurationSets\" too",
         [](RawGridData& grid) {
             // With the sets cleared, the name "default" on the spawner can't be found there.
             grid.spawnerConfigurationSets.clear();
             grid.tiles.push_back(
                 Thing("SpawnerTile", {{0, 1}}, {{"SpawnerConfigurationSet", std::string("default")}}));
         }},
        {"is there already", [](RawGridData& grid) { grid.tokens.push_back(grid.tokens[0]); }},
        {"property Health: expected a number",
         [](RawGridData& grid) {
             grid.tokens[0].properties.push_back({"Health", "much"});
         }},
        {"\"MaxCharge\" of 1 or more",
         [](RawGridData& grid) {
             grid.tiles.push_back(Thing("CreatorStaticBlocker", {{0, 0}}, {{"Charge", std::int64_t{0}}}));
         }},
        {"\"CreatedEntityTemplateID\" is \"Tokken\"",
         [](RawGridData& grid) {
             // The charges are in order here, so that the check gets as far as the unknown
             // template.
             grid.tiles.push_back(Thing("CreatorStaticBlocker", {{0, 0}},
                                        {{"Charge", std::int64_t{0}},
                                         {"MaxCharge", std::int64_t{3}},
                                         {"CreatedEntityTemplateID", std::string("Tokken")}}));
         }},
        {"begins there already",
         [](RawGridData& grid) {
             // Both tunnels start at (0, 1) and end in different cells, which would leave the way
             // down undecided.
             grid.tiles.push_back(Thing("Teleporter", {{0, 1}, {0, 0}}));
             grid.tiles.push_back(Thing("Teleporter", {{0, 1}, {1, 0}}));
         }},
        {"in a circle, in which things would fall for ever: (0, 0), (0, 1)",
         [](RawGridData& grid) {
             // Down leads to the smaller y: a thing falls from (0, 1) to (0, 0), and the tunnel
             // takes it back up to (0, 1).
             grid.tiles.push_back(Teleporter({0, 0}, {0, 1}));
         }},
        {"in a circle, in which things would fall for ever: (0, 1), (1, 1)",
         [](RawGridData& grid) {
             // The two cells push things into each other.
             grid.tiles.push_back(Thing("GravityTile", {{0, 1}}, {{"Direction", std::string("Right")}}));
             grid.tiles.push_back(Thing("GravityTile", {{1, 1}}, {{"Direction", std::string("Left")}}));
         }},
        {"PermanentWall between (0, 1) and (0, 0) closes the tunnel",
         [](RawGridData& grid) {
             grid.tiles.push_back(Teleporter({0, 1}, {1, 0}));
             // The wall stands on the lower side of (0, 1), where a thing going down would enter
             // the tunnel.
             grid.tiles.push_back(Thing("PermanentWall", {{0, 1}, {0, 0}}));
         }},
    };
    for (const auto& [says, spoil] : cases) {
        BoardLevel level = LevelOf("r g\ng r\n");
        spoil(level.grid);
        try {
            BoardGame(GameResources(), level, 1'000'000);
            ADD_FAILURE() << "accepted, expected: " << says;
        } catch (const engine::DataError& error) {
            // Only a DataError counts as a refusal; another exception leaves the loop and fails
            // the test.
            EXPECT_NE(std::string(error.what()).find(says), std::string::npos) << error.what();
        }
    }
}

TEST(BoardCreation, FailsWithoutRules) {
    const TextResourceLoader noRules = [](std::string_view name) {
        // Only the library is withheld; other names go to the usual loader, so nothing else is
        // missing.
        return name == "GridEntityLibrary" ? std::nullopt : GameResources()(name);
    };
    EXPECT_THROW(BoardGame(noRules, LevelOf("r g\ng r\n"), 1'000'000), engine::DataError);
}

TEST(BoardCreation, GivesRandomBoardsAMoveAndNoMatch) {
    std::string picture;
    for (int row = 0; row < 6; ++row) picture += "? ? ? ? ? ?\n";
    std::set<std::string> boards;
    for (std::int64_t seed = 1'000'000; seed < 1'000'040; ++seed) {
        BoardGame game(GameResources(), LevelOf(picture), seed);
        GridResolver& resolver = game.Resolver();
        EXPECT_FALSE(
            GridUtils::AreAnyMatchesAvailable(resolver.CurrentModel(), resolver.RuleContainer(), resolver.Layout()))
            << seed;
        EXPECT_TRUE(GridRuleUtils::AnyValidSwappables(resolver)) << seed;
        // The same seed must give the same board again.
        EXPECT_EQ(Picture(game), Picture(BoardGame(GameResources(), LevelOf(picture), seed))) << seed;
        boards.insert(Picture(game));
    }
    // Different seeds should give different boards; up to four repeats among the 40 are let
    // through.
    EXPECT_GT(boards.size(), 35u);
}

// A large board needs more placements than a small one before anything can be said to go wrong.
TEST(BoardCreation, MakesLargeBoardsAtTheFirstAttempt) {
    std::string picture;
    for (int row = 0; row < 24; ++row) picture += std::string(24, '?') + '\n';
    // The board has 576 cells. An exception from the constructor would fail the test too.
    const BoardGame game(GameResources(), LevelOf(picture), 1'000'000);
    const GridResolver& resolver = game.Resolver();
    EXPECT_FALSE(
        GridUtils::AreAnyMatchesAvailable(resolver.CurrentModel(), resolver.RuleContainer(), resolver.Layout()));
}

TEST(BoardCreation, LayersTokensByTheWayTheyFall) {
    const BoardGame game(GameResources(), LevelOf("r g b\ng r r\nb g g\n"), 1'000'000);
    const GridLayeringProvider& layering = *game.Resolver().TokenLayering();
    // The value grows along the fall, from 0 in the top row, y = 2, to 1 in the bottom row, y = 0.
    // The middle of three rows is halfway.
    EXPECT_EQ(layering.GetRelativeHeightAtIndex({1, 2}), 0);
    EXPECT_EQ(layering.GetRelativeHeightAtIndex({1, 1}), 0.5f);
    EXPECT_EQ(layering.GetRelativeHeightAtIndex({1, 0}), 1);
    // A single row has no distance to divide by, and must still give 0.
    const BoardGame flat(GameResources(), LevelOf("r g b\n"), 1'000'000);
    EXPECT_EQ(flat.Resolver().TokenLayering()->GetRelativeHeightAtIndex({0, 0}), 0);
}

TEST(LevelObjectives, NumbersAlsoWhatItLeavesOut) {
    engine::LogCapture log;
    const auto raw = engine::FromJson<std::vector<RawObjective>>(engine::ParseJson(R"([
        {"type": "CollectableObjective", "data": {"goal": 2, "entries": [{"id": "Chest"}]}},
        {"type": 2, "data": {}},
        {"type": "SpreadEntity", "data": {"goal": 9, "entity": {"id": "Moss"}}}])",
                                                                                   "level"));
    const GameObjectiveModel model = LevelDataUtils::BuildObjectiveModel(raw);
    ASSERT_EQ(model.Objectives().size(), 2u);
    // The second entry is left out but uses up a number, so the third keeps 2, its place counted
    // from 0.
    EXPECT_EQ(model.Objectives()[1]->ID(), NumericID(2));
    EXPECT_FALSE(model.AllObjectivesMet());

    const GameObjectiveModel copy(model);
    // Progress of 3 towards a goal of 2 stops at 100 percent. The original stays at 0, so a copied
    // model must have objectives of its own.
    static_cast<GameObjectiveDefs::CollectableObjective&>(*copy.Objectives()[0]).IncrementProgress(3);
    EXPECT_EQ(copy.Objectives()[0]->PercentageComplete(), 100);
    EXPECT_EQ(model.Objectives()[0]->PercentageComplete(), 0);
    // A known type with its data missing is an error, unlike the entry left out above.
    EXPECT_THROW(LevelDataUtils::BuildObjectiveModel(
                     {{GameObjectiveDefs::ObjectiveType::SpreadEntity, engine::JsonValue::object()}}),
                 engine::DataError);
}

}  // namespace
}  // namespace Velmora::Grid
