/*
 * Puts a small event package on disk and checks that the game finds, starts and translates it, and
 * that a feature can add its own backend request. The package is written and added as a resource
 * root in the fixture's constructor, because the events are read once the game runs. The second
 * test needs no package and uses the plain PlayedGame.
 */
#include "backend/models/league_models.h"
#include "backend/services/session_service.h"
#include "engine/base/resources.h"
#include "events/live/game/kzr_event_service.h"
#include "live_events/regatta.h"
#include "played_game.h"
#include "story/tutorials/tutorial_events.h"

namespace Velmora {
namespace {

REGISTER_EVENT(Regatta);

// A designer adds an event to the package, and starts the game.
struct ShippedEvents : PlayedGame {
    ShippedEvents() {
        const engine::Path package = folder / "package";
        engine::Files::Write(package / "LiveEvents/REGATTA.json", R"({
            "ContentType": "application/vnd.velmora.events.regatta.event.kz.v1.0+json", "length": "14.00:00:00",
            "Content": {"component-views": [], "components": {}},
            "Assets": [{"href": "package/regatta_boats.json", "type": "json", "rel": "boats"}],
            "LocaleText": [{"rel": "title", "text": "B[PLAY]"}]})");
        engine::Files::Write(package / "PrePackedContent/regatta_boats.json", "[7]");
        engine::Resources::AddRoot(package);
    }
};

TEST_F(ShippedEvents, AreOnWhenThePlayerComesHome) {
    StartAtHome();
    const auto& events = project.Get<KZREventService>();
    ASSERT_TRUE(PlayUntil([&events] { return events.GetEventById("REGATTA") != nullptr; }, 10));
    const KZREvent* regatta = events.GetEventById("REGATTA");
    ASSERT_TRUE(PlayUntil([regatta] { return regatta->IsInCategory(EventStateCategory::Active); }, 10));
    // The asset is asked for by its rel, boats, and comes back as the raw text of the file.
    EXPECT_EQ(regatta->GetJSONAsset("boats"), "[7]");
    // The package holds only the key B[PLAY]; the text is looked up from it.
    EXPECT_EQ(regatta->GetLocalisedText("title"), "Play") << "what ships with the game follows the player's language";
    EXPECT_EQ(project.Get<Tutorial::ITutorialEvents>().GetState("Regatta"), "ActiveState");
}

// A request that only one feature makes.
struct TideService : SessionService {
    using SessionService::SessionService;
    engine::Task<LeagueResponse> Ask() {
        const auto asking = Call<LeagueResponse>(Route(MethodType::GET, "/tides/" + PlayerId()));
        co_return co_await asking;
    }
};

TEST_F(PlayedGame, LetsAnyPartAskTheBackend) {
    project.Single<TideService>();
    const auto asking = project.Get<TideService>().Ask();
    // Without a backend the call must fail at once, with no frame in between. Result is read only
    // after this check.
    ASSERT_TRUE(asking.IsDone());
    EXPECT_TRUE(asking.Result().WasError) << "there is no backend";
}

}  // namespace
}  // namespace Velmora
