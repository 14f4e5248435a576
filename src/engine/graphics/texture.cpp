#include "engine/graphics/texture.h"

#include <algorithm>
#include <atomic>

#include <GLES3/gl3.h>

#include "engine/app/frame_diary.h"
#include "engine/base/log.h"
#include "engine/base/worker_pool.h"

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

// Textures that were drawn blank, in the order of their drawing.
struct Missing {
    bool mayComeLater = false;
    std::vector<Texture*> textures;
};

Missing& TheMissing() {
    // Never destroyed: textures may outlive any order of ending.
    static Missing& missing = *new Missing;
    return missing;
}

}  // namespace

// A file on its way to the graphics memory. Whoever comes first reads it: a worker, or a frame that can't wait.
struct Texture::Reading {
    explicit Reading(Path file) : path(std::move(file)) {}

    void Read() {
        if (m_isTaken.exchange(true)) return;
        const auto bytes = Files::Read(path);
        auto image = bytes ? Bitmap::FromBytes(*bytes) : std::nullopt;
        if (!image) {
            Log::Error("{}: expected a picture, found {}", path.string(), bytes ? "something else" : "no file");
            image = PlaceholderBitmap();
        }
        width = image->width;
        height = image->height;
        pixels = Prepare(*image);
        m_isDone = true;
        m_isDone.notify_all();
    }
    void Await() {
        Read();
        m_isDone.wait(false);
    }
    bool IsDone() const { return m_isDone; }

    const Path path;
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

private:
    std::atomic<bool> m_isTaken = false, m_isDone = false;
};

void Texture::LetThemComeLater(bool isCovered) { TheMissing().mayComeLater = isCovered; }
bool Texture::IsAnyMissing() { return !TheMissing().textures.empty(); }

void Texture::BringMissing() {
    constexpr std::size_t k_bytesInFrame = 16 << 20;
    std::size_t bytes = 0;
    std::erase_if(TheMissing().textures, [&bytes](Texture* texture) {
        if (!texture->m_reading) return true;  // a frame in full view has drawn it meanwhile
        if (bytes >= k_bytesInFrame || texture->IsBeingRead()) return false;
        bytes += texture->m_reading->pixels.size();
        texture->FinishReading();
        return true;
    });
}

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

void Texture::Expect() {
    if (m_handle || m_reading || m_path.empty()) return;
    m_reading = std::make_shared<Reading>(m_path);
    WorkerPool::Run([reading = m_reading] { reading->Read(); });
}

bool Texture::IsBeingRead() const { return m_reading && !m_reading->IsDone(); }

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
    m_reading.reset();
    std::erase(TheMissing().textures, this);
}

std::uint32_t Texture::Handle() {
    if (m_handle) return m_handle;
    if (m_image) {
        Allocate(m_image->width, m_image->height, Channels::Color, Prepare(*m_image).data());
        m_image.reset();
    } else if (!m_path.empty()) {
        DrawFromFile();
    }
    return m_handle;
}

void Texture::DrawFromFile() {
    Missing& missing = TheMissing();
    if (!missing.mayComeLater) {
        FrameDiary::Note("picture", m_path.string());
        if (!m_reading) m_reading = std::make_shared<Reading>(m_path);
        return FinishReading();
    }
    Expect();
    if (std::find(missing.textures.begin(), missing.textures.end(), this) == missing.textures.end())
        missing.textures.push_back(this);
}

void Texture::FinishReading() {
    const auto reading = m_reading;
    reading->Await();
    Allocate(reading->width, reading->height, Channels::Color, reading->pixels.data());
    m_reading.reset();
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
