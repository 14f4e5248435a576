#pragma once

#include <functional>
#include <string>

#include "engine/graphics/sprite.h"

namespace Velmora {

class WorldBuilderController;
class WorldBuilderSnapService;

// Shows the world's plots elsewhere as the player has restored them.
class PlotThumbnailProvider {
public:
    PlotThumbnailProvider(const WorldBuilderController& controller, WorldBuilderSnapService& snaps)
        : m_controller(controller), m_snaps(snaps) {}

    // The callback gets the picture behind the next frames, or none for a plot that doesn't exist.
    void CaptureSnap(const std::string& plotID, engine::Vec2 pixels, std::function<void(engine::SpriteRef)> onTaken);

private:
    const WorldBuilderController& m_controller;
    WorldBuilderSnapService& m_snaps;
};

}  // namespace Velmora
