#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {

// An animated value: as many of the four numbers as its property has.
using Channels = std::array<float, 4>;

// The properties of an object's parts that clips move, each looked up once by its name:
// "position", "x", "y", "depth", "rotation", "scale", "size" and "active" of the part itself, or any described field
// of its components, as "Image.color", or "alpha" for the first component that has one. "Image.color.a" is a single
// number.
//
// In every frame the clips say what they want and Write carries it out. Where several clips want the same, the last
// one wins, while relative values add up. What no clip moves any more goes back to where it was before.
class Pose {
public:
    enum class Kind : std::uint8_t {
        Position,
        Depth,
        Rotation,
        Scale,
        Size,
        Active,  // of the part itself
        Bool,
        Int,
        Float,
        Vec2,
        Color,
        Step,  // fields of its components
    };

    // One or several channels of a property.
    struct Target {
        int property = -1;
        std::uint8_t firstChannel = 0;
        std::uint8_t channels = 0;  // one bit for each
    };
    // No property, and the reason in `problem`, when there is no such part or property.
    Target Find(Object& top, const std::string& part, std::string_view name, std::string& problem);
    Kind KindOf(const Target& target) const { return m_properties[static_cast<std::size_t>(target.property)].kind; }
    bool IsAlive(const Target& target) const;

    void Want(const Target& target, const Channels& value, bool isRelative);
    // For values that can't lie between two others, such as the name of a picture. The value must outlive its use.
    void Want(const Target& target, const JsonValue& value);

    // What is written from now on is reached from here; Write tells how much of the way is done.
    void StartBlend();
    void Write(float blend = 1);
    // Leaves everything as it is now, for others to move.
    void Release();

private:
    struct Property {
        Kind kind;
        Ref<Object> object;
        Ref<Component> component;
        const FieldInfo* field = nullptr;
        std::uint8_t wanted = 0;    // channels that clips want in this frame
        std::uint8_t relative = 0;  // those of them that are added to the place at rest
        std::uint8_t held = 0;      // channels that were moved, and have to be brought back
        Channels target{};
        Channels written{};
        Channels rest{};
        Channels blendStart{};
        const JsonValue* step = nullptr;
        const JsonValue* writtenStep = nullptr;
        JsonValue restStep;

        void* Address() const;
    };

    static bool FindField(Object& part, std::string_view componentName, std::string_view fieldName, Property& found);
    static Channels Read(const Property& property);
    void WriteStep(std::size_t index);
    static void Set(const Property& property, const Channels& value);

    std::vector<Property> m_properties;
};

}  // namespace engine
