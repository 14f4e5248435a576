#pragma once

#include "engine/graphics/picture_library.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/drawable.h"

namespace engine {

// Base of everything that shows a sprite: which one, and how its colours reach the screen.
class SpriteDrawable : public Drawable {
public:
    const SpriteRef& GetSprite() const { return m_sprite; }
    virtual void SetSprite(SpriteRef sprite) { m_sprite = std::move(sprite); }
    void SetSprite(std::string_view name) { SetSprite(PictureLibrary::Find(name)); }
    const Color& GetColor() const { return m_color; }
    void SetColor(const Color& color) { m_color = color; }
    void SetAlpha(float alpha) { m_color.a = alpha; }
    void SetAdditive(bool isAdditive) { m_additive = isAdditive; }
    // 1: no colours are left.
    void SetGreyscale(float greyscale) { m_greyscale = greyscale; }
    // Draws the colours towards another one, as far as `power` says.
    void SetTint(const Color& tint, float power) { m_tint = tint, m_tintPower = power; }

protected:
    Brush MakeBrush(const Color& groupTint) const;

    SpriteRef m_sprite;

private:
    Color m_color;
    bool m_additive = false;
    float m_greyscale = 0;
    Color m_tint;
    float m_tintPower = 0;
    float m_blur = 0;
    DESCRIBE(SpriteDrawable, (Drawable), m_sprite, m_color, m_additive, m_greyscale, m_tint, m_tintPower, m_blur)
};

}  // namespace engine
