/*
 * Looks up and applies the runtime description of a class: finds members by name, copies fields
 * and calls methods. TypeOf builds a description once: it sets the name, inherits from the bases,
 * then adds the class's own members. The lookups rely on that order.
 */
#include "engine/base/type_info.h"

#include <algorithm>
#include <cctype>

#include <boost/core/demangle.hpp>

namespace engine {

namespace {

bool SameIgnoringCase(std::string_view a, std::string_view b) {
    // Passing both ends makes texts of different length unequal. As unsigned char, bytes above
    // 0x7F don't reach tolower as negative numbers.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

template <class Entry>
const Entry* FindByName(const std::vector<Entry>& entries, std::string_view name) {
    // From the back: a class's own members hide those of its bases.
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        if (entry->name == name) return &*entry;
    }
    // A separate pass, so that an exact match in a base wins over an own member that differs in
    // case.
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        if (SameIgnoringCase(entry->name, name)) return &*entry;
    }
    return nullptr;
}

}  // namespace

std::string TypeNameOf(const std::type_info& type) {
    std::string name = boost::core::demangle(type.name());
    for (std::size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    return name;
}

const FieldInfo* TypeInfo::FindField(std::string_view name) const { return FindByName(m_fields, name); }

const MethodInfo* TypeInfo::FindMethod(std::string_view name) const { return FindByName(m_methods, name); }

void TypeInfo::CopyFields(void* to, const void* from, const CopiedParts& parts) const {
    for (const FieldInfo& field : m_fields) field.type->copy(field.In(to), field.In(from), parts);
}

bool TypeInfo::Call(void* object, std::string_view method, const JsonValue& argument, JsonReader& reader) const {
    const MethodInfo* found = FindMethod(method);
    if (!found) return false;
    // The stored function casts to the class that declared the method, so the pointer must first
    // be moved to that base.
    found->call(static_cast<char*>(object) + found->baseOffset, argument, reader);
    return true;
}

void TypeInfo::SetName(const std::type_info& type) {
    m_name = TypeNameOf(type);
    // Without a dot, rfind gives npos and npos + 1 is 0, so the whole name is kept.
    m_shortName = m_name.substr(m_name.rfind('.') + 1);
}

void TypeInfo::Inherit(const TypeInfo& base, std::ptrdiff_t offset) {
    for (FieldInfo field : base.m_fields) {
        // Offsets add up over the levels: a field at 8 in a base that lies at 16 is at 24 here.
        field.offset += static_cast<std::size_t>(offset);
        m_fields.push_back(std::move(field));
    }
    for (MethodInfo method : base.m_methods) {
        method.baseOffset += offset;
        m_methods.push_back(std::move(method));
    }
}

void TypeInfo::AddField(std::string name, std::size_t offset, const ValueType& type) {
    m_fields.push_back({std::move(name), offset, &type});
}

}  // namespace engine
