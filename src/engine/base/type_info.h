#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include <boost/mp11/algorithm.hpp>
#include <boost/mp11/list.hpp>

#include "engine/base/describe.h"
#include "engine/base/json_value.h"

namespace engine {

class JsonReader;
class JsonWriter;
class Tracked;
class TypeInfo;

// Tells the copy of an object's part, so that a copied object refers to its own parts; see CopyFields.
class CopiedParts {
public:
    virtual ~CopiedParts() = default;
    // The part's copy, or the part itself when it was not copied.
    virtual Tracked* CopyOf(Tracked* part) const = 0;
};

// How values of one type are read from JSON, written to it, and copied.
struct ValueType {
    void (*read)(void* value, const JsonValue& json, JsonReader& reader);
    void (*write)(const void* value, JsonValue& json, JsonWriter& writer);
    void (*copy)(void* to, const void* from, const CopiedParts& parts);
};

// One field of a described class: its name in data, and where it lies in the object.
struct FieldInfo {
    std::string name;
    std::size_t offset;
    const ValueType* type;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// One method of a described class that can be called by name, with no argument or one that comes from data.
struct MethodInfo {
    std::string name;
    bool takesArgument;
    std::ptrdiff_t baseOffset;  // from the object to the base class that has the method
    void (*call)(void* object, const JsonValue& argument, JsonReader& reader);
};

// What the game knows of a described class while it runs: its name, fields and methods, those of its bases first.
class TypeInfo {
public:
    const std::string& Name() const { return m_name; }            // "Velmora.Grid.GridView"
    const std::string& ShortName() const { return m_shortName; }  // "GridView"
    const std::vector<FieldInfo>& Fields() const { return m_fields; }
    const std::vector<MethodInfo>& Methods() const { return m_methods; }

    // Finds a field by its exact name, else ignoring case.
    const FieldInfo* FindField(std::string_view name) const;
    const MethodInfo* FindMethod(std::string_view name) const;

    // Copies all described fields from one object to another.
    void CopyFields(void* to, const void* from, const CopiedParts& parts) const;

    // Calls a method by name; false when the class has none of that name.
    bool Call(void* object, std::string_view method, const JsonValue& argument, JsonReader& reader) const;

private:
    template <class T>
    friend const TypeInfo& TypeOf();

    void SetName(const std::type_info& type);
    void Inherit(const TypeInfo& base, std::ptrdiff_t offset);
    void AddField(std::string name, std::size_t offset, const ValueType& type);

    std::string m_name;
    std::string m_shortName;
    std::vector<FieldInfo> m_fields;
    std::vector<MethodInfo> m_methods;
};

// The stable full name of a class, as saves, stores and settings keep it: "Velmora.Grid.GridView".
// A class that was moved keeps its old name with `static constexpr const char* k_typeName = "...";`.
std::string TypeNameOf(const std::type_info& type);

template <class T>
const std::string& TypeName() {
    static const std::string name = [] {
        if constexpr (requires { T::k_typeName; }) return std::string(T::k_typeName);
        else return TypeNameOf(typeid(T));
    }();
    return name;
}

template <class T>
concept Described = boost::describe::has_describe_members<T>::value && !std::is_union_v<T>;

// The one ValueType of T; defined with the readers in json_mapping.h.
template <class T>
struct ValueTypeOf;

template <class T>
const TypeInfo& TypeOf();

namespace detail {

template <class C, class R, class... Args>
std::tuple<std::remove_cvref_t<Args>...> ArgumentsOf(R (C::*)(Args...));
template <class C, class R, class... Args>
std::tuple<std::remove_cvref_t<Args>...> ArgumentsOf(R (C::*)(Args...) const);

template <class T, auto Method>
void CallMethod(void* object, const JsonValue& argument, JsonReader& reader) {
    using Arguments = decltype(ArgumentsOf(Method));
    static_assert(std::tuple_size_v<Arguments> <= 1, "methods called from data take one argument at most");
    if constexpr (std::tuple_size_v<Arguments> == 0) {
        (static_cast<T*>(object)->*Method)();
    } else {
        std::tuple_element_t<0, Arguments> value{};
        if (!argument.is_null()) ValueTypeOf<decltype(value)>::k_type.read(&value, argument, reader);
        (static_cast<T*>(object)->*Method)(value);
    }
}

// Room in which the places of fields and bases are measured; no object is ever made there.
template <class T>
struct Yardstick {
    alignas(T) static inline char s_room[sizeof(T)];
    static T* Object() { return reinterpret_cast<T*>(s_room); }
    template <class P>
    static std::ptrdiff_t Distance(P* part) {
        return reinterpret_cast<char*>(part) - s_room;
    }
};

}  // namespace detail

// What a field is called in data: its name without "m_", unless the class names its fields by a rule of its own:
// `using Naming = HyphenatedNamingStrategy;`
template <class T>
std::string NameInData(std::string_view field) {
    if constexpr (requires { T::Naming::ResolvePropertyName(field); }) return T::Naming::ResolvePropertyName(field);
    else return std::string(field.starts_with("m_") ? field.substr(2) : field);
}

template <class T>
const TypeInfo& TypeOf() {
    static_assert(Described<T>, "the class lacks its DESCRIBE line");
    // Never destroyed: a worker may still write while the program ends.
    static const TypeInfo& info = *new TypeInfo([] {
        TypeInfo type;
        type.SetName(typeid(T));
        if constexpr (requires { T::k_typeName; }) type.m_name = T::k_typeName;
        using Yard = detail::Yardstick<T>;
        boost::mp11::mp_for_each<boost::describe::describe_bases<T, boost::describe::mod_any_access>>([&](auto base) {
            using Base = typename decltype(base)::type;
            if constexpr (Described<Base>) {
                type.Inherit(TypeOf<Base>(), Yard::Distance(static_cast<Base*>(Yard::Object())));
            }
        });
        using Members = boost::describe::describe_members<T, boost::describe::mod_any_access>;
        boost::mp11::mp_for_each<Members>([&](auto member) {
            using Field = std::remove_reference_t<decltype(Yard::Object()->*decltype(member)::pointer)>;
            type.AddField(NameInData<T>(member.name),
                          static_cast<std::size_t>(Yard::Distance(&(Yard::Object()->*member.pointer))),
                          ValueTypeOf<Field>::k_type);
        });
        using Functions =
            boost::describe::describe_members<T, boost::describe::mod_any_access | boost::describe::mod_function>;
        boost::mp11::mp_for_each<Functions>([&](auto function) {
            using Arguments = decltype(detail::ArgumentsOf(decltype(function)::pointer));
            type.m_methods.push_back({function.name, std::tuple_size_v<Arguments> == 1, 0,
                                      &detail::CallMethod<T, decltype(function)::pointer>});
        });
        return type;
    }());
    return info;
}

}  // namespace engine
