#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/files.h"
#include "engine/base/math.h"
#include "engine/graphics/bitmap.h"

namespace engine {

// A picture that can be drawn. One that comes from a file is read when it is first drawn, and again after a release,
// so that a scene full of sprites costs nothing until it is seen. Workers read those that somebody expects.
class Texture {
public:
    // While something covers the screen, pictures that aren't read yet may stay blank: no frame waits for them, and
    // the cover goes once none is missing. In full view a frame waits for what it draws.
    static void LetThemComeLater(bool isCovered);
    static bool IsAnyMissing();
    // For the main loop: brings some of those that were read to the graphics memory, a few megabytes in each frame.
    static void BringMissing();
    // For slow devices, which rather wait a little longer for a picture than for a frame.
    static void SetMostBytesInAFrame(std::size_t bytes) { s_mostBytesInAFrame = bytes; }

    // The size is known from the file's index; no file is touched yet. There may be cheaper versions of the picture,
    // each with half the width and height of the one before: "LOD1/sea.picture" beside "sea.picture".
    static std::shared_ptr<Texture> FromFile(Path path, int width, int height, int cheaperVersions = 0);
    static std::shared_ptr<Texture> FromBitmap(const Bitmap& image, std::string name = "picture");
    // The content of a PNG or similar file. Broken bytes give an error in the log and the placeholder.
    static std::shared_ptr<Texture> FromBytes(std::string_view bytes, std::string name = "picture");
    // Stands in for pictures that are missing; striped, so that nobody takes it for one that was meant.
    static Bitmap PlaceholderBitmap();
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Takes another picture and its size; sprites made from the texture show it.
    bool Load(std::string_view bytes);
    // Lets a worker read the file, so that the first frame that draws the picture needn't.
    void Expect();
    bool IsBeingRead() const;
    // Which version is wanted: 0 is the best. Whoever wants another one expects it; the old one is seen until then, or
    // a cheaper one while the file is still on its way to this device.
    void SetDetail(int version);
    int CheapestDetail() const { return m_cheaperVersions; }
    // Which one is there now.
    int ShownDetail() const { return m_shownDetail; }
    // Gives the memory back. A picture from a file returns when it is drawn again; any other stays blank.
    void Release();

    const std::string& Name() const { return m_name; }
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    Vec2 Size() const { return {static_cast<float>(m_width), static_cast<float>(m_height)}; }
    bool IsLoaded() const { return m_handle != 0; }
    // Of the graphics memory.
    std::int64_t Bytes() const { return m_handle ? (std::int64_t{4} * m_width * m_height) >> (2 * m_shownDetail) : 0; }

    // For the renderer: the context's name of the texture, loaded when needed; 0 when it is blank.
    std::uint32_t Handle();

private:
    friend class GlyphSheet;
    friend class RenderTarget;
    enum class Channels { Color, Single };
    Texture(std::string name, int width, int height) : m_name(std::move(name)), m_width(width), m_height(height) {}

    struct Reading;

    // What is wanted is there, or the best that has come to this device.
    bool IsUpToDate() const;
    void Show(Bitmap image);
    void DrawFromFile();
    // Draws what is there, and holds up whoever uncovers the screen.
    void Miss();
    void LookForBetter();
    void FinishReading();
    void Allocate(int width, int height, Channels channels, const void* pixels);

    static inline std::size_t s_mostBytesInAFrame = SIZE_MAX;

    std::string m_name;
    Path m_path;
    int m_width, m_height;
    int m_cheaperVersions = 0;
    int m_detail = 0, m_shownDetail = 0;
    int m_readFor = 0;          // the version that was wanted when the shown one was read
    int m_foldersWhenRead = 0;  // see PictureFolders
    std::uint32_t m_handle = 0;
    std::unique_ptr<Bitmap> m_image;     // until it is first drawn
    std::shared_ptr<Reading> m_reading;  // shared with the worker
};

}  // namespace engine
