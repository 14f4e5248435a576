#pragma once

#include "engine/scene/layout.h"

namespace engine {

// Tells the layout around an object how large it should be, where its own picture or text would say something else.
// Values below 0 say nothing.
class LayoutElement : public Component {
public:
    void SetPreferred(Vec2 size);
    // Layouts leave the object where it is.
    bool IsIgnored() const { return m_ignoresLayout; }

protected:
    void OnEnabled() override { GetObject().MarkLayoutDirty(); }
    void OnDisabled() override { GetObject().MarkLayoutDirty(); }

private:
    friend struct SizeWish;
    float m_minWidth = -1, m_minHeight = -1;
    float m_preferredWidth = -1, m_preferredHeight = -1;
    float m_flexibleWidth = -1, m_flexibleHeight = -1;
    bool m_ignoresLayout = false;
    DESCRIBE(LayoutElement, (Component), m_minWidth, m_minHeight, m_preferredWidth, m_preferredHeight, m_flexibleWidth,
             m_flexibleHeight, m_ignoresLayout)
};

// What an object asks of the layout around it, along one axis.
struct SizeWish {
    float min = 0;
    float preferred = 0;
    float flexible = 0;

    // From its LayoutElement, else the largest of what its texts, pictures and layouts prefer.
    static SizeWish Of(const Object& object, Axis axis);
};

}  // namespace engine
