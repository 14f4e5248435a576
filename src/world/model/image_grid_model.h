#pragma once

#include <string>
#include <vector>

#include "engine/base/json_mapping.h"

namespace Velmora {

// Ground that is laid in pieces of one size ("ImageGridModel" in "WORLD/World.json"). Worlds whose ground is one
// template have none.
struct ImageGridModel {
    struct GridPoint {
        int x = 0, y = 0;
        DESCRIBE(GridPoint, (), x, y)
    };

    int Width = 0, Height = 0;            // in pieces
    float TileWidth = 0, TileHeight = 0;  // of each piece, in world units
    GridPoint WorldOriginOffset;          // the first piece's place, in pieces
    std::vector<std::string> ImagePaths;  // row after row, from the lowest, each from left to right

    DESCRIBE(ImageGridModel, (), Width, Height, TileWidth, TileHeight, WorldOriginOffset, ImagePaths)
};

}  // namespace Velmora
