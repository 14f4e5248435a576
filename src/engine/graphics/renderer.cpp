/*
 * Turns sprites, rectangles and meshes into quads that the state gathers in batches, and flushes
 * them whenever the view changes. A frame starts with BeginFrame, followed by pairs of BeginView
 * and EndView that may be nested; clips and masks are pushed and popped within a view. WouldRepeat
 * runs the same painting in a mode that builds a sum instead of touching the screen, and compares
 * it with the sum of the frame that is shown.
 */
#include "engine/graphics/renderer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <GLES3/gl3.h>

#include "engine/graphics/read_pixels.h"
#include "engine/graphics/renderer_state.h"

namespace engine {

static constexpr Rect k_whole{0, 0, 1, 1};

// The same part of `uv` that `part` is of `whole`.
static Rect PartOf(const Rect& uv, const Rect& whole, const Rect& part) {
    // With uv from 0.5 to 1, a whole from 0 to 100 and a part from 25 to 75, the scale is 0.005
    // and the result starts at 0.625 with a width of 0.25.
    const Vec2 scale = uv.Size() / whole.Size();
    return {uv.x + (part.x - whole.x) * scale.x, uv.y + (part.y - whole.y) * scale.y, part.width * scale.x,
            part.height * scale.y};
}

Renderer::Renderer() : m_state(std::make_unique<State>()) {
    // No power of two, like all other pictures: some drivers would make each shader once more for those.
    constexpr int k_size = 3;
    const auto plain = [](std::uint8_t value) {
        return Bitmap{k_size, k_size, std::vector<std::uint8_t>(k_size * k_size * 4, value)};
    };
    m_state->white = Texture::FromBitmap(plain(255), "white");
    m_state->clear = Texture::FromBitmap(plain(0), "clear");
}

Renderer::~Renderer() = default;

const RenderStatistics& Renderer::Statistics() const { return m_state->statistics; }

void Renderer::BeginFrame(Vec2 screenSize, const Color& background) {
    m_state->screen = screenSize;
    m_state->statistics = {};
    m_state->sum = 0;
    // Size and background go into the sum, so that a change of either alone tells two frames
    // apart. Returning here keeps the sums of the real frames and the soft copies as they are.
    if (m_state->isOnlyCompared) return m_state->Count(screenSize), m_state->Count(background);
    // WouldRepeat left the sum of the frame that is now drawn for real. Taking it out means it
    // counts once: without a new comparison the value is empty, and an empty one equals no sum.
    m_state->sumOnScreen = std::exchange(m_state->nextSum, std::nullopt);
    m_state->DropUnusedSoftCopies();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glClearColor(background.r, background.g, background.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::BeginView(const Rect& view, RenderTarget* target, const Color& background) {
    State& state = *m_state;
    // What was gathered so far belongs to the view before, so it has to go out before the
    // framebuffer changes.
    state.Flush();
    // Views stay in the vector after EndView and are used again, with the memory of their lists;
    // depth tells how many are open. This is why masks and clips are cleared below.
    if (state.depth == state.views.size()) state.views.emplace_back();
    State::View& now = state.views[state.depth++];
    now.world = view;
    now.framebuffer = target ? target->m_framebuffer : 0;
    now.size = target ? target->Size() : state.screen;
    now.masks.clear();
    now.clips.clear();
    // The view itself is the first clip, which gives PushClip something to intersect with. Each
    // PopClip must therefore match a push.
    now.clips.push_back({view, {0, 0, static_cast<int>(now.size.x), static_cast<int>(now.size.y)}});
    state.Enter();
    if (state.isOnlyCompared) {
        state.Count(view);
        state.Count(background);
    } else if (target || background.a >= 1) {
        // Colours are multiplied by alpha, as everything drawn is premultiplied. A target is
        // cleared whatever the alpha, while on the screen a background that is partly clear is
        // drawn over what is there.
        glClearColor(background.r * background.a, background.g * background.a, background.b * background.a,
                     background.a);
        glClear(GL_COLOR_BUFFER_BIT);
    } else if (background.a > 0) {
        DrawRect(view, {}, background);
    }
}

void Renderer::EndView() {
    // Flushed while the view is still the current one. Then the view around it is entered again,
    // or the screen is bound after the last.
    m_state->Flush();
    if (--m_state->depth > 0) m_state->Enter();
    else if (!m_state->isOnlyCompared) glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Renderer::Draw(const Sprite& sprite, const Affine& world, const Brush& brush) {
    Draw(sprite, sprite.Bounds(), world, brush);
}

// Draws a blurred look once into a target of half the size, which then stands in for it. Null
// means that the caller has to draw the look in full this time. The first call only notes the
// look, and later ones count up until a copy pays. While comparing, nothing is noted, counted or
// made, but a copy that exists is still found and marked as used.
SpriteRef Renderer::State::FindSoftCopy(Renderer& renderer, const Sprite& sprite, const Brush& brush) {
    constexpr float k_large = 512 * 512;
    constexpr int k_patience = 60;  // frames; what flies past is gone before a copy pays
    const Vec2 size = sprite.texture->Size() * sprite.uv.Size();
    // The copy is made in white and drawn with the alpha of the brush later, so looks that differ
    // in alpha alone share it. Other colours go without one.
    if (brush.color.WithAlpha(1) != Color::k_white) return nullptr;
    const std::uint32_t handle = sprite.texture->Handle();
    // OpenGL uses 0 for no texture, so there is nothing to copy from.
    if (handle == 0) return nullptr;
    const auto copy =
        std::ranges::find_if(softCopies, [&](const SoftCopy& known) { return known.IsOf(sprite, handle, brush); });
    if (copy == softCopies.end()) {
        if (!isOnlyCompared)
            softCopies.push_back(
                {sprite.texture, handle, sprite.uv, brush.blur, brush.greyscale, brush.tintPower, brush.tint});
        return nullptr;
    }
    copy->isUsed = true;
    if (copy->target || isOnlyCompared) return copy->sprite;
    // From 262144 pixels on, such as 512 by 512, the wait is skipped and the copy is made at the
    // second call.
    if (size.x * size.y < k_large && ++copy->framesWaited < k_patience) return nullptr;
    // A side of one pixel would become 0, and a target needs at least 1.
    const auto half = [](float pixels) { return std::max(static_cast<int>(pixels / 2), 1); };
    copy->target = std::make_unique<RenderTarget>(half(size.x), half(size.y));
    copy->sprite = copy->target->GetSprite();
    Brush look = brush;
    look.color = Color::k_white;
    // This may happen in the middle of another view: BeginView flushes that one, and EndView
    // enters it again.
    renderer.BeginView(k_whole, copy->target.get());
    // Not by way of Draw, which would find this very copy and draw the target into itself. The
    // whole uv is taken, since the blur needs the clear margin.
    AddQuad(LookOf(*sprite.texture, look, sprite.uv), k_whole, sprite.uv, {}, Premultiplied(Color::k_white));
    renderer.EndView();
    return copy->sprite;
}

void Renderer::Draw(const Sprite& sprite, const Rect& rect, const Affine& world, const Brush& brush) {
    if (const SpriteRef soft = brush.blur > 0 ? m_state->FindSoftCopy(*this, sprite, brush) : nullptr) {
        // Blur, greyscale and tint are already in the copy, so only the colour and the additive
        // flag are passed on.
        Brush plain(brush.color);
        plain.isAdditive = brush.isAdditive;
        return Draw(*soft, rect, world, plain);
    }
    // A blurred picture spreads into its clear margin.
    const Rect& part = brush.blur > 0 ? k_whole : sprite.visible;
    // Rectangle and uv are cut by the same fractions, so the picture doesn't shift. A visible part
    // from 0.25 to 0.75 of a rectangle 200 wide fills 50 to 150.
    m_state->AddQuad(m_state->LookOf(*sprite.texture, brush, sprite.uv), PartOf(rect, k_whole, part),
                     PartOf(sprite.uv, k_whole, part), world, Premultiplied(brush.color, brush.isAdditive));
}

void Renderer::DrawSliced(const Sprite& sprite, const Rect& rect, const Affine& world, const Brush& brush,
                          bool hasCenter) {
    if (sprite.border.IsEmpty()) return Draw(sprite, rect, world, brush);
    const Border& border = sprite.border;
    // Borders that don't fit are shrunk together: 30 and 30 in a width of 40 become 20 each, and
    // nothing is left between them. The tiny lower limit keeps borders of 0 from dividing by zero.
    const float shrinkX = std::min(1.0f, rect.width / std::max(border.left + border.right, 1e-6f));
    const float shrinkY = std::min(1.0f, rect.height / std::max(border.bottom + border.top, 1e-6f));
    const Vec2 high = rect.Max(), uvHigh = sprite.uv.Max(), scale = sprite.uv.Size() / sprite.size;
    const float x[] = {rect.x, rect.x + border.left * shrinkX, high.x - border.right * shrinkX, high.x};
    const float y[] = {rect.y, rect.y + border.bottom * shrinkY, high.y - border.top * shrinkY, high.y};
    // The uv borders keep their full size, so a shrunk border shows its whole picture squeezed
    // instead of a cut one.
    const float u[] = {sprite.uv.x, sprite.uv.x + border.left * scale.x, uvHigh.x - border.right * scale.x, uvHigh.x};
    const float v[] = {sprite.uv.y, sprite.uv.y + border.bottom * scale.y, uvHigh.y - border.top * scale.y, uvHigh.y};

    const BatchLook look = m_state->LookOf(*sprite.texture, brush, sprite.uv);
    const std::uint32_t color = Premultiplied(brush.color, brush.isAdditive);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const bool isCenter = row == 1 && column == 1;
            // Leaves out cells without an area, such as a side without a border or a middle that
            // was squeezed away.
            if (x[column] >= x[column + 1] || y[row] >= y[row + 1] || (isCenter && !hasCenter)) continue;
            m_state->AddQuad(look, Rect::FromCorners({x[column], y[row]}, {x[column + 1], y[row + 1]}),
                             Rect::FromCorners({u[column], v[row]}, {u[column + 1], v[row + 1]}), world, color);
        }
    }
}

void Renderer::DrawTiled(const Sprite& sprite, const Rect& rect, Vec2 tile, const Affine& world, const Brush& brush) {
    // The counts below divide by these.
    if (tile.x <= 0 || tile.y <= 0) return;
    const BatchLook look = m_state->LookOf(*sprite.texture, brush, sprite.uv);
    const std::uint32_t color = Premultiplied(brush.color, brush.isAdditive);
    // Counted, so that rounding never leaves a sliver at the end.
    const int columns = static_cast<int>(std::ceil(rect.width / tile.x - 0.001f)),
              rows = static_cast<int>(std::ceil(rect.height / tile.y - 0.001f));
    // A width of 250 with tiles of 100 gives the ceiling of 2.499, so 3 columns, the last cut to
    // 50. A width of 200.05 gives that of 1.9995, so 2.
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const Rect whole{rect.x + static_cast<float>(column) * tile.x, rect.y + static_cast<float>(row) * tile.y,
                             tile.x, tile.y};
            const Rect part = whole.Intersected(rect);
            m_state->AddQuad(look, part, PartOf(sprite.uv, whole, part), world, color);
        }
    }
}

