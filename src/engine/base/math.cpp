/*
 * Turns colours, vectors and rectangles into JSON and back, and finds the box around a transformed
 * rectangle. Vectors and rectangles are read through ReadNumbers, which fills an array that starts
 * with the present values; a list of the wrong length is reported and leaves the target as it was.
 * Colours go through text instead, and FromText looks in the shared palette before it tries
 * hexadecimal digits.
 */
#include "engine/base/math.h"

#include <charconv>

#include <fmt/format.h>

namespace engine {

namespace {

OrderedMap<std::string, Color>& Palette() {
    static OrderedMap<std::string, Color> palette;
    return palette;
}

// Accepts from `fewest` to N numbers; places beyond the end of the list keep what the caller put
// there. False means the shape was wrong and nothing was read.
template <std::size_t N>
bool ReadNumbers(std::array<float, N>& numbers, std::size_t fewest, const JsonValue& json, JsonReader& reader) {
    if (!json.is_array() || json.size() < fewest || json.size() > N) {
        reader.Expected(fmt::format("a list of {} numbers", N), json);
        return false;
    }
    for (std::size_t i = 0; i < json.size(); ++i) {
        JsonReader::Step step(reader, i);
        reader.Read(numbers[i], json[i]);
    }
    return true;
}

}  // namespace

void Color::SetPalette(OrderedMap<std::string, Color> palette) { Palette() = std::move(palette); }

std::optional<Color> Color::FromText(std::string_view text) {
    if (const Color* named = Palette().Find(text)) return *named;
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    std::uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    // Parsing stops at the first character that is no hexadecimal digit, so "#12G456" ends early
    // and is refused here.
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    // Without alpha digits the colour is opaque: "#F2B843" gives 0xF2B843, then 0xF2B843FF, so red
    // is always in the top byte and part(24) is 242 / 255.
    if (text.size() == 7) bits = bits << 8 | 0xFF;
    const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255.0f; };
    return Color{part(24), part(16), part(8), part(0)};
}

std::uint32_t Color::Packed() const {
    // Clamping keeps a part from spilling into its neighbour's byte, and adding 0.5 rounds to the
    // nearest: 0.5 becomes 128, and 242 / 255 comes back as 242.
    const auto byte = [](float part) { return static_cast<std::uint32_t>(Clamp01(part) * 255.0f + 0.5f); };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
}

std::string Color::ToText() const {
    const std::uint32_t bytes = Packed();
    const std::string rgb = fmt::format("#{:02X}{:02X}{:02X}", bytes & 0xFF, bytes >> 8 & 0xFF, bytes >> 16 & 0xFF);
    // Packed has red in the lowest byte and alpha in the highest. Opaque colours leave alpha out,
    // so 1, 0.5, 0, 1 gives "#FF8000", while k_clear gives "#FFFFFF00".
    return a >= 1 ? rgb : rgb + fmt::format("{:02X}", bytes >> 24);
}

Rect Affine::BoundsOf(const Rect& rect) const {
    // All four corners are needed, as a turn can make each of them the outermost. A box of 2 by 1
    // at the origin, turned by 90 degrees, reaches from about (-1, 0) to (0, 2).
    const Vec2 corners[] = {Point(rect.Min()), Point({rect.x + rect.width, rect.y}), Point(rect.Max()),
                            Point({rect.x, rect.y + rect.height})};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return Rect::FromCorners(low, high);
}

void JsonConverter<Vec2>::Read(Vec2& value, const JsonValue& json, JsonReader& reader) {
    std::array numbers{value.x, value.y};
    if (ReadNumbers(numbers, 2, json, reader)) value = {numbers[0], numbers[1]};
}
void JsonConverter<Vec2>::Write(const Vec2& value, JsonValue& json, JsonWriter& writer) {
    json = writer.Write(std::array{value.x, value.y});
}

void JsonConverter<Vec3>::Read(Vec3& value, const JsonValue& json, JsonReader& reader) {
    // A list of two numbers is enough and leaves z at its present value.
    std::array numbers{value.x, value.y, value.z};
    if (ReadNumbers(numbers, 2, json, reader)) value = {numbers[0], numbers[1], numbers[2]};
}
void JsonConverter<Vec3>::Write(const Vec3& value, JsonValue& json, JsonWriter& writer) {
    json = writer.Write(std::array{value.x, value.y, value.z});
}

void JsonConverter<Color>::Read(Color& value, const JsonValue& json, JsonReader& reader) {
    const auto color = json.is_string() ? Color::FromText(json.get_ref<const std::string&>()) : std::nullopt;
    if (color) value = *color;
    else reader.Expected("a colour such as \"#F2B843\" or a name from the palette", json);
}
void JsonConverter<Color>::Write(const Color& value, JsonValue& json, JsonWriter&) { json = value.ToText(); }

void JsonConverter<Rect>::Read(Rect& value, const JsonValue& json, JsonReader& reader) {
    std::array numbers{value.x, value.y, value.width, value.height};
    if (ReadNumbers(numbers, 4, json, reader)) value = {numbers[0], numbers[1], numbers[2], numbers[3]};
}
void JsonConverter<Rect>::Write(const Rect& value, JsonValue& json, JsonWriter& writer) {
    json = writer.Write(std::array{value.x, value.y, value.width, value.height});
}

}  // namespace engine
