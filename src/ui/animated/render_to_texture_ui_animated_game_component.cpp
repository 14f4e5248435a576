/*
 * Keeps a texture, drawn through a copy of the main camera, ready for showing part of the world as
 * a picture. OnCreated makes it and leaves it hidden. SwitchToSplitRenderer renews it if the
 * screen has changed size and starts the second camera; SwitchToNormalRenderer stops that camera
 * and hides the picture. Splitting doesn't bring a hidden picture into view: EnableVisuals does,
 * which the base calls from Present and Show.
 */
#include "ui/animated/render_to_texture_ui_animated_game_component.h"

#include "engine/scene/screen.h"

namespace Velmora::UI {

REGISTER_COMPONENT(RenderToTextureUIAnimatedGameComponent);

void RenderToTextureUIAnimatedGameComponent::OnCreated() {
    UIAnimatedGameComponent::OnCreated();
    if (!m_mainCamera) m_mainCamera = engine::Camera::Main();
    if (!m_mainCamera || !m_renderTextureController) return;
    MakeTexture();
    m_renderTextureController->SetVisibility(false);
}

void RenderToTextureUIAnimatedGameComponent::MakeTexture() {
    m_objectRenderToTexture.CloneCamera(*m_mainCamera, true);
    m_renderTextureController->SetTexture(m_objectRenderToTexture.Texture());
}

bool RenderToTextureUIAnimatedGameComponent::FitsScreen() const {
    const auto& target = m_objectRenderToTexture.Texture();
    // No texture counts as fitting, so a part that OnCreated left without a camera or controller
    // doesn't get to MakeTexture, which needs both.
    return !target || target->GetTexture()->Size() == engine::Screen::Size();
}

void RenderToTextureUIAnimatedGameComponent::SwitchToSplitRenderer() {
    // The window may have another size by now.
    if (m_mainCamera && !FitsScreen()) {
        MakeTexture();
        // The picture takes the part's current state, so a new size alone doesn't reveal a part
        // that is hidden.
        m_renderTextureController->SetVisibility(IsVisible());
    }
    m_objectRenderToTexture.EnableSecondCamera(m_renderMask);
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
