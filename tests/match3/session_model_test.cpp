/*
 * Checks which name a session model gives to the percentage of the objectives that was reached.
 */
#include <gtest/gtest.h>

#include "match3/game/match_three_session_model.h"

namespace Velmora::MatchThree {
namespace {

TEST(MatchThreeSessionModel, NamesHowNearThePlayerCame) {
    // Holds the ends of the bands, where mistakes would show: 81 is still a fail, 80 already a bad
    // one. Only more than 100 is overkill.
    const std::pair<int, const char*> bands[]{{101, "overkill"},    {100, "pass"},     {99, "close_fail"},
                                              {90, "close_fail"},   {89, "fail"},      {81, "fail"},
                                              {80, "bad_fail"},     {51, "bad_fail"},  {50, "complete_fail"},
                                              {1, "complete_fail"}, {0, "no_progress"}};
    for (const auto& [percentage, band] : bands)
        EXPECT_STREQ((MatchThreeSessionModel{.ObjectivePercentageCompleted = percentage}).ObjectiveBand(), band);
}

}  // namespace
}  // namespace Velmora::MatchThree
