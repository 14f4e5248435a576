#pragma once

#include <string>
#include <vector>

#include "core/views/render_texture_controller.h"
#include "ui/animated/ui_animated_game_component.h"

namespace Velmora::UI {

// Fades things of the world as one picture: while the renderer is split, a second camera draws their layers into a
// texture, which this part shows and animates. The match scene fades its board with it.
class RenderToTextureUIAnimatedGameComponent : public UIAnimatedGameComponent {
public:
    void SwitchToSplitRenderer();
    void SwitchToNormalRenderer();
    void EnableVisuals() override;
    void DisableVisuals() override;

protected:
    void OnCreated() override;
    void OnDestroyed() override { m_objectRenderToTexture.Destroy(); }

private:
    bool FitsScreen() const;
    void MakeTexture();

    std::vector<std::string> m_renderMask;  // the sorting layers that the second camera draws
    engine::Ref<RenderTextureController> m_renderTextureController;
    engine::Ref<engine::Camera> m_mainCamera;  // the scene's own unless another is named
    ObjectRenderToTexture m_objectRenderToTexture;
    DESCRIBE(RenderToTextureUIAnimatedGameComponent, (UIAnimatedGameComponent), m_renderMask, m_renderTextureController,
             m_mainCamera, SwitchToSplitRenderer, SwitchToNormalRenderer)
};

}  // namespace Velmora::UI
