/*
 * Tests how timed items become pending, run, expire, rest and return. Settings are written as
 * JSON, pass through the real settings services and data manager, and reach the controller when it
 * is initialised. Time stands still unless a test moves the clock, and the controller notices a
 * move when it is initialised again or asked to check. The saved progress stays with the player
 * between those steps, which is what most of the expectations rest on.
 */
#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "events/timed/triggerable_event_controller.h"
#include "events/timed/triggerable_state_prerequisite.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using enum TriggerableType;

// Holds while the test says so.
struct WindPrerequisite : PrerequisiteOf<WindPrerequisite, PrerequisiteType::WaitForEvent> {
    // Static, because the conditions are created from JSON and a test has no hold on the single
    // objects. It outlasts a test, so the fixture's constructor resets it.
    static inline bool s_blows = false;
    int Strength = 0;
    bool IsMet(const PrerequisiteEvaluationService&) override { return s_blows; }
    // Strength is an int that can be read from JSON; a text in its place makes the condition
    // unreadable, as "Broken" shows further down.
    DESCRIBE(WindPrerequisite, (), Strength)
};

// Moves only when a test changes it, so expiry times can be compared exactly.
struct Clock : ITrustedClock {
    DateTime now{2031, 5, 17};
    DateTime UtcNow() const override { return now; }
};

// The items are pasted into the braces of "TriggerableEventData", so they must be members of a
// JSON object, joined by commas. An empty text gives settings without items.
struct Rules : IRemoteSettingsSource {
    std::string items;
    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
        const std::string key = TriggerableEventsSettingsModel::k_typeAndVersion;
        return {{{key, engine::ParseJson(R"({"TypeAndVersion": ")" + key +
                                             R"(", "Priority": 1, "TriggerableEventData": {)" + items + "}}",
                                         "rules")}}};
    }
};

// The services refer to each other by address, so the order of the members below matters: clock
// and rules come before what reads them, and the controller after all it is given.
struct Schedule : GameWithPlayer {
    // Registers the wind condition for this project, so that "WaitForEvent" in the settings can be
    // turned into one.
    Schedule() {
        WindPrerequisite::s_blows = false;
        auto group = std::make_unique<PrerequisiteGroup>();
        group->Add<WindPrerequisite>();
        project.Get<PrerequisiteProvider>().AddProvider(std::move(group));
    }
    // The player comes home under these rules.
    void ComeHome(const std::string& items) {
        // The new rules must be fetched before the controller is initialised, or it would work
        // with the former ones.
        rules.items = items;
        remote.RefreshSettingsFromContentEngine();
        controller.Initialise();
    }
    // Keeps the rules and starts the controller anew at another time. A negative time sets the
    // clock back.
    void ComeHomeAfter(TimeSpan time) {
        clock.now += time;
        controller.Initialise();
    }
    // Gives one member of the items: for "Parcel" the content is "Parcel_Content", and the
    // validity text lands inside "ValidityData". Doubled braces stand for single ones.
    static std::string Offer(const std::string& key, const std::string& validity) {
        return fmt::format(
            R"("{0}": {{"TriggerIdentifier": "{0}", "TriggerableIdentifier": "{0}_Content", "TriggerableType": "SpecialOffer", "ValidityData": {{{1}}}}})",
            key, validity);
    }

    // Declared before the services, so it already listens while they are built.
    engine::LogCapture log;
    Clock clock;
    Rules rules;
    RemoteSettingsService remote{&rules};
    GlobalRemoteSettingsProvider settings{&remote};
    GameDataModelProvider& models = project.Get<GameDataModelProvider>();
    ServerSyncedTimeService time{models, nullptr, &clock};
    TriggerableEventsDataManager data{models, settings};
    TriggerableEventController controller{project.Get<KZRPrerequisitesService>(), data, time, models};
    TriggerableEventUserData& saved = models.GetOrRegisterForCurrentPlayer<TriggerableEventUserData>();
};

