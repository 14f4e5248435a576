/*
 * Holds what layouts share: reading and writing their padding, choosing the children to arrange,
 * and putting a child in its place along one axis. Positions are counted from the left or top, and
 * PlaceChild translates them into anchors and pivots. The two axes are handled apart, so a layout
 * can settle widths first and heights later.
 */
#include "engine/ui/layout_group.h"

#include "engine/scene/object.h"
#include "engine/ui/layout_element.h"

namespace engine {

void JsonConverter<Padding>::Read(Padding& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_number()) {
        float all = 0;
        reader.Read(all, json);
        value = {all, all, all, all};
    } else if (json.is_array() && json.size() == 2) {
        Vec2 sides;
        reader.Read(sides, json);
        // Two numbers serve opposite sides: [10, 4] gives 10 left and right, 4 top and bottom.
        value = {sides.x, sides.y, sides.x, sides.y};
    } else if (json.is_array() && json.size() == 4) {
        std::array<float, 4> sides{};
        reader.Read(sides, json);
        value = {sides[0], sides[1], sides[2], sides[3]};
    } else {
        reader.Expected("a number, [x, y], or [left, top, right, bottom]", json);
    }
}

void JsonConverter<Padding>::Write(const Padding& value, JsonValue& json, JsonWriter& writer) {
    // Written as four numbers whatever form was read, in the order that Read expects.
    json = writer.Write(std::array{value.left, value.top, value.right, value.bottom});
}

std::vector<Object*> LayoutGroup::ArrangedChildren() const {
    std::vector<Object*> children;
    children.reserve(GetObject().Children().size());
    for (Object* child : GetObject().Children()) {
        if (!child->IsActive()) continue;
        const LayoutElement* element = child->Get<LayoutElement>();
        if (!element || !element->IsIgnored()) children.push_back(child);
    }
    return children;
}

float LayoutGroup::SizeAlong(const Object& object, Axis axis) {
    return axis == Axis::X ? object.Size().x : object.Size().y;
}

float LayoutGroup::AlignmentAlong(Axis axis) const {
    const Vec2 point = AlignmentPoint(m_alignment);
    // Alignment points have y growing upwards, while layouts count from the top, hence the flip.
    return axis == Axis::X ? point.x : 1 - point.y;
}

void LayoutGroup::PlaceChild(Object& child, Axis axis, float start, float size) {
    // Starts from the present placement, so what was set along the other axis stays.
    Placement place = child.Place();
    if (axis == Axis::X) {
        place.anchorMin.x = place.anchorMax.x = 0;
        place.size.x = size;
        // The position is that of the pivot: start 10, size 40 and pivot 0.5 give 10 + 20 = 30.
        place.position.x = start + place.pivot.x * size;
    } else {
        place.anchorMin.y = place.anchorMax.y = 1;
        place.size.y = size;
        // Measured down from the parent's top edge, so the signs turn: start 10, size 40 and pivot
        // 0.5 give -10 - 20 = -30.
        place.position.y = -start - (1 - place.pivot.y) * size;
    }
    const Placement& now = child.Place();
    const bool isThere = now.position == place.position && now.size == place.size && now.anchorMin == place.anchorMin &&
                         now.anchorMax == place.anchorMax;
    // A child that is already in place is left alone, so arranging again changes nothing.
    if (!isThere) child.SetPlace(place);
}

}  // namespace engine
