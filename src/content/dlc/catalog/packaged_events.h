#pragma once

#include <string>

#include "content/dlc/catalog/content_catalog_model.h"

namespace Velmora {

// A live event that ships with the game: what a backend would tell of it, and how long it is on. Each is a file in
// resources/LiveEvents, whose name is the event's id. Its assets lie in resources/PrePackedContent:
//
//     {"ContentType": "application/vnd.velmora.events.regatta+json", "length": "42.00:00:00",
//      "Content": {"component-views": [], "components": {"regatta": [{"boats": 7}]}},
//      "Assets": [{"href": "package/regatta_boats.json", "type": "json", "rel": "boats"}]}
struct PackagedEvent : EventModel {
    TimeSpan length{0};              // none: for ever
    bool beginsWhenEntered = false;  // its time counts from the player's first visit instead of from the first start
    DESCRIBE(PackagedEvent, (EventModel), length, beginsWhenEntered)
};

// Stands in for the backend's catalogue while there is no backend.
class PackagedEvents {
public:
    // Events that the player has met keep the dates they had.
    static ContentCatalogModel MakeCatalog(const ContentCatalogModel& known, DateTime now);
    // Lets the time of an event run that waited for the player. False when there is no such event, or it runs already.
    static bool Enter(EventModel& event, DateTime now);
    // Notes that its time has run out while the game was on. False when that is known, or isn't so.
    static bool Leave(EventModel& event, DateTime now);
};

}  // namespace Velmora