TEST_F(Schedule, RunsAnItemAndLetsItRest) {
    ComeHome(Offer("Parcel", R"("Duration": "2d", "Cooldown": "1d")"));
    EXPECT_THAT(controller.GetPendingItemsOfType(SpecialOffer), ElementsAre("Parcel"));
    EXPECT_FALSE(controller.TryActivateItem("Parcel", Vault)) << "it is no vault";
    std::string content;
    // The callback gets the identifier of the content, not the key of the item.
    EXPECT_TRUE(controller.TryActivateItem("Parcel", SpecialOffer,
                                           [&](const auto&, const auto& id, const auto&) { content = id; }));
    EXPECT_EQ(content, "Parcel_Content");
    EXPECT_FALSE(controller.TryActivateItem("Parcel", SpecialOffer)) << "it runs already";

    // 47 of the 48 hours have passed, so it still runs and can't be pending.
    ComeHomeAfter(47h);
    EXPECT_TRUE(controller.IsItemActive("Parcel"));
    EXPECT_THAT(controller.PendingItems(), IsEmpty());
    // At 52 hours the run is over, but the item stays among the expiring ones until its closure is
    // asked for.
    ComeHomeAfter(5h);
    EXPECT_THAT(controller.ExpiringItems(), ElementsAre("Parcel"));
    // The rest counts from the moment when its feature has closed it.
    EXPECT_TRUE(controller.RequestClosureOfExpiredItem("Parcel"));
    // Closed at 52 hours, it rests until 76. Now it is 75, where a rest counted from the end of
    // the run at 48 would be over already; two hours later, at 77, it is pending again.
    ComeHomeAfter(23h);
    EXPECT_THAT(controller.PendingItems(), IsEmpty());
    ComeHomeAfter(2h);
    EXPECT_THAT(controller.PendingItems(), ElementsAre("Parcel"));
}

TEST_F(Schedule, AnnouncesBeginningAndEnd) {
    std::vector<std::string> told;
    // The events carry lists of keys. One item is in play here, so the first key is enough.
    controller.OnItemsBecomeActiveEvent.Add(this, [&](const auto& keys) { told.push_back("+" + keys.front()); });
    controller.OnItemsBecomeInactiveEvent.Add(this, [&](const auto& keys) { told.push_back("-" + keys.front()); });
    ComeHome(Offer("Parcel", R"("Duration": "2d", "OneTimeEvent": true)"));
    EXPECT_TRUE(controller.TryActivateFirstPendingItem(SpecialOffer));
    EXPECT_FALSE(controller.TryActivateFirstPendingItem(SpecialOffer));
    // Starting the controller again announces an item that is still running, hence the second
    // "+Parcel".
    ComeHomeAfter(1h);
    EXPECT_THAT(told, ElementsAre("+Parcel", "+Parcel")) << "who comes home anew hears of it anew";
    told.clear();
    // 49 hours after the start the two days are over. The one check both ends and closes the item,
    // which gives two messages.
    clock.now += 48h;
    controller.CheckForExpiry("Parcel");
    EXPECT_THAT(told, ElementsAre("-Parcel", "-Parcel")) << "it ends, and is closed";
    // A hundred days later it is still not pending, because of "OneTimeEvent".
    ComeHomeAfter(2400h);
    EXPECT_THAT(controller.PendingItems(), IsEmpty()) << "it comes once";
}

