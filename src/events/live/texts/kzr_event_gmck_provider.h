#pragma once

#include "content/view/gmck.h"
#include "events/live/event_service.h"

namespace Velmora {

// Hands out the skins of live events, one for each: with it a popup that serves many events looks like this one.
class KZREventGMCKProvider {
public:
    explicit KZREventGMCKProvider(EventService& eventService) : m_eventService(eventService) {}

    std::shared_ptr<Content::GMCK> GetGMCKForEvent(const std::string& eventId) {
        auto& kit = m_GMCKsForEvents[eventId];
        if (!kit) {
            kit = std::make_shared<Content::GMCK>(
                [this, eventId](const std::string& rel) { return m_eventService.GetAssetPath(eventId, rel); });
        }
        return kit;
    }

private:
    EventService& m_eventService;
    engine::OrderedMap<std::string, std::shared_ptr<Content::GMCK>> m_GMCKsForEvents;
};

}  // namespace Velmora
