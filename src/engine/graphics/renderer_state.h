#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include <GLES3/gl3.h>

#include "engine/graphics/batcher.h"
#include "engine/graphics/renderer.h"

namespace engine {

inline std::uint32_t Premultiplied(const Color& color, bool isAdditive = false) {
    return Color{color.r * color.a, color.g * color.a, color.b * color.a, isAdditive ? 0 : color.a}.Packed();
}

inline Rect BoundsOf(const Vec2 (&corners)[4]) {
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [low, high] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, low, right - left, high - low};
}

// What a renderer knows between two calls. Texts are drawn through it in a file of their own.
struct Renderer::State {
    struct Clip {
        Rect world;
        PixelRect pixels;
    };
    // Blurring and tinting takes as long as drawing a picture a dozen times. Those that keep their look, such as what
    // lies behind a board, or the shadows of things, get it once; half the size is enough for them.
    struct SoftCopy {
        std::shared_ptr<Texture> source;
        std::uint32_t sourceHandle;  // another one when it was read anew
        Rect part;
        float blur, greyscale, tintPower;
        Color tint;
        std::unique_ptr<RenderTarget> target = nullptr;  // none in the first frame: the look may be changing
        SpriteRef sprite = nullptr;
        bool isUsed = true;  // in this frame
        int framesWaited = 0;

        bool IsOf(const Sprite& other, std::uint32_t handle, const Brush& brush) const {
            return source == other.texture && sourceHandle == handle && part == other.uv && blur == brush.blur &&
                   greyscale == brush.greyscale && tintPower == brush.tintPower && tint == brush.tint;
        }
    };
    struct View {
        Rect world;
        std::uint32_t framebuffer;
        Vec2 size;  // in pixels
        std::vector<Clip> clips;
        std::vector<ShaderMask> masks;
    };

    Batcher batcher;
    Shaders shaders;
    Vec2 screen{1920, 1080};
    std::vector<View> views;  // kept with their memory; the first `depth` are open
    std::size_t depth = 0;
    std::shared_ptr<Texture> white;
    std::shared_ptr<Texture> clear;  // for pictures that are still blank
    std::vector<SoftCopy> softCopies;
    RenderStatistics statistics;
    // While a frame is only compared with the last one, what would be drawn goes into a sum.
    bool isOnlyCompared = false;
    std::uint64_t sum = 0;
    std::optional<std::uint64_t> sumOnScreen, nextSum;

    template <class T>
    void Count(const T& value) {
        sum = SumOf(sum, &value, sizeof value);
    }
    View& Now() { return views[depth - 1]; }

    void Flush() {
        if (depth == 0) return;
        if (isOnlyCompared) {
            sum = batcher.Discard(sum);
            return;
        }
        statistics.triangles += static_cast<int>(batcher.QuadCount()) * 2;
        statistics.drawCalls += batcher.Flush(shaders);
    }

    // Begins, or goes on after an inner view.
    void Enter() {
        const View& view = Now();
        if (!isOnlyCompared) {
            glBindFramebuffer(GL_FRAMEBUFFER, view.framebuffer);
            glViewport(0, 0, static_cast<int>(view.size.x), static_cast<int>(view.size.y));
        }
        batcher.Begin(view.world);
    }

    BatchLook LookOf(Texture& texture, const Brush& brush, const Rect& uv) {
        const std::uint32_t handle = texture.Handle();
        BatchLook look{handle ? handle : clear->Handle(), k_plain, -1, -1, Now().clips.back().pixels};
        if (!Now().masks.empty()) {
            look.mask = batcher.AddMask(Now().masks.back());
            look.features |= k_mask;
        }
        if (brush.greyscale <= 0 && brush.tintPower <= 0 && brush.blur <= 0) return look;
        ShaderEffect effect;
        if (brush.greyscale > 0 || brush.tintPower > 0) {
            look.features |= k_tint;
            effect.greyscale = brush.greyscale;
            effect.tint = brush.tint.WithAlpha(brush.tintPower);
        }
        if (brush.blur > 0) {
            look.features |= k_blur;
            const Vec2 pixel = Vec2{1, 1} / texture.Size();
            effect.blurStep = pixel * brush.blur;
            effect.limits = Rect::FromCorners(uv.Min() + pixel * 0.5f, uv.Max() - pixel * 0.5f);
        }
        look.effect = batcher.AddEffect(effect);
        return look;
    }

    // None for pictures that are coloured or new on the screen.
    SpriteRef FindSoftCopy(Renderer& renderer, const Sprite& sprite, const Brush& brush);
    void DropUnusedSoftCopies() {
        std::erase_if(softCopies, [](SoftCopy& copy) { return !std::exchange(copy.isUsed, false); });
    }

    bool IsSeen(const Rect& bounds) { return Now().clips.back().world.Overlaps(bounds); }

    void AddQuad(const BatchLook& look, const Rect& rect, const Rect& uv, const Affine& world, std::uint32_t color) {
        const Vec2 corners[4] = {world.Point(rect.Min()), world.Point({rect.x, rect.y + rect.height}),
                                 world.Point(rect.Max()), world.Point({rect.x + rect.width, rect.y})};
        const Rect bounds = BoundsOf(corners);
        if (!IsSeen(bounds)) return;
        Vertex* to = batcher.Add(look, bounds);
        const Vec2 high = uv.Max();
        to[0] = {corners[0], uv.Min(), color, 0, 0};
        to[1] = {corners[1], {uv.x, high.y}, color, 0, 0};
        to[2] = {corners[2], high, color, 0, 0};
        to[3] = {corners[3], {high.x, uv.y}, color, 0, 0};
    }
};

}  // namespace engine
