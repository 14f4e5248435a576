/*
 * Turns picture files into plain RGBA rows and back, with SDL surfaces in between. Reading decodes
 * from memory, converts where the format differs and copies the rows out. Saving lends the pixels
 * to a surface, encodes them in memory and passes the finished bytes on for writing.
 */
#include "engine/graphics/bitmap.h"

#include <SDL.h>
#include <SDL_image.h>

#include "engine/base/log.h"

namespace engine {

namespace {

struct SurfaceEnd {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceEnd>;

// The library keeps the last error of each thread, and gives it back only at the end of its own threads.
struct ThreadEnd {
    ~ThreadEnd() { SDL_TLSCleanup(); }
};

}  // namespace

std::optional<Bitmap> Bitmap::FromBytes(std::string_view bytes) {
    // Once and for all, since several threads may read their first picture at the same time.
    [[maybe_unused]] static const int s_isReady = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    // The last argument hands the stream to SDL_image, which closes it on success and on failure
    // alike.
    const Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1));
    if (!read) {
        // Made when a thread first fails here, so its destructor clears that thread's stored error
        // when the thread ends.
        [[maybe_unused]] thread_local const ThreadEnd s_end;
        return std::nullopt;
    }
    const Surface surface(read->format->format == SDL_PIXELFORMAT_RGBA32
                              ? nullptr
                              : SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0));
    const SDL_Surface* from = surface ? surface.get() : read.get();
    Bitmap image{from->w, from->h, {}};
    const std::size_t row = static_cast<std::size_t>(from->w) * 4;
    image.pixels.resize(row * static_cast<std::size_t>(from->h));
    // Copied row by row, because a surface may pad its rows: the pitch can be larger than width *
    // 4.
    for (std::size_t y = 0; y < static_cast<std::size_t>(from->h); ++y) {
        const auto* source = static_cast<const std::uint8_t*>(from->pixels) + y * static_cast<std::size_t>(from->pitch);
        std::copy(source, source + row, image.pixels.begin() + static_cast<std::ptrdiff_t>(y * row));
    }
    return image;
}

bool Bitmap::SavePng(const Path& path) const {
    // The surface only borrows the pixels, so they must outlive it; freeing it leaves them alone.
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.data()), width, height,
                                                             32, width * 4, SDL_PIXELFORMAT_RGBA32));
    // PNG never grows much over the plain pixels.
    std::string bytes(pixels.size() + pixels.size() / 8 + 65536, '\0');
    SDL_RWops* stream = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
    // The 0 keeps the stream open, since its position afterwards tells how long the PNG is.
    if (!surface || IMG_SavePNG_RW(surface.get(), stream, 0) != 0) {
        SDL_RWclose(stream);
        Log::Error("{}: the picture can't be made into a PNG: {}", path.string(), SDL_GetError());
        return false;
    }
    bytes.resize(static_cast<std::size_t>(SDL_RWtell(stream)));
    SDL_RWclose(stream);
    return Files::Write(path, bytes);
}

Color Bitmap::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return Color::k_clear;
    // Row 0 is the top one, so y is turned over: in a picture 4 wide and 3 high, (1, 0) lies at
    // byte (2 * 4 + 1) * 4 = 36.
    const std::uint8_t* pixel = &pixels[(static_cast<std::size_t>(height - 1 - y) * static_cast<std::size_t>(width) +
                                         static_cast<std::size_t>(x)) *
                                        4];
    const auto part = [pixel](int i) { return static_cast<float>(pixel[i]) / 255.0f; };
    return {part(0), part(1), part(2), part(3)};
}

}  // namespace engine
