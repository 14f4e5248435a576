#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/math.h"
#include "engine/graphics/render_target.h"
#include "engine/graphics/sprite.h"

namespace engine {

class TextLayout;

// How a picture's colours reach the screen. A plain colour does where a brush is asked for.
struct Brush {
    Color color;              // multiplies the picture
    bool isAdditive = false;  // adds its light to what lies behind

    // Takes the colours away (1: all grey), then draws them towards the tint.
    float greyscale = 0;
    float tintPower = 0;
    Color tint;

    float blur = 0;  // radius in pixels of the picture, up to about 8

    Brush() = default;
    Brush(const Color& color_) : color(color_) {}
};

// From the left, from the bottom, or clockwise from the top.
enum class FillKind { Horizontal, Vertical, Radial };
DESCRIBE_ENUM(FillKind, Horizontal, Vertical, Radial)

// A corner of a free mesh; uv as fractions of the texture from its bottom left.
struct MeshPoint {
    Vec2 position;
    Vec2 uv;
    Color color;
};

struct RenderStatistics {
    int drawCalls = 0;
    int triangles = 0;
};

// Draws what it is given, later things over earlier ones, in as few calls as it can: a quad joins an earlier batch of
// its texture when nothing that it overlaps was drawn in between, so the picture is the same and order costs nothing.
class Renderer {
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // Clears the screen and the statistics.
    void BeginFrame(Vec2 screenSize, const Color& background = {0, 0, 0, 1});

    // What lies in `view` of the world fills the screen or the target until EndView. Views may be nested.
    // A target starts out with the background; the screen keeps what is there under a clear background.
    void BeginView(const Rect& view, RenderTarget* target = nullptr, const Color& background = Color::k_clear);
    void EndView();

    // In its own size around its pivot.
    void Draw(const Sprite& sprite, const Affine& world, const Brush& brush = {});
    // Stretched over a rectangle.
    void Draw(const Sprite& sprite, const Rect& rect, const Affine& world, const Brush& brush = {});
    // Stretched without its border; corners shrink when the rectangle is smaller than they are.
    void DrawSliced(const Sprite& sprite, const Rect& rect, const Affine& world, const Brush& brush = {},
                    bool hasCenter = true);
    // Repeated in tiles of the given size from the bottom left; the last ones are cut off.
    void DrawTiled(const Sprite& sprite, const Rect& rect, Vec2 tile, const Affine& world, const Brush& brush = {});
    // Only a part of it, for progress bars and clocks; `amount` goes from 0 to 1. Reversed starts at the other end.
    void DrawFilled(const Sprite& sprite, const Rect& rect, FillKind kind, float amount, const Affine& world,
                    const Brush& brush = {}, bool isReversed = false);
    // A plain coloured rectangle.
    void DrawRect(const Rect& rect, const Affine& world, const Color& color);
    // Triangles, three indices each. Without a texture they are plainly coloured.
    void DrawMesh(std::span<const MeshPoint> points, std::span<const std::uint16_t> indices,
                  const std::shared_ptr<Texture>& texture, const Affine& world, const Brush& brush = {});
    void DrawText(TextLayout& text, const Affine& world, const Color& color = Color::k_white);

    // Everything until PopClip shows only inside the rectangle, and inside those around it.
    // A turned rectangle clips by its upright bounds.
    void PushClip(const Rect& rect, const Affine& world);
    void PopClip();
    // Everything until PopMask takes its opacity from the sprite's, stretched over the rectangle, and is gone outside
    // it; or the other way round. The innermost mask counts.
    void PushMask(const Sprite& sprite, const Rect& rect, const Affine& world, bool showsOutside = false);
    void PopMask();

    // Lets somebody paint the next frame without drawing anything, and tells whether it is the one on the screen. Only
    // frames that went through here before they were drawn are known again.
    bool WouldRepeat(const std::function<void()>& paint);

    // What is on the screen, or a part of it in pixels from the bottom left.
    Bitmap ReadScreen();
    Bitmap ReadScreen(const Rect& pixels);

    // Of the frame so far.
    const RenderStatistics& Statistics() const;

private:
    void DrawFan(const Sprite& sprite, const Rect& rect, float amount, const Affine& world, const Brush& brush,
                 bool isReversed);

    class TextPainter;
    struct State;
    std::unique_ptr<State> m_state;
};

}  // namespace engine
