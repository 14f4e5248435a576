#pragma once

#include <optional>
#include <vector>

#include "engine/animation/easing.h"
#include "engine/base/json_mapping.h"

namespace engine {

// A value that changes along a line drawn by designers, over time or over any other number:
//
//     "scaleOverLife": [[0, 0], [0.2, 1.1, "EaseOutQuad"], [1, 1]]
//
// Each key is [time, value], with the easing that leads to the next key behind it; a plain key leads there straight.
// Where a drawn shape needs it, a key has its slopes instead: [time, value, slope before, slope behind].
// A single number is a value that never changes.
class Curve {
public:
    struct Key {
        float time = 0;
        float value = 0;
        Ease ease = Ease::Linear;
        std::optional<Vec2> slopes;
    };

    Curve() = default;
    Curve(std::vector<Key> keys);  // in any order
    // From 0 to 1 in both directions.
    static Curve Easing(Ease ease) { return Curve({{0, 0, ease}, {1, 1}}); }

    // Before the first key its value, behind the last key that one's; 0 without keys.
    float At(float time) const;
    // The time of the last key; 0 without keys.
    float Duration() const { return m_keys.empty() ? 0 : m_keys.back().time; }
    float LastValue() const { return m_keys.empty() ? 0 : m_keys.back().value; }
    const std::vector<Key>& Keys() const { return m_keys; }
    bool IsEmpty() const { return m_keys.empty(); }

private:
    std::vector<Key> m_keys;
};

template <>
struct JsonConverter<Curve> {
    static void Read(Curve& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Curve& value, JsonValue& json, JsonWriter& writer);
};

// Where a time lies among keys in order of their times: on the way from one key to the next.
struct KeyPosition {
    std::size_t from;
    std::size_t to;
    float fraction;  // of the time between them
};
template <class Keys>
KeyPosition FindKeys(const Keys& keys, float time) {
    const std::size_t last = keys.size() - 1;
    if (!(time > keys[0].time)) return {0, 0, 0};
    if (time >= keys[last].time) return {last, last, 0};
    std::size_t next = 1;
    // Clips have a handful of keys, where walking beats any search.
    while (keys[next].time <= time) ++next;
    const float start = keys[next - 1].time;
    return {next - 1, next, (time - start) / (keys[next].time - start)};
}

}  // namespace engine
