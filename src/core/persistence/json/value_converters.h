/*
 * Turns durations, optional values and flag sets into JSON and back. The engine's mapping finds
 * the converters through JsonConverter; FlagConverter is a base for the converter of a flag type.
 * Bad input is treated differently: flags report it to the reader, short durations report a wrong
 * type but read unknown text as zero, and Nullable keeps the problem to itself and logs it.
 */
#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/utils/date_time.h"
#include "core/utils/decimal.h"
#include "core/utils/log_utils.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

// Durations as designers write them: "1d 02h 03m", "2h30m", "3d". None when the text has no such form;
// hours end at 23 and minutes at 59, so a day is "1d" and not "24h".
std::optional<TimeSpan> ParseShortTimeSpan(std::string_view text);
// "1d 02h 03m"; seconds are dropped.
std::string FormatShortTimeSpan(TimeSpan span);

// A duration that stands in data in the short form.
struct ShortTimeSpan : TimeSpan {
    using TimeSpan::TimeSpan;
    // Not explicit, so that a plain TimeSpan can be assigned or passed where the short form is
    // wanted.
    ShortTimeSpan(TimeSpan span = TimeSpan::zero()) : TimeSpan(span) {}
};

// An optional value that never spoils its record: what can't be read counts as no value, and the log tells.
template <class T>
struct Nullable : std::optional<T> {
    using std::optional<T>::optional;
    Nullable(std::optional<T> value) : std::optional<T>(std::move(value)) {}
};

// The type's name in Nullable's warning; types without a specialization are called "value".
template <class T>
inline constexpr std::string_view k_nameInWarnings = "value";
template <>
inline constexpr std::string_view k_nameInWarnings<TimeSpan> = "TimeSpan";
template <>
inline constexpr std::string_view k_nameInWarnings<DateTime> = "DateTime";
template <>
inline constexpr std::string_view k_nameInWarnings<int> = "int";
template <>
inline constexpr std::string_view k_nameInWarnings<Decimal> = "decimal";

// For flag sets, which stand in data as a list of names: `struct JsonConverter<Flags> : Velmora::FlagConverter<Flags>
// {}`.
template <class Flags>
struct FlagConverter {
    using Number = std::underlying_type_t<Flags>;

    static void Read(Flags& value, const engine::JsonValue& json, engine::JsonReader& reader) {
        // Cleared first, so that the names replace old flags instead of adding to them. Null and
        // other values that are no list leave the set empty without a problem.
        value = Flags{};
        if (!json.is_array()) return;
        for (const engine::JsonValue& entry : json) {
            const auto flag = entry.is_string() ? FromName(entry.template get_ref<const std::string&>()) : std::nullopt;
            if (!flag) return reader.Expected("the names of flags", entry);
            value = static_cast<Flags>(static_cast<Number>(value) | *flag);
        }
    }

    static void Write(const Flags& value, engine::JsonValue& json, engine::JsonWriter&) {
        json = engine::JsonValue::array();
        // A value that has a name of its own is written as this one name and not split into its
        // bits.
        if (const auto whole = engine::EnumName(value); !whole.empty()) return json.push_back(std::string(whole));
        Number unnamed = static_cast<Number>(value);
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<Flags>>([&](auto flag) {
            const auto bits = static_cast<Number>(flag.value);
            // A name is used only while all of its bits are left. With names for 1, 2, 3 and 4 in
            // this order, the value 7 gives those for 1, 2 and 4; 3 finds its bits taken.
            if (bits == 0 || (unnamed & bits) != bits) return;
            json.push_back(std::string(flag.name));
            unnamed &= ~bits;
        });
        // Bits without a name can't be listed, so the number replaces the whole list: 9 with names
        // for 1 and 2 only becomes ["9"], which FromName can read.
        if (unnamed != 0) json = engine::JsonValue::array({std::to_string(static_cast<Number>(value))});
    }

private:
    static std::optional<Number> FromName(const std::string& name) {
        if (const auto flag = engine::EnumFromName<Flags>(name)) return static_cast<Number>(*flag);
        Number number = 0;
        const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
        // The number must fill the whole text, so "12x" is refused.
        return error == std::errc{} && end == name.data() + name.size() ? std::optional(number) : std::nullopt;
    }
};

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::ShortTimeSpan> {
    static void Read(Velmora::ShortTimeSpan& value, const JsonValue& json, JsonReader& reader) {
        if (json.is_null()) value = Velmora::TimeSpan::zero();
        else if (!json.is_string()) reader.Expected("a duration such as \"1d 02h 03m\"", json);
        else
            value = Velmora::ParseShortTimeSpan(json.get_ref<const std::string&>()).value_or(Velmora::TimeSpan::zero());
    }
    static void Write(const Velmora::ShortTimeSpan& value, JsonValue& json, JsonWriter&) {
        json = Velmora::FormatShortTimeSpan(value);
    }
};

template <class T>
struct engine::JsonConverter<Velmora::Nullable<T>> {
    static void Read(Velmora::Nullable<T>& value, const JsonValue& json, JsonReader&) {
        value.reset();
        if (json.is_null()) return;
        T read{};
        // A reader of its own keeps a bad value from becoming a problem of the record around it.
        JsonReader reader;
        reader.Read(read, json);
        if (!reader.HasProblems()) {
            value = read;
            return;
        }
        // Durations may also stand in the short form, such as "2h30m", which is tried only after
        // the usual one.
        if constexpr (std::is_same_v<T, Velmora::TimeSpan>) {
            if (json.is_string()) value = Velmora::ParseShortTimeSpan(json.get_ref<const std::string&>());
            if (value) return;
        }
        const std::string_view type = Velmora::k_nameInWarnings<T>;
        Velmora::LogUtils::WarningLog(
            fmt::format("Nullable {0} not convertible from {1} to {0}. null returned", type, json.dump()));
    }
    static void Write(const Velmora::Nullable<T>& value, JsonValue& json, JsonWriter& writer) {
        json = value ? writer.Write(*value) : JsonValue();
    }
};
