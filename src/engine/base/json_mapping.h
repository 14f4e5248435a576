/*
 * Carries C++ values to JSON and back, and from one object to another, with code picked by type at
 * compile time. ValueTypeOf gathers a read, a write and a copy function for each type; the reader
 * and writer start there, and described classes come back to it for every field, so nested data is
 * handled by recursion. Reading doesn't stop at data that doesn't fit: the problems pile up in the
 * JsonReader, and the caller must ask for them at the end. Copying works on the objects directly,
 * without JSON in between.
 */
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/json_value.h"
#include "engine/base/ref.h"
#include "engine/base/type_info.h"

namespace engine {

// Broken data: its text names the source, the place in it and what was expected.
class DataError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// What readers of special types may need from whoever reads, such as the template whose parts are referred to.
class JsonScope {
public:
    // The virtual destructor also makes the dynamic_cast in JsonReader::Scope possible.
    virtual ~JsonScope() = default;
};

// Fills objects from JSON by their descriptions and remembers what did not fit, with its place.
// Members match by exact name, else ignoring case; unknown ones are passed over; absent ones keep their values;
// lists and maps are added to.
class JsonReader {
public:
    explicit JsonReader(std::string source = "data") : m_source(std::move(source)) {}

    // What fits is stored even when other parts don't, so after problems the value may be half
    // filled. Problems add up over several calls on the same reader.
    template <class T>
    JsonReader& Read(T& value, const JsonValue& json) {
        ValueTypeOf<T>::k_type.read(&value, json, *this);
        return *this;
    }
    void ReadFields(void* object, const TypeInfo& type, const JsonValue& json);

    // Lists in the data replace those in the object.
    JsonReader& ReplaceLists() {
        // ReadValue asks for this before the first entry, so data that isn't a list at all leaves
        // the old entries in place.
        m_replacesLists = true;
        return *this;
    }
    bool ReplacesLists() const { return m_replacesLists; }
    // Members that the class does not have count as errors; for content that people write by hand.
    JsonReader& RefuseUnknownMembers() {
        m_refusesUnknown = true;
        return *this;
    }
    JsonReader& SetScope(JsonScope* scope) {
        m_scope = scope;
        return *this;
    }
    template <class T>
    T* Scope() const {
        // Null when no scope was set or when it is of another type, so the caller must check. The
        // reader doesn't own the scope, which has to outlive the reading.
        return dynamic_cast<T*>(m_scope);
    }

    // Notes that something else was expected here.
    void Expected(std::string_view what, const JsonValue& found);
    void Problem(std::string_view text);
    const std::vector<std::string>& Problems() const { return m_problems; }
    bool HasProblems() const { return !m_problems.empty(); }
    void LogProblems() const;
    void ThrowProblems() const;

    // Where the reader is in the document; readers of lists and maps step in and out.
    class Step {
    public:
        // Only a view of the name is kept, so the text must live as long as the step.
        Step(JsonReader& reader, std::string_view member) : m_reader(reader) { reader.m_place.push_back({member, 0}); }
        // The empty view has no data, and by that Place tells an index from a member.
        Step(JsonReader& reader, std::size_t index) : m_reader(reader) { reader.m_place.push_back({{}, index}); }
        // Takes off the last step, whichever it is, so steps must end in the reverse order of
        // their making, as local variables do. A copy would take off one too many, hence no
        // copying.
        ~Step() { m_reader.m_place.pop_back(); }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;

    private:
        JsonReader& m_reader;
    };
    std::string Place() const;

private:
    // The index counts only when member has no data.
    struct PlaceStep {
        std::string_view member;
        std::size_t index;
    };
    std::string m_source;
    std::vector<PlaceStep> m_place;
    std::vector<std::string> m_problems;
    JsonScope* m_scope = nullptr;
    bool m_replacesLists = false;
    bool m_refusesUnknown = false;
};

// Turns objects into JSON by their descriptions: fields in order, enumerations as numbers unless names are asked for.
class JsonWriter {
public:
    template <class T>
    JsonValue Write(const T& value) {
        JsonValue json;
        ValueTypeOf<T>::k_type.write(&value, json, *this);
        return json;
    }
    void WriteFields(const void* object, const TypeInfo& type, JsonValue& json);

    JsonWriter& NameEnumerations() {
        m_namesEnumerations = true;
        return *this;
    }
    bool NamesEnumerations() const { return m_namesEnumerations; }
    // Leaves out members that are null.
    JsonWriter& OmitNulls() {
        m_omitsNulls = true;
        return *this;
    }
    // Leaves out members that are null, zero, false or an empty text.
    JsonWriter& OmitDefaults() {
        // Omits decides about null by m_omitsNulls alone, so both must be set.
        m_omitsDefaults = m_omitsNulls = true;
        return *this;
    }

private:
    bool Omits(const JsonValue& json) const;

