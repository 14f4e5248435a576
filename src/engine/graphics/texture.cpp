#include "engine/graphics/texture.h"

#include <GLES3/gl3.h>

#include "engine/base/log.h"

namespace engine {

namespace {

// Premultiplied, so that edges blend without fringes, and the bottom row first, so that texture points go up like all
// others.
std::vector<std::uint8_t> Prepare(const Bitmap& image) {
    std::vector<std::uint8_t> prepared(image.pixels.size());
    const std::size_t row = static_cast<std::size_t>(image.width) * 4;
    for (std::size_t y = 0; y < static_cast<std::size_t>(image.height); ++y) {
        const std::uint8_t* from = &image.pixels[y * row];
        std::uint8_t* to = &prepared[(static_cast<std::size_t>(image.height) - 1 - y) * row];
        for (std::size_t x = 0; x < row; x += 4) {
            const unsigned alpha = from[x + 3];
            for (std::size_t i = 0; i < 3; ++i) {
                const unsigned product = from[x + i] * alpha + 128;
                to[x + i] = static_cast<std::uint8_t>((product + (product >> 8)) >> 8);
            }
            to[x + 3] = from[x + 3];
        }
    }
    return prepared;
}

}  // namespace

Bitmap Texture::PlaceholderBitmap() {
    Bitmap image{64, 64, std::vector<std::uint8_t>(64 * 64 * 4)};
    for (std::size_t i = 0; i < 64 * 64; ++i) {
        const bool isStripe = (i % 64 + i / 64) / 8 % 2 == 0;
        const std::uint8_t color[] = {255, static_cast<std::uint8_t>(isStripe ? 0 : 220),
                                      static_cast<std::uint8_t>(isStripe ? 200 : 250), 255};
        std::copy(color, color + 4, &image.pixels[i * 4]);
    }
    return image;
}

std::shared_ptr<Texture> Texture::FromFile(Path path, int width, int height) {
    std::shared_ptr<Texture> texture(new Texture(path.stem().string(), width, height));
    texture->m_path = std::move(path);
    return texture;
}

std::shared_ptr<Texture> Texture::FromBitmap(const Bitmap& image, std::string name) {
    std::shared_ptr<Texture> texture(new Texture(std::move(name), image.width, image.height));
    texture->m_image = std::make_unique<Bitmap>(image);
    return texture;
}

std::shared_ptr<Texture> Texture::FromBytes(std::string_view bytes, std::string name) {
    std::shared_ptr<Texture> texture(new Texture(std::move(name), 0, 0));
    if (!texture->Load(bytes)) texture->Show(PlaceholderBitmap());
    return texture;
}

Texture::~Texture() { Release(); }

bool Texture::Load(std::string_view bytes) {
    auto image = Bitmap::FromBytes(bytes);
    if (!image) {
        Log::Error("{}: expected a picture file such as a PNG, found {} bytes of something else", m_name, bytes.size());
        return false;
    }
    m_path.clear();
    Show(std::move(*image));
    return true;
}

void Texture::Show(Bitmap image) {
    Release();
    m_width = image.width;
    m_height = image.height;
    m_image = std::make_unique<Bitmap>(std::move(image));
}

void Texture::Release() {
    if (m_handle) glDeleteTextures(1, &m_handle);
    m_handle = 0;
    m_image.reset();
}

std::uint32_t Texture::Handle() {
    if (m_handle) return m_handle;
    if (!m_image && !m_path.empty()) ReadFile();
    if (!m_image) return 0;
    Allocate(m_image->width, m_image->height, Channels::Color, Prepare(*m_image).data());
    m_image.reset();
    return m_handle;
}

void Texture::ReadFile() {
    const auto bytes = Files::Read(m_path);
    auto image = bytes ? Bitmap::FromBytes(*bytes) : std::nullopt;
    if (!image) {
        Log::Error("{}: expected a picture, found {}", m_path.string(), bytes ? "something else" : "no file");
        image = PlaceholderBitmap();
    }
    m_image = std::make_unique<Bitmap>(std::move(*image));
}

void Texture::Allocate(int width, int height, Channels channels, const void* pixels) {
    glGenTextures(1, &m_handle);
    glBindTexture(GL_TEXTURE_2D, m_handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    const bool isSingle = channels == Channels::Single;
    glTexImage2D(GL_TEXTURE_2D, 0, isSingle ? GL_R8 : GL_RGBA8, width, height, 0, isSingle ? GL_RED : GL_RGBA,
                 GL_UNSIGNED_BYTE, pixels);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

}  // namespace engine
