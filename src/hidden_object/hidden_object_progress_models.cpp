/*
 * Registers the two progress models for saving and converts the unseen changes to and from JSON. A
 * change is stored without a tag for its kind, so reading relies on the member names that writing
 * produced.
 */
#include "hidden_object/hidden_object_progress_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(HiddenObjectLevelsProgressModel);
REGISTER_SAVED_MODEL(HOGUnseenProgressModel, SavedAs::Trace);

}  // namespace Velmora

namespace engine {

using Unseen = Velmora::HOGUnseenProgressModel;
using State = Unseen::State;

// The members tell which kind of change it is.
void JsonConverter<State>::Read(State& value, const JsonValue& json, JsonReader& reader) {
    // Starts from the empty alternative, which remains when neither member is present.
    value = {};
    if (json.contains("ToState")) reader.Read(value.emplace<Unseen::ReplayStateChange>(), json);
    else if (json.contains("ToScore")) reader.Read(value.emplace<Unseen::ScoreChange>(), json);
}

void JsonConverter<State>::Write(const State& value, JsonValue& json, JsonWriter& writer) {
    std::visit(
        [&](const auto& change) {
            // An empty state leaves json untouched, and Read turns that back into an empty state.
            if constexpr (!std::is_same_v<std::decay_t<decltype(change)>, std::monostate>) json = writer.Write(change);
        },
        value);
}

void JsonConverter<Unseen>::Read(Unseen& value, const JsonValue& json, JsonReader& reader) {
    reader.ReadFields(&value, TypeOf<Unseen>(), json);
}

void JsonConverter<Unseen>::Write(const Unseen& value, JsonValue& json, JsonWriter& writer) {
    writer.WriteFields(&value, TypeOf<Unseen>(), json);
    // Worked out from the queue at each write; it is no field of the model.
    json["IsEmpty"] = value.IsEmpty();
}

}  // namespace engine
