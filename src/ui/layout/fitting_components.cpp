/*
 * Sizes or scales an object by its children, another part or its own text. Each ForceUpdate
 * measures and hands the result to SetSize, apart from ScaleToRectTransform, which sets a scale.
 * Where the other part or the label is missing, the object stays as it is.
 */
#include "ui/layout/fitting_components.h"

#include <algorithm>

#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"

namespace Velmora::UI {

REGISTER_COMPONENT(ScaleWithChildren);
REGISTER_COMPONENT(ScaleWithFriend);
REGISTER_COMPONENT(ScaleWithTextMono);
REGISTER_COMPONENT(ScaleToRectTransform);

namespace {

// An axis that is switched off keeps its current length.
void SetSize(engine::Object& object, engine::Vec2 size, bool horizontal, bool vertical) {
    const engine::Vec2 current = object.Size();
    object.SetSize({horizontal ? size.x : current.x, vertical ? size.y : current.y});
}

engine::Vec2 AtLeast(engine::Vec2 size, engine::Vec2 minimum) {
    return {std::max(size.x, minimum.x), std::max(size.y, minimum.y)};
}

}  // namespace

void ScaleWithChildren::Update() {
    // Only the number is compared: a child that is resized or switched off goes unnoticed until
    // someone calls ForceUpdate.
    if (GetObject().Children().size() != m_numberChildren) ForceUpdate();
}

void ScaleWithChildren::ForceUpdate() {
    m_numberChildren = GetObject().Children().size();
    engine::Vec2 sum;
    for (const engine::Object* child : GetObject().Children()) {
        if (includeInactive || child->IsActiveInTree()) sum += child->Size();
    }
    engine::Vec2 offsets;
    if (const auto* group = Get<engine::LayoutGroup>()) {
        offsets = {group->GetPadding().Along(engine::Axis::X), group->GetPadding().Along(engine::Axis::Y)};
    }
    // Children 100 and 50 wide with offsets of 20 and padding of 10 make 180 at a multiplier of 1;
    // a minimum of 200 would win. The multiplier leaves offsets and padding alone.
    SetSize(GetObject(), AtLeast(sum * scaleMultiplier + offsets + padding, minimum), scaleHorizontal, scaleVertical);
}

void ScaleWithFriend::ForceUpdate() {
    if (!friendTransform) return;
    SetSize(GetObject(), AtLeast(friendTransform->Size() * m_scaleMultiplier + m_padding, m_minimum), scaleHorizontal,
            scaleVertical);
}

void ScaleWithTextMono::ForceUpdate() {
    if (const auto* label = Get<engine::Label>())
        SetSize(GetObject(), label->PreferredSize() * scaleMultiplier, scaleHorizontal, scaleVertical);
}

// The friend's size becomes the scale itself: 200 by 100 gives a scale of 200 and 100.
void ScaleToRectTransform::ForceUpdate() {
    if (m_friendTransform) GetObject().SetScale(m_friendTransform->Size());
}

}  // namespace Velmora::UI
