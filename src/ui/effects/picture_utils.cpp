/*
 * Looks pictures up by their short names and reckons the memory that textures take. Both caches
 * fill one map through Add, either from given sprites or from the names that the picture library
 * lists for each atlas; Find then only reads that map.
 */
#include "ui/effects/picture_utils.h"

#include <stdexcept>

#include "engine/base/log.h"

namespace Velmora::UI {

SpriteCache::SpriteCache(std::span<const engine::SpriteRef> sprites) {
    for (const engine::SpriteRef& sprite : sprites) Add(sprite);
}

void SpriteCache::Add(const engine::SpriteRef& sprite) {
    // "Icons/Shop/coin" becomes "coin". Without a slash rfind gives npos, and npos + 1 wraps to 0,
    // which keeps the whole name.
    const std::string name = sprite->name.substr(sprite->name.rfind('/') + 1);
    const auto [known, isNew] = m_cachedAtlasContents.emplace(name, sprite);
    if (!isNew) engine::Log::Error("{} can't be found as {}, which means {}", sprite->name, name, known->second->name);
}

engine::SpriteRef SpriteCache::Find(std::string_view name) const {
    // The keys hold no slash, so a name with its folder is not found.
    const auto found = m_cachedAtlasContents.find(std::string(name));
    return found == m_cachedAtlasContents.end() ? nullptr : found->second;
}

SpriteAtlasCache::SpriteAtlasCache(std::span<const std::string> atlases) {
    for (const std::string& atlas : atlases) {
        for (const std::string& name : engine::PictureLibrary::List(atlas)) Add(engine::PictureLibrary::Find(name));
    }
}

static int BitsPerPixel(TextureFormat format) {
    switch (format) {
        case TextureFormat::RGBAHalf: return 64;
        case TextureFormat::RGBA32: return 32;
        case TextureFormat::RGB24: return 24;
        case TextureFormat::RGB565:
        case TextureFormat::RGBA4444: return 16;
        case TextureFormat::Alpha8:
        case TextureFormat::Etc2RGBA8:
        // Crunched formats count like their plain forms, as they are unpacked to those before the
        // graphics chip reads them.
        case TextureFormat::Etc2RGBA8Crunched: return 8;
        case TextureFormat::PvrtcRGB4:
        case TextureFormat::PvrtcRGBA4:
        case TextureFormat::EtcRGB4:
        case TextureFormat::EtcRGB4Crunched:
        case TextureFormat::Etc2RGB: return 4;
        case TextureFormat::PvrtcRGB2:
        case TextureFormat::PvrtcRGBA2:
        case TextureFormat::AstcRGBA8x8: return 2;
    }
    // Each named format returns above, so only a value outside the enumeration gets here.
    throw std::invalid_argument(fmt::format("Invalid Texture Format - {}", engine::EnumName(format)));
}

std::int64_t TextureUtils::GetMemorySize(int width, int height, TextureFormat format) {
    // Widened first, so that large pictures don't overflow an int, and divided last, because 2 / 8
    // alone would be 0. A picture of 1024 x 1024 at 2 bits takes 262144 bytes.
    return std::int64_t{width} * height * BitsPerPixel(format) / 8;
}

}  // namespace Velmora::UI
