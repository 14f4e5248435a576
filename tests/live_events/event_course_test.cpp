/*
 * Follows live events from the catalogue to their end: announced, active, ending, terminated. A
 * test offers a catalogue, lets a Game refresh from it, moves the clock with Wait and calls
 * UpdateEvents, which is when states change. Pending notifications hold an ended event in its
 * ending state, so many tests consume them to get further. Some tests save the player's state in
 * one Game and load it into another before the refresh, as a restart would.
 */
#include "live_events_game.h"

namespace Velmora {
namespace {

using std::chrono::hours;
using Category = EventStateCategory;
using EventCourse = LiveEventsTest;

// Lists the types in the order they wait in the inbox. Looking doesn't consume them, so an event's
// state isn't affected by this.
std::vector<std::string> News(const KZREvent& event) {
    std::vector<std::string> news;
    for (const Notification& notification : event.Inbox().GetPendingNotifications()) news.push_back(notification.Type);
    return news;
}

TEST_F(EventCourse, GoesByItsTimesAndEndsWhenItsNewsWereSeen) {
    Offer({{"regatta", RegattaEntry(now + hours(1), now + hours(48))}});
    Game game(*this);
    Refresh(game);
    ASSERT_EQ(game.State(), "AnnouncementState");
    Wait(hours(2));
    game.events.UpdateEvents();
    EXPECT_EQ(game.State(), "ActiveState");
    Wait(hours(24 * 30));
    // The second update shows that the event stays in its ending state and doesn't report its end
    // twice while the news are unread.
    game.events.UpdateEvents();
    game.events.UpdateEvents();
    EXPECT_EQ(game.State(), "EndingState");
    EXPECT_EQ(News(*game.Find()),
              (std::vector<std::string>{"event-loading", "event-announcing", "event-started", "event-ended"}));
    // Nothing else keeps the event here: once the inbox is empty, the next update terminates it.
    game.Find()->Inbox().ConsumeAllNotifications();
    game.events.UpdateEvents();
    EXPECT_EQ(game.State(), "TerminatedState");
    EXPECT_TRUE(News(*game.Find()).empty());
}

TEST_F(EventCourse, TellsItsEndUntilTheBackendTakesItAndNeverAgain) {
    engine::JsonValue over = RegattaEntry(now - hours(48), now - hours(1));
    over["PlayerData"]["PlayerDataUrl"] = "https://api.example.test/regatta/me";
    Offer({{"regatta", over}});
    // Captured by reference, so the backend can recover in the middle of the test without a new
    // answer function.
    int status = 500;
    std::string told;
    backend->answer = [&](const HttpRequestTemplate& request) {
        told = request.Body.value_or("");
        return FakeBackend::Reply{.status = status};
    };
    engine::JsonValue saved;
    {
        Game game(*this);
        Refresh(game);
        game.Find()->Inbox().ConsumeAllNotifications();
        // Empties the request list, then lives through the given seconds with one update each and
        // returns how many requests were sent.
        const auto countReports = [&](int seconds) {
            Requests();
            for (int i = 0; i < seconds; ++i) {
                game.events.UpdateEvents();
                Play(1);
            }
            return Requests().size();
        };
        // The count of the first minute isn't used. This call lets the event fail for a while, so
        // that the next minute shows how often it tries again.
        countReports(60);
        EXPECT_NE(told.find("\"hasCompletedEvent\":false"), std::string::npos) << told;
        EXPECT_LT(countReports(60), 60u) << "a backend that is ill isn't asked every second";
        status = 200;
        // Long enough for any pause between attempts to be over. The next attempt succeeds, and
        // after that one report nothing more is sent.
        Wait(hours(2));
        EXPECT_EQ(countReports(60), 1u);
        Wait(hours(2));
        EXPECT_EQ(countReports(5), 0u);
        saved = game.events.PlayerState().GetStateData();
    }
    Game later(*this);
    // The saved state must be loaded before the refresh, so that the event knows from the start
    // that its end was reported. It then terminates without a single request.
    later.events.PlayerState().LoadStateData(&saved);
    Refresh(later);
    Play(2);
    EXPECT_EQ(later.State(), "TerminatedState");
    EXPECT_TRUE(Requests().empty());
}

TEST_F(EventCourse, ADroppedEventKeepsWhatThePlayerHasDoneForItsReturn) {
    // Both events have the same content and differ only by ID, so progress kept by content would
    // show up in the other one.
    Offer({{"regatta", regatta}, {"other", regatta}});
    Game game(*this);
    Refresh(game);
    Collect(game.Find(), 10);
    game.events.UpdateEvents();
    ASSERT_EQ(game.Find()->Progress().Rewards().size(), 1u);
    EXPECT_TRUE(game.Find()->Progress().Rewards()[0].Claim());

    // The reference doesn't keep the event alive: it turns empty once the event is dropped.
    const engine::Ref<KZREvent> dropped = game.Find();
    std::vector<std::string> gone;
    game.events.DroppedEvent.Add(this, [&gone](const std::string& id) { gone.push_back(id); });
    Offer({{"other", regatta}});
    Refresh(game);
    EXPECT_EQ(game.State(), "none");
    EXPECT_FALSE(dropped);
    EXPECT_EQ(gone, std::vector<std::string>{"regatta"});
    // The event returns as a new object, and its progress comes from the player's state. The
    // claimed reward stays claimed and can't be taken twice.
    Offer({{"regatta", regatta}, {"other", regatta}});
    Refresh(game);
    game.events.UpdateEvents();
    EXPECT_TRUE(game.Find()->Progress().Rewards()[0].IsClaimed());
    EXPECT_FALSE(game.Find()->Progress().Rewards()[0].Claim());
    EXPECT_FALSE(game.Find("other")->Progress().Rewards()[0].IsClaimable()) << "each event counts by itself";
}

TEST_F(EventCourse, WhatWasEarnedWaitsForWhoComesBackAfterTheEnd) {
    Offer({{"regatta", regatta}});
    engine::JsonValue saved;
    {
        Game game(*this);
        Refresh(game);
        Collect(game.Find(), 10);
        game.events.UpdateEvents();
        // Saved after the reward was earned but before it was claimed, which is the case this test
        // is about.
        saved = game.events.PlayerState().GetStateData();
    }
    Wait(hours(24 * 30));
    Game later(*this);
    later.events.PlayerState().LoadStateData(&saved);
    Refresh(later);
    EXPECT_EQ(later.State(), "EndingState");
    const Reward& boat = later.Find()->Progress().Rewards().at(0);
    // The ending state still lets the player claim. After that, with the news read, the event may
    // terminate.
    EXPECT_TRUE(boat.Claim());
    later.Find()->Inbox().ConsumeAllNotifications();
    later.events.UpdateEvents();
    EXPECT_EQ(later.State(), "TerminatedState");
    EXPECT_FALSE(boat.Claim());
}

// The operators write catalogues by hand; one mistake must not take the other events along.
TEST_F(EventCourse, WhatCantBeReadIsLeftOut) {
    // Both helpers copy the sound entry and spoil one spot, so a complaint can only come from
    // there. One replaces the value at a JSON pointer, the other removes a member from the object
    // it points to.
    const auto with = [this](const char* pointer, engine::JsonValue value) {
        engine::JsonValue entry = regatta;
        entry[engine::JsonValue::json_pointer(pointer)] = std::move(value);
        return entry;
    };
    const auto without = [this](const char* parent, const char* member) {
        engine::JsonValue entry = regatta;
        entry[engine::JsonValue::json_pointer(parent)].erase(member);
        return entry;
    };
    const std::string item = "/Content/components/items/0", reward = "/Content/components/rewards/0/data";
    // The complaint is a part of the expected log text. A null "type" counts as missing, just like
    // an absent "data", while an empty "rel" has a complaint of its own.
    const struct {
        engine::JsonValue entry;
        const char* complaint;
    } cases[] = {
        {with("/StartAt", "soon"), "no valid times"},
        {with("/ContentType", "application/vnd.velmora.events.chess+json"), "Nobody knows the type"},
        {with((item + "/type").c_str(), "collectable-item-v9"), "kind is unknown"},
        {with((item + "/rel").c_str(), ""), "\"rel\" is empty"},
        {with((item + "/data/type").c_str(), nullptr), "\"type\" is missing"},
        {without(item.c_str(), "type"), "no \"type\""},
        {without(item.c_str(), "data"), "\"data\" is missing"},
        {without((reward + "/credits/0").c_str(), "credit-type"), "\"credit-type\" is missing"},
        {with((reward + "/credits/0/quantity").c_str(), "many"), "quantity"},
    };
    for (const auto& [entry, complaint] : cases) {
        // A new capture for each case, or the complaint of an earlier one could pass for this one.
        // The sound event is offered next to the broken one and must still appear.
        const engine::LogCapture errors;
        Offer({{"broken", entry}, {"regatta", regatta}});
        Game game(*this);
        Refresh(game);
        EXPECT_EQ(game.Find("broken"), nullptr) << complaint;
        EXPECT_NE(game.Find(), nullptr) << complaint;
        EXPECT_TRUE(errors.Has(complaint)) << complaint;
    }
}

TEST_F(EventCourse, AnEventIsShownOnceItsFilesAreHere) {
    engine::JsonValue entry = regatta;
    entry["Assets"] = {{{"href", "https://cdn.example.test/boats.json"}, {"type", "json"}, {"rel", "boats.json"}}};
    Offer({{"regatta", entry}});
    backend->answer = [](const auto&) { return FakeBackend::Reply{.status = 404}; };
    Game game(*this);
    // The steps are taken one by one so that the events refresh while the download has failed. The
    // event must not exist yet.
    game.catalog.RequestRemoteContentData();
    Finish(game.downloads.Initialise({}, {}, "1"));
    game.events.RefreshEventsFromContentEngine();
    EXPECT_EQ(game.State(), "none");
    const auto file = game.downloads.GetDLCFile("https://cdn.example.test/boats.json");
    ASSERT_TRUE(file);
    EXPECT_EQ(file->DownloadPriority(), 1) << "what an event waits for comes first";
    file->Restart();
    Play(1);
    EXPECT_EQ(file->DownloadPriority(), 1) << "also when it had to begin anew";

    // The backend still answers 404. The file is put in place by hand, and restarting the download
    // finds it there, which makes the event ready for the next refresh.
    engine::Files::Write(file->DestinationFilePath(), "[7]");
    file->Restart();
    Play(1);
    game.events.RefreshEventsFromContentEngine();
    ASSERT_EQ(game.State(), "ActiveState");
    // Assets are found by their "rel" name. An unknown name gives nothing, and so does asking for
    // a picture under the name of a JSON file.
    EXPECT_EQ(game.Find()->GetJSONAsset("boats.json"), "[7]");
    EXPECT_EQ(game.Find()->GetJSONAsset("sails.json"), std::nullopt);
    EXPECT_FALSE(game.Find()->GetSpriteAsset("boats.json")) << "that is no picture";
}

TEST_F(EventCourse, AnotherSaveBeginsItAnew) {
    Offer({{"regatta", RegattaEntry(now - hours(48), now - hours(1))}});
    Game game(*this);
    Refresh(game);
    game.Find()->Inbox().ConsumeAllNotifications();
    game.events.UpdateEvents();
    ASSERT_EQ(game.State(), "TerminatedState");

    // Another player, who has just won something in there.
    game.events.PlayerState().Clear();
    const engine::JsonValue save{{"regatta", {{"data", {{"CollectedItems", {{"CollectedItems", {{"Buoy", 3}}}}}}}}}};
    game.events.PlayerState().LoadStateData(&save);
    game.events.UpdateEvents();
    // Terminated isn't final: the new save knows nothing of seen news, so the event goes back to
    // ending, and the three buoys are there to be counted.
    EXPECT_EQ(game.State(), "EndingState");
    EXPECT_EQ(game.Find()->GetComponentProxyByType<ComponentProxyCollectableItems>()->TryGetCollectedItemValue("Buoy"),
              3);
}

TEST_F(EventCourse, TheEarliestOfATypeIsTheOneToShow) {
    // "early" and "same" begin together, and the one offered first wins. "over" began before both
    // but has ended, so it must not be chosen and doesn't count among the three active ones.
    Offer({{"late", RegattaEntry(now - hours(1), now + hours(9))},
           {"early", RegattaEntry(now - hours(2), now + hours(9))},
           {"same", RegattaEntry(now - hours(2), now + hours(9))},
           {"over", RegattaEntry(now - hours(9), now - hours(3))}});
    Game game(*this);
    Refresh(game);
    game.Find("over")->Inbox().ConsumeAllNotifications();
    game.events.UpdateEvents();
    EXPECT_EQ(game.events.GetEarliestEventByType<Regatta>(), game.Find("early"));
    // The type must fit: plain regattas are not found as GrandRegatta.
    EXPECT_EQ(game.events.GetEarliestEventByType<GrandRegatta>(), nullptr);
    EXPECT_EQ(game.events.GetEventsInStateCategory(Category::Active).size(), 3u);
}

}  // namespace
}  // namespace Velmora
