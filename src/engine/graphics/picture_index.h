#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/ordered_map.h"

namespace engine {

// What the picture packer writes beside the textures of a folder, and the picture library reads.
struct PictureIndex {
    struct Page {
        std::string file;  // beside the index
        int width = 0, height = 0;
        int cheaperVersions = 0;  // in folders beside it, see Texture
        DESCRIBE(Page, (), file, width, height, cheaperVersions)
    };
    struct Picture {
        int page = 0;
        Rect place;    // in pixels from the page's top left
        Rect visible;  // the part of the place that isn't clear, in pixels from its top left
        Vec2 size;     // in units
        Vec2 pivot{0.5f, 0.5f};
        std::vector<float> border;  // left, bottom, right, top in units; empty without one
        DESCRIBE(Picture, (), page, place, visible, size, pivot, border)
    };
    std::vector<Page> pages;
    OrderedMap<std::string, Picture> pictures;
    DESCRIBE(PictureIndex, (), pages, pictures)
};

}  // namespace engine
