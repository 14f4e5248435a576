#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "engine/base/log.h"
#include "played_game.h"
#include "wild_hands.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

// Players with many stars, and without hearts, so that they stay at home.
struct WildHome : PlayedGame, testing::WithParamInterface<int> {
    static void TapWith(WildHands& hands, int fingers) {
        for (int finger = 0; finger < fingers; ++finger) hands.TapAButton(finger);
    }
    // To where a season, a market and a tin want something of him, too.
    void GetOn() {
        auto& models = project.Get<GameDataModelProvider>();
        models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 19;
        auto& tasks = models.GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks;
        for (const char* task : {"T[E01C01T01_LIGHT_THE_STOVE]", "T[E01C01T02_MEET_THE_STAFF]",
                                 "T[E01C02T01_POLISH_THE_DESK]", "T[E01C02T02_FIRE_UP_THE_KITCHEN]"})
            tasks.Add(TaskStateModel(task, TaskState::Complete));
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(3);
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
    if (GetParam() % 2 == 0) GetOn();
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
