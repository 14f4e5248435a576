/*
 * Moves the synced clock of a started game through several days to see a daily quota of adverts
 * run out, come back on a later day and stay open when the clock goes back.
 */
#include "economy/rewards/reward_ad_limits.h"

#include <gtest/gtest.h>

#include "economy/started_game.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;

struct RewardAds : GameFoldersTest {};

TEST_F(RewardAds, AreUsedUpUntilTheNextMorning) {
    StartedGame game;
    game.Start();
    auto& limits = game.container.Get<RewardAdLimits>();
    auto& clock = game.container.Get<ServerSyncedTimeService>();
    const auto pass = [&](TimeSpan time) {
        clock.SetOffset(clock.Offset() + time);
        game.Frame();
    };
    const int limit = game.container.Get<GlobalRemoteSettingsProvider>()
                          .GetDataModelCopy<RewardAdSettingsModel>()
                          ->settings.front()
                          .DailyLimit;
    for (int i = 0; i < limit; ++i) {
        ASSERT_TRUE(limits.IsAvailable()) << i;
        limits.Consume();
    }
    pass(1h);
    EXPECT_FALSE(limits.IsAvailable());
    // With the hour before it this makes 29 hours, more than a whole day, so a new day has begun
    // at whatever time the test runs.
    pass(28h);
    ASSERT_TRUE(limits.IsAvailable());
    limits.Consume();
    EXPECT_TRUE(limits.IsAvailable()) << "the day before doesn't count";
    for (int i = 1; i < limit; ++i) limits.Consume();
    pass(-72h);
    EXPECT_TRUE(limits.IsAvailable()) << "the clock was set back";
}

}  // namespace
}  // namespace Velmora
