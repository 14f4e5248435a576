#pragma once

#include "engine/scene/layout.h"

namespace engine {

// Makes its object as large as its text, picture or layout prefers.
class SizeFitter : public Layout {
public:
    void FitOwnSize(Axis axis) override;

private:
    bool m_fitsWidth = false, m_fitsHeight = false;
    Vec2 m_largest;  // no larger than this; 0: no limit. Long texts wrap there
    DESCRIBE(SizeFitter, (Layout), m_fitsWidth, m_fitsHeight, m_largest)
};

// Keeps the shape of its object's rectangle.
class AspectFitter : public Layout {
public:
    // The latter two fill the parent: as much as fits into it, or as little as covers it.
    enum class Mode { WidthControlsHeight, HeightControlsWidth, FitInParent, CoverParent };
    DESCRIBE_NESTED_ENUM(Mode, WidthControlsHeight, HeightControlsWidth, FitInParent, CoverParent)

    void FitOwnSize(Axis axis) override;
    void ArrangeChildren(Axis axis) override;

private:
    float m_aspect = 1;
    Mode m_mode = Mode::WidthControlsHeight;
    DESCRIBE(AspectFitter, (Layout), m_aspect, m_mode)
};

}  // namespace engine
