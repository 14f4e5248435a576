#include "engine/graphics/texture.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include <GLES3/gl3.h>

#include "engine/app/frame_diary.h"
#include "engine/app/start_pictures.h"
#include "engine/base/log.h"
#include "engine/base/main_thread.h"
#include "engine/base/worker_pool.h"
#include "engine/graphics/picture_folders.h"
#include "engine/graphics/texture_pixels.h"
#include "engine/platform/graphics_worker.h"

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

std::uint32_t MakeTexture() {
    std::uint32_t handle = 0;
    glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    return handle;
}

}  // namespace

// A file on its way to the graphics memory. Whoever comes first reads it and makes room for it: a worker, or a frame
// that can't wait. Only the thread that draws fills the room: not every driver lets others do so.
struct Texture::Reading {
    Reading(Path file, int version, int cheapest) : path(std::move(file)), detail(version), m_cheapest(cheapest) {}
    // It may have been released on its way, and not every thread reaches the graphics memory.
    ~Reading() {
        if (m_handle) MainThread::Post([handle = m_handle] { glDeleteTextures(1, &handle); });
    }

    void Read() {
        if (m_isBeingRead.exchange(true)) return m_isRead.wait(false);
        // A better version may still be on its way to this device, or be broken.
        while (!HasFailed() && !TryReadVersion()) ++m_version;
        if (HasFailed()) m_pixels = TexturePixels(PlaceholderBitmap());
        m_isRead = true;
        m_isRead.notify_all();
    }
    // Without a graphics chip this takes most of the time: the driver clears the memory, page by page.
    void MakeRoom() {
        if (m_isGettingRoom.exchange(true)) return m_hasRoom.wait(false);
        m_handle = MakeTexture();
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, m_pixels->Width(), m_pixels->Height());
        if (!MainThread::IsCurrent()) glFinish();  // or the other thread might not see it yet
        m_hasRoom = true;
        m_hasRoom.notify_all();
    }
    // Brings some rows of what was read, and gives their size.
    std::size_t Bring(std::size_t mostBytes) {
        const int width = m_pixels->Width(), height = m_pixels->Height();
        const std::size_t row = static_cast<std::size_t>(width) * 4;
        const int rows = std::min(height - m_rowsThere, std::max(1, static_cast<int>(mostBytes / row)));
        glBindTexture(GL_TEXTURE_2D, m_handle);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, m_rowsThere, width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                        m_pixels->Data() + row * static_cast<std::size_t>(m_rowsThere));
        m_rowsThere += rows;
        return row * static_cast<std::size_t>(rows);
    }
    bool IsRead() const { return m_isRead; }
    bool HasRoom() const { return m_hasRoom; }
    bool IsThere() const { return m_rowsThere > 0 && m_rowsThere == m_pixels->Height(); }
    // Once it is read: which version was there, or none, for which stripes stand in.
    int Version() const { return m_version; }
    bool HasFailed() const { return m_version > m_cheapest; }
    std::uint32_t TakeHandle() { return std::exchange(m_handle, 0); }

    const Path path;  // of the best version
    const int detail;
    const int foldersBefore = PictureFolders::CountAdded();

private:
    bool TryReadVersion() {
        const Path folder = m_version == 0 ? Path() : Path(fmt::format("LOD{}", m_version));
        const Path file = path.parent_path() / folder / path.filename();
        const auto bytes = Files::Read(PictureFolders::Find(file));
        try {
            if (bytes) m_pixels = TexturePixels::FromBytes(*bytes);
        } catch (const std::bad_alloc&) {}  // whoever waits for it must not wait for ever
        if (!m_pixels && (bytes || m_version >= m_cheapest))
            Log::Error("{}: expected a picture, found {}", file.string(), bytes ? "something else" : "no file");
        return m_pixels.has_value();
    }

    const int m_cheapest;
    int m_version = detail;
    std::atomic<bool> m_isBeingRead = false, m_isRead = false, m_isGettingRoom = false, m_hasRoom = false;
    std::optional<TexturePixels> m_pixels;
    std::uint32_t m_handle = 0;
    int m_rowsThere = 0;
};

void Texture::LetThemComeLater(bool isCovered) { TheMissing().mayComeLater = isCovered; }
bool Texture::IsAnyMissing() { return !TheMissing().textures.empty(); }

