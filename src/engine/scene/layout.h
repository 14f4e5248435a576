#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

// What can tell how large it would like to be: texts, pictures, layouts.
class IPreferredSize {
public:
    virtual ~IPreferredSize() = default;
    virtual Vec2 PreferredSize() const = 0;
};

// Base of components that arrange the children of their object: rows, columns, grids.
// Arranged again, before the frame is drawn, whenever something below asked for it with Object::MarkLayoutDirty.
class Layout : public Component, public IPreferredSize {
public:
    // Places the children; layouts further below follow by themselves.
    virtual void Arrange() = 0;

protected:
    void OnEnabled() override;
    void OnResized() override;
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
};

}  // namespace engine
