#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/graphics/bitmap.h"
#include "engine/graphics/picture_index.h"
#include "engine/graphics/sprite.h"

namespace Velmora::HiddenObject {

// Finds out which part of a picture can be seen, by looking at its pixels. Keeps the opened files: make one, ask for
// all pictures of a scene, and let it go.
class PictureOutlines {
public:
    // A few points around everything that isn't clear, from the sprite's pivot and in its units. The sprite's own
    // rectangle when its file can't be read.
    std::vector<engine::Vec2> Find(const engine::Sprite& sprite);
    // The same for pixels, from their lower left corner.
    static std::vector<engine::Vec2> Around(const engine::Bitmap& bitmap, const engine::Rect& pixels);

private:
    struct Folder {
        engine::PictureIndex index;
        std::unordered_map<int, std::optional<engine::Bitmap>> pages;
    };
    Folder& Open(const std::string& name);

    std::unordered_map<std::string, Folder> m_folders;
};

}  // namespace Velmora::HiddenObject