TEST_F(Schedule, TakesTheFirstFormWhoseConditionsHold) {
    // "Off" is switched off and "Windy" lacks its wind, so "Long" is taken, and "Late" is not
    // reached although nothing stands against it. This local text hides the fixture's member of
    // the same name.
    const std::string rules = Offer("Basket", R"("Duration": "1d", "TriggerableInstances": [
        {"InstanceID": "Off", "KillswitchActive": true},
        {"InstanceID": "Windy", "TriggeringPrerequisites": [{"type": "WaitForEvent"}]},
        {"InstanceID": "Long", "Duration": "5d", "ExpiryPrerequisites": [{"type": "WaitForEvent"}]},
        {"InstanceID": "Late"}])");
    ComeHome(rules);
    controller.TryActivateFirstPendingItem(SpecialOffer);
    EXPECT_EQ(saved.ProgressInfos.at(0).InstanceId, "Long");
    // The five days of the form replace the one day of the item: 5 times 24 is 120 hours.
    EXPECT_EQ(controller.GetExpiryTime("Basket"), clock.now + 120h);
    // The clock hasn't moved, so only the expiry condition of "Long" can end the run.
    WindPrerequisite::s_blows = true;
    controller.ForceExpiryChecks();
    EXPECT_THAT(controller.ExpiringItems(), ElementsAre("Basket")) << "the wind has ended it";
}

TEST_F(Schedule, SortsByPriorityAndAge) {
    // The settings name them in another order than the one expected, so that order can't give the
    // right result by chance.
    ComeHome(Offer("Second", R"("Priority": 2)") + "," + Offer("Young", R"("Priority": 1)") + "," +
             Offer("Old", R"("Priority": 1)"));
    // "Second" starts first and still comes last, as priority 1 goes before 2. "Old" and "Young"
    // share a priority, and the earlier start decides.
    for (const char* key : {"Second", "Old", "Young"}) {
        clock.now += 1h;
        controller.TryActivateItem(key, SpecialOffer);
    }
    EXPECT_THAT(controller.ActiveItems(), ElementsAre("Old", "Young", "Second"));
}

// Whatever stands in the settings, the rest of it counts.
TEST_F(Schedule, PassesOverWhatItCantUse) {
    // "Riddle" has no identifiers and a type in lower case, and "Broken" has a text where an int
    // belongs. "Windy" is readable but its condition doesn't hold, so it is left out for a
    // different reason.
    ComeHome(R"("Riddle": {"TriggerableType": "specialoffer"},)" +
             Offer("Broken", R"("GlobalPrerequisites": [{"type": "WaitForEvent", "data": {"Strength": "gale"}}])") +
             "," + Offer("Windy", R"("GlobalPrerequisites": [{"type": "WaitForEvent"}])") + "," + Offer("Good", ""));
    EXPECT_THAT(controller.GetPendingItemsOfType(SpecialOffer), ElementsAre("Good"));
    EXPECT_TRUE(log.Has("Broken"));
    EXPECT_TRUE(log.Has("Riddle triggerType resolves to specialoffer"));
}

TEST_F(Schedule, KeepsTheRunOfAnItemThatIsDroppedForAWhile) {
    const std::string rules = Offer("Parcel", R"("Duration": "5d")");
    ComeHome(rules);
    controller.TryActivateFirstPendingItem(SpecialOffer);
    // The run goes on while the item is missing from the settings: after 24 hours with it and 24
    // without, 72 of the 120 hours are left.
    clock.now += 24h;
    ComeHome("");
    EXPECT_THAT(controller.ActiveItems(), IsEmpty());
    clock.now += 24h;
    ComeHome(rules);
    EXPECT_TRUE(controller.IsItemActive("Parcel"));
    EXPECT_EQ(controller.GetExpiryTime("Parcel"), clock.now + 72h);
}

// With a clock that was a year ahead, things would go on or rest for that long.
TEST_F(Schedule, OutlivesAClockThatIsSetBack) {
    constexpr TimeSpan year = 24h * 365;
    ComeHome(Offer("Runs", R"("Duration": "2d", "Cooldown": "1d")") + "," +
             Offer("Rests", R"("Duration": "2d", "Cooldown": "1d")"));
    // Both items start a year ahead, and "Rests" is closed there too, so start and rest are saved
    // with times that lie in the future once the clock is set back.
    clock.now += year;
    for (const char* key : {"Runs", "Rests"}) controller.TryActivateItem(key, SpecialOffer);
    controller.RequestClosureOfActiveItem("Rests");
    ComeHomeAfter(-year);
    // The run counts from the present again, with its full two days, instead of ending in a year
    // and two days.
    EXPECT_EQ(controller.GetExpiryTime("Runs"), clock.now + 48h);
    // After 25 hours the rest of one day is over, while "Runs" has 23 hours to go. At 49 hours it
    // has ended as well.
    ComeHomeAfter(25h);
    EXPECT_THAT(controller.PendingItems(), ElementsAre("Rests"));
    ComeHomeAfter(24h);
    EXPECT_FALSE(controller.IsItemActive("Runs"));
}

