#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace Velmora::UI {

// Keeps a group of parts in the middle of its own rectangle, whichever of them are there: a popup alone, or with a
// panel beside it. Every part that counts carries such a component, too, and may have a group of its own.
class UIAlignmentController : public engine::Component {
public:
    enum class Alignment { Centered, None /* only measures */ };
    DESCRIBE_NESTED_ENUM(Alignment, Centered, None)
    enum class AlignmentType { X, Y, XY };
    DESCRIBE_NESTED_ENUM(AlignmentType, X, Y, XY)
    using Controllers = std::vector<UIAlignmentController*>;

    void AlignAllActiveChildUIComponents();
    void AlignSpecifiedUIComponents(const Controllers& children);
    // What the parts covered together before they were moved, in the world.
    const engine::Rect& Bounds() const { return m_bounds; }

protected:
    void OnStart() override;

private:
    Controllers FindActiveChildren() const;
    void Process(const Controllers& children);

    Alignment m_alignChildren = Alignment::Centered;
    AlignmentType m_alignmentType = AlignmentType::X;
    bool m_calculateOnAwake = false;
    engine::Rect m_bounds;
    DESCRIBE(UIAlignmentController, (engine::Component), m_alignChildren, m_alignmentType, m_calculateOnAwake,
             AlignAllActiveChildUIComponents)
};

}  // namespace Velmora::UI
