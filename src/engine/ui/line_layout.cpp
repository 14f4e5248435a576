/*
 * Measures and arranges children in a row or column. Along the line, wishes are summed and the
 * room is shared out; across it, each child is fitted by itself. PreferredSize answers the layout
 * around this one, while ArrangeChildren works with the size the object has really got. Both use a
 * child's SizeWish where the layout controls that axis, else its present size.
 */
#include "engine/ui/line_layout.h"

#include "engine/scene/object.h"
#include "engine/ui/layout_element.h"

namespace engine {

REGISTER_COMPONENT(RowLayout);
REGISTER_COMPONENT(ColumnLayout);

float LineLayout::PreferredSize(Axis axis) const {
    const bool isInLine = axis == m_direction;
    float size = 0;
    const std::vector<Object*> children = ArrangedChildren();
    for (const Object* child : children) {
        const float own = Controls(axis) ? SizeWish::Of(*child, axis).preferred : SizeAlong(*child, axis);
        size = isInLine ? size + own : std::max(size, own);
    }
    // Gaps lie between children, so three of them have two gaps. The check for an empty list keeps
    // the unsigned count from wrapping below 0.
    if (isInLine && !children.empty()) size += m_spacing * static_cast<float>(children.size() - 1);
    return size + GetPadding().Along(axis);
}

void LineLayout::ArrangeChildren(Axis axis) {
    const std::vector<Object*> children = ArrangedChildren();
    if (children.empty()) return;
    if (axis == m_direction) ArrangeInLine(children);
    else ArrangeAcross(children);
}

void LineLayout::ArrangeInLine(const std::vector<Object*>& children) {
    const Axis axis = m_direction;
    std::vector<SizeWish> wishes;
    wishes.reserve(children.size());
    SizeWish sum;
    for (const Object* child : children) {
        SizeWish wish;
        if (Controls(axis)) wish = SizeWish::Of(*child, axis);
        else wish.min = wish.preferred = SizeAlong(*child, axis);
        if (Expands(axis)) wish.flexible = std::max(wish.flexible, 1.0f);
        wishes.push_back(wish);
        sum.min += wish.min;
        sum.preferred += wish.preferred;
        sum.flexible += wish.flexible;
    }

    const float gaps = m_spacing * static_cast<float>(children.size() - 1);
    const float room = SizeAlong(GetObject(), axis) - GetPadding().Along(axis) - gaps;
    const float spare = room - sum.preferred;
    // Short of room, everybody gives up the same part of what lies above their minimum.
    const float givenUp = spare < 0 && sum.preferred > sum.min ? std::min(1.0f, -spare / (sum.preferred - sum.min)) : 0;
    float start = GetPadding().Before(axis);
    // Alignment moves the whole line only if nobody takes the spare room; otherwise the slots use
    // it up.
    if (spare > 0 && sum.flexible == 0) start += spare * AlignmentAlong(axis);
    for (std::size_t i = 0; i < children.size(); ++i) {
        const SizeWish& wish = wishes[i];
        // Say two children prefer 100 and 60, with minimums 40 and 60, in a room of 130. They are
        // 30 short and can give up 60, so givenUp is 0.5 and the slots become 70 and 60.
        float slot = Lerp(wish.preferred, wish.min, givenUp);
        // Shared by weight: 30 spare units with weights 1 and 2 add 10 and 20.
        if (spare > 0 && sum.flexible > 0) slot += spare * wish.flexible / sum.flexible;
        const float size = Controls(axis) ? slot : wish.preferred;
        // A slot may be larger than a child whose size isn't controlled; the child is then aligned
        // inside it.
        PlaceChild(*children[i], axis, start + (slot - size) * AlignmentAlong(axis), size);
        start += slot + m_spacing;
    }
}

void LineLayout::ArrangeAcross(const std::vector<Object*>& children) {
    const Axis axis = m_direction == Axis::X ? Axis::Y : Axis::X;
    const float room = SizeAlong(GetObject(), axis) - GetPadding().Along(axis);
    for (Object* child : children) {
        float size = SizeAlong(*child, axis);
        if (Controls(axis)) {
            const SizeWish wish = SizeWish::Of(*child, axis);
            const bool fills = Expands(axis) || wish.flexible > 0;
            // The minimum wins over the room, so a child may stick out. The spare room below is
            // then negative, and a centred child sticks out equally on both sides.
            size = std::max(wish.min, fills ? room : std::min(room, wish.preferred));
        }
        PlaceChild(*child, axis, GetPadding().Before(axis) + (room - size) * AlignmentAlong(axis), size);
    }
}

}  // namespace engine