void Renderer::DrawFilled(const Sprite& sprite, const Rect& rect, FillKind kind, float amount, const Affine& world,
                          const Brush& brush, bool isReversed) {
    amount = Clamp01(amount);
    if (amount == 0) return;
    // A full circle is the plain rectangle, and falls through to the single quad at the end.
    if (kind == FillKind::Radial && amount < 1) return DrawFan(sprite, rect, amount, world, brush, isReversed);
    Rect part = rect;
    if (kind == FillKind::Horizontal) {
        part.width *= amount;
        // Keeps the far edge in place: a quarter of a width of 200 then covers 150 to 200.
        if (isReversed) part.x += rect.width - part.width;
    } else if (kind == FillKind::Vertical) {
        part.height *= amount;
        if (isReversed) part.y += rect.height - part.height;
    }
    m_state->AddQuad(m_state->LookOf(*sprite.texture, brush, sprite.uv), part, PartOf(sprite.uv, rect, part), world,
                     Premultiplied(brush.color, brush.isAdditive));
}

// Lays triangles around the middle, from the top clockwise, or mirrored when reversed. DrawFilled
// passes amounts between 0 and 1, both left out. The middle, the top, up to four corners and the
// end make at most 7 points, so 5 triangles with 15 indices, which is just what the arrays hold.
void Renderer::DrawFan(const Sprite& sprite, const Rect& rect, float amount, const Affine& world, const Brush& brush,
                       bool isReversed) {
    std::array<MeshPoint, 7> points;
    std::size_t count = 0;
    const auto add = [&](Vec2 part) {
        if (isReversed) part.x = 1 - part.x;
        points[count++] = {rect.Min() + part * rect.Size(), sprite.uv.Min() + part * sprite.uv.Size(), Color::k_white};
    };
    // A point on the edge, an eighth of the way round at each corner and middle.
    const auto edge = [](float turn) {
        // Dividing by the larger part pushes the point from the circle out to the square: at 0.125
        // sine and cosine are equal, which gives the corner (1, 1).
        const float angle = turn * 6.2831853f, x = std::sin(angle), y = std::cos(angle),
                    reach = std::max(std::abs(x), std::abs(y));
        return Vec2{0.5f + 0.5f * x / reach, 0.5f + 0.5f * y / reach};
    };
    add({0.5f, 0.5f});
    add({0.5f, 1});
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f}) {
        // A corner that equals the amount is left to the last point, which lands there anyway. For
        // 0.5 the first two corners are added, then the middle of the bottom edge, which makes
        // three triangles.
        if (corner < amount) add(edge(corner));
    }
    add(edge(amount));
    std::array<std::uint16_t, 15> indices;
    for (std::size_t i = 0; i + 2 < count; ++i) {
        indices[i * 3] = 0;
        indices[i * 3 + 1] = static_cast<std::uint16_t>(i + 1);
        indices[i * 3 + 2] = static_cast<std::uint16_t>(i + 2);
    }
    DrawMesh({points.data(), count}, {indices.data(), (count - 2) * 3}, sprite.texture, world, brush);
}

