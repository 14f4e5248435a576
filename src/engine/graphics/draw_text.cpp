/*
 * Draws a laid out text through the batcher. The quads are counted first, room for exactly that
 * many is reserved, and a painter then fills it through one advancing pointer, so counting and
 * painting must agree on which coats a letter has. Sprites within the text have textures of their
 * own and follow as small meshes.
 */
#include <cmath>

#include "engine/graphics/renderer_state.h"
#include "engine/graphics/text_layout.h"

namespace engine {

namespace {

// One coat of paint over all letters: the shadow, the outline or the letters themselves.
struct Coat {
    Vec2 offset;         // as a part of the letter size
    float growth = 0;    // how far it reaches beyond the letter, likewise
    float softness = 0;  // the width of its fading edge, likewise
};

// Stores 0 to 1 as 0 to 65535, rounded: 0.5 becomes 32768. Values outside are clamped, since the
// cast would otherwise wrap or be undefined.
std::uint16_t Fraction(float value) { return static_cast<std::uint16_t>(Clamp01(value) * 65535.0f + 0.5f); }

}  // namespace

// Writes the corners of letters into the batch, coat by coat, so that no letter's outline covers its neighbour.
class Renderer::TextPainter {
public:
    // The text, transform and tint are kept as references and must outlive the painter. `to` must
    // have room for four corners for each quad painted.
    TextPainter(const TextLayout& text, const Affine& world, const Color& tint, float pixelsPerUnit, Texture& letters,
                Vertex* to)
        : m_text(text),
          m_world(world),
          m_tint(tint),
          m_pixelsPerUnit(pixelsPerUnit),
          m_texture(letters.Size()),
          m_to(to) {}

    static const TextMaterial& MaterialOf(const TextLayout& text, const TextLayout::Quad& quad) {
        const TextMaterial* own = text.m_spans[static_cast<std::size_t>(quad.span)].material;
        return own ? *own : text.m_style.material;
    }
    static bool HasShadow(const TextMaterial& material) { return material.shadowColor.a > 0; }
    static bool HasOutline(const TextMaterial& material) {
        return material.outlineWidth > 0 && material.outlineColor.a > 0;
    }

    // The shadow grows by the outline's width, so it is cast by the outlined letter and not by the
    // bare one.
    void PaintShadow(const TextLayout::Quad& quad, std::size_t index, const TextMaterial& material) {
        const float growth = HasOutline(material) ? material.outlineWidth : 0;
        Paint(quad, index, {material.shadowOffset, growth, material.shadowSoftness}, &material.shadowColor);
    }
    void PaintOutline(const TextLayout::Quad& quad, std::size_t index, const TextMaterial& material) {
        Paint(quad, index, {{}, material.outlineWidth, 0}, &material.outlineColor);
    }
    void PaintLetter(const TextLayout::Quad& quad, std::size_t index) { Paint(quad, index, {}, nullptr); }

    void PaintLine(const TextLayout::Underline& line) {
        const Rect& pixels = Fonts::Solid().pixels;
        // All four corners share one point in the middle of the solid patch, so the whole line
        // reads as deep inside a letter, whatever its length.
        const Vec2 uv = pixels.Center() / m_texture, high = line.rect.Max();
        const std::uint32_t color =
            Premultiplied(m_text.m_vertices[static_cast<std::size_t>(line.vertex)].color * m_tint);
        for (const Vec2 corner : {line.rect.Min(), Vec2{line.rect.x, high.y}, high, Vec2{high.x, line.rect.y}}) {
            *m_to++ = {m_world.Point(corner), uv, color, Fraction(0.5f), Fraction(0.1f)};
        }
    }

private:
    // Without a colour of its own the coat takes the letter's.
    void Paint(const TextLayout::Quad& quad, std::size_t index, const Coat& coat, const Color* own) {
        // A letter's distances lie between 0 and 1, with 0.5 on its outline.
        const float perSize = 0.5f / Fonts::Reach();
        // Growth lowers the distance at which the coat ends. If the reach were 0.2, perSize would
        // be 2.5, and an outline of 0.1 would move the edge from 0.5 to 0.25.
        const float edge = 0.5f - coat.growth * perSize;
        // How much the distance changes over one pixel of the target, which gives even a hard edge
        // a smooth border: with perSize 2.5 and a letter of 20 pixels it is 0.125. The lower limit
        // prevents a division by zero for letters shrunk to nothing.
        const float pixel = perSize / std::max(quad.size * m_pixelsPerUnit, 1e-3f);
        // The cap keeps the edge minus half the softness at 0.01 or more, so a fade centred on the
        // edge ends before 0, the distance of everything far outside. With an edge of 0.25 the
        // softness is at most 0.48.
        const float softness = std::min(coat.softness * 2 * perSize + pixel, 2 * (edge - 0.01f));
        const Rect uv = Rect::FromCorners(quad.glyph->pixels.Min() / m_texture, quad.glyph->pixels.Max() / m_texture);
        const Vec2 offset = coat.offset * quad.size;
        const Vec2 corners[] = {
            {uv.x, uv.Max().y}, uv.Min(), {uv.Max().x, uv.y}, uv.Max()};  // the sheet's first row is its top
        for (std::size_t i = 0; i < 4; ++i) {
            const TextVertex& vertex = m_text.m_vertices[index * 4 + i];
            // A shadow or outline fades with its letter but keeps its own hue: alphas of 0.5 for
            // coat, letter and tint give 0.125, while the tint's red, green and blue touch only
            // the letters.
            const Color color = own ? own->WithAlpha(own->a * vertex.color.a * m_tint.a) : vertex.color * m_tint;
            *m_to++ = {m_world.Point(vertex.position + offset), corners[i], Premultiplied(color), Fraction(edge),
                       Fraction(softness)};
        }
    }

