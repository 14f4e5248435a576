/*
 * Keeps a table from media type to maker function and creates events from catalogue entries with
 * it. Registration has to come before GetEventAcceptHeaders, which lists just the types known at
 * that moment.
 */
#include "events/live/event_factory.h"

#include "events/live/event_log.h"
#include "events/live/kzr_event.h"

namespace Velmora {

engine::OrderedMap<std::string, EventFactory::EventFactoryDelegate>& EventFactory::Types() {
    // Built at the first call, because REGISTER_EVENT runs during static initialisation, where the
    // order between source files isn't fixed.
    static engine::OrderedMap<std::string, EventFactoryDelegate> types;
    return types;
}

std::string EventFactory::AcceptHeaderOf(const std::string& typeAndVersion) {
    return "application/vnd.velmora.events." + typeAndVersion + "+json";
}

bool EventFactory::Register(const std::string& typeAndVersion, EventFactoryDelegate make) {
    // emplace doesn't replace: of two classes with one type the first stays.
    const bool isNew = Types().emplace(AcceptHeaderOf(typeAndVersion), make).second;
    if (!isNew) EventLog().ErrorFormat("[EventService] Event with type '{}' is already registered", typeAndVersion);
    return isNew;
}

std::shared_ptr<KZREvent> EventFactory::CreateEvent(EventService& service, const EventModel& entry) {
    // Keys are whole media types, so "x.v1" is found as
    // "application/vnd.velmora.events.x.v1+json".
    const auto* make = Types().Find(entry.ContentType);
    if (!make) {
        EventLog().WarnFormat("[EventService] Nobody knows the type '{}' of event '{}'", entry.ContentType,
                              entry.ContentId);
        return nullptr;
    }
    auto event = (*make)(service);
    // The event has its data but isn't initialised; that is left to the caller.
    return event->UpdateData(entry) ? event : nullptr;
}

std::string EventFactory::GetEventAcceptHeaders() {
    std::string headers;
    for (const auto& [header, make] : Types()) headers += (headers.empty() ? "" : ",") + header;
    return headers;
}

}  // namespace Velmora