void Renderer::DrawRect(const Rect& rect, const Affine& world, const Color& color) {
    m_state->AddQuad(m_state->LookOf(*m_state->white, color, k_whole), rect, k_whole, world, Premultiplied(color));
}

void Renderer::DrawMesh(std::span<const MeshPoint> points, std::span<const std::uint16_t> indices,
                        const std::shared_ptr<Texture>& texture, const Affine& world, const Brush& brush) {
    BatchLook look = m_state->LookOf(texture ? *texture : *m_state->white, brush, k_whole);
    const auto hasOtherColor = [&points](const MeshPoint& point) { return point.color != points.front().color; };
    // The feature is set only when the points differ in colour; one colour for all is carried by
    // the vertices without it.
    if (std::any_of(points.begin(), points.end(), hasOtherColor)) look.features |= k_shaded;
    // One or two indices left over at the end are ignored, and an empty list draws nothing.
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        // A triangle is a quad whose last corners coincide.
        const MeshPoint* corners[] = {&points[indices[i]], &points[indices[i + 1]], &points[indices[i + 2]],
                                      &points[indices[i + 2]]};
        Vec2 places[4];
        for (std::size_t k = 0; k < 4; ++k) places[k] = world.Point(corners[k]->position);
        const Rect bounds = BoundsOf(places);
        // Judged for each triangle, so a mesh that is partly in view adds no more than those whose
        // bounds are seen.
        if (!m_state->IsSeen(bounds)) continue;
        Vertex* to = m_state->batcher.Add(look, bounds);
        for (std::size_t k = 0; k < 4; ++k) {
            to[k] = {places[k], corners[k]->uv, Premultiplied(corners[k]->color * brush.color, brush.isAdditive), 0, 0};
        }
    }
}

