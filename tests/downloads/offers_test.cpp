/*
 * Follows settings and live events from a fake backend into the game. Fetching and applying are
 * two steps: Fetch only brings the offers in, and they count once RefreshSettingsFromContentEngine
 * or UpdateContentDataAndNotify is called. The tests read the outcome through Price and Boats,
 * where 3 and "none" mean that no offer applies. Games on the same phone share its storage, which
 * shows what outlasts a session. The later tests turn to single parts: the queue of requests, the
 * events packaged with the game, their dates under a wrong clock, and the headers and bodies sent
 * to the backend.
 */
#include "backend/device_test.h"
#include "backend/services/content/gm_content_engine_service.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "content/dlc/catalog/packaged_events.h"

namespace Velmora {
namespace {

// A small settings model of the tests' own. The offers from Settings carry its k_typeAndVersion as
// their type, which ties the payload to this model.
struct KiteSettingsModel : SettingsModel<KiteSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.kite-settings-model.v1";

    // The shipped price. No test offers 3, so reading it means that no offered setting is in
    // force.
    int price = 3;
    DESCRIBE(KiteSettingsModel, (GameSettingsDataModel), price)
};

// Builds an offer that sets the price, for everybody or only for those who meet the conditions.
engine::JsonValue Settings(int price, engine::JsonValue conditions = nullptr) {
    engine::JsonValue data{{"type", KiteSettingsModel::k_typeAndVersion},
                           {"payload", {{"Priority", 1}, {"price", price}}}};
    // Without conditions the field is left out altogether instead of being sent as null.
    if (!conditions.is_null()) data["segmentation-conditions"] = std::move(conditions);
    return {{"kind", "ota"}, {"document", {{"type", "json"}, {"data", std::move(data)}}}};
}
// Builds an event whose only component holds the given text. The content type has a charset
// appended, which must not reach the catalogue.
engine::JsonValue LiveEvent(const std::string& boats) {
    return {{"kind", "event"},
            {"content-type", "application/vnd.velmora.events.regatta+json; charset=utf-8"},
            {"document",
             {{"content",
               {{"component-views", engine::JsonValue::array()}, {"components", {{"regatta", {{{"boats", boats}}}}}}}},
              {"assets", {{{"href", "https://cdn.test/boats.json"}, {"type", "json"}, {"rel", "boats"}}}}}}};
}

// What the operators offer, on its way from a backend to the game.
class Offers : public DeviceTest {
protected:
    // The game with what it knows of the offers; a later one finds what an earlier one stored.
    struct Game {
        explicit Game(Device& device) : offers(device.root, device.connectivity, device.time) {}
        // Runs before the members are destroyed, so tasks that still use the services end while
        // these exist.
        ~Game() { engine::Frame::EndAll(); }
        // Has to be declared before the settings, which take its address and must be destroyed
        // first.
        ContentEngineService offers;
        RemoteSettingsService settings{&offers};
        int Price() const { return settings.GetDataModelCopy<KiteSettingsModel>()->price; }
        // Reads the text of the first "regatta" component, or gives "none" if the event is not in
        // the catalogue.
        std::string Boats() const {
            const EventModel* event = offers.ContentData().EventCatalog.Catalog.Find(k_regatta);
            return event ? event->Content.components.Find("regatta")->at(0)["boats"].get<std::string>() : "none";
        }
    };
    // The catalogue knows an event by its whole address, while the fake backend lists it by the
    // short name "regatta".
    static constexpr const char* k_regatta = "https://api.example.test/contentengine/regatta";