    bool m_namesEnumerations = false;
    bool m_omitsNulls = false;
    bool m_omitsDefaults = false;
};

// Specialise this for a type with a JSON form of its own.
template <class T>
struct JsonConverter;

// Shorthands for the common case: whole values, with an error thrown when the data does not fit.
template <class T>
T FromJson(const JsonValue& json, std::string source = "data") {
    // Members that are absent from the data keep what this gives them: the type's own defaults, or
    // zero.
    T value{};
    // Throws when anything didn't fit, so a half filled value is never handed out.
    JsonReader(std::move(source)).Read(value, json).ThrowProblems();
    return value;
}
template <class T>
JsonValue ToJson(const T& value) {
    // Without options: nulls and defaults are written, and enumerations are numbers.
    return JsonWriter().Write(value);
}

// The names of described enumerations.
template <class E>
std::string_view EnumName(E value) {
    // When several enumerators share a value, the first one described gives the name. Empty when
    // none has the value.
    std::string_view found;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto entry) {
        if (found.empty() && entry.value == value) found = entry.name;
    });
    return found;
}
template <class E>
std::optional<E> EnumFromName(std::string_view name) {
    std::optional<E> found;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto entry) {
        // Upper and lower case must match here, unlike for member names.
        if (!found && name == entry.name) found = entry.value;
    });
    return found;
}

