#pragma once

#include "engine/scene/layout.h"
#include "engine/ui/sprite_drawable.h"

namespace engine {

// A picture of the interface, in the rectangle of its object. Without a sprite it is a plain coloured rectangle;
// a clear one isn't seen, but can still take touches.
class Image : public SpriteDrawable, public IPreferredSize {
public:
    // Sliced keeps the corners of sprites that have a border, and stretches all others.
    enum class Mode { Sliced, Stretched, Tiled, Filled };
    DESCRIBE_NESTED_ENUM(Mode, Sliced, Stretched, Tiled, Filled)

    using SpriteDrawable::SetSprite;
    void SetSprite(SpriteRef sprite) override;
    // How much of a filled picture is there.
    float Amount() const { return m_amount; }
    void SetAmount(float amount) { m_amount = amount; }
    // Makes the object as large as the sprite.
    void TakeSpriteSize();

    using IPreferredSize::PreferredSize;
    float PreferredSize(Axis axis) const override;
    void Draw(Renderer& renderer, const Color& tint) override;

private:
    Rect PictureRect() const;

    Mode m_mode = Mode::Sliced;
    FillKind m_fill = FillKind::Horizontal;
    float m_amount = 1;
    bool m_fillsBackwards = false;
    bool m_keepsAspect = false;
    DESCRIBE(Image, (SpriteDrawable), m_mode, m_fill, m_amount, m_fillsBackwards, m_keepsAspect, TakeSpriteSize)
};

}  // namespace engine
