/*
 * Checks how spawners turn a distribution set into new entities: the entities of one item appear
 * together in the spawner's cell, and an item stops at its limit per resolution. The spawn step is
 * called directly instead of resolving the board, so the records in the current stage can be
 * counted after each call.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"
#include "board/solvers/spawner_configuration_set_controller.h"

namespace Velmora::Grid {
namespace {

TEST(SpawnerConfigurationSet, SpawnsAllOfAnItemTogether) {
    BoardLevel level = LevelOf("r . b\n");
    auto& item = level.grid.distributionSets.front().items;
    // With a single item left in the set, the draw has one possible outcome whatever the seed.
    item.clear();
    item.emplace_back().probability = 1;
    item.front().maximumPerResolution = 1;
    item.front().entities = {Thing("Token", {}, {{"MatchCategory", std::string("Green")}}), Thing("PinnedStar", {}),
                             Thing("Net", {})};
    level.grid.tiles.push_back(
        Thing("SpawnerTile", {{1, 0}},
              {{"SpawnerConfigurationSet", std::string("default")}, {"Direction", std::string("Up")}}));
    BoardGame game(GameResources(), level, 1'000'000);

    MatchThree::MatchGameResolutionActions::ResolutionAction_Spawn(game.Resolver());
    const auto& spawns = game.Resolver().CurrentResolutionStage().SpawnedEntities();
    ASSERT_EQ(spawns.size(), 3u);
    for (std::size_t i = 0; i < spawns.size(); ++i) {
        // The first entity of the item has copyTime false and the other two true; each of the
        // three lists its two companions.
        EXPECT_EQ(spawns[i]->copyTime, i > 0);
        EXPECT_EQ(spawns[i]->spawnedAlongWith.size(), 2u);
        EXPECT_EQ(spawns[i]->spawnDirection, Direction::Up);
        EXPECT_EQ(spawns[i]->entityData.GridIndices().front(), (GridIndex{1, 0}));
    }
    // The item has reached its limit until the next resolution.
    MatchThree::MatchGameResolutionActions::ResolutionAction_Spawn(game.Resolver());
    EXPECT_EQ(spawns.size(), 3u);
    // The same list is read throughout and grows from 3 to 3 to 6: discarding the history lifts
    // the item's limit but keeps the spawns already recorded.
    game.Resolver().DiscardResolutionHistory();
    MatchThree::MatchGameResolutionActions::ResolutionAction_Spawn(game.Resolver());
    EXPECT_EQ(spawns.size(), 6u);
}

TEST(SpawnerConfigurationSet, NamesTheSetThatIsMissing) {
    // The set "b" is asked for, but the collection of controllers is empty. Construction stands
    // outside the expectation, so the error has to come from GetAllItems.
    const SpawnerConfigurationSetController spawner({"a", "b", {{"b", 1}}},
                                                    std::make_shared<GridEntityDistributionSetControllers>());
    EXPECT_THROW(spawner.GetAllItems(), engine::DataError);
}

}  // namespace
}  // namespace Velmora::Grid
