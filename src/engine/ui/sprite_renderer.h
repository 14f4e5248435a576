#pragma once

#include "engine/ui/sprite_drawable.h"

namespace engine {

// A sprite in the world, in its own size around the object's place: board pieces, scenery, effects.
class SpriteRenderer : public SpriteDrawable {
public:
    void SetFlip(bool x, bool y) { m_flipX = x, m_flipY = y; }
    // Repeats the sprite over this size instead; 0: the sprite's own size.
    void SetTiledSize(Vec2 size) { m_tiledSize = size; }

    // What it covers, from the object's place and in the world.
    Rect LocalBounds() const;
    Rect Bounds() const;

    bool IsHit(Vec2 point) const override;
    void Draw(Renderer& renderer, const Color& tint) override;

private:
    bool m_flipX = false, m_flipY = false;
    Vec2 m_tiledSize;
    DESCRIBE(SpriteRenderer, (SpriteDrawable), m_flipX, m_flipY, m_tiledSize)
};

}  // namespace engine