    // Brings the offers in without applying them. The pause is set to zero because tests fetch
    // several times in a row.
    void Fetch(Game& game) {
        game.offers.RefreshCooldownSeconds = 0;
        Finish(game.offers.CompleteInitialisation());
    }
    // Answers 404 to each request whose address contains the path, and lets the others through.
    // "/contentengine" therefore also stops "/contentengine/more". A later call replaces an
    // earlier one.
    void FailAt(const std::string& path) {
        backend->answer = [this, path](const HttpRequestTemplate& request) {
            return request.Url.find(path) == std::string::npos ? Answer(request) : FakeBackend::Reply{.status = 404};
        };
    }
    engine::LogCapture log;
    const std::unique_ptr<Device> phone = Start("phone");
};

TEST_F(Offers, CountFromTheMomentThatSomebodyAsksAndOutlastTheGame) {
    players.offers = {{"prices", Settings(5)}, {"regatta", LiveEvent("seven")}};
    {
        Game game(*phone);
        int updates = 0;
        game.offers.OnDataUpdated().Add(this, [&updates](const auto&) { ++updates; });
        EXPECT_EQ(game.Price(), 3);
        Fetch(game);
        EXPECT_EQ(game.Boats(), "none") << "nobody was ready for news";
        // One call applies everything that was fetched: the price becomes 5, and the event appears
        // with it.
        EXPECT_TRUE(game.settings.RefreshSettingsFromContentEngine());
        EXPECT_EQ(game.Price(), 5);
        EXPECT_EQ(game.Boats(), "seven");
        EXPECT_EQ(game.offers.ContentData().EventCatalog.Catalog.Find(k_regatta)->ContentType,
                  "application/vnd.velmora.events.regatta+json");
        // Nothing has come since the last time, so the call reports no change and the handler is
        // not called again.
        EXPECT_FALSE(game.offers.UpdateContentDataAndNotify());
        EXPECT_EQ(updates, 1);
    }
    // This game starts on the stored offers. It neither fetches nor applies anything before it is
    // asked for the price.
    Game withoutNet(*phone);
    EXPECT_EQ(withoutNet.Price(), 5);
    EXPECT_EQ(withoutNet.Boats(), "seven");

    // An answer without offers is still an answer: it withdraws what was stored, which a failed
    // fetch does not do.
    players.offers = engine::JsonValue::object();
    Fetch(withoutNet);
    withoutNet.settings.RefreshSettingsFromContentEngine();
    EXPECT_EQ(withoutNet.Price(), 3) << "withdrawn settings fall back to the shipped ones";
    EXPECT_EQ(withoutNet.Boats(), "none");
}

TEST_F(Offers, WhatIsMissingInAFetchStaysAsItWas) {
    players.offers = {{"prices", Settings(5)}, {"regatta", LiveEvent("seven")}, {"more", Settings(4)}};
    Game game(*phone);
    Fetch(game);
    game.settings.RefreshSettingsFromContentEngine();

    // The rounds build on each other in one game. In the first the event fails and stays "seven",
    // while the price goes from 5 to 6. In the second one setting fails, so the price stays 6,
    // while the event becomes "eight". In the last everything fails and both stay.
    const struct {
        const char* failing;
        int price;
        const char* boats;
    } cases[] = {{"/contentengine/regatta/player", 6, "seven"},
                 {"/contentengine/more", 6, "eight"},  // the catalogue over the air stays whole
                 {"/contentengine", 6, "eight"}};
    players.offers["prices"] = Settings(6);
    players.offers["regatta"] = LiveEvent("eight");
    for (const auto& [failing, price, boats] : cases) {
        FailAt(failing);
        // The new price of 7 could be fetched, but it comes in the same round as a setting that
        // fails. The settings are taken together or not at all, so 6 is still expected.
        if (std::string(failing) == "/contentengine/more") players.offers["prices"] = Settings(7);
        Fetch(game);
        game.settings.RefreshSettingsFromContentEngine();
        EXPECT_EQ(game.Price(), price) << failing;
        EXPECT_EQ(game.Boats(), boats) << failing;
    }
}

TEST_F(Offers, SettingsForOthersAreLeftOut) {
    const auto version = [](const char* comparison, engine::JsonValue target) {
        return engine::JsonValue{
            {"client-version", {{"comparison-operator", comparison}, {"target-version", std::move(target)}}}};
    };
    // The device plays version 1.0.0 from the store 1.
    const std::string self = phone->root.Id();
    // In a comparison the device's version stands on the left. 1.0.0 counts as greater than 1.0,
    // so a missing part is not the same as a zero. A null target meets no EqualTo but does not
    // matter for Any. One matching entry in a list is enough, and an empty list shuts nobody out.
    const std::pair<engine::JsonValue, bool> cases[] = {{version("GreaterThanOrEqualTo", "1.0.0"), true},
                                                        {version("GreaterThan", "1.0"), true},
                                                        {version("SmallerThan", "1.0.0"), false},
                                                        {version("NotEqualTo", "1.0.0"), false},
                                                        {version("EqualTo", nullptr), false},
                                                        {version("Any", nullptr), true},
                                                        {{{"user-ids", {"somebody"}}}, false},
                                                        {{{"user-ids", {"somebody", self}}}, true},
                                                        {{{"vendor-ids", {2}}}, false},
                                                        {{{"vendor-ids", {1, 2}}}, true},
                                                        {{{"vendor-ids", engine::JsonValue::array()}}, true}};
    Game game(*phone);
    // Each round replaces the only offer. A row that does not fit must bring the price back to 3
    // even right after a row that set it to 9.
    for (const auto& [conditions, isForUs] : cases) {
        players.offers = {{"prices", Settings(9, conditions)}};
        Fetch(game);
        game.settings.RefreshSettingsFromContentEngine();
        EXPECT_EQ(game.Price(), isForUs ? 9 : 3) << engine::FormatJson(conditions);
    }
}

TEST_F(Offers, OnlyAnAnswerMakesThemWaitForTheNext) {
    Game game(*phone);
    // Counts the requests for the catalogue since the last call and empties the record. Requests
    // for single offers have longer addresses and are not counted.
    const auto fetches = [this] {
        return std::ranges::count_if(std::exchange(backend->requests, {}), [](const FakeBackend::Sent& sent) {
            return sent.request.Url.ends_with("/contentengine");
        });
    };
    // Drops what was asked before the test began, so that the next count starts at zero.
    fetches();
    FailAt("/contentengine");
    Finish(game.offers.CompleteInitialisation());
    // A failed request may be repeated, so the exact number is left open.
    EXPECT_GT(fetches(), 0);
    backend->answer = [this](const HttpRequestTemplate& request) {
        FakeBackend::Reply reply = Answer(request);
        // The half second leaves time to call a fetch off while its answer is still on the way.
        reply.seconds = 0.5;
        return reply;
    };
    phone->connectivity.OnConnectionStatusChanged(true);
    Play(1);
    EXPECT_EQ(fetches(), 1) << "the first one told nothing";
    // The refresh before this one got its answer, so the pause has begun and the connection causes
    // no new request.
    phone->connectivity.OnConnectionStatusChanged(true);
    Play(1);
    EXPECT_EQ(fetches(), 0);
    EXPECT_TRUE(game.offers.UpdateContentDataAndNotify());

    // With no pause left, only the switch can be what holds the refresh back.
    game.offers.RefreshCooldownSeconds = 0;
    game.offers.DisableAutomaticRefresh();
    phone->connectivity.OnConnectionStatusChanged(true);
    Play(1);
    EXPECT_EQ(fetches(), 0) << "during a level";
    game.offers.EnableAutomaticRefresh();
    phone->connectivity.OnConnectionStatusChanged(true);
    // The fetch has begun but its answer is still to come. It shows up in the count below, yet it
    // must leave nothing to apply.
    game.offers.DisableAutomaticRefresh();
    Play(1);
    EXPECT_EQ(fetches(), 1);
    EXPECT_FALSE(game.offers.UpdateContentDataAndNotify()) << "it was called off";
    game.offers.EnableAutomaticRefresh();
    phone->connectivity.OnConnectionStatusChanged(true);
    Play(1);
    EXPECT_TRUE(game.offers.UpdateContentDataAndNotify()) << "what was called off holds nothing up";
}

TEST_F(Offers, RequestsWaitForAFreeSlotAndAreCalledOffTogether) {
    ContentRequestManager requests(phone->root);
    // With one slot the requests run one after the other, in the order they were asked for.
    requests.MaxRequestSlotsCount = 1;
    std::vector<std::string> asked;
    // The id is noted when the task begins and not when it is requested, so the list shows who got
    // the slot. The task then holds it for a second.
    const auto ask = [&](const std::string& id) {
        return requests.Request<BaseResponse>(id, [&asked, id]() -> engine::Task<BaseResponse> {
            asked.push_back(id);
            co_await engine::RealSeconds(1);
            co_return BaseResponse();
        });
    };
    // "a" takes the slot, while the first "b" and "c" wait. The second "b" is refused with an
    // error, because a request of that id is already there.
    const auto first = ask("a"), second = ask("b"), same = ask("b"), third = ask("c");
    EXPECT_TRUE(Finish(same).WasError);
    EXPECT_FALSE(Finish(first).WasError);
    EXPECT_EQ(asked, (std::vector<std::string>{"a", "b"}));
    // Hits both kinds: "b" has begun and "c" still waits. Both end with the same code, and "c"
    // never begins.
    requests.CancelRequests();
    EXPECT_EQ(Finish(third).StatusCode, ContentRequestManager::k_cancelled);
    EXPECT_EQ(Finish(second).StatusCode, ContentRequestManager::k_cancelled);
    EXPECT_EQ(asked.size(), 2u);
    // The id is free again after the cancelling, and so is the slot.
    EXPECT_FALSE(Finish(ask("b")).WasError);
}

TEST_F(Offers, BelongToOnePlayer) {
    players.offers = {{"regatta", LiveEvent("seven")}};
    Game game(*phone);
    Fetch(game);
    game.offers.UpdateContentDataAndNotify();
    // The stored catalogue belongs to the player who was there before. The next game must not show
    // it to this one.
    phone->root.Auth().PlayerID = "somebody";
    EXPECT_EQ(Game(*phone).Boats(), "none");
}

TEST_F(Offers, AFileOfATesterTakesTheBackendsPlace) {
    // The file holds the finished catalogue as the game keeps it, with the event under its whole
    // address, and not the answers of a backend. It has to be there before the fetch.
    engine::Files::Write(
        phone->folder / "MockServerContentEngineData.json",
        R"({"ContentCatalogModel": {"EventCatalog": {"Catalog": {")" + std::string(k_regatta) +
            R"(": {"Content": {"component-views": [], "components": {"regatta": [{"boats": "two"}]}}}}}}})");
    Game game(*phone);
    // Leaves only the requests of the fetch itself to be counted.
    backend->requests.clear();
    Fetch(game);
    game.offers.UpdateContentDataAndNotify();
    EXPECT_EQ(game.Boats(), "two");
    EXPECT_TRUE(backend->requests.empty());
}

