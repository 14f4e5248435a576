#pragma once

#include <memory>
#include <string>

#include "engine/base/math.h"
#include "engine/graphics/texture.h"

namespace engine {

// Widths of the parts of a nine-slice that keep their size, in units.
struct Border {
    float left = 0, bottom = 0, right = 0, top = 0;

    bool IsEmpty() const { return left == 0 && bottom == 0 && right == 0 && top == 0; }
};

// A part of a texture with a size in the world.
struct Sprite {
    std::string name;  // "FOLDER/NAME" for those of the picture library
    std::shared_ptr<Texture> texture;
    Rect uv{0, 0, 1, 1};       // as fractions of the texture, from its bottom left
    Rect visible{0, 0, 1, 1};  // the part that isn't clear, as fractions of the sprite; the rest need not be drawn
    Vec2 size;                 // in units
    Vec2 pivot{0.5f, 0.5f};    // the point that lies on the object's position, as a fraction of the size
    Border border;

    // The whole texture, or `pixels` of it counted from its bottom left.
    static std::shared_ptr<const Sprite> FromTexture(std::shared_ptr<Texture> texture, float pixelsPerUnit = 1);
    static std::shared_ptr<const Sprite> FromTexture(std::shared_ptr<Texture> texture, const Rect& pixels,
                                                     Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 1,
                                                     const Border& border = {});

    // The place it takes around the object's position.
    Rect Bounds() const { return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y}; }
};

using SpriteRef = std::shared_ptr<const Sprite>;

}  // namespace engine
