#pragma once

#include <memory>

#include "engine/graphics/render_target.h"
#include "engine/scene/drawable.h"

namespace engine {

// Shows a picture that is made while the game runs: one that was downloaded, or what another camera sees.
class RawImage : public Drawable {
public:
    void SetTexture(std::shared_ptr<Texture> texture);
    void SetTarget(std::shared_ptr<RenderTarget> target);
    void SetColor(const Color& color) { m_color = color; }

    void Draw(Renderer& renderer, const Color& tint) override;

private:
    std::shared_ptr<Texture> m_texture;
    std::shared_ptr<RenderTarget> m_target;  // kept alive as long as it is shown
    Sprite m_sprite;
    Color m_color;
    Rect m_part{0, 0, 1, 1};  // what is shown of the picture, as fractions from its bottom left
    DESCRIBE(RawImage, (Drawable), m_color, m_part)
};

}  // namespace engine