TEST_F(Offers, WithoutABackendEventsComeWithTheGameAndKeepTheirDates) {
    Routes::SetBaseEnvironment("");
    // The name of the file without its ending becomes the id of the event. The length is written
    // as days, hours, minutes and seconds, so "2.00:00:00" makes 48 hours.
    engine::Files::Write(folder / "resources/LiveEvents/REGATTA.json",
                         R"({"ContentType": "boats", "length": "2.00:00:00"})");
    engine::Files::Write(folder / "resources/LiveEvents/KITES.json",
                         R"({"length": "1.00:00:00", "beginsWhenEntered": true})");
    engine::Resources::AddRoot(folder / "resources");
    std::string start, end;
    {
        Game game(*phone);
        Fetch(game);
        ASSERT_TRUE(game.offers.UpdateContentDataAndNotify());
        const EventModel& regatta = *game.offers.ContentData().EventCatalog.Catalog.Find("REGATTA");
        start = regatta.StartAt;
        end = regatta.EndAt;
        EXPECT_EQ(*DateTime::FromText(end) - *DateTime::FromText(start), TimeSpan(std::chrono::hours(48)));
        // An event that begins when it is entered has no real end before that. The year 9999
        // stands in for it.
        EXPECT_EQ(game.offers.ContentData().EventCatalog.Catalog.Find("KITES")->EndAt.substr(0, 4), "9999");
    }
    // Lets the clock move on. Dates that were worked out anew instead of read from the storage
    // would now differ.
    Play(2);
    Game later(*phone);
    Fetch(later);
    later.offers.UpdateContentDataAndNotify();
    EXPECT_EQ(later.offers.ContentData().EventCatalog.Catalog.Find("REGATTA")->StartAt, start);
    EXPECT_EQ(later.offers.ContentData().EventCatalog.Catalog.Find("REGATTA")->EndAt, end);

    // Entering sets the end 24 hours ahead. The second entry below must not move it.
    later.offers.EnterEvent("KITES");
    const std::string kitesEnd = later.offers.ContentData().EventCatalog.Catalog.Find("KITES")->EndAt;
    EXPECT_LE(*DateTime::FromText(kitesEnd) - phone->time.UtcNow(), TimeSpan(std::chrono::hours(24)));
    later.offers.EnterEvent("KITES");
    EXPECT_EQ(later.offers.ContentData().EventCatalog.Catalog.Find("KITES")->EndAt, kitesEnd);

    const DateTime now = phone->time.UtcNow();
    // The catalogue is first made with the clock a year ahead and then made again from that one
    // with the right time. A regatta that kept its first dates would begin only in a year.
    const auto ahead = PackagedEvents::MakeCatalog(ContentCatalogModel("me"), now + std::chrono::hours(24 * 365));
    const auto back = PackagedEvents::MakeCatalog(ahead, now);
    const EventModel& regatta = *back.EventCatalog.Catalog.Find("REGATTA");
    EXPECT_LE(*DateTime::FromText(regatta.StartAt), now) << "it was first met while the clock was ahead";
    EXPECT_LE(*DateTime::FromText(regatta.EndAt) - now, TimeSpan(std::chrono::hours(48)));
    EXPECT_EQ(back.EventCatalog.Catalog.Find("KITES")->EndAt.substr(0, 4), "9999");
}

