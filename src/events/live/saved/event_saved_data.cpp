/*
 * Turns one event's records to and from JSON under "data", keeping each as raw JSON until its type
 * is asked for.
 */
#include "events/live/saved/event_saved_data.h"

namespace Velmora {

EventSavedData::EventSavedData(const engine::JsonValue& saved) {
    const auto data = saved.is_object() ? saved.find("data") : saved.end();
    if (data == saved.end() || !data->is_object()) return;
    for (const auto& [name, record] : data->items()) m_data[name].stored = record;
}

engine::JsonValue EventSavedData::Serialise() const {
    engine::JsonValue data = engine::JsonValue::object();
    // Once a record has an object, its stored JSON has been moved out, so only the object can be
    // written.
    for (const auto& [name, record] : m_data)
        data[name] = record.object ? record.write(record.object.get()) : record.stored;
    return {{"data", std::move(data)}};
}

}  // namespace Velmora