namespace detail {

// Tells whether a type is made from a given template: InstanceOf<std::optional<int>,
// std::optional> holds. It takes templates whose parameters are all types, so std::array with its
// size can't be asked about this way.
template <class T, template <class...> class Template>
struct IsInstance : std::false_type {};
template <template <class...> class Template, class... Args>
struct IsInstance<Template<Args...>, Template> : std::true_type {};
template <class T, template <class...> class Template>
concept InstanceOf = IsInstance<T, Template>::value;

template <class T>
concept MapLike = requires {
    typename T::mapped_type;
    typename T::key_type;
};
// Maps have a key_type as well, so they must be ruled out.
template <class T>
concept SetLike = !MapLike<T> && requires {
    typename T::key_type;
};

void ReadBool(bool& value, const JsonValue& json, JsonReader& reader);
void ReadText(std::string& value, const JsonValue& json, JsonReader& reader);
bool ReadInteger(std::int64_t& value, const JsonValue& json, JsonReader& reader);
bool ReadDouble(double& value, const JsonValue& json, JsonReader& reader);
double ShortestDouble(float value);

// Member names in JSON are texts, so any other key is read from a JSON text: "12" becomes the
// number 12 and an enumeration is found by its name.
template <class Key>
bool ReadKey(Key& key, const std::string& text, JsonReader& reader) {
    if constexpr (std::is_same_v<Key, std::string>) {
        key = text;
        return true;
    } else {
        // Readers return nothing, so an unchanged count of problems is the sign of success.
        const std::size_t problems = reader.Problems().size();
        ValueTypeOf<Key>::k_type.read(&key, JsonValue(text), reader);
        return reader.Problems().size() == problems;
    }
}

// The order of the branches matters. A converter comes before all else, a JsonValue before the
// containers it resembles, and bool before the integers, since it counts as one. Pointers and
// optionals come before the check for null, because for them null means empty.
template <class T>
void ReadValue(void* address, const JsonValue& json, JsonReader& reader) {
    T& value = *static_cast<T*>(address);
    if constexpr (requires { JsonConverter<T>::Read(value, json, reader); }) {
        JsonConverter<T>::Read(value, json, reader);
    } else if constexpr (std::is_same_v<T, JsonValue>) {
        value = json;
    } else if constexpr (InstanceOf<T, std::optional> || InstanceOf<T, std::unique_ptr> ||
                         InstanceOf<T, std::shared_ptr>) {
        if (json.is_null()) {
            value = T{};
            return;
        }
        using Inner = std::remove_cvref_t<decltype(*value)>;
        // An object that is already there is filled in place, so its absent members keep their
        // values. With a shared_ptr, everyone who shares the object sees the change.
        if (!value) {
            if constexpr (InstanceOf<T, std::optional>) value.emplace(Inner{});
            else value = T(new Inner{});
        }
        ReadValue<Inner>(&*value, json, reader);
    } else if (json.is_null()) {
        // An explicit null empties texts and containers, and leaves everything else as it was.
        if constexpr (std::is_same_v<T, std::string> || requires { value.clear(); }) value.clear();
    } else if constexpr (std::is_same_v<T, bool>) {
        ReadBool(value, json, reader);
    } else if constexpr (std::is_same_v<T, std::string>) {
        ReadText(value, json, reader);
    } else if constexpr (std::is_enum_v<T>) {
        if constexpr (boost::describe::has_describe_enumerators<T>::value) {
            // A text that is no known name is tried as a number next, so "3" works like 3. A
            // number isn't checked against the enumerators and is stored even when none has it.
            if (json.is_string()) {
                if (auto named = EnumFromName<T>(json.template get_ref<const std::string&>())) {
                    value = *named;
                    return;
                }
            }
        }
        std::int64_t number = 0;
        if (json.is_number_integer() || json.is_string()) {
            if (ReadInteger(number, json, reader)) value = static_cast<T>(number);
        } else {
            reader.Expected("a name or number of " + TypeNameOf(typeid(T)), json);
        }
    } else if constexpr (std::is_integral_v<T>) {
        std::int64_t number = 0;
        // Values above the largest signed 64-bit number can't pass through ReadInteger, so
        // unsigned ones are taken directly.
        if constexpr (std::is_same_v<T, std::uint64_t>) {
            if (json.is_number_unsigned()) {
                value = json.template get<std::uint64_t>();
                return;
            }
        }
        if (!ReadInteger(number, json, reader)) return;
        // Without this check 300 would end up as 44 in an 8-bit unsigned field; so the field keeps
        // its old value and the problem is noted.
        if (!std::in_range<T>(number)) return reader.Expected("a number that fits its field", json);
        value = static_cast<T>(number);
    } else if constexpr (std::is_floating_point_v<T>) {
        double number = 0;
        if (ReadDouble(number, json, reader)) value = static_cast<T>(number);
    } else if constexpr (MapLike<T>) {
        if (!json.is_object()) return reader.Expected("an object", json);
        if (reader.ReplacesLists()) value.clear();
        for (const auto& [name, member] : json.items()) {
            JsonReader::Step step(reader, name);
            typename T::key_type key{};
            // A member whose key can't be read is skipped. For a key that the map already has, the
            // member is read over the old value, which keeps what the data doesn't mention.
            if (ReadKey(key, name, reader)) reader.Read(value[key], member);
        }
    } else if constexpr (SetLike<T>) {
        if (!json.is_array()) return reader.Expected("a list", json);
        for (std::size_t i = 0; i < json.size(); ++i) {
            JsonReader::Step step(reader, i);
            // Read into a separate object first, since entries can't be changed once they are in a
            // set.
            typename T::key_type entry{};
            reader.Read(entry, json[i]);
            value.insert(std::move(entry));
        }
    } else if constexpr (requires { value.push_back(std::declval<typename T::value_type>()); }) {
        if (!json.is_array()) return reader.Expected("a list", json);
        if (reader.ReplacesLists()) value.clear();
        for (std::size_t i = 0; i < json.size(); ++i) {
            JsonReader::Step step(reader, i);
            typename T::value_type entry{};
            reader.Read(entry, json[i]);
            // An entry that didn't fit is added all the same, so positions match those in the
            // data: [1, "x", 3] read as integers gives 1, 0, 3 and a problem at [1].
            value.push_back(std::move(entry));
        }
    } else if constexpr (requires {
                             std::tuple_size<T>::value;
                             value[0];
                         }) {
        // A fixed array can't grow or shrink, so any other length is refused before an entry is
        // touched.
        if (!json.is_array() || json.size() != value.size()) {
            return reader.Expected("a list of " + std::to_string(value.size()), json);
        }
        for (std::size_t i = 0; i < value.size(); ++i) {
            JsonReader::Step step(reader, i);
            reader.Read(value[i], json[i]);
        }
    } else {
        static_assert(Described<T>, "describe this type with DESCRIBE, or give it a JsonConverter");
        reader.ReadFields(address, TypeOf<T>(), json);
        // Runs after the fields, even when some of them had problems, so AfterRead can't count on
        // complete data. For an explicit null it isn't called.
        if constexpr (requires { value.AfterRead(); }) value.AfterRead();
    }
}

// The counterpart of ReadKey: the number 12 becomes "12". Enumerations are named here even when
// the writer stores them as numbers elsewhere.
template <class Key>
std::string KeyText(const Key& key, JsonWriter& writer) {
    if constexpr (std::is_same_v<Key, std::string>) {
        return key;
    } else {
        JsonValue json;
        if constexpr (std::is_enum_v<Key>) json = std::string(EnumName(key));
        else ValueTypeOf<Key>::k_type.write(&key, json, writer);
        return json.is_string() ? json.template get<std::string>() : json.dump();
    }
}

// Must give a form that ReadValue takes back, so a new branch here needs its partner there. Texts
// and maps can be walked like lists and therefore have to come before the list branch.
template <class T>
void WriteValue(const void* address, JsonValue& json, JsonWriter& writer) {
    const T& value = *static_cast<const T*>(address);
    if constexpr (requires { JsonConverter<T>::Write(value, json, writer); }) {
        JsonConverter<T>::Write(value, json, writer);
    } else if constexpr (std::is_same_v<T, JsonValue> || std::is_same_v<T, bool> || std::is_same_v<T, std::string> ||
                         std::is_integral_v<T>) {
        json = value;
    } else if constexpr (std::is_same_v<T, float>) {
        // Through its shortest text, so that 0.1f is stored as 0.1.
        json = ShortestDouble(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        json = value;
    } else if constexpr (InstanceOf<T, std::optional> || InstanceOf<T, std::unique_ptr> ||
                         InstanceOf<T, std::shared_ptr>) {
        // An empty one becomes null, which reads back as empty and which OmitNulls can leave out.
        if (value) WriteValue<std::remove_cvref_t<decltype(*value)>>(&*value, json, writer);
        else json = nullptr;
    } else if constexpr (std::is_enum_v<T>) {
        std::string_view name;
        if constexpr (boost::describe::has_describe_enumerators<T>::value) {
            if (writer.NamesEnumerations()) name = EnumName(value);
        }
        // The number also stands in when names are wanted but the value has none, so nothing is
        // lost.
        if (name.empty()) json = static_cast<std::underlying_type_t<T>>(value);
        else json = std::string(name);
    } else if constexpr (MapLike<T>) {
        json = JsonValue::object();
        for (const auto& [key, member] : value) json[KeyText(key, writer)] = writer.Write(member);
    } else if constexpr (SetLike<T> || requires { value.begin(); }) {
        json = JsonValue::array();
        for (const auto& entry : value) json.push_back(writer.Write(static_cast<const typename T::value_type&>(entry)));
    } else {
        static_assert(Described<T>, "describe this type with DESCRIBE, or give it a JsonConverter");
        writer.WriteFields(address, TypeOf<T>(), json);
    }
}

// The two addresses must belong to different objects: maps and vectors clear the target before
// they read the source, so a value copied onto itself would be lost.
template <class T>
void CopyValue(void* toAddress, const void* fromAddress, const CopiedParts& parts) {
    T& to = *static_cast<T*>(toAddress);
    const T& from = *static_cast<const T*>(fromAddress);
    if constexpr (InstanceOf<T, Ref>) {
        using Part = std::remove_cvref_t<decltype(*from)>;
        Tracked* part = nullptr;
        // Types known to be Tracked convert directly. For others the object itself is asked at run
        // time, and null comes out when it isn't Tracked.
        if constexpr (std::is_convertible_v<Part*, Tracked*>) part = from.Get();
        else part = dynamic_cast<Tracked*>(from.Get());
        // A reference isn't taken over as it stands: parts tells what the part corresponds to in
        // the copy. The result is null when there was no part, or when the answer is null or of
        // another type.
        to = part ? dynamic_cast<Part*>(parts.CopyOf(part)) : nullptr;
    } else if constexpr (std::is_same_v<T, JsonValue> || std::is_same_v<T, std::string> || SetLike<T>) {
        // Entries of a set can't be written to in place, so sets are assigned as a whole.
        to = from;
    } else if constexpr (MapLike<T>) {
        to.clear();
        for (const auto& [key, member] : from) CopyValue<typename T::mapped_type>(&to[key], &member, parts);
    } else if constexpr (InstanceOf<T, std::vector> && !std::is_same_v<T, std::vector<bool>>) {
        // The size is set before the first address is taken, so no entry moves while it is being
        // filled. std::vector<bool> has no addresses for its entries and is kept out of this
        // branch.
        to.clear();
        to.resize(from.size());
        for (std::size_t i = 0; i < from.size(); ++i) CopyValue<typename T::value_type>(&to[i], &from[i], parts);
    } else if constexpr (Described<T> && !requires { &JsonConverter<T>::Read; }) {
        // Goes field by field, so that references inside are translated too. Classes with a
        // converter that has a Read don't come here and are assigned whole if they can be.
        TypeOf<T>().CopyFields(&to, &from, parts);
    } else if constexpr (std::is_copy_assignable_v<T>) {
        // Plain assignment: a copied shared_ptr shares its object with the source. Types that
        // can't be assigned, such as unique_ptr, leave the target as it was.
        to = from;
    }
}

}  // namespace detail

template <class T>
struct ValueTypeOf {
    // Naming the three functions here builds all of them, so a type that is only ever read must
    // still have a form for writing.
    static constexpr ValueType k_type{&detail::ReadValue<T>, &detail::WriteValue<T>, &detail::CopyValue<T>};
};

}  // namespace engine
