#pragma once

#include <string_view>

#include "engine/base/json_mapping.h"
#include "engine/base/ref.h"
#include "engine/scene/object.h"

namespace engine {

// Finds the parts that data refers to by name while a template is filled; see Template.
class PartFinder : public JsonScope {
public:
    virtual Object* FindPart(std::string_view path) = 0;
};

// A component field of type Ref<Object> or Ref<Label> names the part it means: "Panel/Title", or "." for the own
// object.
template <class T>
struct JsonConverter<Ref<T>> {
    static void Read(Ref<T>& value, const JsonValue& json, JsonReader& reader) {
        PartFinder* parts = reader.Scope<PartFinder>();
        if (json.is_null()) {
            value = nullptr;
            return;
        }
        if (!json.is_string() || !parts) return reader.Expected("the name of a part", json);
        Object* part = parts->FindPart(json.template get_ref<const std::string&>());
        if constexpr (std::is_same_v<T, Object>) value = part;
        else value = part ? part->Get<T>() : nullptr;
        if (value) return;
        reader.Expected(part ? "a part with a " + TypeNameOf(typeid(T)) : "the name of a part", json);
    }
    static void Write(const Ref<T>&, JsonValue& json, JsonWriter&) { json = nullptr; }
};

}  // namespace engine
