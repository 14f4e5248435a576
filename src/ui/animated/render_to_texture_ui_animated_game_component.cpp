#include "ui/animated/render_to_texture_ui_animated_game_component.h"

namespace Velmora::UI {

REGISTER_COMPONENT(RenderToTextureUIAnimatedGameComponent);

void RenderToTextureUIAnimatedGameComponent::OnCreated() {
    UIAnimatedGameComponent::OnCreated();
    if (!m_mainCamera) m_mainCamera = engine::Camera::Main();
    if (!m_mainCamera || !m_renderTextureController) return;
    m_objectRenderToTexture.CloneCamera(*m_mainCamera, true);
    m_renderTextureController->SetTexture(m_objectRenderToTexture.Texture());
    m_renderTextureController->SetVisibility(false);
}

void RenderToTextureUIAnimatedGameComponent::EnableVisuals() {
    UIAnimatedGameComponent::EnableVisuals();
    if (m_renderTextureController) m_renderTextureController->SetVisibility(true);
}

void RenderToTextureUIAnimatedGameComponent::DisableVisuals() {
    UIAnimatedGameComponent::DisableVisuals();
    if (m_renderTextureController) m_renderTextureController->SetVisibility(false);
}

void RenderToTextureUIAnimatedGameComponent::SwitchToNormalRenderer() {
    m_objectRenderToTexture.DisableSecondCamera();
    DisableVisuals();
}

}  // namespace Velmora::UI
