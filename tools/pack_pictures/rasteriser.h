#pragma once

#include <memory>

#include <cairo.h>

#include "engine/base/files.h"
#include "engine/base/math.h"

struct SurfaceEnd {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using Surface = std::unique_ptr<cairo_surface_t, SurfaceEnd>;

struct Raster {
    engine::Vec2 size;  // in units, as the drawing says
    int width, height;  // in pixels
    Surface surface;
};

// Draws an SVG with so many pixels for a unit. Throws std::runtime_error that names the file when it is broken.
Raster Rasterise(const engine::Path& path, float scale);

Surface MakeSurface(int width, int height);
