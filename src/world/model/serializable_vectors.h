/*
 * Gives the engine's vectors a form that can be described for JSON, with implicit conversions both
 * ways, so that other code can pass either kind.
 */
#pragma once

#include "engine/base/math.h"

namespace Velmora {

// Points as the world's data and the save write them: {"x": 1, "y": 2, "z": 0}.
struct SerializableVector2 {
    float x = 0, y = 0;

    // Has to be spelled out, since the converting constructor below would otherwise take default
    // construction away.
    SerializableVector2() = default;
    SerializableVector2(engine::Vec2 value) : x(value.x), y(value.y) {}
    engine::Vec2 Value() const { return {x, y}; }
    operator engine::Vec2() const { return Value(); }
    bool operator==(const SerializableVector2&) const = default;
    DESCRIBE(SerializableVector2, (), x, y)
};

struct SerializableVector3 {
    float x = 0, y = 0, z = 0;

    SerializableVector3() = default;
    SerializableVector3(const engine::Vec3& value) : x(value.x), y(value.y), z(value.z) {}
    engine::Vec3 Value() const { return {x, y, z}; }
    operator engine::Vec3() const { return Value(); }
    bool operator==(const SerializableVector3&) const = default;
    DESCRIBE(SerializableVector3, (), x, y, z)
};

}  // namespace Velmora
