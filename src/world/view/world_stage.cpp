/*
 * Takes the first CameraController found under the active scene's roots and creates the "World"
 * object. When there is none it logs an error and makes a camera with one, so that Camera() has
 * something to return.
 */
#include "world/view/world_stage.h"

#include "core/utils/log_utils.h"
#include "engine/scene/scene.h"

namespace Velmora {

WorldStage::WorldStage() {
    for (const engine::Object* root : engine::Scenes::Active().Roots()) {
        if (!m_camera) m_camera = root->GetInChildren<CameraController>(true);
    }
    m_root = &engine::Object::Create("World");
    if (m_camera) return;
    LogUtils::ErrorLog("The scene has no CameraController for the world: give one to the camera in its file");
    engine::Object& camera = engine::Object::Create("Camera");
    camera.Add<engine::Camera>();
    m_camera = &camera.Add<CameraController>();
}

}  // namespace Velmora
