#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/camera/camera_controller.h"
#include "world/camera/camera_position.h"

namespace Velmora {

class IWorldBuilderUI;
class Impatience;
class WorldBuilderController;

// A flight of the world's camera; ends when it has arrived, or when something else has taken the camera and is done.
engine::Routine FlyTo(CameraController& camera, engine::Vec3 target, float size, float time = -1,
                      CameraController::CameraAnimationSpeedMethod speedMethod =
                          CameraController::CameraAnimationSpeedMethod::BY_DISTANCE);

// The same as part of a show: a tap brings the camera there quickly.
engine::Routine FlyTo(CameraController& camera, engine::Vec3 target, float size, float time,
                      const Impatience& impatience);

// Where the camera sees a node of the world, or a point beside it. None, with the reason in the log, when there is no
// such node, or when the visit shows none.
std::optional<engine::Vec3> PlaceOfNode(WorldBuilderController& controller, const std::string& nodeID,
                                        engine::Vec2 offset);

// From where all that can be seen at these nodes fits the screen. Where nothing can be seen yet: where the camera is.
CameraPosition CameraPositionOf(const WorldBuilderController& controller, const std::vector<std::string>& nodeIDs);

// Shows the player a node: the interface makes way, the camera flies there, and the callback comes when it has arrived.
// Where there is nothing to fly to, it comes at once; when the flight is taken over by another one, it doesn't.
void MoveCameraToNodeWithOffset(WorldBuilderController& controller, IWorldBuilderUI& ui, const std::string& nodeID,
                                engine::Vec2 offset, float size, std::function<void()> onArrived, float time = -1,
                                CameraController::CameraAnimationSpeedMethod speedMethod =
                                    CameraController::CameraAnimationSpeedMethod::BY_DISTANCE);

}  // namespace Velmora
