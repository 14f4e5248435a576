/*
 * Saves and loads the records of all live events as one JSON object, keyed by event id.
 */
#include "events/live/saved/events_player_state.h"

namespace Velmora {

engine::JsonValue EventsPlayerState::GetStateData() {
    engine::JsonValue state = engine::JsonValue::object();
    for (const auto& [id, data] : m_eventData) state[id] = data->Serialise();
    return state;
}

void EventsPlayerState::LoadStateData(const engine::JsonValue* data) {
    ++m_generation;
    if (!data) return;
    // A named event gets a new object, so a pointer handed out earlier no longer reaches what is
    // saved.
    for (const auto& [id, saved] : data->items()) m_eventData[id] = std::make_shared<EventSavedData>(saved);
}

void EventsPlayerState::Clear() {
    ++m_generation;
    m_eventData.clear();
}

}  // namespace Velmora
