#include "engine/graphics/texture.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include <GLES3/gl3.h>

#include "engine/app/frame_diary.h"
#include "engine/app/main_loop.h"
#include "engine/app/start_pictures.h"
#include "engine/base/log.h"
#include "engine/base/worker_pool.h"
#include "engine/graphics/texture_pixels.h"

namespace engine {

namespace {

struct Missing {
    bool mayComeLater = false;
    std::vector<Texture*> textures;  // drawn blank, in the order of their drawing
    std::vector<Texture*> expected;  // not drawn yet
};

Missing& TheMissing() {
    // Never destroyed: textures may outlive any order of ending.
    static Missing& missing = *new Missing;
    return missing;
}

std::uint32_t MakeTexture(int width, int height, bool isSingle, const void* pixels) {
    std::uint32_t handle = 0;
    glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, isSingle ? GL_R8 : GL_RGBA8, width, height, 0, isSingle ? GL_RED : GL_RGBA,
                 GL_UNSIGNED_BYTE, pixels);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    return handle;
}

}  // namespace

// A file on its way to the graphics memory. Whoever comes first reads it: a worker, or a frame that can't wait.
struct Texture::Reading {
    explicit Reading(Path file) : path(std::move(file)) {}

    void Read() {
        if (m_isTaken.exchange(true)) return;
        const auto bytes = Files::Read(path);
        pixels = bytes ? TexturePixels::FromBytes(*bytes) : std::nullopt;
        if (!pixels) {
            Log::Error("{}: expected a picture, found {}", path.string(), bytes ? "something else" : "no file");
            pixels = TexturePixels(PlaceholderBitmap());
        }
        m_isDone = true;
        m_isDone.notify_all();
    }
    void Await() {
        Read();
        m_isDone.wait(false);
    }
    bool IsDone() const { return m_isDone; }

    // Brings some rows of what was read to the graphics memory, and gives their size: a large picture in one go would
    // make its frame a long one. Without a graphics chip it is the room for them that takes time, so that counts too.
    std::size_t Bring(std::size_t mostBytes) {
        const int width = pixels->Width(), height = pixels->Height();
        if (m_handle == 0) {
            m_handle = MakeTexture(width, height, false, nullptr);
            if (pixels->Size() >= mostBytes) return pixels->Size();
        }
        const std::size_t row = pixels->Size() / static_cast<std::size_t>(height);
        const int rows = std::min(height - m_rowsThere, std::max(1, static_cast<int>(mostBytes / row)));
        const std::size_t start = row * static_cast<std::size_t>(m_rowsThere);
        glBindTexture(GL_TEXTURE_2D, m_handle);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, m_rowsThere, width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                        pixels->Data() + start);
        m_rowsThere += rows;
        return row * static_cast<std::size_t>(rows);
    }
    bool IsThere() const { return m_rowsThere > 0 && m_rowsThere == pixels->Height(); }
    std::uint32_t TakeHandle() { return std::exchange(m_handle, 0); }

    const Path path;
    std::optional<TexturePixels> pixels;

private:
    std::atomic<bool> m_isTaken = false, m_isDone = false;
    std::uint32_t m_handle = 0;
    int m_rowsThere = 0;
};

void Texture::LetThemComeLater(bool isCovered) { TheMissing().mayComeLater = isCovered; }
bool Texture::IsAnyMissing() { return !TheMissing().textures.empty(); }

void Texture::BringMissing() {
    constexpr std::size_t k_bytesInFrame = 4 << 20;
    Missing& missing = TheMissing();
    // While the game starts, nothing comes that isn't seen yet: there is time for it later.
    std::size_t left = MainLoop::IsHurrying() && !missing.mayComeLater ? 0 : k_bytesInFrame;
    const auto bring = [&left](Texture* texture) {
        if (!texture->m_reading) return true;  // a frame in full view has drawn it meanwhile
        if (left == 0 || texture->IsBeingRead()) return false;
        FrameDiary::Note("brought", texture->m_name);
        left -= std::min(left, texture->m_reading->Bring(left));
        if (!texture->m_reading->IsThere()) return false;
        texture->FinishReading();
        return true;
    };
    std::erase_if(missing.textures, bring);
    // Runs without a window draw little, and bring what they draw.
    if (!WorkerPool::WorksInStep()) std::erase_if(missing.expected, bring);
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
    TheMissing().expected.push_back(this);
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
    if (const std::uint32_t arriving = m_reading ? m_reading->TakeHandle() : 0) glDeleteTextures(1, &arriving);
    m_reading.reset();
    std::erase(TheMissing().textures, this);
    std::erase(TheMissing().expected, this);
}

std::uint32_t Texture::Handle() {
    if (!m_path.empty()) StartPictures::Note(*this, m_path);
    if (m_handle) return m_handle;
    if (m_image) {
        Allocate(m_image->width, m_image->height, Channels::Color, TexturePixels(*m_image).Data());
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
    m_reading->Await();
    while (!m_reading->IsThere()) m_reading->Bring(m_reading->pixels->Size());
    m_handle = m_reading->TakeHandle();
    m_reading.reset();
}

void Texture::Allocate(int width, int height, Channels channels, const void* pixels) {
    m_handle = MakeTexture(width, height, channels == Channels::Single, pixels);
}

}  // namespace engine
