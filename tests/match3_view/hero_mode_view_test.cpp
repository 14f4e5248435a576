/*
 * Plays the hero mode intro of the HUD and reads the coin counter while it runs. The fixture
 * starts a routine that waits for the intro, then sets the counter to 40 and marks the end, so a
 * test can tell coins counted on the way from the final sum.
 */
#include "match3/effects/hero_mode_view.h"

#include "core/services/update_controller.h"
#include "engine/base/signal_bus.h"
#include "ui/ui_fixture.h"

namespace Velmora::MatchThree {
namespace {

// The feast of a win without a move left, over an empty board.
struct Feast : UIFixture {
    Feast() {
        project.Instance(UpdateController::Create());
        project.Single<InputService>();
        project.Instance(signals);
        hud = Make(R"({
            "size": [600, 400], "Match3UIController": {"coinCounter": "Coins"},
            "HeroModeView": {
                "hud": ".", "boardArea": ".", "effects": ".", "transformBeamTemplate": "Board/Effects/MoveBeam",
                "coinTemplate": "Board/Effects/FlyingCoin", "pauseAtEnd": 0.2
            },
            "children": [{"name": "Coins", "Label": {}}]
        })")
                  .Get<Match3UIController>();
        hud->ShowCoins(0);
        // The fixture comes in as a parameter and not as a capture: the lambda is gone after this
        // call, while the routine lives on and keeps its parameters.
        hud->StartRoutine([](Feast& self) -> engine::Routine {
            co_await self.hud->Get<HeroModeView>()->PlayHeroModeIntro();
            self.hud->SetCoins(40);
            self.isOver = true;
        }(*this));
    }
    std::string Coins() const { return hud->GetObject().FindChild("Coins")->Get<engine::Label>()->Text(); }

    engine::SignalBus signals;
    engine::Ref<Match3UIController> hud;
    bool isOver = false;
};

TEST_F(Feast, BringsACoinFromEachPiece) {
    std::string coins;
    // Reads before each frame, so the last reading is from before the end, when 40 takes its
    // place.
    for (; !isOver; Play(k_frame)) coins = Coins();
    EXPECT_EQ(coins, "5");
}

TEST_F(Feast, CountsNothingAnyMoreOnceItWasCutShort) {
    Play(0.6);
    hud->Get<HeroModeView>()->SkipHeroModeIntro();
    Play(0.4);
    ASSERT_TRUE(isOver);
    // Time for coins still in flight to land. Were one counted now, the sum would go past 40.
    Play(2);
    EXPECT_EQ(Coins(), "40");
}

}  // namespace
}  // namespace Velmora::MatchThree
