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
    EXPECT_EQ(regatta->GetJSONAsset("boats"), "[7]");
    EXPECT_EQ(regatta->GetLocalisedText("title"), "Play") << "what ships with the game follows the player's language";
    EXPECT_EQ(project.Get<Tutorial::ITutorialEvents>().GetState("Regatta"), "ActiveState");
}

}  // namespace
}  // namespace Velmora
