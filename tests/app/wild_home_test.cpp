#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "engine/base/log.h"
#include "played_game.h"
#include "wild_hands.h"

namespace Velmora {
namespace {

// A player with many stars, and without hearts, so that he stays at home.
struct WildHome : PlayedGame, testing::WithParamInterface<int> {
    static void TapWith(WildHands& hands, int fingers) {
        for (int finger = 0; finger < fingers; ++finger) hands.TapAButton(finger);
    }
    bool IsFree() { return IsHomeFree() && project.Get<TransitionService>().IsAvailableToStartTransition(); }
};

// Whatever the player does at home, the screen is his again in the end, unless he has gone to play something.
TEST_P(WildHome, IsFreeAgain) {
    const engine::LogCapture log;
    StartAtHome();
    PlayerInventory& inventory = project.Get<PlayerProvider>().Player().Inventory();
    inventory.AddItemToInventory(ItemBankTypes::k_star, 40, true);
    for (const char* item : {ItemBankTypes::k_lives, ItemBankTypes::k_coin})  // no levels
        EXPECT_TRUE(inventory.TryExchange({{item, inventory.TryGetItemQuantity(item).value_or(0)}}, {}));
    WildHands hands(static_cast<unsigned>(GetParam()));
    for (int round = 0; round < 4; ++round) {
        for (int frame = 0; frame < 60 * 40; ++frame) {
            if (round % 2) hands.PlayFrame();
            else if (frame % 20 == 0) TapWith(hands, frame % 60 == 0 ? 2 : 1);
            Frame();
        }
        hands.LetGo();
        int frame = 0;
        const bool isFree = PlayUntil(
            [&] {
                if (IsFree() || !IsIn("WorldBuilderScene")) return true;
                // From popups that lead to many others, chance alone would take hours to come back.
                if (++frame % 60 == 0) PressEscape();
                else if (frame % 30 == 0) hands.TapAButton();
                return false;
            },
            240);
        ASSERT_TRUE(isFree) << "after round " << round << " in " << engine::Scenes::Active().Name();
    }
    EXPECT_THAT(log.Entries(), testing::Each(testing::HasSubstr("UserCancelled"))) << "but for what he didn't buy";
}
INSTANTIATE_TEST_SUITE_P(Seeds, WildHome, testing::Range(1, 9));

}  // namespace
}  // namespace Velmora
