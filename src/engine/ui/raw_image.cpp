/*
 * Draws a texture, or a chosen part of it, over the rectangle of its object. A render target is
 * shown through its texture and held along with it.
 */
#include "engine/ui/raw_image.h"

#include "engine/graphics/renderer.h"
#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(RawImage);

void RawImage::SetTexture(std::shared_ptr<Texture> texture) {
    m_target = nullptr;
    m_texture = std::move(texture);
    m_sprite.texture = m_texture;
}

void RawImage::SetTarget(std::shared_ptr<RenderTarget> target) {
    SetTexture(target ? target->GetTexture() : nullptr);
    // Must come after SetTexture, which clears the target.
    m_target = std::move(target);
}

void RawImage::Draw(Renderer& renderer, const Color& tint) {
    const Color color = m_color * tint;
    if (!m_texture || color.a <= 0) return;
    m_sprite.uv = m_part;
    // The sprite counts as large as the part that is shown: half the width of a texture 200 wide
    // gives 100.
    m_sprite.size = m_texture->Size() * m_part.Size();
    renderer.Draw(m_sprite, GetObject().LocalRect(), GetObject().ToWorld(), color);
}

}  // namespace engine
