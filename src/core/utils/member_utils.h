/*
 * Finds a field by name in the engine's description of a type and moves its value to or from JSON
 * through the field's own type. The public methods share one lookup, FieldOf, which throws for an
 * unknown name, so they use its result unchecked. No instance is needed to ask for a field's type.
 */
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace Velmora {

// Reads and writes a field of a described object by its name.
class MemberUtils {
public:
    template <class T>
    static engine::JsonValue GetValue(std::string_view member, const T& object) {
        const engine::FieldInfo& field = FieldOf<T>(member);
        engine::JsonValue value;
        engine::JsonWriter writer;
        field.type->write(field.In(&object), value, writer);
        return value;
    }
    // Throws when the value does not fit the field.
    template <class T>
    static void SetValue(std::string_view member, T& object, const engine::JsonValue& value) {
        const engine::FieldInfo& field = FieldOf<T>(member);
        engine::JsonReader reader(engine::TypeOf<T>().Name() + "." + field.name);
        reader.ReplaceLists();
        field.type->read(field.In(&object), value, reader);
        // The throw comes after the read, so don't count on the field being unchanged when it
        // happens.
        reader.ThrowProblems();
    }
    template <class T>
    static const engine::ValueType& GetMemberType(std::string_view member) {
        return *FieldOf<T>(member).type;
    }

private:
    template <class T>
    static const engine::FieldInfo& FieldOf(std::string_view member) {
        if (const engine::FieldInfo* field = engine::TypeOf<T>().FindField(member)) return *field;
        throw std::invalid_argument(engine::TypeOf<T>().Name() + " has no field called " + std::string(member));
    }
};

}  // namespace Velmora