TEST_F(Offers, DaysRunOutWhateverTheClockSaidOnTheWay) {
    engine::Files::Write(folder / "resources/LiveEvents/KITES.json",
                         R"({"length": "42.00:00:00", "beginsWhenEntered": true})");
    engine::Resources::AddRoot(folder / "resources");
    // Handed on from call to call, as the stored catalogue is from one start of the game to the
    // next.
    ContentCatalogModel known("me");
    // Plays a start of the game at the given time and tells the day on which the event would end.
    const auto endOn = [&known](DateTime now) {
        known = PackagedEvents::MakeCatalog(known, now);
        return known.EventCatalog.Catalog.Find("KITES")->EndAt.substr(0, 10);
    };
    // Forgets all that was known and enters the event afresh at the given time.
    const auto enter = [&](DateTime now) {
        known = PackagedEvents::MakeCatalog(ContentCatalogModel("me"), now);
        EXPECT_TRUE(PackagedEvents::Enter(*known.EventCatalog.Catalog.Find("KITES"), now));
    };
    enter({2026, 1, 5});
    EXPECT_EQ(endOn({1970, 1, 1}), "1970-02-12") << "42 days, as long as nobody knows better";
    // The end is at most 42 days from what the clock says, here from December 4 to January 15,
    // which is before the real end.
    EXPECT_EQ(endOn({2025, 12, 4}), "2026-01-15");
    // With the clock right again the first entry counts: January 5 and 42 days make February 16.
    // The days with a wrong clock have neither shortened nor prolonged the event.
    for (const int day : {6, 17, 31}) EXPECT_EQ(endOn({2026, 1, day}), "2026-02-16");

    // It ends while the game is on, and then the battery is flat.
    const auto kites = [&known]() -> EventModel& { return *known.EventCatalog.Catalog.Find("KITES"); };
    // Leaving counts only once the end is reached, so it is refused on the 15th and accepted on
    // the 16th.
    EXPECT_FALSE(PackagedEvents::Leave(kites(), {2026, 2, 15}));
    EXPECT_TRUE(PackagedEvents::Leave(kites(), {2026, 2, 16}));
    EXPECT_EQ(endOn({1970, 1, 1}), "1970-01-01") << "it stays over";

    // Now the clock is wrong at the entry. The end in 1970 must not count as long past when the
    // date is right again: the 42 days run from January 6 to February 17.
    enter({1970, 1, 1});
    EXPECT_EQ(endOn({2026, 1, 6}), "2026-02-17");

    // Earlier versions stored only the end, which a flat battery had moved.
    kites().Period.reset();
    kites().EndAt = "1970-02-12T00:00:00Z";
    EXPECT_EQ(endOn({2026, 1, 6}), "2026-02-17");
    kites().Period.reset();
    // This end lies within 42 days of January 6, so it can be a real one and is kept. The one from
    // 1970 above was replaced by a full period.
    kites().EndAt = "2026-02-16T00:00:00Z";
    EXPECT_EQ(endOn({2026, 1, 6}), "2026-02-16");
}

