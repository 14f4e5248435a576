#pragma once

#include <algorithm>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace Velmora {

// How strict a message is, for records that the backend checks or that must be checked before use. Names are those in
// the message, separated by blanks; "*" means all.
//
//     static constexpr WireRules k_wire{.required = "*", .optional = "collectable-item-id"};
struct WireRules {
    std::string_view required;         // an answer without them is refused
    std::string_view optional;         // may be missing all the same
    std::string_view nullable;         // must be there, but may be null
    std::string_view omittedWhenNone;  // not written when they are null

    static constexpr bool Names(std::string_view list, std::string_view name) {
        if (list == "*") return true;
        for (std::size_t at = list.find(name); at != std::string_view::npos; at = list.find(name, at + 1)) {
            const std::size_t end = at + name.size();
            if ((at == 0 || list[at - 1] == ' ') && (end == list.size() || list[end] == ' ')) return true;
        }
        return false;
    }
    constexpr bool Requires(std::string_view name) const { return Names(required, name) && !Names(optional, name); }
};

template <class T>
concept WireRecord = requires {
    { T::k_wire } -> std::convertible_to<WireRules>;
};

}  // namespace Velmora

template <Velmora::WireRecord T>
struct engine::JsonConverter<T> {
    static void Read(T& value, const JsonValue& json, JsonReader& reader) {
        const TypeInfo& type = TypeOf<T>();
        if (json.is_object()) {
            for (const FieldInfo& field : type.Fields()) {
                if (!T::k_wire.Requires(field.name)) continue;
                const auto member = json.find(field.name);
                const bool isThere = member != json.end() &&
                                     (!member->is_null() || Velmora::WireRules::Names(T::k_wire.nullable, field.name));
                if (!isThere) reader.Problem("the member \"" + field.name + "\" is missing");
            }
        }
        reader.ReadFields(&value, type, json);
    }
    static void Write(const T& value, JsonValue& json, JsonWriter& writer) {
        writer.WriteFields(&value, TypeOf<T>(), json);
        for (const FieldInfo& field : TypeOf<T>().Fields()) {
            if (!Velmora::WireRules::Names(T::k_wire.omittedWhenNone, field.name)) continue;
            if (const auto member = json.find(field.name); member != json.end() && member->is_null())
                json.erase(member);
        }
    }
};
