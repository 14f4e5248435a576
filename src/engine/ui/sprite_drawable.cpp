/*
 * Gathers a sprite's colour settings into one brush; a dimmed drawable goes fully grey, whatever
 * greyscale was set.
 */
#include "engine/ui/sprite_drawable.h"

namespace engine {

Brush SpriteDrawable::MakeBrush(const Color& groupTint) const {
    Brush brush(m_color * groupTint);
    brush.isAdditive = m_additive;
    brush.greyscale = IsDimmed() ? 1 : m_greyscale;
    brush.tint = m_tint;
    brush.tintPower = m_tintPower;
    brush.blur = m_blur;
    return brush;
}

}  // namespace engine
