#pragma once

#include <functional>
#include <string>

#include "engine/base/routine.h"
#include "engine/graphics/sprite.h"

namespace Velmora {

class WorldBuilderController;

// Takes pictures of the world's plots as the player has restored them, for whoever shows them elsewhere.
class PlotThumbnailProvider : public engine::Tracked {
public:
    explicit PlotThumbnailProvider(const WorldBuilderController& controller) : m_controller(controller) {}

    // The callback gets the picture behind the next frame, or none for a plot that doesn't exist.
    void CaptureSnap(const std::string& plotID, engine::Vec2 pixels, std::function<void(engine::SpriteRef)> onTaken);

private:
    engine::Routine Capture(engine::Vec2 position, float halfHeight, engine::Vec2 pixels,
                            std::function<void(engine::SpriteRef)> onTaken);

    const WorldBuilderController& m_controller;
};

}  // namespace Velmora
