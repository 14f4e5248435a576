/*
 * Each picture is taken by a routine of its own, which sets up a fresh camera, has the world show
 * what that camera sees, waits for the sprites to stream in, and then hands over the camera's
 * target. Both ways of asking end in Capture. Requests share m_isCapturing and wait there for
 * their turn, because the extra region that the world shows is set and cleared once for each
 * picture.
 */
#include "world/view/world_builder_snap_service.h"

#include "engine/graphics/render_target.h"
#include "engine/scene/template.h"
#include "world/choices/world_builder_controller.h"
#include "world/view/world_view.h"

namespace Velmora {

REGISTER_COMPONENT(WorldBuilderSnapCamera);

// --- the camera

void WorldBuilderSnapCamera::SetPositionAndZoom(engine::Vec2 position, float zoom) {
    GetObject().SetWorldPosition(engine::Vec3(position));
    // A zoom of 500 shows 1000 units of height.
    Get<engine::Camera>()->SetHalfHeight(zoom);
}

void WorldBuilderSnapCamera::PrepareForSnap(engine::Vec2 pixels) {
    // Fractions of a pixel are cut off, so 256.9 becomes 256.
    m_target = std::make_shared<engine::RenderTarget>(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    Get<engine::Camera>()->SetTarget(m_target);
}

engine::Rect WorldBuilderSnapCamera::RectForStreaming() const { return Get<engine::Camera>()->WorldView(); }
engine::SpriteRef WorldBuilderSnapCamera::CaptureSnap() const { return m_target->GetSprite(); }

// --- the pictures

void WorldBuilderSnapService::CaptureSnap(engine::Vec2 position, engine::Vec2 pixels, float zoom,
                                          OnComplete onComplete) {
    engine::RoutineRunner::Start(Capture(position, pixels, zoom, std::move(onComplete)), this);
}

void WorldBuilderSnapService::CaptureSnap(const std::string& nodeID, engine::Vec2 offset, engine::Vec2 pixels,
                                          float zoom, OnComplete onComplete) {
    const engine::Object* node = m_controller.SceneWorldView().GetNodeTransformFromID(nodeID);
    // Here the callback runs before the call returns, unlike with a picture, so callers must be
    // ready for both.
    if (!node) return onComplete(nullptr);
    CaptureSnap(node->WorldPosition().XY() + offset, pixels, zoom, std::move(onComplete));
}

engine::Routine WorldBuilderSnapService::Capture(engine::Vec2 position, engine::Vec2 pixels, float zoom,
                                                 OnComplete onComplete) {
    const auto untilFree = engine::Until([this] { return !m_isCapturing; });
    co_await untilFree;
    const engine::Ref<WorldBuilderSnapCamera> camera =
        engine::Instantiate<WorldBuilderSnapCamera>(WorldBuilderSnapCamera::k_template);
    // Leaves before the flag is set, so a missing template doesn't block the requests that wait.
    if (!camera) {
        onComplete(nullptr);
        co_return;
    }
    // No co_await may come between the wait above and this line, or a second request could slip
    // through.
    m_isCapturing = true;
    camera->SetPositionAndZoom(position, zoom);
    camera->PrepareForSnap(pixels);
    // The region is asked for only now, since it depends on the place and zoom set above.
    m_controller.SceneWorldView().AlsoShow(camera->RectForStreaming());
    // What slept wakes at the end of this frame, and can be seen in the next.
    co_await engine::NextFrame();
    // Without a streaming manager there is nothing to wait for.
    const auto isRead = engine::Until([this] { return !m_streaming || !m_streaming->HasActiveRequests(); });
    co_await isRead;
    co_await engine::EndOfFrame();
    m_controller.SceneWorldView().AlsoShow(std::nullopt);
    m_isCapturing = false;
    // The camera may have been destroyed during the waits, and then the callback gets no picture.
    // The picture must be fetched before the camera goes.
    const engine::SpriteRef picture = camera ? camera->CaptureSnap() : nullptr;
    if (camera) camera->GetObject().Destroy();
    onComplete(picture);
}

}  // namespace Velmora