void Texture::BringMissing() {
    GraphicsWorker::WorkInFrame();
    constexpr std::size_t k_usual = 4 << 20;
    // Nobody minds a longer frame under a cover.
    std::size_t left = TheMissing().mayComeLater ? k_usual : std::min(k_usual, s_mostBytesInAFrame);
    const auto bring = [&left](Texture* texture) {
        const auto& reading = texture->m_reading;
        if (!reading) return true;  // a frame in full view has drawn it meanwhile
        if (WorkerPool::WorksInStep() && reading->IsRead()) reading->MakeRoom();
        if (left == 0 || !reading->HasRoom()) return false;
        left -= std::min(left, reading->Bring(left));
        if (!reading->IsThere()) return false;
        texture->FinishReading();
        return true;
    };
    std::erase_if(TheMissing().textures, bring);
    if (!WorkerPool::WorksInStep()) std::erase_if(TheMissing().expected, bring);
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

std::shared_ptr<Texture> Texture::FromFile(Path path, int width, int height, int cheaperVersions) {
    std::shared_ptr<Texture> texture(new Texture(path.stem().string(), width, height));
    texture->m_path = std::move(path);
    texture->m_cheaperVersions = cheaperVersions;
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

void Texture::SetDetail(int version) {
    m_detail = std::clamp(version, 0, m_cheaperVersions);
    if (m_reading && m_reading->detail != m_detail) m_reading.reset();
}

bool Texture::IsUpToDate() const {
    if (!m_handle || m_readFor != m_detail) return false;
    return m_shownDetail == m_detail || m_foldersWhenRead == PictureFolders::CountAdded();
}

void Texture::Expect() {
    if (IsUpToDate() || m_reading || m_path.empty()) return;
    m_reading = std::make_shared<Reading>(m_path, m_detail, m_cheaperVersions);
    TheMissing().expected.push_back(this);
    WorkerPool::Run([reading = m_reading] { reading->Read(); });
    if (WorkerPool::WorksInStep()) return;
    // In the order in which somebody expected them, whichever was read first.
    GraphicsWorker::Run([reading = m_reading] {
        reading->Read();
        reading->MakeRoom();
    });
}

bool Texture::IsBeingRead() const {
    // Runs without a window draw little, and bring what they draw.
    return m_reading && !(WorkerPool::WorksInStep() && m_reading->IsRead());
}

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
    std::erase(TheMissing().expected, this);
}

std::uint32_t Texture::Handle() {
    if (!m_path.empty()) StartPictures::Note(*this, m_path);
    // Runs without a window bring what they draw.
    if (m_handle && m_reading && WorkerPool::WorksInStep()) FinishReading();
    if (m_handle) {
        LookForBetter();
        return m_handle;
    }
    if (m_image) {
        Allocate(m_image->width, m_image->height, Channels::Color, TexturePixels(*m_image).Data());
        m_image.reset();
    } else if (!m_path.empty()) {
        DrawFromFile();
    }
    return m_handle;
}

void Texture::DrawFromFile() {
    if (TheMissing().mayComeLater) return Miss();
    const FrameDiary::Work work("picture", m_path.string());
    if (!m_reading) m_reading = std::make_shared<Reading>(m_path, m_detail, m_cheaperVersions);
    FinishReading();
}

void Texture::Miss() {
    Expect();
    auto& textures = TheMissing().textures;
    if (std::ranges::find(textures, this) == textures.end()) textures.push_back(this);
}

void Texture::LookForBetter() {
    if (m_path.empty() || IsUpToDate()) return;
    // A cover goes when everything looks as it should. In full view only what has just come to this device is news;
    // whoever wants another version expects it.
    if (TheMissing().mayComeLater) Miss();
    else if (m_readFor == m_detail) Expect();
}

void Texture::FinishReading() {
    const std::shared_ptr<Reading> reading = std::exchange(m_reading, nullptr);
    reading->Read();
    m_readFor = reading->detail;
    m_foldersWhenRead = reading->foldersBefore;
    // Whatever is seen is better than stripes.
    if (m_handle && reading->HasFailed()) return;
    reading->MakeRoom();
    constexpr std::size_t k_all = 1 << 30;
    if (!reading->IsThere()) reading->Bring(k_all);
    if (m_handle) glDeleteTextures(1, &m_handle);
    m_handle = reading->TakeHandle();
    m_shownDetail = reading->Version();
}

void Texture::Allocate(int width, int height, Channels channels, const void* pixels) {
    const bool isSingle = channels == Channels::Single;
    m_handle = MakeTexture();
    glTexImage2D(GL_TEXTURE_2D, 0, isSingle ? GL_R8 : GL_RGBA8, width, height, 0, isSingle ? GL_RED : GL_RGBA,
                 GL_UNSIGNED_BYTE, pixels);
}

}  // namespace engine
