/*
 * Tests that a rewarded world object appears in its place and is still there in the next run of
 * the game. One test plays the ceremony, the other only saves the rewards and ends the run before
 * anything is shown. Both then open a second HomeGame over the same files.
 */
#include "core/popups/popup_manager.h"
#include "world/home_game.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"

namespace Velmora {
namespace {

struct WorldObjectReward : HomeTest {
    static WorldObjectRewardCeremony Ceremony(HomeGame& game) {
        const engine::Container::Scope scope(engine::Scenes::Active().GetContainer());
        return {game.controller(), game.changes(), game.container.Get<WorldBuilderLibraryProvider>()};
    }
    static void Show(HomeGame& game, const std::vector<ItemInformation>& rewards) {
        WorldObjectRewardCeremony ceremony = Ceremony(game);
        engine::RoutineRunner::Start(ceremony.PerformCeremonies(rewards));
        // The ceremony is a local of this method, so the routine gets its six seconds of play
        // before the ceremony goes out of scope.
        game.Play(6);
    }
};

TEST_F(WorldObjectReward, IsPutInItsPlaceAndStaysThere) {
    {
        HomeGame game(files);
        engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        Show(game, {{"Coin", 10},
                    {"WorldBuilder.Collections.Harbour.SIGN.SIGN_LANTERN", 1},
                    {"WorldBuilder.Collections.Harbour.MOON.MOON_GREEN", 1}});
        EXPECT_EQ(game.Shows("SIGN"), "SIGN_LANTERN");
        game.Save();
    }
    HomeGame game(files);
    EXPECT_EQ(game.Shows("SIGN"), "SIGN_LANTERN");
}

TEST_F(WorldObjectReward, StandsInItsPlaceWhenTheGameWasClosedBeforeItWasShown) {
    {
        HomeGame game(files);
        Ceremony(game).Save({{"Coin", 10}, {"WorldBuilder.Collections.Harbour.SIGN.SIGN_LANTERN", 1}});
        EXPECT_EQ(game.Shows("SIGN"), "SIGN_BEFORE") << "still in its box";
        game.Save();
    }
    HomeGame game(files);
    EXPECT_EQ(game.Shows("SIGN"), "SIGN_LANTERN");
}

}  // namespace
}  // namespace Velmora
