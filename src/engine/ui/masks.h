#pragma once

#include "engine/graphics/picture_library.h"
#include "engine/scene/drawable.h"

namespace engine {

// Shows what lies below its object only inside the object's rectangle; touches outside pass by, too.
class RectMask : public Mask {
public:
    void Begin(Renderer& renderer) override;
    void End(Renderer& renderer) override;
    bool LetsThrough(Vec2 point) const override;
    DESCRIBE(RectMask, (Mask))
};

// Fades what lies below its object by the opacity of a sprite that is stretched over the object's rectangle.
// Read anew in every frame, so it follows its object wherever an animation moves it.
class SoftMask : public Mask {
public:
    void Begin(Renderer& renderer) override;
    void End(Renderer& renderer) override;
    bool LetsThrough(Vec2 point) const override;

private:
    SpriteRef m_sprite;
    bool m_showsOutside = false;  // the other way round: the sprite is a hole
    DESCRIBE(SoftMask, (Mask), m_sprite, m_showsOutside)
};

}  // namespace engine
