/*
 * Draws one tiny quad per call with the next feature set from a list, so that its shader is built
 * before a scene needs it. Update keeps its place in the list for as long as the process runs, and
 * after the last entry writes the driver's name to a file in the cache folder. A later start that
 * reads the same name there skips the list; any other content begins it anew.
 */
#include "engine/graphics/shader_rehearsal.h"

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include "engine/base/files.h"
#include "engine/graphics/batcher.h"

namespace engine {

namespace {

// Besides those for plain pictures and texts, which the first frame draws.
constexpr int k_usual[] = {k_blur, k_tint, k_mask, k_shaded, k_tint | k_blur, k_text | k_mask, k_tint | k_mask};

// Says which driver has done it.
Path RecordFile() { return Folders::Cache() / "Shaders.txt"; }

// Like those of the game: the driver has other shaders for sizes that are powers of two, and for letters.
std::uint32_t MakePicture(bool isForLetters) {
    const int size = isForLetters ? 4 : 3;
    std::uint32_t handle = 0;
    glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glTexStorage2D(GL_TEXTURE_2D, 1, isForLetters ? GL_R8 : GL_RGBA8, size, size);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    return handle;
}

void DrawSpeck(std::uint8_t features) {
    const std::uint32_t pictures[] = {MakePicture(features & k_text), MakePicture(false)};
    const Rect speck{0, 0, 1, 1};
    Shaders shaders;
    Batcher batcher;
    batcher.Begin({0, 0, 16, 16});
    BatchLook look{pictures[0], features, -1, -1, {0, 0, 16, 16}};
    if (features & k_mask) look.mask = batcher.AddMask({pictures[1], {}, speck});
    if (features & (k_tint | k_blur)) look.effect = batcher.AddEffect({});
    Vertex* corners = batcher.Add(look, speck);
    const Vec2 places[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    // With colour 0 the shader puts out 0 in all four channels, whatever the unfilled textures
    // hold.
    for (const Vec2 place : places) *corners++ = {place, place, 0, 0, 0};
    batcher.Flush(shaders);
    glDeleteTextures(2, pictures);
}

}  // namespace

std::string ShaderRehearsal::Driver() {
    const auto text = [](GLenum name) { return reinterpret_cast<const char*>(glGetString(name)); };
    return fmt::format("{}, {}", text(GL_RENDERER), text(GL_VERSION));
}

void ShaderRehearsal::Update() {
    // Set once, at the first call, which already needs a current GL context for the driver's name.
    // A process that ends before the last entry has written nothing, so the next one starts from
    // the first.
    static std::size_t s_next = Files::Read(RecordFile()) == Driver() ? std::size(k_usual) : 0;
    if (s_next == std::size(k_usual)) return;
    DrawSpeck(static_cast<std::uint8_t>(k_usual[s_next++]));
    if (s_next == std::size(k_usual)) Files::Write(RecordFile(), Driver());
}

}  // namespace engine
