/*
 * Tests when idle animations start and which tokens the idle hint wobbles, with time advanced by
 * hand. A fake match raises the events the animation service listens to and writes down each hint
 * it is asked to play. The plain animation tests register named routines that log their start; the
 * hint tests put a real game behind the match and let the hint controller register its own
 * animation with the service.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"
#include "board/solvers/idle_hint_controller.h"
#include "engine/base/log.h"

namespace Velmora::Grid {
namespace {

class FakeMatch : public IIdleMatch, public engine::Tracked {
public:
    GridResolver* Resolver() const override { return game ? &game->Resolver() : nullptr; }
    const engine::Tracked* GridView() const override { return this; }
    bool HasIncompleteActions() const override { return isPlaying; }
    bool IsHeroModeActive() const override { return isHeroMode; }
    bool IsHintDisabled() const override { return false; }
    void PlayIdleHint(const GridEntity& entity, engine::Vec3 ripple, bool shouldOffset, bool) override {
        wobbled.push_back(fmt::format("{}{}", entity.Origin().ToString(),
                                      shouldOffset ? fmt::format(" to {} {}", ripple.x, ripple.y) : ""));
    }

    BoardGame* game = nullptr;
    bool isPlaying = false;
    bool isHeroMode = false;
    std::vector<std::string> wobbled;
};

struct IdleAnimations : testing::Test {
    void Register(const char* name) {
        // The builder keeps the bare pointer, so name must outlive the service; the tests pass
        // string literals.
        service.AddIdleAnimationBuilder(name, [this, name] { return Show(name); });
    }
    engine::Routine Show(const char* name) {
        shown += name;
        co_await engine::Seconds(100);
        // No test runs for a hundred seconds, so a '!' in shown would mean that a routine ended
        // early.
        shown += '!';
    }
    // The second at which something new was shown, or -1.
    int SecondsUntilShown() {
        // Time stays where the search stopped, so the next call counts from the last animation
        // shown. After twenty silent seconds the result is -1.
        const std::string before = shown;
        for (int second = 1; second <= 20; ++second) {
            service.Update(1);
            if (shown != before) return second;
        }
        return -1;
    }

    std::string shown;
    FakeMatch match;
    // A delay has to be exceeded, not just reached: in steps of one second, 2 shows at the third
    // second, 5 at the sixth and 3 at the fourth.
    BoardIdleAnimationService service{
        {.initialDelayToIdle = 2, .delayToIdleAnimation = 5, .delayBetweenIdleAnimations = 3}};
};

TEST_F(IdleAnimations, WaitUntilTheBoardHasBeenStill) {
    Register("a");
    service.SetMatch(&match);
    match.OnNewGridEvent.Raise();
    EXPECT_EQ(SecondsUntilShown(), -1);  // nobody sees the board yet
    match.OnNewGridEvent.Raise();
    match.OnBoardBecameVisibleEvent.Raise();
    EXPECT_EQ(SecondsUntilShown(), 3);
    EXPECT_EQ(SecondsUntilShown(), 6);
    service.Update(4);
    match.OnInputSucceeded.Raise();
    EXPECT_EQ(SecondsUntilShown(), 6);
    // A resolution pauses the count, while input restarts it: four seconds before and two after
    // make the usual six, however long the resolution takes.
    service.Update(4);
    match.OnResolutionBeganEvent.Raise();
    EXPECT_EQ(SecondsUntilShown(), -1);  // the time stands still meanwhile
    match.OnResolutionCompleteEvent.Raise();
    EXPECT_EQ(SecondsUntilShown(), 2);
}

TEST_F(IdleAnimations, TakeTurnsBeginningWithTheSecond) {
    Register("a");
    Register("b");
    service.SetMatch(&match);
    match.OnBoardBecameVisibleEvent.Raise();
    EXPECT_EQ(SecondsUntilShown(), 6);
    EXPECT_EQ(SecondsUntilShown(), 4);
    // After the last animation of a round the long delay applies again; the short one of 3 is for
    // the steps within a round.
    EXPECT_EQ(SecondsUntilShown(), 6);
    EXPECT_EQ(shown, "bab");
}

TEST_F(IdleAnimations, FallSilentWithTheirMatch) {
    Register("a");
    {
        FakeMatch other;
        service.SetMatch(&other);
        other.OnBoardBecameVisibleEvent.Raise();
        service.SetMatch(&match);
        other.OnResolutionBeganEvent.Raise();  // of a match that is over
    }
    // The new match never says that its board is visible, so what the first one announced still
    // holds, while its later events no longer count.
    EXPECT_FALSE(service.IsResolutionInProgress());
    EXPECT_EQ(SecondsUntilShown(), 6);
}

struct Hints : IdleAnimations {
    void ShowHintFor(const char* picture) {
        game = std::make_unique<BoardGame>(GameResources(), LevelOf(picture), 1'000'000);
        match.game = game.get();
        service.SetMatch(&match);
        hints.SetMatch(&match);
        match.OnBoardBecameVisibleEvent.Raise();
        hints.TryAddIdleAnimation(game->Resolver());
        // Six seconds in one step pass the delay of 5, so a hint that was added has played by now.
        // Sorting frees the expectations from the order of the wobbles.
        service.Update(6);
        std::sort(match.wobbled.begin(), match.wobbled.end());
    }
    std::unique_ptr<BoardGame> game;
    bool isTutorial = false;
    // The lambda reads isTutorial at each call, so a test can switch it midway. Declared last, the
    // controller is destroyed before the game and the service it refers to.
    IdleHintController hints{service, [this] { return isTutorial; }};
};

TEST_F(Hints, WobbleTheTokensOfOneMove) {
    // Moving the r at (1, 1) down one cell completes the bottom row, so it alone wobbles with an
    // offset, 0 -1, while the two waiting reds wobble in place.
    ShowHintFor("g r b\nr b r\n");
    EXPECT_EQ(match.wobbled, (std::vector<std::string>{"(0, 0)", "(1, 1) to 0 -1", "(2, 0)"}));
    const auto found = hints.CurrentHint().move;
    hints.TryAddIdleAnimation(game->Resolver());
    EXPECT_EQ(hints.CurrentHint().move, found);  // kept until the player moves
}

TEST_F(Hints, ShowASpecialTokenWhenNoSwapMatches) {
    ShowHintFor("g r\n- b\n");
    EXPECT_EQ(match.wobbled, (std::vector<std::string>{"(0, 0)"}));
}

TEST_F(Hints, StayAwayWhileSomethingElseLeadsThePlayer) {
    isTutorial = true;
    ShowHintFor("g r b\nr b r\n");
    EXPECT_TRUE(match.wobbled.empty());
    isTutorial = false;
    hints.TryAddIdleAnimation(game->Resolver());
    // The hint was already added, so being disabled must also hold at the moment it would play.
    hints.SetLocalDisabled(true);
    service.Update(6);
    EXPECT_TRUE(match.wobbled.empty());
}

TEST_F(Hints, WaitWhileABoostIsAimed) {
    ShowHintFor("g r b\nr b r\n");
    match.wobbled.clear();
    game->SelectBoost("BoostM3InGameRemoveOne");
    service.Update(6);
    EXPECT_TRUE(match.wobbled.empty());
    // Clearing the boost is enough: the hint added earlier plays again without another
    // TryAddIdleAnimation.
    game->SelectBoost({});
    service.Update(6);
    EXPECT_FALSE(match.wobbled.empty());
}

TEST_F(Hints, SaySoWhenThereIsNoMove) {
    engine::LogCapture log;
    ShowHintFor("g r\nr b\n");
    EXPECT_TRUE(match.wobbled.empty());
    EXPECT_TRUE(log.Has("No Valid Activators for Idle Hint"));
}

}  // namespace
}  // namespace Velmora::Grid
