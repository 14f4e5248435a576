#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/container.h"
#include "engine/base/routine.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/camera.h"
#include "world/view/sprite_streaming_manager.h"

namespace Velmora {

class WorldBuilderController;

// Looks at a part of the world for a picture of it. Its template says which layers are seen there.
class WorldBuilderSnapCamera : public engine::Component {
public:
    static constexpr const char* k_template = "Prefabs/PrefabWorldBuilderSnapCamera";

    // The zoom is half the height that is seen.
    void SetPositionAndZoom(engine::Vec2 position, float zoom);
    // From the next frame on it draws into a picture of that size.
    void PrepareForSnap(engine::Vec2 pixels);
    // All that it sees.
    engine::Rect RectForStreaming() const;
    engine::SpriteRef CaptureSnap() const;

private:
    std::shared_ptr<engine::RenderTarget> m_target;
    DESCRIBE(WorldBuilderSnapCamera, (engine::Component))
};

// Takes pictures of the world as it stands, also of parts that nobody sees now: what sleeps there wakes first.
class WorldBuilderSnapService : public engine::Tracked {
public:
    using OnComplete = std::function<void(engine::SpriteRef)>;

    explicit WorldBuilderSnapService(const WorldBuilderController& controller) : m_controller(controller) {}

    // The callback gets the picture behind the next frames. One is taken at a time.
    void CaptureSnap(engine::Vec2 position, engine::Vec2 pixels, float zoom, OnComplete onComplete);
    // Of a place of the world, or beside it; no picture when there is no such place.
    void CaptureSnap(const std::string& nodeID, engine::Vec2 offset, engine::Vec2 pixels, float zoom,
                     OnComplete onComplete);

private:
    engine::Routine Capture(engine::Vec2 position, engine::Vec2 pixels, float zoom, OnComplete onComplete);

    const WorldBuilderController& m_controller;
    engine::Inject<SpriteStreamingManager> m_streaming;
    bool m_isCapturing = false;
};

}  // namespace Velmora
