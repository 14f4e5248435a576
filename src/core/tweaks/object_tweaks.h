#pragma once

#include "core/tweaks/property_tweak.h"

namespace Velmora {

// Switches an object on or off.
class ObjectActiveTweak : public PropertyTweak {
public:
    bool Value = false;
    void Apply(engine::Object& object) const override { object.SetActive(Value); }
    DESCRIBE(ObjectActiveTweak, (), Value)
};

// Relative ones add to what is there.
class ObjectTransformXYZTweak : public PropertyTweak {
public:
    float X = 0, Y = 0, Z = 0;
    bool Relative = false;
    engine::Vec3 Vector() const { return {X, Y, Z}; }
    DESCRIBE(ObjectTransformXYZTweak, (), X, Y, Z, Relative)
};

// Moves an object, relative ones along its own axes.
class ObjectTransformLocalPositionTweak : public ObjectTransformXYZTweak {
public:
    void Apply(engine::Object& object) const override;
    DESCRIBE(ObjectTransformLocalPositionTweak, (ObjectTransformXYZTweak))
};

// Turns an object; in the plane only Z counts.
class ObjectTransformLocalRotationTweak : public ObjectTransformXYZTweak {
public:
    void Apply(engine::Object& object) const override { object.SetRotation(Relative ? object.Rotation() + Z : Z); }
    DESCRIBE(ObjectTransformLocalRotationTweak, (ObjectTransformXYZTweak))
};

// Scales an object, relative ones from the scale it has.
class ObjectTransformUniformLocalScaleTweak : public PropertyTweak {
public:
    float Value = 1;
    bool Relative = false;
    void Apply(engine::Object& object) const override {
        object.SetScale(Relative ? object.Scale() * Value : engine::Vec2{Value, Value});
    }
    DESCRIBE(ObjectTransformUniformLocalScaleTweak, (), Value, Relative)
};

}  // namespace Velmora
