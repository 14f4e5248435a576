#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

enum class Axis { X, Y };

// What can tell how large it would like to be: texts, pictures, layouts.
// Heights are asked for when the widths are settled, since a text that is wrapped grows with every line.
class IPreferredSize {
public:
    virtual ~IPreferredSize() = default;
    virtual float PreferredSize(Axis axis) const = 0;
    Vec2 PreferredSize() const { return {PreferredSize(Axis::X), PreferredSize(Axis::Y)}; }
};

// Base of components that decide about sizes and places: rows, columns, grids, fitters.
// Carried out again, before the frame is drawn, whenever something below asked for it with Object::MarkLayoutDirty.
// First all widths are settled, then all heights; each time from the innermost objects outwards for own sizes, and from
// the outermost inwards for children, so that one pass is enough.
class Layout : public Component {
public:
    // Gives the own object its size.
    virtual void FitOwnSize(Axis) {}
    // Gives the children their sizes and places.
    virtual void ArrangeChildren(Axis) {}

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnResized() override;

private:
    friend class Layouts;
    Vec2 m_arrangedSize{-1, -1};
    DESCRIBE(Layout, (Component))
};

// Finds out what has to be arranged.
class Layouts {
public:
    static void MarkDirty(Object& object);
    // For the main loop: arranges what changed, and tells components whose rectangle has a new size.
    static void Update();
    // Arranges the object and all below it now, for code that reads sizes in the same frame.
    static void ArrangeNow(Object& top);

private:
    static void FitOwnSizes(Object& top, Axis axis);
    static void ArrangeChildren(Object& top, Axis axis);
    static void TellResized(const Scene& scene);
};

}  // namespace engine
