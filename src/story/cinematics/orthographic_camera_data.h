#pragma once

#include "engine/base/describe.h"
#include "engine/base/math.h"

namespace engine {
class Camera;
}

namespace Velmora::CinematicEngine {

// What a camera sees, written down: clips remember for which camera they were made.
struct OrthographicCameraData {
    float Aspect = 0;          // width by height
    float OrthogonalSize = 0;  // half the height that is seen
    engine::Vec3 Position;

    static OrthographicCameraData Of(const engine::Camera& camera);
    float Width() const { return Aspect * OrthogonalSize * 2; }
    float Height() const { return OrthogonalSize * 2; }
    bool IsValid() const { return Aspect > 0 && OrthogonalSize > 0; }
    DESCRIBE(OrthographicCameraData, (), Aspect, OrthogonalSize, Position)
};

}  // namespace Velmora::CinematicEngine
