/*
 * Gives the value of a line of keys at a time and maps such lines to and from JSON. The
 * constructor sorts the keys, since At relies on their order to find the two around a time.
 * Between them it goes by the first key's easing, or by a cubic path as soon as either has slopes.
 */
#include "engine/animation/curve.h"

#include <algorithm>

namespace engine {

Curve::Curve(std::vector<Key> keys) : m_keys(std::move(keys)) {
    // Keys of equal time keep their order, which allows a jump: with [0, 0], [1, 0], [1, 5], a
    // time just before 1 gives 0 and time 1 gives 5.
    std::stable_sort(m_keys.begin(), m_keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

float Curve::At(float time) const {
    if (m_keys.empty()) return 0;
    const auto [fromIndex, toIndex, t] = FindKeys(m_keys, time);
    const Key &from = m_keys[fromIndex], &to = m_keys[toIndex];
    if (fromIndex == toIndex) return from.value;
    if (!from.slopes && !to.slopes) return Eased(from.ease, from.value, to.value, t);
    // A key without slopes points straight at its neighbour.
    const float length = to.time - from.time, straight = (to.value - from.value) / length;
    // The inner points lie a third of the time away: from [0, 0] to [2, 4], a slope of 3 puts the
    // first at 3 * 2 / 3 = 2.
    const float out = (from.slopes ? from.slopes->y : straight) * length / 3;
    const float in = (to.slopes ? to.slopes->x : straight) * length / 3;
    return CubicBezier(from.value, from.value + out, to.value - in, to.value, t);
}

void JsonConverter<Curve>::Read(Curve& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_number()) {
        value = Curve({{0, json.get<float>()}});
        return;
    }
    if (!json.is_array()) return reader.Expected("a list of keys [time, value, easing], or a number", json);
    std::vector<Curve::Key> keys;
    for (std::size_t i = 0; i < json.size(); ++i) {
        const JsonReader::Step step(reader, i);
        const JsonValue& entry = json[i];
        const bool hasPoint =
            entry.is_array() && entry.size() >= 2 && entry.size() <= 4 && entry[0].is_number() && entry[1].is_number();
        if (!hasPoint || (entry.size() == 4 && !(entry[2].is_number() && entry[3].is_number()))) {
            reader.Expected("[time, value], [time, value, easing] or [time, value, slope before, slope behind]", entry);
            // A faulty entry is reported and left out; the other keys still count.
            continue;
        }
        Curve::Key key{entry[0].get<float>(), entry[1].get<float>()};
        if (entry.size() == 3) reader.Read(key.ease, entry[2]);
        if (entry.size() == 4) key.slopes = Vec2{entry[2].get<float>(), entry[3].get<float>()};
        keys.push_back(key);
    }
    value = Curve(std::move(keys));
}

void JsonConverter<Curve>::Write(const Curve& value, JsonValue& json, JsonWriter& writer) {
    json = JsonValue::array();
    for (const Curve::Key& key : value.Keys()) {
        JsonValue entry = JsonValue::array({writer.Write(key.time), writer.Write(key.value)});
        // Slopes win over easing, as in At. Linear is not written, being what a key without easing
        // gets.
        if (key.slopes) {
            entry.push_back(writer.Write(key.slopes->x));
            entry.push_back(writer.Write(key.slopes->y));
        } else if (key.ease != Ease::Linear) {
            entry.push_back(std::string(EnumName(key.ease)));
        }
        json.push_back(std::move(entry));
    }
}

}  // namespace engine
