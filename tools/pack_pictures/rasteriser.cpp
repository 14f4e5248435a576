/*
 * Turns an SVG file into a cairo image by way of librsvg. The size the drawing states, times the
 * scale, gives the pixels; the drawing is rendered into a new surface of that size, which is
 * flushed so that callers can read its bytes directly. Failures become exceptions that name the
 * file.
 */
#include "rasteriser.h"

#include <cmath>
#include <stdexcept>

#include <librsvg/rsvg.h>

namespace {

struct HandleEnd {
    void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
};

[[noreturn]] void Fail(const engine::Path& path, GError* error) {
    // Copied before the error is freed, as the message belongs to it.
    const std::string reason = error ? error->message : "it can't be drawn";
    g_clear_error(&error);
    throw std::runtime_error(fmt::format("{}: expected an SVG drawing: {}", path.string(), reason));
}

}  // namespace

// A new image surface starts fully clear, so whatever isn't drawn on stays transparent.
Surface MakeSurface(int width, int height) {
    return Surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
}

Raster Rasterise(const engine::Path& path, float scale) {
    GError* error = nullptr;
    const std::unique_ptr<RsvgHandle, HandleEnd> drawing(rsvg_handle_new_from_file(path.c_str(), &error));
    if (!drawing) Fail(path, error);
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height) || width < 1 || height < 1) {
        throw std::runtime_error(fmt::format("{}: expected a width and a height in pixels", path.string()));
    }
    Raster raster{{static_cast<float>(width), static_cast<float>(height)},
                  static_cast<int>(std::lround(width * scale)),
                  static_cast<int>(std::lround(height * scale)),
                  nullptr};
    raster.surface = MakeSurface(raster.width, raster.height);
    cairo_t* canvas = cairo_create(raster.surface.get());
    const RsvgRectangle place{0, 0, static_cast<double>(raster.width), static_cast<double>(raster.height)};
    const bool isDrawn = rsvg_handle_render_document(drawing.get(), canvas, &place, &error);
    // Released before the result is looked at, so that a failure doesn't leak it.
    cairo_destroy(canvas);
    if (!isDrawn) Fail(path, error);
    cairo_surface_flush(raster.surface.get());
    return raster;
}
