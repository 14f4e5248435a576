/*
 * Makes sprites from a whole texture or from a rectangle of its pixels, turning pixels into
 * texture fractions and units.
 */
#include "engine/graphics/sprite.h"

namespace engine {

SpriteRef Sprite::FromTexture(std::shared_ptr<Texture> texture, float pixelsPerUnit) {
    const Vec2 size = texture->Size();
    return FromTexture(std::move(texture), {0, 0, size.x, size.y}, {0.5f, 0.5f}, pixelsPerUnit);
}

SpriteRef Sprite::FromTexture(std::shared_ptr<Texture> texture, const Rect& pixels, Vec2 pivot, float pixelsPerUnit,
                              const Border& border) {
    const Vec2 whole = texture->Size();
    auto sprite = std::make_shared<Sprite>();
    sprite->name = texture->Name();
    // Moved only after its size and name were read. Pixels 64 to 128 of a texture 256 wide become
    // 0.25 to 0.5, and 2 units at 32 pixels per unit.
    sprite->texture = std::move(texture);
    sprite->uv = Rect::FromCorners(pixels.Min() / whole, pixels.Max() / whole);
    sprite->size = pixels.Size() / pixelsPerUnit;
    sprite->pivot = pivot;
    sprite->border = border;
    return sprite;
}

}  // namespace engine
