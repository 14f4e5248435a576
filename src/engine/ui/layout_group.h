#pragma once

#include "engine/scene/layout.h"
#include "engine/ui/alignment.h"

namespace engine {

// The room between a rectangle's edges and its content. In data one number for all sides, [x, y], or
// [left, top, right, bottom].
struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
    float Along(Axis axis) const { return axis == Axis::X ? left + right : top + bottom; }
    // On the side where children begin: left or top.
    float Before(Axis axis) const { return axis == Axis::X ? left : top; }
};

template <>
struct JsonConverter<Padding> {
    static void Read(Padding& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Padding& value, JsonValue& json, JsonWriter& writer);
};

// Base of rows, columns and grids: what they share about their room and their children.
class LayoutGroup : public Layout, public IPreferredSize {
public:
    using IPreferredSize::PreferredSize;
    const Padding& GetPadding() const { return m_padding; }

protected:
    // Those that are active and don't stay out of it.
    std::vector<Object*> ArrangedChildren() const;
    static float SizeAlong(const Object& object, Axis axis);
    // `start` is counted from the left or from the top.
    static void PlaceChild(Object& child, Axis axis, float start, float size);
    // How far into spare room the alignment moves the children: 0 left and top, 1 right and bottom.
    float AlignmentAlong(Axis axis) const;

private:
    Padding m_padding;
    Alignment m_alignment = Alignment::TopLeft;
    DESCRIBE(LayoutGroup, (Layout), m_padding, m_alignment)
};

}  // namespace engine
