/*
 * Takes a snapshot of a camera's aspect, half height and world position, detached from later
 * changes.
 */
#include "story/cinematics/orthographic_camera_data.h"

#include "engine/scene/camera.h"

namespace Velmora::CinematicEngine {

OrthographicCameraData OrthographicCameraData::Of(const engine::Camera& camera) {
    return {camera.Aspect(), camera.HalfHeight(), camera.GetObject().WorldPosition()};
}

}  // namespace Velmora::CinematicEngine
