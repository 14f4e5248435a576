#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/math.h"
#include "engine/graphics/shaders.h"

namespace engine {

struct Vertex {
    Vec2 position;  // in the world
    Vec2 uv;
    std::uint32_t color;           // premultiplied
    std::uint16_t edge, softness;  // for letters: see the vertex shader
};

// A part of the target in pixels, from its bottom left.
struct PixelRect {
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const PixelRect&) const = default;
};

// Everything that quads must have in common to be drawn in one call.
struct BatchLook {
    std::uint32_t texture = 0;
    std::uint8_t features = k_plain;
    std::int16_t effect = -1;  // in the view's lists
    std::int16_t mask = -1;
    PixelRect clip;
    bool operator==(const BatchLook&) const = default;
};

// Tells one sequence of bytes from another, going on from the sum of what came before.
std::uint64_t SumOf(std::uint64_t sum, const void* bytes, std::size_t count);

// Collects the quads of one view in batches and draws them. A quad goes into the last batch of its look, passing over
// later batches only where they left its place free; so a screen of many small things takes a call for each layer,
// not for each thing, and looks the same.
class Batcher {
public:
    ~Batcher();
    void Begin(const Rect& view);
    // Room for four corners a quad: bottom left, top left, top right, bottom right. `bounds` holds all of them.
    Vertex* Add(const BatchLook& look, const Rect& bounds, std::size_t quads = 1);
    std::int16_t AddEffect(const ShaderEffect& effect) { return Keep(m_effects, effect); }
    std::int16_t AddMask(const ShaderMask& mask) { return Keep(m_masks, mask); }

    // Draws everything, and returns the number of calls it took.
    int Flush(Shaders& shaders);
    // Forgets everything, and returns a sum of it that goes on from another one.
    std::uint64_t Discard(std::uint64_t sum);
    std::size_t QuadCount() const { return m_quads; }

private:
    // The places that a batch touched: one bit for each field of a net over the view.
    static constexpr int k_columns = 64, k_rows = 128;
    struct Span {
        int firstRow, endRow;
        std::uint64_t columns;
    };
    struct Batch {
        BatchLook look;
        std::vector<Vertex> vertices;
        std::size_t used = 0;
        std::array<std::uint64_t, k_rows> touched;  // a bit for each column

        bool Touches(const Span& span) const;
        void Touch(const Span& span);
    };

    template <class T>
    static std::int16_t Keep(std::vector<T>& list, const T& value) {
        for (std::size_t i = list.size(); i-- > 0;) {
            if (list[i] == value) return static_cast<std::int16_t>(i);
        }
        list.push_back(value);
        return static_cast<std::int16_t>(list.size() - 1);
    }
    Span FieldsOf(const Rect& bounds) const;
    Batch& FindBatch(const BatchLook& look, const Span& span);
    void Upload();
    void GrowIndices();

    Rect m_view;
    std::vector<Batch> m_batches;  // kept with their memory; the first m_used are filled
    std::size_t m_used = 0, m_quads = 0;
    std::vector<ShaderEffect> m_effects;
    std::vector<ShaderMask> m_masks;

    std::uint32_t m_vertexArray = 0, m_vertexBuffer = 0, m_indexBuffer = 0;
    std::size_t m_indexedQuads = 0;
};

}  // namespace engine