    const TextLayout& m_text;
    const Affine& m_world;
    const Color& m_tint;
    float m_pixelsPerUnit;
    Vec2 m_texture;
    Vertex* m_to;
};

void Renderer::DrawText(TextLayout& text, const Affine& world, const Color& color) {
    text.Update();
    if (text.m_vertices.empty() || color.a <= 0) return;
    // Letters may have been moved about, so the box doesn't tell where they are.
    Vec2 low = text.m_vertices.front().position, high = low;
    for (const TextVertex& vertex : text.m_vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    // Shadows are painted beside their letters, outside the box of the vertices. The batcher goes
    // by these bounds when it moves quads ahead of later batches, so they must hold the shadows
    // too.
    const Vec2 margin = Vec2{1, 1} * (text.m_size * 0.15f);
    const Rect bounds = world.BoundsOf(Rect::FromCorners(low - margin, high + margin));
    if (!m_state->IsSeen(bounds)) return;

    std::size_t quads = text.m_underlines.size();
    for (const TextLayout::Quad& quad : text.m_quads) {
        const TextMaterial& material = TextPainter::MaterialOf(text, quad);
        // The tests add 0 or 1 each. Five letters with shadow and outline and one underline need 5
        // * 3 + 1 = 16 quads; sprites take none here.
        if (quad.glyph) quads += 1u + TextPainter::HasShadow(material) + TextPainter::HasOutline(material);
    }
    if (quads > 0) {
        const State::View& view = m_state->Now();
        // The root of the determinant is the mean scale: 2 by 2 gives 2, and so does 4 by 1. The
        // absolute value admits mirrored texts.
        const float pixelsPerUnit = view.size.y / view.world.height * std::sqrt(std::abs(world.Determinant()));
        // Must come before the look and the painter are made: it uploads new letters and settles
        // the texture's size, by which the painter divides to get its uv.
        Texture& letters = Fonts::GlyphTexture();
        BatchLook look = m_state->LookOf(letters, {}, {0, 0, 1, 1});
        look.features |= k_text;
        TextPainter painter(text, world, color, pixelsPerUnit, letters, m_state->batcher.Add(look, bounds, quads));
        // Goes over all letters for one coat. Sprites are skipped but still counted in `i`,
        // because it also finds the four vertices of a quad.
        const auto paint = [&](auto has, auto coat) {
            for (std::size_t i = 0; i < text.m_quads.size(); ++i) {
                const TextLayout::Quad& quad = text.m_quads[i];
                if (!quad.glyph) continue;
                const TextMaterial& material = TextPainter::MaterialOf(text, quad);
                if (has(material)) coat(quad, i, material);
            }
        };
        paint(TextPainter::HasShadow,
              [&](auto& quad, std::size_t i, auto& material) { painter.PaintShadow(quad, i, material); });
        paint(TextPainter::HasOutline,
              [&](auto& quad, std::size_t i, auto& material) { painter.PaintOutline(quad, i, material); });
        // Lines go in before the letters, so that the letters lie on top of them.
        for (const TextLayout::Underline& line : text.m_underlines) painter.PaintLine(line);
        paint([](auto&) { return true; }, [&](auto& quad, std::size_t i, auto&) { painter.PaintLetter(quad, i); });
    }

    for (std::size_t i = 0; i < text.m_quads.size(); ++i) {
        const TextLayout::Quad& quad = text.m_quads[i];
        if (quad.glyph) continue;
        // A quad without a glyph must belong to a span with a sprite, as the pointer is followed
        // unchecked.
        const Sprite& sprite = *text.m_spans[static_cast<std::size_t>(quad.span)].sprite;
        const TextVertex* corners = &text.m_vertices[i * 4];
        const Vec2 uvHigh = sprite.uv.Max();
        const MeshPoint points[] = {{corners[0].position, sprite.uv.Min(), corners[0].color},
                                    {corners[1].position, {sprite.uv.x, uvHigh.y}, corners[1].color},
                                    {corners[2].position, uvHigh, corners[2].color},
                                    {corners[3].position, {uvHigh.x, sprite.uv.y}, corners[3].color}};
        static constexpr std::uint16_t k_indices[] = {0, 1, 2, 2, 3, 0};
        // White with only the alpha passed on: a sprite fades with the text but isn't tinted by
        // the colour given for it.
        DrawMesh(points, k_indices, sprite.texture, world, Color{1, 1, 1, color.a});
    }
}

}  // namespace engine
