#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/render_target.h"
#include "engine/scene/camera.h"
#include "engine/ui/raw_image.h"

namespace Velmora {

// Something that can show what a camera has drawn into a picture.
class RenderTextureController : public engine::Component {
public:
    virtual void SetTexture(std::shared_ptr<engine::RenderTarget> texture) = 0;
    virtual void SetVisibility(bool isVisible) = 0;
    DESCRIBE(RenderTextureController, (engine::Component))
};

// Shows it in the interface; without a texture nothing is seen.
class RawImageRenderTextureController : public RenderTextureController {
public:
    void SetTexture(std::shared_ptr<engine::RenderTarget> texture) override;
    void SetVisibility(bool isVisible) override;

protected:
    void OnCreated() override { SetVisibility(false); }

private:
    engine::Ref<engine::RawImage> Image;
    DESCRIBE(RawImageRenderTextureController, (RenderTextureController), Image)
};

// Draws some sorting layers apart from the rest, with a copy of the main camera: onto the screen or into a picture.
class ObjectRenderToTexture {
public:
    explicit ObjectRenderToTexture(std::string cameraName = "ObjectRenderToTextureCamera")
        : m_cameraName(std::move(cameraName)) {}
    ~ObjectRenderToTexture() { Destroy(); }
    ObjectRenderToTexture(const ObjectRenderToTexture&) = delete;
    ObjectRenderToTexture& operator=(const ObjectRenderToTexture&) = delete;

    void CloneCamera(engine::Camera& camera, bool useRenderTexture);
    // Gives these layers to the second camera and takes them from the main one.
    void EnableSecondCamera(const std::vector<std::string>& layers);
    void DisableSecondCamera();
    // Also gives the main camera its layers back.
    void DestroyCamera();
    void Destroy();

    const std::shared_ptr<engine::RenderTarget>& Texture() const { return m_texture; }

private:
    std::string m_cameraName;
    engine::Ref<engine::Camera> m_clonedCamera;
    engine::Ref<engine::Camera> m_mainCamera;
    std::shared_ptr<engine::RenderTarget> m_texture;
    std::optional<std::vector<std::string>> m_mainCameraLayers;  // before some were taken away
};

}  // namespace Velmora