void Renderer::PushClip(const Rect& rect, const Affine& world) {
    State::View& view = m_state->Now();
    // Cut by the clip around it, so an inner clip can only make the area smaller. A turned
    // rectangle clips by its bounds.
    const Rect clip = world.BoundsOf(rect).Intersected(view.clips.back().world);
    const Vec2 scale = view.size / view.world.Size();
    const Vec2 low = (clip.Min() - view.world.Min()) * scale, high = (clip.Max() - view.world.Min()) * scale;
    // The edges are rounded and the size is their difference, so clips that touch in the world
    // also touch in pixels. From 10.4 to 20.6 gives 10 to 21, which is 11 pixels, where rounding
    // the width alone would give 10.
    const int x = static_cast<int>(std::lround(low.x)), y = static_cast<int>(std::lround(low.y));
    view.clips.push_back(
        {clip, {x, y, static_cast<int>(std::lround(high.x)) - x, static_cast<int>(std::lround(high.y)) - y}});
}

void Renderer::PopClip() { m_state->Now().clips.pop_back(); }

void Renderer::PushMask(const Sprite& sprite, const Rect& rect, const Affine& world, bool showsOutside) {
    // From the world to fractions of the rectangle.
    const Affine toMask = (world * Affine{rect.width, 0, 0, rect.height, rect.x, rect.y}).Inverse();
    m_state->Now().masks.push_back({sprite.texture->Handle(), toMask, sprite.uv, showsOutside});
}

void Renderer::PopMask() { m_state->Now().masks.pop_back(); }

bool Renderer::WouldRepeat(const std::function<void()>& paint) {
    // Kept aside because painting counts anew from BeginFrame, and the numbers of the last real
    // frame should stay readable.
    const RenderStatistics drawn = m_state->statistics;
    m_state->isOnlyCompared = true;
    // Has to paint the whole frame from BeginFrame on, since that sets the sum back to 0.
    paint();
    m_state->isOnlyCompared = false;
    m_state->statistics = drawn;
    // Waits for the next real BeginFrame, which makes it the sum on screen. If the caller skips
    // the frame instead, the old sum stays, as does the picture.
    m_state->nextSum = m_state->sum;
    return m_state->sumOnScreen == m_state->sum;
}

Bitmap Renderer::ReadScreen() { return ReadScreen({0, 0, m_state->screen.x, m_state->screen.y}); }

Bitmap Renderer::ReadScreen(const Rect& pixels) {
    // Reads what has reached the framebuffer. Quads that are still gathered aren't in it, so it
    // belongs after the EndView that flushes them.
    return ReadPixels(0, static_cast<int>(pixels.x), static_cast<int>(pixels.y), static_cast<int>(pixels.width),
                      static_cast<int>(pixels.height));
}

}  // namespace engine
