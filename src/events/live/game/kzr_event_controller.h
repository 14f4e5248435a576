#pragma once

#include <any>
#include <string>

#include "core/utils/event_notifier.h"
#include "events/live/game/kzr_event_service.h"

namespace Velmora {

// Base of the services that run one type of event: they are shown each of its events when events are ready, and again
// whenever the player comes home.
template <class EventClass>
class KZREventController : public engine::Tracked {
public:
    KZREventController(KZREventService& eventService, EventNotifier& eventNotifier)
        : m_eventService(eventService), m_eventNotifier(eventNotifier) {}
    ~KZREventController() override { m_eventNotifier.RemoveListener(this, &KZREventController::OnNotice); }
    KZREventController(const KZREventController&) = delete;
    KZREventController& operator=(const KZREventController&) = delete;

    bool IsInitialized() const { return m_isInitialized; }

protected:
    // Called again and again with the same events.
    virtual void ParseEventData(EventClass& event) = 0;
    virtual void ParseAllEventData() {
        for (EventClass* event : m_eventService.template GetAllEventsByType<EventClass>()) ParseEventData(*event);
    }
    // The catalogue has dropped it. Should it come back, ParseEventData is shown it again.
    virtual void OnEventDropped(const std::string& /* eventId */) {}
    // To be called at the end of the derived class's constructor.
    void Begin() {
        m_eventNotifier.AddListener(this, &KZREventController::OnNotice);
        m_eventService.DroppedEvent().Add(this, [this](const std::string& eventId) { OnEventDropped(eventId); });
        m_eventService.AddReadyListener(this, [this] {
            ParseAllEventData();
            m_isInitialized = true;
        });
    }

private:
    void OnNotice(const EventNotifierArgs& notice) {
        if (notice.EventID != "OnSceneChanged" || !m_isInitialized) return;
        const auto* parameter = notice.Parameters.Find("NewScene");
        const auto* scene = std::any_cast<std::string>(parameter);
        if (scene && *scene == "WorldBuilderScene") ParseAllEventData();
    }

    KZREventService& m_eventService;
    EventNotifier& m_eventNotifier;
    bool m_isInitialized = false;
};

}  // namespace Velmora
