/*
 * Draws a sprite around its object's origin, once or tiled over a given size, and works out the
 * area it covers. Hit tests and world bounds both start from LocalBounds, so that has to follow
 * the same pivot, flip and size rules as Draw.
 */
#include "engine/ui/sprite_renderer.h"

#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(SpriteRenderer);

Rect SpriteRenderer::LocalBounds() const {
    if (!m_sprite) return {};
    const Vec2 size = m_tiledSize == Vec2{} ? m_sprite->size : m_tiledSize;
    Vec2 pivot = m_sprite->pivot;
    // Flipping mirrors about the origin: at a width of 100, a pivot of 0.25 covers -25 to 75, and
    // flipped -75 to 25.
    if (m_flipX) pivot.x = 1 - pivot.x;
    if (m_flipY) pivot.y = 1 - pivot.y;
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

Rect SpriteRenderer::Bounds() const { return GetObject().ToWorld().BoundsOf(LocalBounds()); }

bool SpriteRenderer::IsHit(Vec2 point) const {
    const Rect bounds = LocalBounds();
    // The margin is added in local units, so it scales with the object.
    const Vec2 margin{TouchMargin(), TouchMargin()};
    return Rect::FromCorners(bounds.Min() - margin, bounds.Max() + margin).Contains(GetObject().WorldToLocal(point));
}

void SpriteRenderer::Draw(Renderer& renderer, const Color& tint) {
    const Brush brush = MakeBrush(tint);
    if (!m_sprite || brush.color.a <= 0) return;
    const Affine& place = GetObject().ToWorld();
    const bool isFlipped = m_flipX || m_flipY;
    // The mirror is applied before the object's own transform, so it turns about the pivot and not
    // about the world's origin.
    const Affine world = isFlipped ? place * Affine{m_flipX ? -1.0f : 1.0f, 0, 0, m_flipY ? -1.0f : 1.0f, 0, 0} : place;
    if (m_tiledSize == Vec2{}) return renderer.Draw(*m_sprite, world, brush);
    const Vec2 low = -(m_sprite->pivot * m_tiledSize);
    const Rect rect{low.x, low.y, m_tiledSize.x, m_tiledSize.y};
    renderer.DrawTiled(*m_sprite, rect, m_sprite->size, world, brush);
}

}  // namespace engine
