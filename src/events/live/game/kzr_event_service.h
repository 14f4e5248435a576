#pragma once

#include "engine/base/container.h"
#include "events/live/event_service.h"

namespace Velmora {

// Live events as the rest of the game sees them: they begin when the player's save is there, and take a step every
// second from then on.
class KZREventService : public engine::IUpdatable {
public:
    static constexpr float k_updateIntervalSeconds = 1;

    explicit KZREventService(EventService& eventService) : m_eventService(eventService) {}

    // Whenever a save may have been loaded; does nothing while it is the same.
    void Initialize();
    bool IsReady() const { return m_isReady; }
    // Called at once when the events are ready already.
    template <class Owner, class Listener>
    void AddReadyListener(Owner* owner, Listener listener) {
        if (m_isReady) listener();
        m_onReady.Add(owner, std::move(listener));
    }

    engine::Event<const std::string& /* event id */>& DroppedEvent() { return m_eventService.DroppedEvent; }
    engine::Event<>& UpdatedEvent() { return m_eventService.UpdatedEvent; }

    // For whoever has changed what rules of events ask for, and won't wait for the next second.
    void UpdateEvents() { m_eventService.UpdateEvents(); }
    KZREvent* GetEventById(const std::string& eventId) const { return m_eventService.GetEventById(eventId); }
    // Also of classes derived from this one.
    template <class T = KZREvent>
    std::vector<T*> GetAllEventsByType() const {
        std::vector<T*> events;
        for (KZREvent* event : m_eventService.GetAllEvents()) {
            if (auto* found = dynamic_cast<T*>(event)) events.push_back(found);
        }
        return events;
    }

    void Update() override;

private:
    EventService& m_eventService;
    engine::Event<> m_onReady;
    bool m_isReady = false;
    int m_save = 0;
    float m_untilUpdate = 0;
};

}  // namespace Velmora
