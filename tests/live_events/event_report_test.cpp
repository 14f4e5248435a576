/*
 * Checks the lines EventReport writes about a regatta with four of its ten buoys collected. The
 * texts are compared word for word, so a new wording there needs a change here too.
 */
#include "events/live/debug/event_report.h"

#include "live_events_game.h"

namespace Velmora {
namespace {

using testing::Contains;
using EventReportTest = LiveEventsTest;

TEST_F(EventReportTest, TellsTestersWhereAnEventIs) {
    Offer({{"regatta", regatta}});
    Game game(*this);
    // Asked before the first Refresh. Timer takes a pointer, unlike Label, and has a text of its
    // own for this case.
    EXPECT_EQ(EventReport::Timer(game.Find(), now), "Timer not set");
    Refresh(game);
    KZREvent& event = *game.Find();
    Collect(&event, 4);
    EXPECT_EQ(EventReport::Label(event), "regatta (ActiveState)");
    // 28 hours are one day and four hours, with a dot after the day.
    EXPECT_EQ(EventReport::Timer(&event, event.EndTime() - std::chrono::hours(28)), "Ends In: 1.04:00:00");
    // At the end time the start is long past; the rest is shown as zero and not as a negative
    // time.
    EXPECT_THAT(EventReport::Overview(event, event.EndTime()), Contains("Remaining till start: 00:00:00"));
    EXPECT_THAT(EventReport::Criteria(event), Contains("Required Level: N/A"));
    EXPECT_EQ(EventReport::LevelGroups(event), EventReport::Lines{"Level Groups: N/A"});
    EXPECT_EQ(EventReport::CollectableItems(event).at(0).text, "Id: Buoy - Amount: 4");
    EXPECT_THAT(EventReport::Goals(event),
                testing::ElementsAre("Goal: 'ten-buoys' - (Incomplete)",
                                     "Rule: 'constant-type' - CollectableItem: 'Buoy' - Comparer: '>=' - Value: '10' - "
                                     "IsSatisfied: 'false'"));
    EXPECT_EQ(EventReport::Text(event.Progress().Rewards().at(0)),
              "Id: boat - Type: reward-v2 - Credits: Coin : 50 - RewardViewRel: ");
}

}  // namespace
}  // namespace Velmora
