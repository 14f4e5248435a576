#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/graphics/picture_library.h"

namespace Velmora::UI {

// Finds pictures by their own names, without the folder that holds them.
class SpriteCache {
public:
    explicit SpriteCache(std::span<const engine::SpriteRef> sprites);
    // None when there is no picture of this name.
    engine::SpriteRef Find(std::string_view name) const;

protected:
    SpriteCache() = default;
    // A name that is taken is reported, and the first picture keeps it.
    void Add(const engine::SpriteRef& sprite);

private:
    std::unordered_map<std::string, engine::SpriteRef> m_cachedAtlasContents;
};

// The same for whole atlases, which are folders of the picture library.
class SpriteAtlasCache : public SpriteCache {
public:
    explicit SpriteAtlasCache(std::span<const std::string> atlases);
};

// How pictures lie in the graphics memory; the last ones are packed.
enum class TextureFormat {
    Alpha8,
    RGB24,
    RGBA32,
    RGB565,
    RGBA4444,
    RGBAHalf,
    PvrtcRGB2,
    PvrtcRGBA2,
    PvrtcRGB4,
    PvrtcRGBA4,
    EtcRGB4,
    EtcRGB4Crunched,
    Etc2RGB,
    Etc2RGBA8,
    Etc2RGBA8Crunched,
    AstcRGBA8x8
};
DESCRIBE_ENUM(TextureFormat, Alpha8, RGB24, RGBA32, RGB565, RGBA4444, RGBAHalf, PvrtcRGB2, PvrtcRGBA2, PvrtcRGB4,
              PvrtcRGBA4, EtcRGB4, EtcRGB4Crunched, Etc2RGB, Etc2RGBA8, Etc2RGBA8Crunched, AstcRGBA8x8)

class TextureUtils {
public:
    // In bytes. Throws std::invalid_argument for a format that it doesn't know.
    static std::int64_t GetMemorySize(int width, int height, TextureFormat format);
};

}  // namespace Velmora::UI
