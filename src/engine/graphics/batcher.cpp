/*
 * Collects quads into batches that share a look and draws each batch with one call. After Begin,
 * Add finds a batch and hands out room for vertices; then either Flush uploads and draws
 * everything, or Discard only sums it up. A quad may join an earlier batch when no batch after it
 * touches the same part of the view, which saves calls without changing what covers what. Batches
 * keep their vertex memory for the next round, so m_used tells how many count, not the size of
 * m_batches.
 */
#include "engine/graphics/batcher.h"

#include <algorithm>
#include <cstddef>
#include <cstring>

#include <GLES3/gl3.h>

namespace engine {

// Beyond this many batches a quad starts its own rather than search on.
static constexpr std::size_t k_farthestSearch = 24;

Batcher::~Batcher() {
    // The three objects are made together in the first Upload, so without a vertex array there is
    // nothing to delete.
    if (!m_vertexArray) return;
    glDeleteVertexArrays(1, &m_vertexArray);
    glDeleteBuffers(1, &m_vertexBuffer);
    glDeleteBuffers(1, &m_indexBuffer);
}

bool Batcher::Batch::Touches(const Span& span) const {
    // The grid is coarse: spans may share a field though their quads don't overlap, which costs an
    // extra batch at worst.
    for (int row = span.firstRow; row < span.endRow; ++row) {
        if (touched[static_cast<std::size_t>(row)] & span.columns) return true;
    }
    return false;
}

void Batcher::Batch::Touch(const Span& span) {
    for (int row = span.firstRow; row < span.endRow; ++row) touched[static_cast<std::size_t>(row)] |= span.columns;
}

void Batcher::Begin(const Rect& view) {
    m_view = view;
    m_used = m_quads = 0;
    m_effects.clear();
    m_masks.clear();
}

Batcher::Span Batcher::FieldsOf(const Rect& bounds) const {
    const auto field = [](float part, int count) {
        // What lies outside the view counts for the outermost fields, which keeps the row indices
        // and shifts in range.
        return static_cast<int>(std::clamp(part * static_cast<float>(count), 0.0f, static_cast<float>(count - 1)));
    };
    const float perWidth = 1 / m_view.width, perHeight = 1 / m_view.height;
    const int left = field((bounds.x - m_view.x) * perWidth, k_columns);
    const int right = field((bounds.x + bounds.width - m_view.x) * perWidth, k_columns);
    // With 64 columns, left 2 and right 4, the first mask drops bits 0 and 1 and the second those
    // above 4, so bits 2 to 4 stay.
    const std::uint64_t columns = (~std::uint64_t{0} << left) & (~std::uint64_t{0} >> (k_columns - 1 - right));
    return {field((bounds.y - m_view.y) * perHeight, k_rows),
            field((bounds.y + bounds.height - m_view.y) * perHeight, k_rows) + 1, columns};
}

Batcher::Batch& Batcher::FindBatch(const BatchLook& look, const Span& span) {
    const std::size_t last = m_used > k_farthestSearch ? m_used - k_farthestSearch : 0;
    // Goes from the newest batch back; with 30 batches, 29 down to 6 are tried. The look is
    // compared before the overlap, because quads within one batch are drawn in the order they were
    // added. Only a different look on the same fields must end the search, or the new quad would
    // slip beneath it.
    for (std::size_t i = m_used; i-- > last;) {
        if (m_batches[i].look == look) return m_batches[i];
        if (m_batches[i].Touches(span)) break;
    }
    if (m_used == m_batches.size()) m_batches.emplace_back();
    Batch& batch = m_batches[m_used++];
    batch.look = look;
    // The vertices of an earlier round stay as spare room.
    batch.used = 0;
    batch.touched.fill(0);
    return batch;
}

Vertex* Batcher::Add(const BatchLook& look, const Rect& bounds, std::size_t quads) {
    const Span span = FieldsOf(bounds);
    Batch& batch = FindBatch(look, span);
    batch.Touch(span);
    const std::size_t first = batch.used;
    batch.used += quads * 4;
    if (batch.used > batch.vertices.size()) batch.vertices.resize(std::max(batch.used, batch.vertices.size() * 2));
    m_quads += quads;
    // The caller must fill all quads * 4 vertices, since the room may hold old ones, and do so
    // before the next Add, which may move the storage.
    return &batch.vertices[first];
}

int Batcher::Flush(Shaders& shaders) {
    if (m_used == 0) return 0;
    Upload();
    glEnable(GL_BLEND);
    // The source is added unscaled, so colours must come already multiplied by their alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    glActiveTexture(GL_TEXTURE0);
    std::size_t firstQuad = 0;
    // Not 0, so that a first batch whose features are 0 still calls Use.
    int features = -1;
    for (std::size_t i = 0; i < m_used; ++i) {
        const Batch& batch = m_batches[i];
        const BatchLook& look = batch.look;
        if (look.features != features) shaders.Use(look.features, m_view);
        features = look.features;
        if (look.effect >= 0) shaders.Set(m_effects[static_cast<std::size_t>(look.effect)]);
        if (look.mask >= 0) shaders.Set(m_masks[static_cast<std::size_t>(look.mask)]);
        glBindTexture(GL_TEXTURE_2D, look.texture);
        glScissor(look.clip.x, look.clip.y, look.clip.width, look.clip.height);
        const std::size_t quads = batch.used / 4;
        // The offset is in bytes: a batch that follows 10 quads starts at 10 * 6 * 4 = 240. The
        // indices there begin with vertex 40, which fits because Upload lays out the batches in
        // this same order.
        glDrawElements(GL_TRIANGLES, static_cast<int>(quads * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(firstQuad * 6 * sizeof(std::uint32_t)));
        firstQuad += quads;
    }
    glDisable(GL_SCISSOR_TEST);
    const int calls = static_cast<int>(m_used);
    m_used = m_quads = 0;
    return calls;
}

std::uint64_t SumOf(std::uint64_t sum, const void* bytes, std::size_t count) {
    constexpr std::uint64_t k_factor = 0x9E3779B97F4A7C15;
    const auto* from = static_cast<const std::byte*>(bytes);
    for (std::uint64_t word = 0; count > 0; from += sizeof word) {
        const std::size_t part = std::min(count, sizeof word);
        // Cleared so that a short last part is filled up with zeros: 20 bytes count as 8, 8 and 4.
        word = 0;
        std::memcpy(&word, from, part);
        sum = (sum ^ word) * k_factor;
        // Multiplication carries only upward, so the high half is folded into the low one.
        sum ^= sum >> 32;
        count -= part;
    }
    return sum;
}

std::uint64_t Batcher::Discard(std::uint64_t sum) {
    const auto add = [&sum](const auto& value) { sum = SumOf(sum, &value, sizeof value); };
    for (std::size_t i = 0; i < m_used; ++i) {
        const BatchLook& look = m_batches[i].look;
        add(look.texture), add(look.features), add(look.clip);
        // The effect's contents enter the sum, not its index, which depends on the order of
        // adding.
        if (look.effect >= 0) add(m_effects[static_cast<std::size_t>(look.effect)]);
        if (look.mask >= 0) {
            const ShaderMask& mask = m_masks[static_cast<std::size_t>(look.mask)];
            add(mask.texture), add(mask.toMask), add(mask.uv), add(mask.showsOutside);
        }
        sum = SumOf(sum, m_batches[i].vertices.data(), m_batches[i].used * sizeof(Vertex));
    }
    m_used = m_quads = 0;
    return sum;
}

void Batcher::Upload() {
    if (!m_vertexArray) {
        glGenVertexArrays(1, &m_vertexArray);
        glGenBuffers(1, &m_vertexBuffer);
        glGenBuffers(1, &m_indexBuffer);
        glBindVertexArray(m_vertexArray);
        glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
        const auto attribute = [](unsigned place, int count, GLenum type, bool isFraction, std::size_t offset) {
            glEnableVertexAttribArray(place);
            glVertexAttribPointer(place, count, type, isFraction, sizeof(Vertex),
                                  reinterpret_cast<const void*>(offset));
        };
        attribute(0, 2, GL_FLOAT, false, offsetof(Vertex, position));
        attribute(1, 2, GL_FLOAT, false, offsetof(Vertex, uv));
        attribute(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
        attribute(3, 2, GL_UNSIGNED_SHORT, true, offsetof(Vertex, edge));
    }
    glBindVertexArray(m_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    // The index buffer's binding belongs to the vertex array, so this must come after
    // glBindVertexArray.
    GrowIndices();

    const std::size_t size = m_quads * 4 * sizeof(Vertex);
    // A fresh buffer each time, so that nobody waits for the last frame to be drawn. Some drivers clear it first, so it
    // is hardly larger than it must be.
    constexpr std::size_t k_piece = 64 << 10;
    // Rounds up to whole pieces: 100000 bytes get two, 131072.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>((size / k_piece + 1) * k_piece), nullptr, GL_STREAM_DRAW);
    auto* to = static_cast<std::byte*>(glMapBufferRange(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(size),
                                                        GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_BUFFER_BIT));
    for (std::size_t i = 0; i < m_used; ++i) {
        const std::size_t bytes = m_batches[i].used * sizeof(Vertex);
        std::memcpy(to, m_batches[i].vertices.data(), bytes);
        to += bytes;
    }
    glUnmapBuffer(GL_ARRAY_BUFFER);
}

void Batcher::GrowIndices() {
    if (m_quads <= m_indexedQuads) return;
    // The indices are the same for every round, so they are rebuilt only when too few: 5000 quads
    // make room for 10000.
    m_indexedQuads = std::max<std::size_t>(m_quads * 2, 4096);
    std::vector<std::uint32_t> indices(m_indexedQuads * 6);
    for (std::size_t i = 0; i < indices.size(); ++i) {
        constexpr std::uint32_t k_corners[] = {0, 1, 2, 2, 3, 0};
        // Quad 1 gets 4, 5, 6, 6, 7, 4: two triangles that share the diagonal from the first
        // corner to the third, so corners must be given in order around the quad.
        indices[i] = static_cast<std::uint32_t>(i / 6 * 4) + k_corners[i % 6];
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint32_t)),
                 indices.data(), GL_STATIC_DRAW);
}

}  // namespace engine
