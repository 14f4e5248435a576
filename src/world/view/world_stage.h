#pragma once

#include "core/camera/camera_controller.h"

namespace Velmora {

// What the world needs of its scene: the camera that looks at it, and the object under which it is built. Both stand
// before the scene's objects come to life.
class WorldStage {
public:
    WorldStage();

    CameraController& Camera() const { return *m_camera; }
    engine::Object& Root() const { return *m_root; }

private:
    engine::Ref<CameraController> m_camera;
    engine::Ref<engine::Object> m_root;
};

}  // namespace Velmora
