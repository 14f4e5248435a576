#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/base/json_mapping.h"

namespace engine {

// A point or direction in the plane. y points up, everywhere in the game.
struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
    Vec2 operator*(float s) const { return {x * s, y * s}; }
    Vec2 operator/(float s) const { return {x / s, y / s}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    Vec2& operator*=(float s) { return *this = *this * s; }
    bool operator==(const Vec2&) const = default;
    float Length() const { return std::hypot(x, y); }
    Vec2 Normalized() const { return Length() > 0 ? *this / Length() : Vec2{}; }
};

// A point in the world; z is the drawing depth, smaller lies nearer.
struct Vec3 {
    float x = 0, y = 0, z = 0;

    Vec3() = default;
    Vec3(float x_, float y_, float z_ = 0) : x(x_), y(y_), z(z_) {}
    Vec3(Vec2 v, float z_ = 0) : x(v.x), y(v.y), z(z_) {}
    Vec2 XY() const { return {x, y}; }
    Vec3 operator+(const Vec3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(const Vec3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    bool operator==(const Vec3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

inline float Lerp(float a, float b, float t) { return a + (b - a) * t; }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
inline Vec3 Lerp(const Vec3& a, const Vec3& b, float t) { return a + (b - a) * t; }
inline float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

// A colour with straight (not premultiplied) alpha. In data "#F2B843" or "#F2B84380", or a name from the palette.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static const Color k_white;
    static const Color k_clear;
    static std::optional<Color> FromText(std::string_view text);
    std::string ToText() const;
    // Names in data files; set once at start from the palette file.
    static void SetPalette(OrderedMap<std::string, Color> palette);

    Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    bool operator==(const Color&) const = default;
    // Four bytes, red first, as vertices carry it.
    std::uint32_t Packed() const;
};
inline const Color Color::k_white{1, 1, 1, 1};
inline const Color Color::k_clear{1, 1, 1, 0};
inline Color Lerp(const Color& a, const Color& b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// An upright rectangle, from its lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static Rect FromCorners(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }
    Vec2 Min() const { return {x, y}; }
    Vec2 Max() const { return {x + width, y + height}; }
    Vec2 Size() const { return {width, height}; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    bool Overlaps(const Rect& o) const {
        return x < o.x + o.width && o.x < x + width && y < o.y + o.height && o.y < y + height;
    }
    Rect United(const Rect& o) const {
        return FromCorners({std::min(x, o.x), std::min(y, o.y)},
                           {std::max(Max().x, o.Max().x), std::max(Max().y, o.Max().y)});
    }
    Rect Intersected(const Rect& o) const {
        const Vec2 low{std::max(x, o.x), std::max(y, o.y)};
        return FromCorners(
            low, {std::max(low.x, std::min(Max().x, o.Max().x)), std::max(low.y, std::min(Max().y, o.Max().y))});
    }
    bool operator==(const Rect&) const = default;
};

// Moves, turns and scales points of the plane: p -> (a c; b d) p + (x, y).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    // degrees turn counter-clockwise.
    static Affine From(Vec2 position, float degrees, Vec2 scale) {
        if (degrees == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
        const float angle = degrees * 3.14159265f / 180, s = std::sin(angle), k = std::cos(angle);
        return {k * scale.x, s * scale.x, -s * scale.y, k * scale.y, position.x, position.y};
    }
    Vec2 Point(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Vec2 Vector(Vec2 v) const { return {a * v.x + c * v.y, b * v.x + d * v.y}; }
    // First `inner`, then this.
    Affine operator*(const Affine& inner) const {
        const Vec2 right = Vector({inner.a, inner.b}), up = Vector({inner.c, inner.d}), at = Point({inner.x, inner.y});
        return {right.x, right.y, up.x, up.y, at.x, at.y};
    }
    float Determinant() const { return a * d - b * c; }
    // The way back; a flattened transform has none and gives itself.
    Affine Inverse() const {
        const float determinant = Determinant();
        if (determinant == 0) return *this;
        const float k = 1 / determinant;
        const Affine turned{d * k, -b * k, -c * k, a * k, 0, 0};
        const Vec2 back = turned.Vector({-x, -y});
        return {turned.a, turned.b, turned.c, turned.d, back.x, back.y};
    }
    // The upright box around a transformed rectangle.
    Rect BoundsOf(const Rect& rect) const;
    bool operator==(const Affine&) const = default;
};

// Vectors stand in data as [x, y] or [x, y, z].
template <>
struct JsonConverter<Vec2> {
    static void Read(Vec2& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Vec2& value, JsonValue& json, JsonWriter& writer);
};
template <>
struct JsonConverter<Vec3> {
    static void Read(Vec3& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Vec3& value, JsonValue& json, JsonWriter& writer);
};
template <>
struct JsonConverter<Color> {
    static void Read(Color& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Color& value, JsonValue& json, JsonWriter& writer);
};
// A rectangle stands as [x, y, width, height].
template <>
struct JsonConverter<Rect> {
    static void Read(Rect& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Rect& value, JsonValue& json, JsonWriter& writer);
};

}  // namespace engine
