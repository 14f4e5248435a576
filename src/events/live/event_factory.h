#pragma once

#include <memory>
#include <string>

#include "engine/base/ordered_map.h"

namespace Velmora {

class EventService;
class KZREvent;
struct EventModel;

// The types of live events that the game can show. Each registers itself, see KZREvent.
class EventFactory {
public:
    template <class T>
    static bool Register() {
        return Register(T::k_typeAndVersion, [](EventService& service) -> std::shared_ptr<KZREvent> {
            return std::make_shared<T>(service);
        });
    }
    // None, with a reason in the log, when its type is unknown or its data can't be read.
    static std::shared_ptr<KZREvent> CreateEvent(EventService& service, const EventModel& entry);
    // The media types of all events, as the backend is asked for them.
    static std::string GetEventAcceptHeaders();
    static std::string AcceptHeaderOf(const std::string& typeAndVersion);

private:
    using EventFactoryDelegate = std::shared_ptr<KZREvent> (*)(EventService& service);
    static bool Register(const std::string& typeAndVersion, EventFactoryDelegate make);
    static engine::OrderedMap<std::string, EventFactoryDelegate>& Types();
};

#define REGISTER_EVENT(Class) \
    [[maybe_unused]] static const bool k_event_##Class = ::Velmora::EventFactory::Register<Class>()

}  // namespace Velmora
