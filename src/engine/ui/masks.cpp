/*
 * Limits drawing and touches to an area that follows an object. Begin pushes the shape onto the
 * renderer and End pops it, so the two must be paired and properly nested. Touches are tested
 * against the rectangle alone, in the object's own space.
 */
#include "engine/ui/masks.h"

#include "engine/graphics/renderer.h"
#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(RectMask);
REGISTER_COMPONENT(SoftMask);

void RectMask::Begin(Renderer& renderer) { renderer.PushClip(GetObject().LocalRect(), GetObject().ToWorld()); }
void RectMask::End(Renderer& renderer) { renderer.PopClip(); }
bool RectMask::LetsThrough(Vec2 point) const {
    return GetObject().LocalRect().Contains(GetObject().WorldToLocal(point));
}

// Without a sprite the rectangle itself is the mask, so that Begin and End always match.
void SoftMask::Begin(Renderer& renderer) {
    const SpriteRef& shape = m_sprite ? m_sprite : PictureLibrary::Find("ui/dim_white");
    renderer.PushMask(*shape, GetObject().LocalRect(), GetObject().ToWorld(), m_showsOutside);
}
void SoftMask::End(Renderer& renderer) { renderer.PopMask(); }
bool SoftMask::LetsThrough(Vec2 point) const {
    // The comparison flips the answer for a hole: a point inside then gives true != true, so the
    // touch is refused.
    return GetObject().LocalRect().Contains(GetObject().WorldToLocal(point)) != m_showsOutside;
}

}  // namespace engine
