/*
 * Moves the world's camera to a point or a node and works out from where a group of nodes fits the
 * screen. A move to a node first asks for its place, then starts a routine that hides the
 * interface, flies and calls back. The flight routines ask the camera each time whether it still
 * moves, so they also end when another flight has replaced theirs and come to rest. A shared flag
 * tells a real arrival from such an end.
 */
#include "world/scene/camera_moves.h"

#include "core/utils/log_utils.h"
#include "world/choices/world_builder_controller.h"
#include "world/scene/held_screen.h"
#include "world/scene/impatience.h"
#include "world/view/world_entity_touch_area.h"
#include "world/view/world_view.h"

namespace Velmora {

namespace {

using SpeedMethod = CameraController::CameraAnimationSpeedMethod;

// Only the animation's own callback sets hasArrived. The flag is shared because that callback may
// outlive this routine.
engine::Routine FlyTo(engine::Ref<CameraController> camera, engine::Vec3 target, float size, float time,
                      SpeedMethod speedMethod, std::shared_ptr<bool> hasArrived) {
    camera->AnimateToPosition(
        target, size, time, [hasArrived] { *hasArrived = true; }, true, speedMethod);
    const auto untilItRests =
        engine::Until([camera, hasArrived] { return *hasArrived || !camera || !camera->IsMoving(); });
    co_await untilItRests;
}

engine::Routine FlyTo(engine::Ref<CameraController> camera, engine::Vec3 target, float size, float time,
                      const Impatience& impatience) {
    constexpr float k_hurriedTime = 0.35f;
    bool isHurried = impatience.HasTapped();
    camera->AnimateToPosition(target, size, isHurried ? k_hurriedTime : time);
    while (camera && camera->IsMoving()) {
        // Restarts once only; without isHurried the animation would begin again on every frame
        // after the tap.
        if (!isHurried && impatience.HasTapped()) {
            isHurried = true;
            camera->AnimateToPosition(target, size, k_hurriedTime);
        }
        co_await engine::NextFrame();
    }
}

engine::Routine ShowPlace(engine::Ref<CameraController> camera, IWorldBuilderUI* ui, engine::Vec3 target, float size,
                          std::function<void()> onArrived, float time, SpeedMethod speedMethod) {
    const auto hasArrived = std::make_shared<bool>(false);
    {
        // The inner block gives the screen back before onArrived runs, so the callback can take
        // the screen itself.
        const HeldScreen screen(ui, WorldBuilderUIMode::UIHiddenMode);
        co_await FlyTo(camera, target, size, time, speedMethod, hasArrived);
    }
    if (*hasArrived && onArrived) onArrived();
}

}  // namespace

engine::Routine FlyTo(CameraController& camera, engine::Vec3 target, float size, float time, SpeedMethod speedMethod) {
    return FlyTo(engine::Ref(&camera), target, size, time, speedMethod, std::make_shared<bool>(false));
}

engine::Routine FlyTo(CameraController& camera, engine::Vec3 target, float size, float time,
                      const Impatience& impatience) {
    return FlyTo(engine::Ref(&camera), target, size, time, impatience);
}

std::optional<engine::Vec3> PlaceOfNode(WorldBuilderController& controller, const std::string& nodeID,
                                        engine::Vec2 offset) {
    WorldView& world = controller.SceneWorldView();
    if (world.MinimalContentMode()) {
        LogUtils::WarningLog(
            "Trying to move to WorldBuilder node in a minimal ContentMode which may not have all nodes");
        return std::nullopt;
    }
    const engine::Object* node = world.GetNodeTransformFromID(nodeID);
    if (!node) {
        LogUtils::ErrorLog("The camera can't show " + nodeID + ": there is no such node in the world");
        return std::nullopt;
    }
    const engine::Vec3 place = node->WorldPosition();
    return engine::Vec3(place.x + offset.x, place.y + offset.y, place.z);
}

// The size is half the visible height. Bounds 16 wide and 6 high at an aspect of 2 need a height
// of max(6, 16 / 2) = 8, so the size is 4. Nodes without visible bounds are passed over.
CameraPosition CameraPositionOf(const WorldBuilderController& controller, const std::vector<std::string>& nodeIDs) {
    std::optional<engine::Rect> bounds;
    for (const std::string& nodeID : nodeIDs) {
        const engine::Object* node = controller.SceneWorldView().GetNodeTransformFromID(nodeID);
        const auto own = node ? WorldEntityTouchArea::VisibleBounds(*node) : std::nullopt;
        if (own) bounds = bounds ? bounds->United(*own) : *own;
    }
    const CameraController& camera = controller.CameraController();
    // Better no flight than one to nowhere.
    if (!bounds) return {camera.Position(), camera.GetCameraOrthographicSize()};
    const float aspect = camera.Bounds().width / camera.Bounds().height;
    return {engine::Vec3(bounds->Center()), std::max(bounds->height, bounds->width / aspect) / 2};
}

void MoveCameraToNodeWithOffset(WorldBuilderController& controller, IWorldBuilderUI& ui, const std::string& nodeID,
                                engine::Vec2 offset, float size, std::function<void()> onArrived, float time,
                                SpeedMethod speedMethod) {
    const auto place = PlaceOfNode(controller, nodeID, offset);
    // Whoever waits for the callback goes on even without a flight; here it runs before this call
    // returns.
    if (!place) {
        if (onArrived) onArrived();
        return;
    }
    CameraController& camera = controller.CameraController();
    engine::RoutineRunner::Start(
        ShowPlace(engine::Ref(&camera), &ui, *place, size, std::move(onArrived), time, speedMethod), &camera);
}

}  // namespace Velmora
