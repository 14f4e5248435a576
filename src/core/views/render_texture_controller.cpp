/*
 * Shows a render target in an image, and splits the sorting layers between a main camera and its
 * copy. CloneCamera comes first and leaves the copy switched off; EnableSecondCamera then shares
 * out the layers, and DisableSecondCamera undoes that.
 */
#include "core/views/render_texture_controller.h"

#include <algorithm>

#include "engine/scene/screen.h"

namespace Velmora {

REGISTER_COMPONENT(RawImageRenderTextureController);

void RawImageRenderTextureController::SetTexture(std::shared_ptr<engine::RenderTarget> texture) {
    if (!Image) return;
    // A null texture hides the image.
    SetVisibility(texture != nullptr);
    Image->SetTarget(std::move(texture));
}

void RawImageRenderTextureController::SetVisibility(bool isVisible) {
    if (Image) Image->SetEnabled(isVisible);
}

void ObjectRenderToTexture::CloneCamera(engine::Camera& camera, bool useRenderTexture) {
    // Has to run before m_mainCamera changes, since it gives the earlier camera its layers back.
    DestroyCamera();
    m_mainCamera = &camera;
    engine::Object& object = engine::Object::Create(m_cameraName, camera.GetObject().Parent());
    object.SetPlace(camera.GetObject().Place());
    m_clonedCamera = &object.Add<engine::Camera>();
    m_clonedCamera->SetHalfHeight(camera.HalfHeight());
    // Alpha 0 keeps the background of the picture transparent.
    m_clonedCamera->SetBackground({0.5f, 0.5f, 0.5f, 0});
    m_clonedCamera->SetEnabled(false);
    if (!useRenderTexture) return;
    const engine::Vec2 size = engine::Screen::Size();
    m_texture = std::make_shared<engine::RenderTarget>(static_cast<int>(size.x), static_cast<int>(size.y));
    m_clonedCamera->SetTarget(m_texture);
}

void ObjectRenderToTexture::EnableSecondCamera(const std::vector<std::string>& layers) {
    if (!m_clonedCamera || !m_mainCamera) return;
    // Saved on the first call alone: a second one in a row would otherwise store the already
    // reduced list as the original.
    if (!m_mainCameraLayers) m_mainCameraLayers = m_mainCamera->ShownLayers();
    std::vector<std::string> others = engine::SortingLayers::Names();
    std::erase_if(others, [&layers](const std::string& name) {
        return std::find(layers.begin(), layers.end(), name) != layers.end();
    });
    m_mainCamera->SetShownLayers(std::move(others));
    m_clonedCamera->SetShownLayers(layers);
    m_clonedCamera->SetEnabled(true);
}

void ObjectRenderToTexture::DisableSecondCamera() {
    if (m_mainCamera && m_mainCameraLayers) m_mainCamera->SetShownLayers(*m_mainCameraLayers);
    // Lets the next EnableSecondCamera save the layers afresh.
    m_mainCameraLayers.reset();
    if (m_clonedCamera) m_clonedCamera->SetEnabled(false);
}

void ObjectRenderToTexture::DestroyCamera() {
    if (!m_clonedCamera) return;
    DisableSecondCamera();
    m_clonedCamera->GetObject().Destroy();
    m_clonedCamera = nullptr;
}

void ObjectRenderToTexture::Destroy() {
    DestroyCamera();
    m_texture = nullptr;
}

}  // namespace Velmora
