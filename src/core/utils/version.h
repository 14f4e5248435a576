#pragma once

#include <array>
#include <compare>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace Velmora {

// A version number of two to four parts, such as 1.4 or 1.4.0. A part that is not there counts as lower than 0:
// 1.4 comes before 1.4.0.
class Version {
public:
    Version(int major = 0, int minor = 0, int build = -1, int revision = -1) : m_parts{major, minor, build, revision} {}
    static std::optional<Version> FromText(std::string_view text);
    std::string ToText() const;

    friend auto operator<=>(const Version&, const Version&) = default;

private:
    std::array<int, 4> m_parts;
};

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::Version> {
    static void Read(Velmora::Version& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::Version& value, JsonValue& json, JsonWriter& writer);
};
