#pragma once

#include <array>
#include <cstdint>

#include "engine/base/math.h"

namespace engine {

// What a shader does beyond showing a picture; combined by adding.
enum ShaderFeature : std::uint8_t { k_plain = 0, k_text = 1, k_tint = 2, k_blur = 4, k_mask = 8, k_shaded = 16 };

// The values that a batch with a tint or blur is drawn with.
struct ShaderEffect {
    float greyscale = 0;
    Color tint;     // its opacity is the tint's power
    Vec2 blurStep;  // the blur's radius, as a fraction of the texture
    Rect limits;    // the part of the texture that the blur stays in
    bool operator==(const ShaderEffect&) const = default;
};

// A picture that covers the world where `toMask` takes its points to between 0, 0 and 1, 1.
struct ShaderMask {
    std::uint32_t texture = 0;
    Affine toMask;
    Rect uv;
    bool showsOutside = false;
    bool operator==(const ShaderMask&) const = default;
};

// Makes each combination of features into a program when it is first needed: most scenes use two or three,
// and the common ones stay free of what only a few pictures ask for.
class Shaders {
public:
    ~Shaders();
    // Makes it current, for a view of the world.
    void Use(std::uint8_t features, const Rect& view);
    void Set(const ShaderEffect& effect);
    void Set(const ShaderMask& mask);

private:
    struct Program {
        std::uint32_t handle = 0;
        int view, greyscale, tint, blurStep, limits, maskMatrix, maskOrigin, maskUv, maskOutside;
    };
    static Program Make(std::uint8_t features);

    std::array<Program, 32> m_programs;
    Program* m_current = nullptr;
};

}  // namespace engine
