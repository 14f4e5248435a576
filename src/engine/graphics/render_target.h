#pragma once

#include <cstdint>
#include <memory>

#include "engine/graphics/sprite.h"

namespace engine {

// A picture that a camera draws into, to be shown like any other: a fading board, a snapshot, a mask.
class RenderTarget {
public:
    RenderTarget(int width, int height);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    Vec2 Size() const { return m_texture->Size(); }
    const std::shared_ptr<Texture>& GetTexture() const { return m_texture; }
    // The whole picture, one unit for a pixel.
    SpriteRef GetSprite() const { return Sprite::FromTexture(m_texture); }

    // What was drawn so far.
    Bitmap Read() const;

private:
    friend class Renderer;
    std::shared_ptr<Texture> m_texture;
    std::uint32_t m_framebuffer = 0;
};

}  // namespace engine
