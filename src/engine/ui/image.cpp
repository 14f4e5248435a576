/*
 * Draws a sprite, or a plain coloured rectangle without one, and offers the sprite's size to
 * layouts as the preferred size.
 */
#include "engine/ui/image.h"

#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(Image);

void Image::SetSprite(SpriteRef sprite) {
    if (m_sprite == sprite) return;
    m_sprite = std::move(sprite);
    // PreferredSize follows the sprite, so the layout has to be worked out again.
    GetObject().MarkLayoutDirty();
}

void Image::TakeSpriteSize() {
    if (m_sprite) GetObject().SetSize(m_sprite->size);
}

float Image::PreferredSize(Axis axis) const {
    if (!m_sprite) return 0;
    return axis == Axis::X ? m_sprite->size.x : m_sprite->size.y;
}

// The object's rectangle, or the largest part of it with the sprite's shape.
Rect Image::PictureRect() const {
    const Rect rect = GetObject().LocalRect();
    // A sprite without width or height would mean a division by zero below.
    if (!m_keepsAspect || !m_sprite || m_sprite->size.x <= 0 || m_sprite->size.y <= 0) return rect;
    // A 50 by 50 sprite in 200 by 100 scales by min(4, 2) = 2 and becomes 100 by 100, centred.
    const Vec2 size = m_sprite->size * std::min(rect.width / m_sprite->size.x, rect.height / m_sprite->size.y);
    const Vec2 low = rect.Center() - size / 2;
    return {low.x, low.y, size.x, size.y};
}

void Image::Draw(Renderer& renderer, const Color& tint) {
    const Brush brush = MakeBrush(tint);
    const Rect rect = PictureRect();
    if (brush.color.a <= 0 || rect.width <= 0 || rect.height <= 0) return;
    const Affine& world = GetObject().ToWorld();
    // Must precede the switch, whose cases read the sprite.
    if (!m_sprite) return renderer.DrawRect(rect, world, brush.color);
    switch (m_mode) {
        case Mode::Tiled: return renderer.DrawTiled(*m_sprite, rect, m_sprite->size, world, brush);
        case Mode::Filled:
            return renderer.DrawFilled(*m_sprite, rect, m_fill, m_amount, world, brush, m_fillsBackwards);
        case Mode::Sliced:
            if (!m_sprite->border.IsEmpty()) return renderer.DrawSliced(*m_sprite, rect, world, brush);
            // Without a border there is nothing to slice, so the sprite is drawn like a stretched
            // one.
            break;
        case Mode::Stretched: break;
    }
    renderer.Draw(*m_sprite, rect, world, brush);
}

}  // namespace engine
