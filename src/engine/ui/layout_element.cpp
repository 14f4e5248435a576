/*
 * Gathers what one object wants along one axis, so that layouts can share out their room. The
 * numbers of an enabled LayoutElement come first; where it gives no preferred size, the object's
 * enabled components are asked and the largest answer counts. An object with neither wishes for 0.
 */
#include "engine/ui/layout_element.h"

#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(LayoutElement);

void LayoutElement::SetPreferred(Vec2 size) {
    m_preferredWidth = size.x;
    m_preferredHeight = size.y;
    GetObject().MarkLayoutDirty();
}

SizeWish SizeWish::Of(const Object& object, Axis axis) {
    SizeWish wish;
    const LayoutElement* element = object.Get<LayoutElement>();
    if (element && !element->IsEnabled()) element = nullptr;
    const bool isWidth = axis == Axis::X;
    const float preferred = !element ? -1 : isWidth ? element->m_preferredWidth : element->m_preferredHeight;
    if (element) {
        wish.min = std::max(0.0f, isWidth ? element->m_minWidth : element->m_minHeight);
        wish.flexible = std::max(0.0f, isWidth ? element->m_flexibleWidth : element->m_flexibleHeight);
    }
    // 0 is a real wish and keeps the components from being asked; a negative number leaves the
    // answer to them.
    if (preferred >= 0) {
        wish.preferred = preferred;
    } else {
        for (const Component* component : object.Components()) {
            const auto* sized = component->IsEnabled() ? dynamic_cast<const IPreferredSize*>(component) : nullptr;
            if (sized) wish.preferred = std::max(wish.preferred, sized->PreferredSize(axis));
        }
    }
    // Keeps preferred at or above min, so that shrinking from one towards the other can't make an
    // object larger.
    wish.preferred = std::max(wish.preferred, wish.min);
    return wish;
}

}  // namespace engine
