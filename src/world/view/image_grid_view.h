#pragma once

#include "content/cask.h"
#include "engine/scene/template.h"
#include "world/model/image_grid_model.h"
#include "world/view/world_entity_view.h"

namespace Velmora {

// One piece of the ground. It goes by the name of its picture: one of the game's own, or one of the content's.
class ImageGridTileController : public engine::Component {
public:
    void Initialise(const std::string& assetIdentifier, Content::CASK& content);

private:
    DESCRIBE(ImageGridTileController, (engine::Component))
};

// Lays the ground as the world's file describes it.
class ImageGridView {
public:
    // Without enough pictures for all places nothing is laid, and the log says so.
    ImageGridView(engine::Object& root, const ImageGridModel& model, Content::CASK& content);

    // The middle of a piece.
    static engine::Vec2 GetTilePosition(int x, int y, float tileWidth, float tileHeight) {
        return {(static_cast<float>(x) + 0.5f) * tileWidth, (static_cast<float>(y) + 0.5f) * tileHeight};
    }

private:
    void CreateViews(engine::Object& root, const ImageGridModel& model, const engine::Template& tile,
                     Content::CASK& content);
};

}  // namespace Velmora
