/*
 * Tests touches and measures things by the visible part of their sprites, which VisiblePart works
 * out in the renderer's own space. IsHit brings the point into that space, while VisibleBounds
 * brings the boxes out into the world and unites them.
 */
#include "world/view/world_entity_touch_area.h"

#include "engine/ui/sprite_renderer.h"

namespace Velmora {

REGISTER_COMPONENT(WorldEntityTouchArea);

namespace {

engine::Rect VisiblePart(const engine::SpriteRenderer& renderer) {
    const engine::Rect whole = renderer.LocalBounds();
    if (!renderer.GetSprite()) return whole;
    const engine::Rect& part = renderer.GetSprite()->visible;
    // The sprite's visible part is given in fractions of the whole: from x -100 with width 200, a
    // part at 0.25 with width 0.5 starts at -50 and is 100 wide.
    return {whole.x + part.x * whole.width, whole.y + part.y * whole.height, part.width * whole.width,
            part.height * whole.height};
}

engine::Rect Grown(const engine::Rect& rect, float margin) {
    const engine::Vec2 by{margin, margin};
    return engine::Rect::FromCorners(rect.Min() - by, rect.Max() + by);
}

}  // namespace

bool WorldEntityTouchArea::IsHit(engine::Vec2 worldPoint) const {
    // A named area replaces the pictures altogether. The margin is added in local units, so it
    // scales with the object.
    if (m_area) return Grown(*m_area, m_margin).Contains(GetObject().WorldToLocal(worldPoint));
    for (const auto* renderer : GetObject().GetAll<engine::SpriteRenderer>(false)) {
        const engine::Vec2 point = renderer->GetObject().WorldToLocal(worldPoint);
        if (renderer->GetSprite() && Grown(VisiblePart(*renderer), m_margin).Contains(point)) return true;
    }
    return false;
}

std::optional<engine::Rect> WorldEntityTouchArea::VisibleBounds(const engine::Object& object) {
    std::optional<engine::Rect> bounds;
    for (const auto* renderer : object.GetAll<engine::SpriteRenderer>()) {
        if (!renderer->GetSprite()) continue;
        const engine::Rect own = renderer->GetObject().ToWorld().BoundsOf(VisiblePart(*renderer));
        // The first box starts the union; starting from an empty one would draw the origin in.
        bounds = bounds ? bounds->United(own) : own;
    }
    return bounds;
}

}  // namespace Velmora
