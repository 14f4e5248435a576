#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "core/persistence/json/naming.h"
#include "core/persistence/json/value_converters.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

// The one door through which the game's records become JSON texts and come back, so that every file and every
// message has the same form. Reading errors are thrown as engine::DataError and name the source and the place.
// Callable from any thread.
class Json {
public:
    // What differs from the usual form: `Json::Settings().NameEnumerations().OmitNulls()`.
    using Settings = engine::JsonWriter;

    template <class T>
    static std::string Serialize(const T& value, bool formatted = false, Settings settings = {}) {
        return engine::FormatJson(settings.Write(value), formatted);
    }

    template <class T>
    static T Deserialize(std::string_view text, std::string_view source = k_unnamed) {
        return Deserialize<T>(engine::ParseJson(text, source), source);
    }
    template <class T, std::same_as<engine::JsonValue> Value>
    static T Deserialize(const Value& value, std::string_view source = k_unnamed) {
        return engine::FromJson<T>(value, std::string(source));
    }

    // Fills an object in place: members that the text lacks keep their values, lists and maps are added to.
    template <class T>
    static void Populate(std::string_view text, T& object, std::string_view source = k_unnamed) {
        Populate(engine::ParseJson(text, source), object, source);
    }
    template <class T, std::same_as<engine::JsonValue> Value>
    static void Populate(const Value& value, T& object, std::string_view source = k_unnamed) {
        engine::JsonReader(std::string(source)).Read(object, value).ThrowProblems();
    }

private:
    static constexpr std::string_view k_unnamed = "JSON text";
};

}  // namespace Velmora