TEST_F(Schedule, AsksTheFeaturesToo) {
    bool isSoldOut = false, isUseless = false;
    // Both checks answer true when something speaks against the item: the first for one that
    // should close, the second for one that isn't valid.
    controller.AddTypeSpecificClosureCheck(SpecialOffer, [&](const auto&) { return isSoldOut; });
    controller.AddTypeSpecificValidityCheck(SpecialOffer, [&](const auto&) { return isUseless; });
    ComeHome(Offer("Parcel", ""));
    controller.TryActivateFirstPendingItem(SpecialOffer);
    // An invalid item is no longer active, but its run isn't lost: once the check is content, it
    // is active again without being activated anew.
    isUseless = true;
    ComeHomeAfter(1h);
    EXPECT_FALSE(controller.IsItemActive("Parcel"));
    isUseless = false;
    ComeHomeAfter(1h);
    EXPECT_TRUE(controller.IsItemActive("Parcel"));
    // Selling out moves the item to the expiring ones, from where it still has to be closed.
    isSoldOut = true;
    controller.ForceExpiryChecks();
    EXPECT_THAT(controller.ExpiringItems(), ElementsAre("Parcel"));
}

TEST_F(Schedule, EndsWithTheDatesOfItsConditions) {
    ComeHome(Offer(
        "Market",
        R"("GlobalPrerequisites": [{"type": "BetweenTwoDates", "data": {"StartDate": "2000-01-01T00:00:00Z", "EndDate": "2031-05-19T00:00:00Z"}}])"));
    // There is no "Duration" and the item was never activated, so this time comes from the
    // "EndDate" of its condition.
    EXPECT_EQ(controller.GetExpiryTime("Market"), DateTime(2031, 5, 19));
    EXPECT_FALSE(controller.IsExpiringImminently("Market"));
    // Three days on, the end date has passed by a day, which counts as imminent too.
    clock.now = DateTime(2031, 5, 20);
    EXPECT_TRUE(controller.IsExpiringImminently("Market"));
}

TEST_F(Schedule, CanBeAskedForByConditions) {
    ComeHome(Offer("On", "") + "," + Offer("Waits", ""));
    controller.TryActivateItem("On", SpecialOffer);
    PrerequisiteEvaluationService context;
    // The condition finds the controller through this context when it is evaluated.
    context.AddDependency(controller);
    const auto isMet = [&](const std::string& data) {
        return engine::FromJson<TriggerableStatePrerequisite>(engine::ParseJson(data, "condition")).IsMet(context);
    };
    // "On" is active and "Waits" is merely pending. The plain question is about being active,
    // "CheckPending" asks about pending instead, and "Negate" turns the answer round.
    EXPECT_TRUE(isMet(R"({"TriggerableID": "On"})"));
    EXPECT_FALSE(isMet(R"({"TriggerableID": "Waits"})"));
    EXPECT_TRUE(isMet(R"({"TriggerableID": "Waits", "Negate": true})"));
    EXPECT_TRUE(isMet(R"({"TriggerableID": "Waits", "CheckPending": true})"));
    // Without an ID the answer is false, and "Negate" doesn't turn it into true.
    EXPECT_FALSE(isMet(R"({"Negate": true})")) << "it asks for nothing";
}

}  // namespace
}  // namespace Velmora
