#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/base/json_mapping.h"

namespace Velmora::Grid {

// A text such as a template's id or a colour, kept once for the whole program. A board holds thousands of them and
// copies them at every step: copying and comparing costs as little as with a number.
// They are never forgotten, so only names that come from data belong here. Callable from any thread.
class SharedText {
public:
    SharedText();  // the empty text
    template <class Text>
        requires(std::convertible_to<const Text&, std::string_view> && !std::same_as<Text, SharedText>)
    SharedText(const Text& text) : SharedText(Find(std::string_view(text))) {}

    const std::string& ToString() const { return m_entry->text; }
    operator const std::string&() const { return m_entry->text; }
    operator std::string_view() const { return m_entry->text; }
    bool empty() const { return m_entry->text.empty(); }
    // Counts up from 0 over all texts: an index for tables.
    std::uint32_t Number() const { return m_entry->number; }

    friend bool operator==(SharedText a, SharedText b) { return a.m_entry == b.m_entry; }
    template <class Text>
        requires(std::convertible_to<const Text&, std::string_view> && !std::same_as<Text, SharedText>)
    friend bool operator==(SharedText a, const Text& b) {
        return std::string_view(a.m_entry->text) == std::string_view(b);
    }

private:
    struct Entry {
        std::string text;
        std::uint32_t number;
    };
    explicit SharedText(const Entry* entry) : m_entry(entry) {}
    static const Entry* Find(std::string_view text);

    const Entry* m_entry;
};

}  // namespace Velmora::Grid

template <>
struct std::hash<Velmora::Grid::SharedText> {
    std::size_t operator()(Velmora::Grid::SharedText text) const { return text.Number(); }
};
template <>
struct fmt::formatter<Velmora::Grid::SharedText> : fmt::formatter<std::string_view> {
    template <class Context>
    auto format(Velmora::Grid::SharedText text, Context& context) const {
        return fmt::formatter<std::string_view>::format(text.ToString(), context);
    }
};
template <>
struct engine::JsonConverter<Velmora::Grid::SharedText> {
    static void Read(Velmora::Grid::SharedText& value, const JsonValue& json, JsonReader& reader) {
        std::string text = value;
        reader.Read(text, json);
        value = text;
    }
    static void Write(const Velmora::Grid::SharedText& value, JsonValue& json, JsonWriter&) { json = value.ToString(); }
};
