/*
 * Checks how objectives count what happens on the board and which entities are picked as targets
 * for them. Tests build a game from a picture, raw objectives and extra entities, then file events
 * such as removals straight into the current resolution stage instead of playing moves. Evaluate
 * lets the resolver claim those events and returns the percentages; Targets lists what should be
 * damaged next as text. The last test goes through a selector, which chooses at random.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"
#include "board/rules/selectors.h"
#include "board/solvers/objective_resolver.h"

namespace Velmora::Grid {
namespace {

using enum GameObjectiveDefs::ObjectiveType;

RawObjective Objective(GameObjectiveDefs::ObjectiveType type, const char* data) {
    return {type, engine::ParseJson(data, "test")};
}
// The goal is 2, so each red token is worth 50 percent.
const char* const k_threeReds =
    R"({"goal": 2, "entries": [{"id": "Token", "properties": [{"name": "MatchCategory", "value": "Red"}]}]})";
const char* const k_threeTokens = R"({"goal": 9, "entries": [{"id": "Token"}]})";

struct ObjectiveProgress : testing::Test {
    // May be called again within a test. That replaces the game, so entity pointers taken from the
    // earlier one must not be used afterwards.
    void Begin(const char* picture, std::vector<RawObjective> objectives,
               std::vector<GridLoader::RawGridEntityData> more = {}) {
        BoardLevel level = LevelOf(picture);
        level.objectives = std::move(objectives);
        level.grid.tokens.insert(level.grid.tokens.end(), more.begin(), more.end());
        game = std::make_unique<BoardGame>(GameResources(), level, 1'000'000);
    }
    GridResolutionStage& Stage() { return game->Resolver().CurrentResolutionStage(); }
    // Gives the first entity of that template in the cell, or null if there is none. Remove uses
    // the result unchecked, so its cell must hold a token.
    const GridEntity* At(GridIndex index, std::string_view templateID = "Token") {
        for (const GridEntity* entity : Stage().GridEntityModel().EntitiesAt(index)) {
            if (entity->GridEntityTemplateID() == templateID) return entity;
        }
        return nullptr;
    }
    std::shared_ptr<EntityRemovedData> Remove(GridIndex index, bool forbidCollection = false) {
        return Stage().File<EntityRemovedData>(At(index), At(index)->ID(), index, false, forbidCollection);
    }
    std::vector<int> Evaluate() {
        game->Resolver().UpdateObjectiveProgress();
        std::vector<int> progress;
        // The percentages come in the order in which the objectives were passed to Begin.
        for (const auto& objective : Stage().ObjectiveModel().Objectives())
            progress.push_back(objective->PercentageComplete());
        return progress;
    }
    // Each entry reads like "Crate (0, 2)", in the order the resolver found them. Passing self
    // asks from the point of view of that entity.
    std::vector<std::string> Targets(const GridEntity* self = nullptr) {
        std::vector<std::string> targets;
        for (const auto& target : ObjectiveResolver::FindEntitiesToDamageForObjectives(
                 game->Resolver().RuleContainer(), Stage().ObjectiveModel(), Stage(), game->Resolver().Layout(),
                 self)) {
            targets.push_back(target.Entity->GridEntityTemplateID().ToString() + " " + target.Index.ToString());
        }
        return targets;
    }
    std::unique_ptr<BoardGame> game;
};

TEST_F(ObjectiveProgress, CountsEachRemovalOnceForEveryObjectiveThatWantsIt) {
    Begin("r r r b b b", {Objective(RemoveEntities, k_threeReds), Objective(RemoveEntities, k_threeTokens)});
    const auto first = Remove({0, 0});
    first->sourceEntity = {At({0, 0}), {0, 0}};
    const auto second = Remove({1, 0});
    second->syncWithRemovedEntity = true;  // goes along with the first, and is filed again after its claim
    second->sourceEntity = {At({1, 0}), {1, 0}};
    Remove({3, 0}, true);
    Remove({4, 0});
    // Two reds of 2 make 100. The tokens objective counts both reds and the blue at (4, 0), but
    // not the one with collection forbidden: 3 of 9, rounded down to 33. One removal can serve
    // both objectives, which makes 2 + 3 = 5 claims.
    EXPECT_EQ(Evaluate(), (std::vector{100, 33}));
    EXPECT_EQ(Stage().ClaimedObjectives().size(), 5u);
    EXPECT_EQ(Evaluate().front(), 100);  // what is met counts no further
}

TEST_F(ObjectiveProgress, CountsATokenThatBecomesSomethingElse) {
    Begin("r r b", {Objective(RemoveEntities, k_threeReds)});
    const auto transform = [&](GridIndex index, const char* into) {
        Stage().File<EntityTransformedData>(At(index), index, GridEntityData(into), At(index)->ID(),
                                            EntityTransformedData::TransformType::ReplaceEntity);
    };
    transform({0, 0}, "SpecialAreaBomb");
    // Token into Token isn't a loss for the objective, so only the bomb counts: 1 of 2.
    transform({1, 0}, "Token");
    EXPECT_EQ(Evaluate(), (std::vector{50}));
}

TEST_F(ObjectiveProgress, GivesCollectablesToTheObjectiveThatAsksForThem) {
    Begin("r b .\n",
          {Objective(CollectableObjective, R"({"goal": 4, "entries": [{"id": "Cabinet"}]})"),
           Objective(CollectableObjective, R"({"goal": 4, "entries": [{"id": "Bottle"}]})")},
          {Thing("Cabinet", {{2, 0}}, {{"Health", std::int64_t{3}}})});
    // The amount is 2 of 4, and it goes to the objective that names the Cabinet; the one for
    // Bottle stays at 0.
    Stage().File<CollectableObjectiveData>(At({2, 0}, "Cabinet"), nullptr, GridIndex{2, 0}, 2, GridEntityData(),
                                           nullptr);
    EXPECT_EQ(Evaluate(), (std::vector{50, 0}));
}

TEST_F(ObjectiveProgress, TakesBackWhatSpreadsAgain) {
    Begin("r b .\n", {Objective(CollectProgressionObjective, R"({"goal": 4, "entries": [{"id": "DirtTile"}]})")},
          {Thing("DirtTile", {{0, 0}, {1, 0}})});
    const GridEntity* dirt = At({0, 0}, "DirtTile");
    Stage().File<EntityUnspreadData>(dirt, GridIndex{0, 0}, false, Direction::Right);
    Stage().File<EntityUnspreadData>(dirt, GridIndex{1, 0}, false, Direction::Right);
    Stage().File<EntitySpreadData>(dirt, false, Direction::Right, GridIndex{2, 0});
    // Two cells were cleared and one grew back: 2 - 1 = 1 of 4.
    EXPECT_EQ(Evaluate(), (std::vector{25}));
    // Nobody spawned it: it still counts, but there is nobody to show it on.
    Stage().File<EntitySpawnData>(GridEntityData("DirtTile", {{2, 0}}));
    EXPECT_NO_THROW(Evaluate());
}

TEST_F(ObjectiveProgress, FindsWhatHoldsUpADroppable) {
    const std::vector<RawObjective> bottles{Objective(RemoveEntities, R"({"goal": 1, "entries": [{"id": "Bottle"}]})")};
    Begin("v\n1\n2\nr\n", bottles);
    // The whole column under the droppable counts, from the top down, whatever it is made of.
    EXPECT_EQ(Targets(), (std::vector<std::string>{"Crate (0, 2)", "Crate (0, 1)", "Token (0, 0)"}));
    Stage().File<EntityRemovedData>(At({0, 2}, "Crate"), NumericID::Invalid, GridIndex{0, 2});
    // A crate whose removal is already filed is not aimed at a second time.
    EXPECT_EQ(Targets(), (std::vector<std::string>{"Crate (0, 1)", "Token (0, 0)"}));

    // The cage shares the cell of the droppable, so it holds it in place as much as the crate
    // below does.
    Begin("v\n1\n", bottles, {Thing("Cage", {{0, 1}}, {{"Health", std::int64_t{1}}})});
    EXPECT_EQ(Targets().back(), "Cage (0, 1)");
}

TEST_F(ObjectiveProgress, FindsTargetsForEachKindOfObjective) {
    Begin("r b 1", {Objective(RemoveEntities, R"({"goal": 1, "entries": [{"id": "Crate"}]})")});
    EXPECT_EQ(Targets(), (std::vector<std::string>{"Crate (2, 0)"}));

    Begin("r b g", {Objective(UncoverObjectives, R"({"goal": 1, "entity": {"id": "CoveredObjective"}})")},
          {Thing("Ice", {{0, 0}}), Thing("Ice", {{2, 0}}), Thing("CoveredObjective", {{1, 0}, {2, 0}})});
    // The objective lies under (1, 0) and (2, 0); the ice on (0, 0) covers none of it and is left
    // out.
    EXPECT_EQ(Targets(), (std::vector<std::string>{"Ice (2, 0)"}));

    Begin("r b .", {Objective(CollectProgressionObjective, R"({"goal": 2, "entries": [{"id": "DirtTile"}]})")},
          {Thing("DirtTile", {{0, 0}, {1, 0}, {2, 0}})});
    // Dirt is reached through the tokens standing on it, so its empty cell (2, 0) offers no
    // target.
    EXPECT_EQ(Targets(), (std::vector<std::string>{"Token (0, 0)", "Token (1, 0)"}));

    // From the carpet, only what would let it grow.
    Begin("r b g", {Objective(SpreadEntity, R"({"goal": 3, "entity": {"id": "SpreadingTile"}})")},
          {Thing("SpreadingTile", {{0, 0}})});
    // The token at (0, 0) already stands on the tile, so clearing it there would gain nothing.
    EXPECT_EQ(Targets(At({0, 0})), (std::vector<std::string>{"Token (1, 0)", "Token (2, 0)"}));
}

TEST_F(ObjectiveProgress, RocketsLeaveLocksToTheirKeys) {
    Begin("r b .", {Objective(RemoveEntities, R"({"goal": 1, "entries": [{"id": "CoveringBlocker"}]})")},
          {Thing("CoveringBlocker", {{2, 0}}, {{"Health", std::int64_t{1}}})});
    // The choice is random, so it is repeated to make a wrong pick likely to show. The blocker is
    // the sole thing the objective wants, yet the selector must settle on another cell and still
    // return exactly one.
    for (int i = 0; i < 20; ++i) {
        std::vector<GridIndex> cells;
        GridRuleUtils::TryGetGridIndexListFromSelector(game->Resolver(), {"FindRandomObjective"}, *At({0, 0}), cells);
        ASSERT_EQ(cells.size(), 1u);
        EXPECT_NE(cells.front(), (GridIndex{2, 0}));
    }
}

}  // namespace
}  // namespace Velmora::Grid
