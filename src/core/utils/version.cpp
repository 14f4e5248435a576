/*
 * Reads versions from text and writes them back, for JSON too. Read goes through FromText and
 * Write through ToText, and both treat a negative part as one that is not there.
 */
#include "core/utils/version.h"

#include <charconv>

namespace Velmora {

std::optional<Version> Version::FromText(std::string_view text) {
    Version version;
    std::size_t count = 0;
    const char* at = text.data();
    const char* const end = at + text.size();
    while (count < version.m_parts.size()) {
        int& part = version.m_parts[count];
        const auto [next, error] = std::from_chars(at, end, part);
        // from_chars accepts a minus, but a negative part would look like a missing one.
        if (error != std::errc{} || part < 0) return std::nullopt;
        ++count;
        at = next;
        if (at == end) break;
        if (*at++ != '.') return std::nullopt;
    }
    // "1" fails for having one part, "1.2.3.4.5" for the text left after four. In "1.4" the last
    // two parts stay -1.
    return at == end && count >= 2 ? std::optional(version) : std::nullopt;
}

std::string Version::ToText() const {
    std::string text = std::to_string(m_parts[0]);
    for (std::size_t i = 1; i < m_parts.size() && m_parts[i] >= 0; ++i) text += "." + std::to_string(m_parts[i]);
    return text;
}

}  // namespace Velmora

namespace engine {

void JsonConverter<Velmora::Version>::Read(Velmora::Version& value, const JsonValue& json, JsonReader& reader) {
    // Null leaves the value as it was.
    if (json.is_null()) return;
    const auto version =
        json.is_string() ? Velmora::Version::FromText(json.get_ref<const std::string&>()) : std::nullopt;
    if (version) value = *version;
    else reader.Expected("a version such as \"1.4.0\"", json);
}

void JsonConverter<Velmora::Version>::Write(const Velmora::Version& value, JsonValue& json, JsonWriter&) {
    json = value.ToText();
}

}  // namespace engine
