/*
 * Sets up a game whose live events come from a catalogue written by the test. Offer writes the
 * entries to the mock server's file; Refresh then has the catalogue request them and the event
 * service bring its events up to date, so an offer needs a Refresh to reach a Game. The services
 * of a Game work on the fixture's root and clock, and Wait moves that clock for them.
 */
#pragma once

#include "backend/service_test.h"
#include "backend/services/content/gm_content_engine_service.h"
#include "core/log/configuration_builder.h"
#include "core/log/debug_manager.h"
#include "core/utils/event_notifier.h"
#include "events/live/data/event_proxies.h"
#include "events/live/game/kzr_event_service.h"
#include "regatta.h"

namespace Velmora {

// A game in which live events go on, by a catalogue that each test writes.
class LiveEventsTest : public ServiceTest {
protected:
    struct Game {
        explicit Game(LiveEventsTest& test)
            : catalog(test.root, test.connectivity, test.time),
              downloads(test.root, catalog),
              events(test.root, catalog, test.time, downloads) {}
        // The order of these members matters: they are built as declared, and both downloads and
        // events take the catalog in their constructors.
        ContentEngineService catalog;
        DLCService downloads;
        EventService events;
        KZREvent* Find(const char* id = "regatta") const { return events.GetEventById(id); }
        std::string State(const char* id = "regatta") const {
            const KZREvent* event = Find(id);
            // An id without an event gives "none", so a failed check shows a readable text instead
            // of following a null pointer.
            return event ? event->CurrentState()->Id : "none";
        }
    };

    LiveEventsTest() {
        // Where the tests can read it.
        DebugManager::Initialise(ConfigurationBuilder()
                                     .AddAppender("EngineAppender", std::make_shared<EngineAppenderDefinition>())
                                     .SetRootLogLevel(LogLevel::Warn)
                                     .AttachAppenderToRoot("EngineAppender")
                                     .BuildXml());
        root.ContentEngineService = Service<GmContentEngineService>();
    }
    template <class T>
    std::shared_ptr<T> Service() {
        return std::make_shared<T>(&root, &time, &dispatcher, &store);
    }

    // From now on this is what the operators have on.
    void Offer(const engine::JsonValue& entries) {
        engine::JsonValue catalog = engine::JsonValue::object();
        for (const auto& [id, entry] : entries.items()) {
            catalog[id] = entry;
            // The key becomes the ContentId, so the same entry can be offered under several ids.
            catalog[id]["ContentId"] = id;
        }
        // The file is written as a whole: an entry that is left out of the next offer is no longer
        // on.
        engine::Files::Write(engine::Folders::Persistent() / "MockServerContentEngineData.json",
                             engine::FormatJson({{"ContentCatalogModel", {{"EventCatalog", {{"Catalog", catalog}}}}}}));
    }
    void Refresh(Game& game) {
        game.catalog.RequestRemoteContentData();
        // Comes second because it works from the catalogue requested in the line above.
        game.events.RefreshEventsFromContentEngine();
    }
    void Wait(std::chrono::hours hours) {
        // Nothing really waits; the clock's offset grows by the hours in seconds, and several
        // calls add up.
        time.Offsets().UptimeDebugOffset += std::chrono::duration_cast<std::chrono::seconds>(hours).count();
    }
    static void Collect(KZREvent* event, unsigned buoys) {
        event->GetComponentProxyByType<ComponentProxyCollectableItems>()->CollectItemById("Buoy", buoys);
    }

    // Read once, so the times built from it stay put when Wait moves the clock. It has to be
    // declared before regatta, which is initialised from it and runs from an hour ago to 48 hours
    // ahead.
    const DateTime now = time.UtcNow();
    const engine::JsonValue regatta = RegattaEntry(now - std::chrono::hours(1), now + std::chrono::hours(48));
    engine::LogCapture log;
};

}  // namespace Velmora
