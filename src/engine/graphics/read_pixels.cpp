/*
 * Copies a rectangle of a framebuffer into a Bitmap with straight alpha and the top row first. It
 * needs a current OpenGL context, and puts the earlier framebuffer binding back. Alpha is divided
 * out pixel by pixel, then the rows are swapped in place.
 */
#include "engine/graphics/read_pixels.h"

#include <algorithm>

#include <GLES3/gl3.h>

namespace engine {

// From premultiplied to straight alpha.
static void Divide(std::uint8_t* pixel) {
    // Half of alpha is added below to round to the nearest: 64 at alpha 128 gives (16320 + 64) /
    // 128 = 128. A colour above its alpha, such as 200 at 100, would give 510 and is held at 255.
    const int alpha = pixel[3];
    if (alpha == 0 || alpha == 255) return;
    for (int i = 0; i < 3; ++i)
        pixel[i] = static_cast<std::uint8_t>(std::min(255, (pixel[i] * 255 + alpha / 2) / alpha));
}

Bitmap ReadPixels(std::uint32_t framebuffer, int x, int y, int width, int height) {
    Bitmap image{width, height,
                 std::vector<std::uint8_t>(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4)};
    int bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    // No filling between rows, as the steps below count on.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(bound));

    for (std::size_t i = 0; i < image.pixels.size(); i += 4) Divide(&image.pixels[i]);
    // The context counts rows from the bottom, pictures from the top.
    const auto row = static_cast<std::ptrdiff_t>(width) * 4;
    // With five rows, 0 and 4 change places, then 1 and 3; the middle one stays.
    for (std::ptrdiff_t low = 0, high = height - 1; low < high; ++low, --high) {
        std::swap_ranges(image.pixels.begin() + low * row, image.pixels.begin() + (low + 1) * row,
                         image.pixels.begin() + high * row);
    }
    return image;
}

}  // namespace engine