TEST_F(Offers, TheBackendIsAskedInItsOwnWords) {
    GmContentEngineService& service = *phone->root.ContentEngineService;
    players.offers = {{"regatta", LiveEvent("seven")}};
    // Returns a copy, so headers read from it do not change with the next request.
    const auto lastHeaders = [this] { return backend->requests.back().request.Headers; };
    Finish(service.GetEventContent(k_regatta, ""));
    EXPECT_EQ(lastHeaders()["Accept"], "application/vnd.velmora.events.content-analytics-id.v2+json");
    // The caller's types go in front of the service's own one, which stays in the list in either
    // case.
    Finish(service.GetEventContent(k_regatta, "a,b"));
    EXPECT_EQ(lastHeaders()["Accept"], "a,b,application/vnd.velmora.events.content-analytics-id.v2+json");
    EXPECT_EQ(lastHeaders()["X-scale"], "x1");
    EXPECT_EQ(lastHeaders()["Accept-Language"], "en");
    EXPECT_FALSE(log.Has("permissible"));

    EXPECT_TRUE(Finish(service.PutEventTerminated(DateTime(2024, 3, 3, 14, 5, 9), true, k_regatta)));
    // The text is compared as a whole, so the order of the fields and the time without fractions
    // of a second are part of what is checked.
    EXPECT_EQ(*backend->requests.back().request.Body,
              R"({"terminatedAt":"2024-03-03T14:05:09Z","hasCompletedEvent":true})");
    EXPECT_FALSE(lastHeaders().contains("Content-Type"));

    // Offline the calls still come to an end: status 0 for a fetch and false for a report, with no
    // request made.
    phone->root.EnterOfflineMode();
    backend->requests.clear();
    EXPECT_EQ(Finish(service.GetContent()).StatusCode, 0);
    EXPECT_FALSE(Finish(service.PutEventTerminated(DateTime::UtcNow(), true, k_regatta)));
    EXPECT_TRUE(backend->requests.empty());
}

}  // namespace
}  // namespace Velmora
