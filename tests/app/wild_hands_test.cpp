/*
 * Lets wild hands loose on levels 1 to 20, three rounds of 20 seconds each, and checks that there
 * is a way on after each round and that nothing was logged. The level number is also the seed of
 * the hands.
 */
#include "wild_hands.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/transition_service.h"
#include "engine/base/log.h"
#include "match3/levels/level_menu.h"
#include "played_game.h"

namespace Velmora::MatchThree {
namespace {

struct WildPlay : PlayedGame, testing::WithParamInterface<int> {
    bool CanGoOn() {
        // Asked first, because during a transition the scenes are changing. After that home or an
        // open popup will do; otherwise the board must take input and be at rest.
        if (!project.Get<TransitionService>().IsAvailableToStartTransition()) return false;
        if (IsIn("WorldBuilderScene")) return true;
        auto* popups = engine::Scenes::Active().GetContainer().Find<PopupManager>();
        if (popups && !popups->HasNoActivePopup()) return true;
        return Game() && Game()->InputEnabled && Game()->IsAtRest();
    }
};

// Whatever the player does, the board fits its pieces (or it would complain), and there is always a way on.
TEST_P(WildPlay, LeavesAGameThatGoesOn) {
    const engine::LogCapture log;
    StartWithLevel(GetParam());
    WildHands hands(static_cast<unsigned>(GetParam()));
    for (int round = 0; round < 3; ++round) {
        PlayUntil([] { return IsIn("MatchGameScene"); }, 20);
        for (int frame = 0; frame < 60 * 20; ++frame) {
            hands.PlayFrame();
            Frame();
        }
        hands.LetGo();
        ASSERT_TRUE(PlayUntil([this] { return CanGoOn(); })) << "after round " << round;
        // If the hands have left the level, it is started again so that the next round has a
        // board.
        if (IsIn("WorldBuilderScene")) project.Get<ILevelMenu>().Play({.level = GetParam()});
    }
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(EachLevel, WildPlay, testing::Range(1, 21));

}  // namespace
}  // namespace Velmora::MatchThree
