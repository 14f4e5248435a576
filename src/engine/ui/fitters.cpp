/*
 * Two layouts that set the size of their own object: one takes over the preferred size, the other
 * derives one side from the other, or both from the parent.
 */
#include "engine/ui/fitters.h"

#include "engine/scene/object.h"
#include "engine/ui/layout_element.h"

namespace engine {

REGISTER_COMPONENT(SizeFitter);
REGISTER_COMPONENT(AspectFitter);

void SizeFitter::FitOwnSize(Axis axis) {
    const bool isWidth = axis == Axis::X;
    if (!(isWidth ? m_fitsWidth : m_fitsHeight)) return;
    Object& object = GetObject();
    float wanted = SizeWish::Of(object, axis).preferred;
    const float largest = isWidth ? m_largest.x : m_largest.y;
    if (largest > 0) wanted = std::min(wanted, largest);
    Vec2 size = object.Size();
    float& own = isWidth ? size.x : size.y;
    if (own == wanted) return;
    own = wanted;
    object.SetSize(size);
}

void AspectFitter::FitOwnSize(Axis axis) {
    Object& object = GetObject();
    Vec2 size = object.Size();
    // The aspect is width over height: a width of 300 at 1.5 gives a height of 200.
    if (m_mode == Mode::WidthControlsHeight && axis == Axis::Y) size.y = size.x / m_aspect;
    else if (m_mode == Mode::HeightControlsWidth && axis == Axis::X) size.x = size.y * m_aspect;
    else return;
    if (size != object.Size()) object.SetSize(size);
}

// The parent's size is settled by the time its children are arranged.
void AspectFitter::ArrangeChildren(Axis) {
    Object& object = GetObject();
    if (!object.Parent() || m_mode == Mode::WidthControlsHeight || m_mode == Mode::HeightControlsWidth) return;
    const Vec2 room = object.Parent()->Size();
    // In a room of 400 by 200 with aspect 1, 400 < 200 is false: fitting takes the height and
    // gives 200 by 200, covering takes the width and gives 400 by 400.
    const bool takesWidth = (room.x < room.y * m_aspect) == (m_mode == Mode::FitInParent);
    const Vec2 size = takesWidth ? Vec2{room.x, room.x / m_aspect} : Vec2{room.y * m_aspect, room.y};
    if (size != object.Size()) object.SetSize(size);
}

}  // namespace engine
