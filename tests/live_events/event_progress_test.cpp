/*
 * Takes the goals, rewards, counts, criteria and saved data of an event from their JSON to what a
 * game makes of them. Most tests change the regatta's entry, offer it, and then build a Game and
 * refresh it, in that order. Buoys go in through the collectable items proxy; the outcome is read
 * from the event's Progress, its Inbox or another proxy. Goals and rewards are settled in
 * UpdateEvents, so the test on rewards calls it before it looks at them. The last test needs no
 * game and works on EventsPlayerState alone.
 */
#include <limits>

#include "live_events_game.h"

namespace Velmora {
namespace {

using engine::JsonValue;
using std::chrono::hours;

class EventProgress : public LiveEventsTest {
protected:
    // Goals, rewards, criteria and level groups share this envelope: a type, a rel by which others
    // can name the part, and data whose shape depends on the type.
    JsonValue Component(const char* type, const char* rel, JsonValue data) {
        return {{"type", type}, {"rel", rel}, {"data", std::move(data)}};
    }
    // The item's rel stays empty here, so the rule finds its count by the type 'Buoy', the same id
    // that Collect adds.
    JsonValue Rule(const char* comparator, const char* formula, JsonValue values) {
        return {{"collectable-item-rel", ""},
                {"type", "Buoy"},
                {"comparator", comparator},
                {"formula-type", formula},
                {"values", std::move(values)}};
    }
    // The regatta with other goals and rewards.
    void OfferWith(JsonValue goals, JsonValue rewards = JsonValue::array()) {
        // A copy, because the fixture's regatta is const and is offered in other forms too.
        JsonValue entry = regatta;
        entry["Content"]["components"]["goals"] = std::move(goals);
        // Rewards that aren't given become an empty list. The regatta's own boat must go along
        // with the goal 'ten-buoys', which it names and which has just been replaced.
        entry["Content"]["components"]["rewards"] = std::move(rewards);
        Offer({{"regatta", entry}});
    }
};

TEST_F(EventProgress, GoalsCompareWhatIsCollected) {
    // The columns are the rule's answers at 4, 5 and 6 buoys against a value of 5: '<' holds at 4
    // alone, '>=' from 5 on. '=>' is no comparator, so it holds nowhere and is logged.
    const struct {
        const char* comparator;
        bool atFour, atFive, atSix;
    } cases[] = {{"<", true, false, false}, {"<=", true, true, false}, {"=", false, true, false},
                 {">=", false, true, true}, {">", false, false, true}, {"=>", false, false, false}};
    for (const auto& [comparator, atFour, atFive, atSix] : cases) {
        OfferWith(JsonValue::array({Component(
            "goal-v3", "goal", {{"rules", JsonValue::array({Rule(comparator, "constant-type", {{{"value", 5}}})})}})}));
        // Built inside the loop because each case has to count from zero again: 4, then 5, then 6
        // buoys.
        Game game(*this);
        Refresh(game);
        // The rule answers from the current count whenever it is asked, so no UpdateEvents is
        // needed between collecting and checking.
        const GoalRule& rule = game.Find()->Progress().Goals().at(0).Rules().at(0);
        Collect(game.Find(), 4);
        EXPECT_EQ(rule.IsSatisfied(), atFour) << comparator;
        Collect(game.Find(), 1);
        EXPECT_EQ(rule.IsSatisfied(), atFive) << comparator;
        Collect(game.Find(), 1);
        EXPECT_EQ(rule.IsSatisfied(), atSix) << comparator;
    }
    EXPECT_TRUE(log.Has("Unsupported comparator =>"));
}

TEST_F(EventProgress, AGoalThatIsReachedStaysSoAndPaysOnce) {
    // With five buoys 'odd' would be reached by either of its values, 1 or 2. A constant-type rule
    // with two values never holds, though, so 'cup', which wants all goals, stays out of reach.
    OfferWith(
        {Component("goal-v3", "five", {{"rules", {Rule(">=", "constant-type", {{{"value", 5}}})}}}),
         Component("goal-v3", "odd", {{"rules", {Rule(">=", "constant-type", {{{"value", 1}}, {{"value", 2}}})}}})},
        {Component("reward-v2", "boat",
                   {{"rules",
                     {{{"comparator", "isGoalComplete"}, {"goal-rel", "five"}},
                      {{"comparator", "isGoalComplete"}, {"goal-rel", "five"}}}},
                    {"credits", JsonValue::array()},
                    {"type", ""},
                    {"reward-view-rel", ""}}),
         Component("reward-v2", "cup",
                   {{"rules", {{{"comparator", "areAllGoalsComplete"}}}},
                    {"credits", JsonValue::array()},
                    {"type", ""},
                    {"reward-view-rel", ""}})});
    Game game(*this);
    Refresh(game);
    KZREvent& event = *game.Find();
    int saves = 0;
    // ProgressedEvent is taken as the call to save, so the counter tells how often progress would
    // be written. std::exchange reads it and sets it back to zero, which lets each step below be
    // measured alone.
    game.events.ProgressedEvent.Add(this, [&saves] { ++saves; });
    event.Inbox().ConsumeAllNotifications();
    EXPECT_GT(std::exchange(saves, 0), 0) << "what he has seen isn't news after the next start";
    Collect(&event, 5);
    EXPECT_EQ(std::exchange(saves, 0), 1) << "a game that is killed now must not lose them";
    // Has to come while the five buoys are still there: this update finds the goal 'five' reached,
    // before the next step takes the buoys away.
    game.events.UpdateEvents();
    EXPECT_EQ(std::exchange(saves, 0), 2) << "a goal and a reward";
    // Taking 9 of 5 leaves none, so the rule of 'five' no longer holds. The second update must
    // neither take the goal back nor announce it again, hence the single goalComplete below.
    event.GetComponentProxyByType<ComponentProxyCollectableItems>()->ConsumeItemById("Buoy", 9);
    game.events.UpdateEvents();

    const Reward &boat = event.Progress().Rewards()[0], &cup = event.Progress().Rewards()[1];
    // The boat's rules name the goal 'five' twice, and it still counts as one.
    EXPECT_EQ(boat.GetGoals().size(), 1u);
    EXPECT_TRUE(boat.IsClaimable());
    EXPECT_FALSE(cup.IsClaimable()) << "a rule that makes no sense never holds";
    EXPECT_EQ(event.Inbox().GetPendingNotifications(Notification::k_goalComplete).size(), 1u);
    // Reset after the second update, so that the two calls of Claim and the update behind them are
    // measured together. The second Claim returns false and must add no save of its own.
    saves = 0;
    EXPECT_TRUE(boat.Claim());
    EXPECT_FALSE(boat.Claim());
    game.events.UpdateEvents();
    EXPECT_EQ(saves, 1);
    EXPECT_FALSE(boat.IsClaimable());
    EXPECT_FALSE(cup.Claim());
}

TEST_F(EventProgress, CountsNeverRunOverNorBelowNothing) {
    // 'over' ran from nine to three hours ago. It is still in the catalogue and lists the same
    // item, but must collect nothing any more.
    Offer({{"regatta", regatta}, {"over", RegattaEntry(now - hours(9), now - hours(3))}});
    Game game(*this);
    Refresh(game);
    const auto* items = game.Find()->GetComponentProxyByType<ComponentProxyCollectableItems>();
    // With a count of zero there is nothing to take: the call returns false and doesn't pass for a
    // collection either.
    EXPECT_FALSE(items->ConsumeItemById("Buoy", 1));
    EXPECT_FALSE(items->HasCollectedSomething());
    // The entry lists no 'Pearl', so collecting it fails. Its value is nullopt and not 0, which
    // tells an unknown item from one that nobody has collected yet.
    EXPECT_FALSE(items->CollectItemById("Pearl", 1));
    EXPECT_EQ(items->TryGetCollectedItemValue("Pearl"), std::nullopt);
    // With 32-bit integers this is 4294967295, more than the signed count can hold, so the count
    // stops at 2147483647. The 7 that follow must not wrap it round to a negative number.
    items->CollectItemById("Buoy", std::numeric_limits<unsigned>::max());
    // Goes through the service and not through one event's proxy, so it could reach 'over' as
    // well; the last check makes sure that it doesn't.
    game.events.CollectItemById("Buoy", 7);
    EXPECT_EQ(items->TryGetCollectedItemValue("Buoy"), std::numeric_limits<int>::max());
    // Takes about twice what is there. A plain subtraction would end far below zero.
    items->ConsumeItemById("Buoy", std::numeric_limits<unsigned>::max());
    EXPECT_EQ(items->TryGetCollectedItemValue("Buoy"), 0);
    EXPECT_FALSE(game.Find("over")->GetComponentProxyByType<ComponentProxyCollectableItems>()->HasCollectedSomething());
}

TEST_F(EventProgress, CriteriaAndLevelsAreReadFromTheirData) {
    JsonValue entry = regatta;
    const auto criterion = [this](const char* rel, const char* type, const char* value) {
        return Component("criterion-v1", rel, {{"type", type}, {"value", value}});
    };
    // Values are text and have to be parsed: spaces around a number and a leading plus are
    // accepted, while '3 days' is no number. The type 'weather' must not disturb the criteria next
    // to it.
    entry["Content"]["component-views"] = {criterion("a", "visibility-level", " 12 "),
                                           criterion("b", "required-level", "+15"),
                                           criterion("c", "event-duration", "3 days"),
                                           criterion("d", "weather", "4"),
                                           Component("level-group-v1", "first", {{"levels", {4, 5}}}),
                                           Component("level-group-v1", "second", {{"levels", {9}}}),
                                           Component("level-group-v1", "first", {{"levels", {6}}})};
    Offer({{"regatta", entry}, {"plain", regatta}});
    Game game(*this);
    Refresh(game);
    const auto* criteria = game.Find()->GetComponentProxyByType<ComponentProxyCriteria>();
    EXPECT_EQ(criteria->TryGetVisibilityLevel(), 12);
    EXPECT_EQ(criteria->TryGetRequiredLevel(), 15);
    // A criterion that can't be read and one that isn't there, such as the random seed, both give
    // nullopt.
    EXPECT_EQ(criteria->TryGetEventDuration(), std::nullopt);
    EXPECT_EQ(criteria->TryGetRandomSeed(), std::nullopt);
    const auto* levels = game.Find()->GetComponentProxyByType<ComponentProxyLevelGroups>();
    // Three groups give two ids, because two of them share the rel 'first'.
    EXPECT_EQ(levels->LevelGroupIds(), (std::vector<std::string>{"first", "second"}));
    EXPECT_EQ(*levels->GetFirstLevelGroup(), std::vector<int>{6}) << "a later one of that name takes its place";
    // An event without level groups has no such proxy at all, so a caller has to check the pointer
    // before using it.
    EXPECT_EQ(game.Find("plain")->GetComponentProxyByType<ComponentProxyLevelGroups>(), nullptr);
}

TEST_F(EventProgress, TheSaveKeepsWhatThisVersionDoesntKnow) {
    EventsPlayerState state;
    const JsonValue save = {
        {"fair",
         {{"data", {{"FutureRecord", {{"rides", 4}}}, {"Rewards", {{"Claimed", {"boat"}}, {"Claimable", 7}}}}}}},
        {"broken", 5},
        {"hollow", JsonValue::object()}};
    // Each flaw may cost no more than itself: 'Claimed' is still read although the 'Claimable'
    // beside it is a number, and 'broken', which isn't even an object, doesn't stop the others
    // from loading.
    state.LoadStateData(&save);
    EXPECT_TRUE(state.GetOrCreateEventData("fair")->GetSavedDataOfType<SavedDataRewards>().Claimed.contains("boat"));
    // There is no data in 'hollow', so the record comes with its defaults.
    EXPECT_EQ(state.GetOrCreateEventData("hollow")->GetSavedDataOfType<SavedDataTeamLeaderboard>().ParticipantsCount,
              SavedDataTeamLeaderboard::k_unknownCount);
    // Nothing here asks for FutureRecord by type, yet it is written out as it came in. Otherwise
    // an older game would erase what a newer one has saved.
    EXPECT_EQ(state.GetStateData()["fair"]["data"]["FutureRecord"]["rides"], 4);

    for (int i = 0; i < 150; ++i) state.GetOrCreateEventData(std::to_string(i));
    // The predicate tells which events are still referenced. 'fair' is kept on top of the
    // k_rememberedEvents others, hence the + 1 below; of those others a late one, '149', stays and
    // an early one, '1', goes.
    state.PurgeUnreferencedData([](const std::string& id) { return id == "fair"; });
    const JsonValue kept = state.GetStateData();
    EXPECT_EQ(kept.size(), EventsPlayerState::k_rememberedEvents + 1);
    EXPECT_TRUE(kept.contains("fair"));
    EXPECT_TRUE(kept.contains("149"));
    EXPECT_FALSE(kept.contains("1"));
}

}  // namespace
}  // namespace Velmora
