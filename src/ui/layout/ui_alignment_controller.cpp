/*
 * Moves a group of parts so that the middle of what they cover together meets the middle of the
 * owner's rectangle. The parts come from the caller or from a search for enabled controllers, and
 * both ways end in Process. Inner groups are moved before the rectangles are united, and the
 * united rectangle stays in m_bounds.
 */
#include "ui/layout/ui_alignment_controller.h"

#include <algorithm>

namespace Velmora::UI {

REGISTER_COMPONENT(UIAlignmentController);

void UIAlignmentController::OnStart() {
    if (m_calculateOnAwake) AlignAllActiveChildUIComponents();
}

void UIAlignmentController::AlignAllActiveChildUIComponents() { Process(FindActiveChildren()); }
void UIAlignmentController::AlignSpecifiedUIComponents(const Controllers& children) { Process(children); }

UIAlignmentController::Controllers UIAlignmentController::FindActiveChildren() const {
    Controllers found = GetObject().GetAll<UIAlignmentController>(false);
    std::erase_if(found, [this](const UIAlignmentController* child) { return child == this || !child->IsEnabled(); });
    return found;
}

void UIAlignmentController::Process(const Controllers& children) {
    // With no parts, the bounds of the last run stay.
    if (children.empty()) return;
    // Inner groups first, since they change what there is to be centred.
    for (UIAlignmentController* child : children) child->AlignAllActiveChildUIComponents();

    m_bounds = children.front()->GetObject().WorldBounds();
    for (const UIAlignmentController* child : children) m_bounds = m_bounds.United(child->GetObject().WorldBounds());
    if (m_alignChildren == Alignment::None) return;

    // Parts from 100 to 300 and from 300 to 700 have their middle at 400; with the owner's at 0,
    // they go by -400 and keep their distances.
    engine::Vec2 way = GetObject().WorldBounds().Center() - m_bounds.Center();
    if (m_alignmentType == AlignmentType::X) way.y = 0;
    if (m_alignmentType == AlignmentType::Y) way.x = 0;
    for (const UIAlignmentController* child : children) {
        // What lies in another part goes along with it.
        if (std::ranges::any_of(children,
                                [child](auto* other) { return child->GetObject().IsBelow(other->GetObject()); }))
            continue;
        child->GetObject().SetWorldPosition(child->GetObject().WorldPosition() + engine::Vec3(way));
    }
}

}  // namespace Velmora::UI
