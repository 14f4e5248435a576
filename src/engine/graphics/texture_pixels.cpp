/*
 * Turns the bytes of a picture file, or a decoded bitmap, into RGBA rows with the bottom one
 * first. FromBytes tries the packed format, then PNG, then whatever Bitmap can decode. The private
 * constructor allocates the buffer that each of these ways fills. PNG and bitmap pixels go through
 * Premultiply once, after the copy, since a second run would darken them again; packed ones are
 * taken as Unpack writes them.
 */
#include "engine/graphics/texture_pixels.h"

#include <algorithm>
#include <new>

#include <png.h>
#include <sys/mman.h>

#include "engine/graphics/packed_picture.h"

namespace engine {

// Drivers take no larger ones; a broken file may claim any size.
static bool IsPossible(std::uint32_t width, std::uint32_t height) {
    constexpr std::uint32_t k_longestSide = 16384;
    return width <= k_longestSide && height <= k_longestSide;
}

TexturePixels::TexturePixels(int width, int height) : m_width(width), m_height(height) {
    // Half of the time to read a picture went into touching new memory, one small page after the other.
    constexpr std::size_t k_largePage = 2 << 20;
    // Rounded up to whole large pages, as aligned_alloc wants: 4,800,000 bytes take three pages,
    // 6,291,456 bytes.
    const std::size_t size = (Size() + k_largePage - 1) / k_largePage * k_largePage;
    // At least one byte, because malloc(0) may return null and would pass for a lack of memory.
    m_data.reset(static_cast<std::uint8_t*>(Size() < k_largePage ? std::malloc(std::max<std::size_t>(Size(), 1))
                                                                 : std::aligned_alloc(k_largePage, size)));
    if (!m_data) throw std::bad_alloc();
    if (Size() >= k_largePage) madvise(m_data.get(), size, MADV_HUGEPAGE);
}

TexturePixels::TexturePixels(const Bitmap& image) : TexturePixels(image.width, image.height) {
    const std::size_t row = static_cast<std::size_t>(m_width) * 4;
    // Row 0 of an image with three rows lands in row 2.
    for (std::size_t y = 0; y < static_cast<std::size_t>(m_height); ++y)
        std::copy_n(&image.pixels[y * row], row, &m_data[(static_cast<std::size_t>(m_height) - 1 - y) * row]);
    Premultiply();
}

std::optional<TexturePixels> TexturePixels::FromBytes(std::string_view bytes) {
    if (const auto packed = PackedPicture::FromBytes(bytes)) {
        // A negative size turns into a huge unsigned number here and is refused too.
        if (!IsPossible(static_cast<std::uint32_t>(packed->Width()), static_cast<std::uint32_t>(packed->Height())))
            return std::nullopt;
        TexturePixels pixels(packed->Width(), packed->Height());
        return packed->Unpack(pixels.m_data.get()) ? std::optional(std::move(pixels)) : std::nullopt;
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
        const auto other = Bitmap::FromBytes(bytes);
        return other ? std::optional(TexturePixels(*other)) : std::nullopt;
    }
    if (!IsPossible(image.width, image.height)) {
        // Finishing the read would free libpng's state; leaving before that has to do it here.
        png_image_free(&image);
        return std::nullopt;
    }
    image.format = PNG_FORMAT_RGBA;
    TexturePixels pixels(static_cast<int>(image.width), static_cast<int>(image.height));
    // A negative row length puts the first row last.
    if (!png_image_finish_read(&image, nullptr, pixels.m_data.get(), -static_cast<png_int_32>(image.width) * 4,
                               nullptr))
        return std::nullopt;
    pixels.Premultiply();
    return pixels;
}

void TexturePixels::Premultiply() {
    for (std::uint8_t *pixel = m_data.get(), *end = pixel + Size(); pixel != end; pixel += 4) {
        const unsigned alpha = pixel[3];
        if (alpha == 255) continue;
        for (std::size_t i = 0; i < 3; ++i) {
            // Divides by 255 with rounding, without a division: 200 at alpha 128 gives 25728, then
            // (25728 + 100) >> 8 = 100.
            const unsigned product = pixel[i] * alpha + 128;
            pixel[i] = static_cast<std::uint8_t>((product + (product >> 8)) >> 8);
        }
    }
}

}  // namespace engine
