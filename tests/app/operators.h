/*
 * Edits the catalogue the game currently holds and writes the whole of it to a file in the
 * persistent folder, then has the content data requested again and the events refreshed from it.
 */
#pragma once

#include "content/dlc/catalog/content_engine_service.h"
#include "engine/base/files.h"
#include "events/live/event_service.h"

namespace Velmora {

// What the operators do to the catalogue while somebody plays.
class Operators {
public:
    explicit Operators(engine::Container& project) : m_project(project) {}

    void Withdraw(const std::string& eventId) {
        Change([&](engine::JsonValue& events) { events.erase(eventId); });
    }
    // The events by their ids.
    void Change(const std::function<void(engine::JsonValue& events)>& change) {
        // Works on a JSON copy, so the running service sees nothing of the change before it
        // requests its data again.
        engine::JsonValue catalogue = engine::ToJson(m_project.Get<ContentEngineService>().ContentData());
        change(catalogue["EventCatalog"]["Catalog"]);
        engine::Files::Write(Offers(), engine::FormatJson({{"ContentCatalogModel", catalogue}}));
        LetCount();
    }
    // All that ships with the game.
    void BringBack() {
        // Without a file this does nothing, so it may be called before any change.
        std::filesystem::remove(Offers());
        LetCount();
    }

private:
    static engine::Path Offers() { return engine::Folders::Persistent() / "MockServerContentEngineData.json"; }
    void LetCount() {
        // Must come first: the events are refreshed from this content.
        m_project.Get<ContentEngineService>().RequestRemoteContentData();
        m_project.Get<EventService>().RefreshEventsFromContentEngine();
    }

    engine::Container& m_project;
};

}  // namespace Velmora
